#pragma once

#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "Tests/App/Document/DocumentFixture.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

// The program with one document, which shows a wireframe from the front. Points are pixels from where the scene's
// origin is shown, y growing upwards: from the front they are the scene's own x and y.
class SceneViewFixture : public DocumentFixture {
public:
    using Pixels = std::vector<uint32_t>;

    void SetUp() override;

    void LookFrom(ViewAngles angles, float lens = DocumentWindow::kParallelLens);
    GObject& Add(GObject* object);
    void Select(std::initializer_list<Object3D*> objects); // and nothing else, by a command

    IntPoint InView(IntPoint point) const; // content coordinates
    PixelPoint OnScreen(IntPoint point) const;
    // Behind the tools' backs: the test runs a tracker on the answer, which is the click.
    IntPoint PressAt(IntPoint point);
    IntPoint BeginDrag(const std::vector<IntPoint>& path); // at its first point; the button goes up at the last

    Pixels Shown();                           // by the view, as it is now
    int CountInk(IntPoint middle, int reach); // pixels around that point that are not white
    int CountStalePixels();                   // those that change when everything is drawn anew

    DocumentWindow* document = nullptr;
};

SceneViewFixture::Pixels PixelsOf(ScriptedScreen& screen, WindowHandle window);
int CountDifferences(const SceneViewFixture::Pixels& a, const SceneViewFixture::Pixels& b);
