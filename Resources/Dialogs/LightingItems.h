#pragma once

// The items of the palette in Lighting.rc, which reads this header too.

enum LightsItem {
    kLightsApply = 1,
    kLightsSphere = 2,
    kLightsNew = 3,
    kLightsDelete = 4,
    kLightsFlip = 5,
    kLightsRevert = 6,
    kLightsIntensityLabel = 7,
    kLightsIntensity = 8,
    kLightsIntensityUnit = 9,
};
