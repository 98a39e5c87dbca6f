#pragma once

#include "Platform/Kernel/FourCC.h"

// The three variants of the program's documents, from the oldest.
constexpr FourCharCode kFileTypeZV3D = FourCC("ZV3D");
constexpr FourCharCode kFileTypeZV3E = FourCC("ZV3E");
constexpr FourCharCode kFileTypeZV3F = FourCC("ZV3F");

constexpr FourCharCode kFileTypeText = FourCC("TEXT"); // artwork as an LM file
constexpr FourCharCode kFileTypeEps = FourCC("EPSF");
constexpr FourCharCode kFileTypeBitmap = FourCC("BMP ");
constexpr FourCharCode kFileType3DMF = FourCC("3DMF");
