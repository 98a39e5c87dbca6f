/*
 * Gives one object two faces: code that holds a Workspace and code that holds a SceneWindows both
 * reach the same windows and palettes through it. It declares no data of its own, so whatever its
 * methods act on is kept elsewhere. Each method is an override, so changing a signature in either
 * base stops the build here instead of quietly adding an unrelated method.
 */
#pragma once

#include "App/Commands/Workspace.h"
#include "App/Scene/SceneWindows.h"

// The program's windows and palettes, as commands and scenes know them.
class ProgramWorkspace : public Workspace, public SceneWindows {
public:
    int32_t GetUndoLevels() override;
    void RefreshPalette(FollowingPalette palette) override;
    PaintAttribute* GetPaletteMaterial() override;
    void PaletteColorChanged(ColorSlot slot) override;
    void RefreshPaintedViews(DocumentWindow* document) override;
    void CloseObjectWindows(Object3D& object) override;
    void RetargetObjectWindows(DocumentWindow* document, Object3D& from, Object3D& to) override;
    void ReturnToObjectWindows(Object3D& object) override;
    void AppliedArtUndone(const BaseObject& target) override;
    void AppliedArtRedone(const BaseObject& target) override;
    void AppliedArtRepainted(const BaseObject& target, const NewPaint& newPaint) override;
    bool ShowsAttributesFrom(const PaintAttributeTable& table, int32_t first) override;

    bool HasObjectWindowNamed(const char* name) override;
    void CloseWindowsOfObjectsIn(GGroup& group) override;
    int CollectWindowArt(DocumentWindow& document, PtrList<Art>& artworks) override;
};
