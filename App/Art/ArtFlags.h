#pragma once

#include <cstdint>

// What the flag word of an art object says. Every copy carries the whole word.
enum ArtFlag : uint32_t {
    kArtStroked = 0x1,        // these two and kArtHasWidth follow the paint attribute
    kArtFilled = 0x2,         //
    kArtCompoundMember = 0x4, // clipping keeps the contour's direction
    kArtTaken = 0x8,          // stays when the rest of its tree is deleted
    kArtPathArt = 0x10,       // a single contour
    kArtHasWidth = 0x20,      // the stroke is wider than nothing
    kArtGuide = 0x40,         // drawn in the port's guide mode, never painted
    kArtMask = 0x80,          // clips the objects behind it in its group
    kArtShading = 0x100,      // made by the shading of patch meshes; such a group is one unit of progress
    kArtTakesRegion = 0x200,  // clipping it answers the whole region
    kArtUnclipped = 0x800,    // clipping leaves it whole
    kArtNoRefit = 0x1000,     // not smoothed after it was warped
    kArtClippingGroup = 0x2000,
    kArtKeepMask = 0x8000, // a clipping group's mask stays in front after it was applied
    kArtHidden = 0x40000,  // containers carry these two when all their children do
    kArtLocked = 0x80000,
    kArtRaster = 0x100000,
    kArtEndOfClip = 0x200000,       // the copy of a group's mask that ends its leaves
    kArtStrokeOutline = 0x400000,   // the outline of a stroke
    kArtMadeCompound = 0x800000,    // belongs to a compound made by command
    kArtBecomesOutline = 0x1000000, // the outline of its stroke takes its place when it is not filled
    kArtTileBackground = 0x2000000, // the rectangle behind a pattern's tile
    kArtCountedGroup = 0x4000000,   // CountLeaves (1, 0) counts only inside such groups
    kArtInnerStroke = 0x8000000,    // its mask shows half of it; all others of the group lie behind such strokes
    kArtFrame = 0x10000000,         // a mask that ends where art does, but for the sides that it doesn't stroke
};

constexpr uint32_t kArtPainted = kArtStroked | kArtFilled;
constexpr uint32_t kArtLockedOrHidden = kArtLocked | kArtHidden;

// Whether a flag is set on an object and all its parts.
enum FlagState { kFlagsNowhere = 0, kFlagsEverywhere = 1, kFlagsMixed = -1 };
