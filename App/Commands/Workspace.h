#pragma once

#include <cstdint>
#include <unordered_map>

class BaseObject;
class DocumentWindow;
class Object3D;
class PaintAttribute;
class PaintAttributeTable;

// The palettes that show what commands change. The first stands for those that move, scale and rotate.
enum class FollowingPalette { kTransform, kColor, kLight, kViewRotate, kObjects };

enum ColorSlot { kFillSlot = 1, kStrokeSlot = 2, kShadeSlot = 3 };

// From the index of each paint attribute that was replaced to that of the new one.
using NewPaint = std::unordered_map<int32_t, int32_t>;

// What commands need of the windows and palettes around them. By itself it stands for a program that has none.
class Workspace {
public:
    virtual ~Workspace() = default;

    virtual int32_t GetUndoLevels() { return INT32_MAX; } // how many commands stay when memory is low

    // --- Palettes
    virtual void RefreshPalette(FollowingPalette /*palette*/) {}
    virtual PaintAttribute* GetPaletteMaterial() { return nullptr; } // of the colour palette, while it is visible
    // That colour of the material has changed. The palette loads it again if it shows it and is not being edited.
    virtual void PaletteColorChanged(ColorSlot /*slot*/) {}

    // --- Windows
    virtual void RefreshPaintedViews(DocumentWindow* /*document*/) {} // those that show colours
    // The object has left the scene, and with it a group's children. Their windows close, but for those with work that
    // is not applied, which stay open without an object.
    virtual void CloseObjectWindows(Object3D& /*object*/) {}
    virtual void ReturnToObjectWindows(Object3D& /*object*/) {} // it is back, for those that have stayed open
    // Those that show the one object show the other now: under its name, and a mapping window filled anew.
    virtual void RetargetObjectWindows(DocumentWindow* /*document*/, Object3D& /*from*/, Object3D& /*to*/) {}
    // An object or a surface has lost the art that was applied to it from its window, or has it again.
    virtual void AppliedArtUndone(const BaseObject& /*target*/) {}
    virtual void AppliedArtRedone(const BaseObject& /*target*/) {}
    // Placed artwork was painted in the document.
    virtual void AppliedArtRepainted(const BaseObject& /*target*/, const NewPaint& /*newPaint*/) {}
    // Whether the scene that has the table, or the art of one of its object windows, is painted with an entry
    // from `first` on (see UsesAttributesFrom).
    virtual bool ShowsAttributesFrom(const PaintAttributeTable& /*table*/, int32_t /*first*/) { return false; }
};

inline Workspace emptyWorkspace;
// Never null. The program sets it at its start.
inline Workspace* workspace = &emptyWorkspace;
