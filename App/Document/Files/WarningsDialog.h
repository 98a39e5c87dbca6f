#pragma once

class FileSpec;

// When the program, or the machine, ended while the file was written in place: adds where its old content is now.
bool WarnOfOldFile(const FileSpec& file);
// Shows the warnings that the last reading has collected, if there are any, and clears them.
void ReportReadingWarnings();
