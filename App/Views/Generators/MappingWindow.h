#pragma once

#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Generators/FlatOutlines.h"

class Surface3D;

// The window in which art is laid onto a surface, or around the six faces of a box. It shows them flat, around the
// origin of the page, under the art. An object has at most one.
class MappingWindow final : public ObjectWindow {
public:
    // Any but the first shows its text of kStringsMappingStates in place of the view.
    enum State {
        kUsable = 0,
        kSeveralSurfaces = 1,
        kMappedAsOne = 2,   // one face is selected, but the art lies around all
        kMappedByFaces = 3, // the other way round
        kNoMemory = 4,
    };

    MappingWindow(Application* owner, DocumentWindow& document, Object3D& object, Surface3D& surface);

    void Fill() override;              // from what is selected of its object; changes and undo list are gone
    void ShowSurface(Surface3D& next); // applies the changes first
    int ApplyToDocument() override;
    void Retarget(Object3D& toShow) override;
    bool AppliesTo(const BaseObject& target) const override;
    void AppliedArtUndone() override;
    int WindowType() const override { return kMappingWindow; }

    void OnActivate() override;
    bool TakesDrops() const override { return state == kUsable; } // otherwise it shows only a message
    Command* Export() override;                                   // with the outlines
    bool DoMenuCommand(int16_t id) override;
    void EnableMenuCommands(Menu& menu) override;
    void ViewMouseDown(const EventRecord& event) override;
    void ViewKeyDown(const EventRecord& event) override;
    void DrawContents(const IntRect& update, PaintRecord* paint) override;

    IntRect ComputeWindowSize() const;

    State state = kUsable;
    Surface3D* surface; // of its object; among six, the one that was selected first
    bool sixFaceLayout = false;
    FlatOutlines outlines;

private:
    bool LoadObject() override { return true; } // Fill does
    void LoadAnew() override;
    bool Arrange() override;
    ImportPlace PlaceForArt() const override { return {.guideMode = true}; }

    State TakeSelectedSurfaces();
    State CheckMapping() const; // whether the art that is there suits the layout
    void Load(State found);
    bool BuildOutlines();
    bool LoadMappedArt();
    Point2D GrowthOfArt() const;
    void GrowToOutlines();
    void ReverseSurface();
    void ShowAnew();
};

// For the selected surfaces of the document, if there are any.
void OpenMappingWindow(DocumentWindow& document);
