#pragma once

#include "App/Geometry/IntPoint.h"
#include "Platform/Kernel/Clock.h"

#include <cstdint>

// Times are ticks of a sixtieth of a second, as TickCount counts them.
uint32_t DoubleClickTicks();
uint32_t CaretBlinkTicks();

// As things are at this moment, whatever waits in the queue.
bool IsKeyDown(int32_t key);
bool IsPrimaryButtonDown();
bool WasPrimaryButtonDown();
IntPoint GetCursorPoint(); // on the screen

bool WasKeyDown(int32_t key); // when the message happened that is being handled

void MessageBeep0();
