#pragma once

#include "App/Art/Paint/PaintAttribute.h"

// Narrower strokes are hairlines: they cover no area.
constexpr float kThinnestStroke = 0.01f;

// Whether documents, which know no patterns, hold the stroke as one. Around a pattern only hairlines stay beside its
// tiles.
inline bool IsStoredAsStroke(const PaintAttribute& paint)
{
    return !paint.HasPattern() || (!paint.strokeColor.pattern && paint.lineWidth < kThinnestStroke);
}
