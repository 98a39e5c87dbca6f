#pragma once

// The files in the user's data folder by which the desktop knows the program, its documents and their icons.

bool IsDesktopEntryCurrent();
void WriteDesktopEntry(); // only the files that differ
void RemoveDesktopEntry();
