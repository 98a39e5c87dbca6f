#pragma once

#include "Tests/Graphics/Ports/FakeFont.h"
#include "Tests/Graphics/Ports/Page.h"

// A page with every operation that a display list records. Its upper part has what a printer paints alike; below it
// lie alpha, calibrated colours and servers.
constexpr int16_t kSampleWidth = 320;
constexpr int16_t kSamplePrintedHeight = 240;
constexpr int16_t kSampleHeight = 300;

// What it draws with is gone when it returns, but for the font.
void DrawSamplePage(Page& page, const FakeFont& font);

// A cell of 8 by 8: a red square in its first corner, and a blue bar. The caller deletes it.
PVXPort* NewSamplePattern(Page& page, uint32_t flags = 0, double step = 8);
