#pragma once

#include "App/Geometry/Point2D.h"

class Bezier2D;

// Receives the chord from the curve's point at t0 to that at t1. True ends the walk.
using ChordCallback = bool (*)(const Point2D& from, const Point2D& to, float t0, float t1, void* user);
// Receives a piece. True leaves the piece out.
using PieceTest = bool (*)(const Bezier2D& piece, void* user);

// Cuts a cubic into straight chords that leave it by no more than about `tolerance`, in their order
// along the curve. True when a callback ended the walk. Computes in 16.16 fixed point, in larger units
// where the curve lies beyond its range, at most nine halvings deep, and allocates nothing.
bool WalkBezierChords(const Bezier2D& curve, float tolerance, void* user, ChordCallback chord,
                      PieceTest skipPiece = nullptr);
