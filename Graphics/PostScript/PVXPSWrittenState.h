#pragma once

#include "Graphics/PostScript/PSColor.h"

#include <array>
#include <optional>

class PVXStrokeParams;

// What the printer's graphics state has been given, so that only changes are written. At first nothing is known.
class PVXPSWrittenState {
public:
    void SetPaint(PSWriter& writer, const PSColor& newColor, bool newOverPrint);
    // Lengths are multiplied by the scale.
    void SetStroke(PSWriter& writer, const PVXStrokeParams& stroke, Fixed scale);
    void ForgetPaint(); // somebody else has written

private:
    // As many as every printer takes.
    struct Dashes {
        Dashes(const PVXStrokeParams& stroke, Fixed scale);
        bool operator==(const Dashes&) const = default;

        std::array<Fixed, 10> lengths = {};
        int32_t count;
        Fixed phase;
    };

    std::optional<PSColor> color;
    std::optional<bool> overPrint;
    std::optional<Fixed> lineWidth;
    std::optional<int32_t> lineCap;
    std::optional<int32_t> lineJoin;
    std::optional<Fixed> miterLimit;
    std::optional<Dashes> dashes;
    std::optional<bool> strokeAdjust;
};
