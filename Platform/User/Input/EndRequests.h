#pragma once

// The desktop asks the program to end. That closes windows, so it waits until no window procedure is under way.

// Each outranks those before it.
enum class EndRequest { kNone, kClose, kLogout, kTermination, kSessionEnded };

// Ends open menus, lists and drags. A dialog is the user's to end: it refuses the close button, and the others wait for
// it. After a logout's question the program stays, since another one may say no.
void RequestEnd(EndRequest request);
void DeliverEndRequest(); // only between messages
void ResetEndRequest();
