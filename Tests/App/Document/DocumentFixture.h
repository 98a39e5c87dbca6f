#pragma once

#include "App/Document/Window/DocumentWindow.h"
#include "Resources/MenuCommandId.h"
#include "Resources/StringIds.h"
#include "Tests/App/Shell/ProgramFixture.h"

#include <sys/resource.h>

constexpr int16_t kMenuOffAxisView = kMenuFirstStandardView + 6;

// The whole program with its first document, seen from the front: a unit is a pixel, and y is up.
class DocumentFixture : public ProgramFixture {
public:
    void SetUp() override;

    DocumentWindow& Doc() { return *app->CurrentDocument(); }
    Object3D& Object(int index) { return *Doc().scene->children[index]; }
    int ObjectCount() { return Doc().scene->children.Count(); }
    std::string Selected(); // the indexes of the objects, and + behind those that are so in part

    // By commands; nothing is selected afterwards.
    void AddBox(const Vector3& centre, const Vector3& size = {100, 100, 100});
    void AddSphere(const Vector3& centre, float diameter = 100);

    PixelPoint OnScreen(const Vector3& point);
    void HoldAndDrag(PixelPoint from, PixelPoint to); // long enough not to be taken for a click
    // The same from the first point through the others. The key goes down once it no longer changes the tool.
    void DragThrough(const std::vector<PixelPoint>& path, int32_t key = 0, const std::function<void()>& atEnd = {});
    void ChooseViewType(int name); // a ViewTypeString

    std::vector<uint32_t> ViewPixels();
    int PixelsUnlike(const std::vector<uint32_t>& earlier);
    int StalePixels(); // those that change when the view is drawn afresh

    void SaveAs(const std::string& name, uint32_t formatFromOne = 1);
    void Open(const std::string& name);
    std::string Files();                // of `folder`, by name, with blanks between them
    bool WasTold(int group, int index); // and nothing else since the last time

private:
    PixelRect ViewOnScreen();

    std::size_t alertsSeen = 0;
};

// While it exists, no file grows beyond that many bytes.
class FullDisk {
public:
    explicit FullDisk(std::size_t room);
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }

private:
    rlimit before;
};

std::string Describe(const BBox3D& box); // "x0 y0 z0 to x1 y1 z1", rounded
