#pragma once

#include "Platform/User/Windows/Windows.h"

// The clipboard that all programs of the desktop share. Text is Windows-1252 with CR LF and a NUL at its end. CF_DIB
// and CF_BITMAP can be had of every picture, a metafile only where one was put. Formats of the program's own reach
// other programs under their names.
constexpr uint32_t CF_TEXT = 1, CF_BITMAP = 2, CF_METAFILEPICT = 3, CF_DIB = 8, CF_HDROP = 15;
uint32_t RegisterClipboardFormatA(const char* name); // the same number for the same name
uint32_t GetClipboardSequenceNumber();               // changes whenever anybody has put something there
bool IsClipboardFormatAvailable(uint32_t format);    // whether it is open or not; fetches nothing
bool IsClipboardSilent();                            // its owner takes its time, perhaps even to say what it has

// Everything below fails while it is not open. False while it is open already.
bool OpenClipboard(WindowHandle owner);
bool EmptyClipboard(); // frees what was there
// The handle becomes the clipboard's: a GlobalHandle, or for CF_BITMAP a BitmapHandle. Null, and it stays the
// caller's, when it is refused.
void* SetClipboardData(uint32_t format, void* data);
// Stays the clipboard's, until it is closed; null when there is none. Waits for a slow program as long as something
// comes, and until Esc is pressed; then there is nothing more until it is opened again, and the last error is ETIMEDOUT
// or ECANCELED.
void* GetClipboardData(uint32_t format);
bool CloseClipboard(); // other programs see the change from here on
