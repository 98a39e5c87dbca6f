#pragma once

// By the number of its resource; 0 is the arrow. One that does not exist leaves the cursor as it is.
void SetCursorById(int id);

// In help mode: shows its cursor and answers true.
bool ShowHelpCursor();

// The cursor of long operations, which turns it by calling SpinBusyCursor often.
void BeginBusyCursor();
void SpinBusyCursor();
void EndBusyCursor(); // puts back the cursor of before
