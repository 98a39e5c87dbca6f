#pragma once

#include "App/IO/Streams/FileTypes.h"

// What the clipboard store can hold.
constexpr FourCharCode kStoreArtwork = FourCC("LMCB"); // the text of an LM file; zeros may follow it
constexpr FourCharCode kStoreScene = FourCC("ZV3D");   // copies of objects; it never leaves the program
constexpr FourCharCode kStoreText = kFileTypeText;     // with a zero at its end
constexpr FourCharCode kStorePicture = FourCC("PICT");
constexpr FourCharCode kStoreBitmap = kFileTypeBitmap;
constexpr FourCharCode kStore3DMF = kFileType3DMF;

// The names under which other programs know the program's formats.
inline constexpr char kTagFormatName[] = "VertiscapeTag"; // says who has filled the system's clipboard
inline constexpr char kArtworkFormatName[] = "ZENTU LM3";
inline constexpr char k3DMFFormatName[] = "QuickDraw 3DMF";
inline constexpr char kNativeFormatName[] = "VERTISCAPE 3.0"; // of drags only
