#pragma once

#include "App/Views/Artwork/ObjectWindow.h"

// A window for the art that a solid is built from. Applying it leaves the building to its palette.
class ProfileWindow : public ObjectWindow {
public:
    ProfileWindow(Application* owner, DocumentWindow& document, Object3D* object)
        : ObjectWindow(owner, document, object, kPlainWindowKind)
    {
    }
    ~ProfileWindow() override;

    int ApplyToDocument() override; // kCommandRefused when there is nothing to apply
    void ShowChanged(bool isChanged) override;
    bool OutlivesObject() override;

private:
    bool LoadObject() override;
};

// The profile that is revolved.
class RevolveObjectWindow final : public ProfileWindow {
public:
    using ProfileWindow::ProfileWindow;
    int WindowType() const override { return kRevolveProfileWindow; }
};

// The bevel of an extrusion.
class ExtrudeObjectWindow final : public ProfileWindow {
public:
    using ProfileWindow::ProfileWindow;
    int WindowType() const override { return kExtrudeBevelWindow; }
    Command* Import() override; // only of PostScript; one that does nothing when the user wants to draw instead

private:
    bool LoadObject() override;
};

// The profile that is extruded.
class ExtrudeObjectWindow2 final : public ProfileWindow {
public:
    using ProfileWindow::ProfileWindow;
    int WindowType() const override { return kExtrudeProfileWindow; }
};
