/*
 * Holds the horizontal and vertical angles of each standard view, in a table indexed from 0 to 12.
 */
#pragma once

struct ViewAngles {
    float horizontal; // degrees
    float vertical;
};

// Raised without new rows, it would add entries of zeros.
constexpr int kStandardViewCount = 13;

// By the number of the standard view.
inline constexpr ViewAngles StandardViewAngles[kStandardViewCount] = {
    {0, 0},
    {180, 0},
    {-90, 0},
    {90, 0},
    {0, 90},
    {0, -90},
    {-26.57f, 24.09f},
    {153.43f, 24.09f},
    {-116.56f, 24.09f},
    {63.43f, 24.09f},
    {-135, 54.74f},
    {45, -54.74f},
    {-45, 35.26f},
};
