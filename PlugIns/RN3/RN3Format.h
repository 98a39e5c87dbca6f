#pragma once

#include "PlugIns/Common/FormatShell/FormatErrors.h"

// An RN3 file is big-endian. It has a header; three sections, each behind its length (a palette, resources, layers);
// the compression; for packed rows a table of their byte counts; and the rows, plane after plane.

constexpr uint32_t kRN3Signature = FourCC("8BRN");
constexpr uint16_t kRN3Version = 1;
constexpr int kRN3HeaderSize = 26, kRN3ReservedSize = 6;
constexpr int kRN3CountSize = 2; // of an entry of the table

enum RN3ColorMode : uint16_t { kRN3Bitmap, kRN3Gray, kRN3Indexed, kRN3RGB, kRN3CMYK, kRN3LastKnownMode = 9 };
enum RN3Compression : uint16_t { kRN3Raw, kRN3Packed };

constexpr uint32_t kRN3ResourceType = FourCC("8BRM");
constexpr uint16_t kRN3ResolutionId = 1005;
constexpr int kRN3ResolutionSize = 16;

constexpr KVErr kRN3OutOfMemory = -108;
