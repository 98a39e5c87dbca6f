#pragma once

#include "Platform/User/Input/MessageQueue.h"

// The screen's events on their way to becoming messages. A window is found for each one only when it is taken, so that
// input follows what the messages before it did.

void TakeInEvents();    // all that the screen has; shows what was drawn
void TakeDesktopNews(); // acts on what is not a message and comes next: activation, sizes, the wheel
bool HasDesktopNews();  // it does come next
bool TakeInput(const MessageFilter& filter, bool remove, WindowMessage& message);
void ResetInput();
void ResetPointerShape(); // and the capture

// A call that polls has nothing to tell: the clock of a scripted screen goes on by a millisecond; on a real one
// `mayWait` leaves the processor to others for up to as long.
void PollScreen(bool mayWait);

PixelPoint PointerNow();
// Windows have moved under the pointer. When nothing else is to do, FollowPointer tells the one that is there now.
void LookForPointer();
bool FollowPointer();
