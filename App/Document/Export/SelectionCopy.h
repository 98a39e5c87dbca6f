#pragma once

#include "App/Document/Export/WindowArt.h"
#include "Platform/Kernel/GlobalMemory.h"

// The forms in which a document's selection leaves it, for the clipboard and for drags. All are the caller's, and null
// after a cancel, or after a failure, which the user has been told of.

// What is locked is copied like the rest, but neither cut nor duplicated.
enum class LockedItems { kCome, kStay };

// A scene without lights: copies of what is selected, and the attributes that these use.
enum class FirstAttribute { kGoesWhenUnused, kStays };
std::unique_ptr<Scene3D> CopySelection(DocumentWindow& document, LockedItems locked = LockedItems::kCome,
                                       FirstAttribute first = FirstAttribute::kGoesWhenUnused);

// For vector view types: that copy as the document would show it, and this as LM text and as pixels. Pictures have the
// resolution of the preferences.
WindowArt RenderCopy(DocumentWindow& document, Scene3D& copy);
GlobalHandle WriteCopiedArt(ViewWindow& window, const WindowArt& art);
std::unique_ptr<RasterArt> RasterizeCopiedArt(const WindowArt& art);

// For the others: the view type's own picture of the selection.
std::unique_ptr<RasterArt> PictureOfCopy(DocumentWindow& document, Scene3D& copy,
                                         LockedItems locked = LockedItems::kCome);
