#pragma once

#include <array>
#include <cstdint>

// The neighbours of a pixel, clockwise.
enum Direction : uint8_t { kUpLeft, kUp, kUpRight, kRight, kDownRight, kDown, kDownLeft, kLeft, kDirections };

// A bit for each neighbour that belongs to the pixel's own stroke.
using ContactPattern = uint8_t;

// Each difference is -1, 0 or 1, and not both are 0.
Direction DirectionTo(int columns, int rows);

struct PixelAction {
    enum Kind : uint8_t { kNone, kRemove, kMove };

    Kind kind = kNone;
    uint8_t priority = 0;
    Direction direction = kUpLeft; // of a move

    bool operator==(const PixelAction&) const = default;
};

// The best first, and at least one kNone at the end.
using PixelActionList = std::array<PixelAction, 4>;

// What can be done with a pixel that touches another stroke in that direction, without harm to its own.
PixelActionList PixelActions(ContactPattern pattern, Direction contact);

// One neighbour, in any direction.
bool IsEndOfStroke(ContactPattern pattern);
