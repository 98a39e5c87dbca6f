#pragma once

// The desktop asks the program to end. That closes windows, so it waits until no window procedure is under way.

enum class EndRequest { kNone, kClose, kSessionEnd }; // each outranks those before it

// Ends open menus, lists and drags. A dialog is the user's to end: it refuses the close button, and a session's end
// waits for it.
void RequestEnd(EndRequest request);
void DeliverEndRequest(); // only between messages
void ResetEndRequest();
