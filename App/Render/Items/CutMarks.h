#pragma once

class FaceRecord;

enum class Cuts {
    kHidden, // made only to put faces in order
    kShown,  // the surface ends there
};

// The planar map hands out bare segments. Those of a piece that run along the outlines of the whole face get back what
// these said of stroking and of poles; all others are cuts. Where the two meet, smoothing will keep a corner. Runs
// inside a FailureTrap.
void MarkCuts(FaceRecord& piece, const FaceRecord& whole, Cuts cuts);
