#pragma once

#include <string>
#include <vector>

class TextFont;

// What is wrong with a file but does not stop its reading is collected as lines of text, which are shown together
// afterwards. One file is read at a time.

void ClearReadingWarnings();
void AddReadingWarning(const char* line);
void ReportMissingFont(const char* fontName, const TextFont& substitute); // once for each name until they are cleared

// For whoever shows them; they are cleared.
std::vector<std::string> TakeReadingWarnings();
