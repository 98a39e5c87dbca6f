/*
 * Numbers the names of commands and turns such a number into the id of its text in group 258. The
 * number is the link between a command and its wording, so the values are written out and gaps
 * such as 15 and 25 stay open: closing one would shift the names of all that follow.
 */
#pragma once

#include <cstdint>

// What GetNameId answers. The name that the Undo and Redo items show is the text id + 2 of kCommandNameTexts.
enum CommandName : int16_t {
    kUndoUnnamed = 0,
    kUndoCopy = 1,
    kUndoClear = 2,
    kUndoCut = 3,
    kUndoPaste = 4,
    kUndoMove = 5,
    kUndoScale = 6,
    kUndoRotate = 7,
    kUndoExtrude = 8,
    kUndoRevolve = 9,
    kUndoBox = 10,
    kUndoSphere = 11,
    kUndoCone = 12,
    kUndoCylinder = 13,
    kUndoPlace = 14,
    kUndoGroup = 16,
    kUndoUngroup = 17,
    kUndoTransform = 18,
    kUndoSelectAll = 19,
    kUndoDuplicate = 20,
    kUndoDeselectAll = 21,
    kUndoApplyMaterial = 22,
    kUndoMapArtwork = 23,
    kUndoLights = 24,
    kUndoBringToFront = 26,
    kUndoSendToBack = 27,
    kUndoPen = 28,
    kUndoEditArtwork = 29,
    kUndoJoin = 30,
    kUndoAverage = 31,
    kUndoMakeCompoundPath = 32,
    kUndoReleaseCompoundPath = 33,
    kUndoScissors = 34,
    kUndoAddAnchorPoint = 35,
    kUndoDeleteAnchorPoint = 36,
    kUndoMakeGuides = 37,
    kUndoReleaseGuides = 38,
    kUndoConvertAnchorPoint = 39,
    kUndoCreateOutlines = 40,
    kUndoDragHandle = 41,
    kUndoEllipse = 42,
    kUndoRectangle = 43,
    kUndoRoundedRectangle = 44,
    kUndoHideSelection = 45,
    kUndoHideOthers = 46,
    kUndoShowSelection = 47,
    kUndoShowAll = 48,
    kUndoMovePage = 49,
    kUndoCustomColors = 50,
    kUndoRename = 51,
    kUndoFirstTextEdit = 52, // up to 57
    // This and the next lie within the range that starts at kUndoFirstTextEdit, so 53, 56 and 57
    // are not free for new commands either.
    kUndoTextFont = 54,
    kUndoTextStyle = 55,
    kUndoLock = 58,
    kUndoUnlock = 59,
    kUndoAlignDirections = 60,
    kUndoAlignAxes = 61,
    kUndoAlignPlanes = 62,
    kUndoAlignCentres = 63,
    kUndoMakeClipGroup = 64,
    kUndoReleaseClipGroup = 65,
    kUndoDrop = 66,
    kUndoViewChange = 67,
    kUndoDocumentChange = 68,
};

constexpr int kCommandNameTexts = 258; // its first two are the forms of the Undo and the Redo item

// Skips the two forms: kUndoUnnamed gives 2 and kUndoMove, which is 5, gives 7. The number is not
// checked against the enum.
constexpr int CommandNameText(int16_t name)
{
    return name + 2;
}
