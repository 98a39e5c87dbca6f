#pragma once

#include "App/Art/Paths/ArtPath.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "Tests/App/Document/DocumentFixture.h"

// The whole program with an object's window in front. Points are on its page.
class ObjectWindowFixture : public DocumentFixture {
public:
    void OpenNewArtwork();
    ObjectWindow& Front() { return *AsObjectWindow(app->currentWindow); }
    ArtList& Items() { return Front().artwork->children; }
    Path2D& Contour(int index) { return static_cast<ArtPath*>(Items()[index])->path; }

    void Use(int32_t tool) { app->SelectPaletteTool(tool, true); }
    PixelPoint At(const Point2D& point);
    void ClickAt(const Point2D& point); // never as the second of a double click
    void DragOnPage(const Point2D& from, const Point2D& to);
    void Draw(int32_t shapeTool, const Point2D& from, const Point2D& to);

    std::string Anchors(int index); // "x,y x,y", rounded; ~ stands for a curve between two, and z closes
    std::string Extent();           // of all art: "x0 y0 x1 y1", rounded
    int StalePixelsInFront();       // those that change when the view is drawn afresh
};
