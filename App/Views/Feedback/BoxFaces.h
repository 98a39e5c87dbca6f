#pragma once

#include "App/Geometry/IntPoint.h"

#include <array>
#include <span>

// The box that stands in for dragged objects: its faces, each lettered with its axis, and its edges. Corners are
// numbered as those of a BBox3D.

// A letter joins the corners of its face's quad, drawn in from the edges, and two more points.
enum LetterPoint { kQ0, kQ1, kQ2, kQ3, kStemFoot, kStemFork, kLetterPointCount };

struct LetterStroke {
    LetterPoint from, to;
};

struct BoxFace {
    std::array<int, 3> turn; // corners that pass TurnsClockwise while the face is turned to the viewer
    std::array<int, 4> quad;
    std::span<const LetterStroke> letter;
};

struct BoxEdge {
    int from, to;
    int face, otherFace;
};

inline constexpr LetterStroke kFarZ[] = {{kQ3, kQ2}, {kQ2, kQ1}, {kQ1, kQ0}};
inline constexpr LetterStroke kNearZ[] = {{kQ2, kQ3}, {kQ3, kQ0}, {kQ1, kQ0}};
inline constexpr LetterStroke kLetterX[] = {{kQ3, kQ0}, {kQ2, kQ1}};
inline constexpr LetterStroke kLetterY[] = {{kQ2, kStemFork}, {kQ3, kStemFork}, {kStemFork, kStemFoot}};

// Opposite faces follow each other; the letter of the first is dotted.
inline constexpr std::array<BoxFace, 6> kBoxFaces = {{
    {{3, 1, 0}, {0, 1, 2, 3}, kFarZ},
    {{4, 5, 7}, {4, 5, 6, 7}, kNearZ},
    {{2, 0, 4}, {0, 4, 2, 6}, kLetterX},
    {{5, 1, 3}, {5, 1, 7, 3}, kLetterX},
    {{7, 3, 2}, {6, 7, 2, 3}, kLetterY},
    {{0, 1, 5}, {4, 5, 0, 1}, kLetterY},
}};

constexpr bool IsFirstOfPair(std::size_t face)
{
    return face % 2 == 0;
}

inline constexpr BoxEdge kBoxEdges[] = {
    {0, 1, 0, 5}, {1, 3, 0, 3}, {3, 2, 0, 4}, {2, 0, 0, 2}, {0, 4, 2, 5}, {4, 6, 1, 2},
    {6, 2, 2, 4}, {6, 7, 1, 4}, {7, 5, 1, 3}, {5, 4, 1, 5}, {5, 1, 3, 5}, {7, 3, 3, 4},
};

bool TurnsClockwise(const IntPoint& a, const IntPoint& b, const IntPoint& c); // if y grew upwards
IntPoint Midpoint(const IntPoint& a, const IntPoint& b);
// Draws the corners in by an eighth. False when the face is too small for a letter.
bool InsetFaceQuad(std::array<IntPoint, 4>& quad);
