#pragma once

// Narrower strokes are hairlines: they cover no area.
constexpr float kThinnestStroke = 0.01f;
