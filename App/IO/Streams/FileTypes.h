#pragma once

#include "App/System/FourCharCode.h"

// The three variants of the program's documents, from the oldest.
constexpr FourCharCode kFileTypeZV3D = CodeOf("ZV3D");
constexpr FourCharCode kFileTypeZV3E = CodeOf("ZV3E");
constexpr FourCharCode kFileTypeZV3F = CodeOf("ZV3F");

constexpr FourCharCode kFileTypeText = CodeOf("TEXT"); // artwork as an LM file
constexpr FourCharCode kFileTypeEps = CodeOf("EPSF");
constexpr FourCharCode kFileTypeBitmap = CodeOf("BMP ");
constexpr FourCharCode kFileType3DMF = CodeOf("3DMF");
