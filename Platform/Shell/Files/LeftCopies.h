#pragma once

#include "Platform/User/Windows/Windows.h"

// What a program kept of a file that it was writing as it ended (Drafts.h) goes to the user's home, and the user is
// told. At the start, before the file itself is opened.
void BringOutLeftCopies(WindowHandle owner);
