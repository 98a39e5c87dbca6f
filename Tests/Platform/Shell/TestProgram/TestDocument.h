#pragma once

#include "Tests/Platform/Shell/TestProgram/SmoothPort.h"
#include "Tests/Platform/Shell/TestProgram/TestProgram.h"

// A document window: a view that scrolls, its two bars and a box with a popup menu.
class TestDocument {
public:
    explicit TestDocument(TestProgram& program);
    ~TestDocument();

    bool Create(const std::string& title);

    WindowHandle window = nullptr, view = nullptr, across = nullptr, down = nullptr, box = nullptr;
    struct Shape {
        PixelRect bounds; // in content coordinates
        int32_t tool;
    };
    std::vector<Shape> shapes;
    PixelPoint scrolled;
    std::string typed;

private:
    static LRESULT DocumentProcedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);
    static LRESULT ViewProcedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);
    static LRESULT BoxProcedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);
    LRESULT HandleDocument(WindowHandle handle, uint32_t message, WPARAM wParam, LPARAM lParam);
    bool CreateParts();
    void Layout();
    void Scroll(WindowHandle bar, uint32_t code, int32_t position);
    void Paint(DeviceContext dc);
    void DragShape(PixelPoint from);
    void ShowTools();

    TestProgram& program;
    std::unique_ptr<SmoothPort> smooth; // on the view
    static inline int32_t users = 0;    // of the window classes
};
