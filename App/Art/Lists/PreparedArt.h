#pragma once

#include "App/Art/Lists/ArtList.h"

#include <memory>

// Art as solids and surfaces can use it: they know areas only. All of this runs inside a FailureTrap.

// When an item whose stroke has become an outline goes.
enum class OutlinedItem {
    kGoesUnlessFilled, // pictures and masks never do
    kGoesWhenMarked,   // unless it is filled too: see kArtBecomesOutline
};

// Puts the area of each stroke behind its item. Guides stay as they are, and so do hairlines under the second rule.
// Both answer whether anything has changed.
bool OutlineStrokes(ArtList& list, PaintAttributeTable& attributes, OutlinedItem rule);
bool ExpandPatterns(ArtList& list, PaintAttributeTable& attributes);

struct PreparedArt {
    // Where they differ, the prepared art takes the place of the drawn art, which is the answer. Otherwise null.
    std::unique_ptr<ArtList> Replace(std::unique_ptr<ArtList>& drawn);

    std::unique_ptr<ArtList> art;
    bool hadStrokes = false;
    bool hadPatterns = false;
};

// A copy after both passes, for a surface or to be placed in a scene.
PreparedArt PrepareArt(const ArtList& drawn, PaintAttributeTable& attributes);

// Art that is hidden to the last item is shown; the object that it becomes is to be hidden in its place, and brings it
// back when it is shown itself. Answers whether that is so.
bool ShowAllHidden(ArtList& list);
