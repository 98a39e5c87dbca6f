#pragma once

#include "Platform/User/Windows.h"

#include <string>
#include <vector>

// The clipboard that all programs of the desktop share. Text is Windows-1252 with a NUL, pictures can be had in each of
// their three forms whichever was put there. Formats of the program's own reach other programs under their names.
constexpr uint32_t CF_TEXT = 1, CF_BITMAP = 2, CF_METAFILEPICT = 3, CF_DIB = 8, CF_HDROP = 15;
uint32_t RegisterClipboardFormatA(const char* name); // the same number for the same name

bool OpenClipboard(WindowHandle owner); // false while it is open
bool EmptyClipboard();                  // frees what was there
// The handle becomes the clipboard's: a GlobalHandle, or for CF_BITMAP a BitmapHandle.
void* SetClipboardData(uint32_t format, void* data);
// Stays the clipboard's; null when there is none.
void* GetClipboardData(uint32_t format);
bool IsClipboardFormatAvailable(uint32_t format);
bool CloseClipboard(); // other programs see the change from here on

// The blocks of CF_HDROP: the program's paths of the files.
std::vector<std::string> DroppedFiles(void* data);
