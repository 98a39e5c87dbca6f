#pragma once

#include <iosfwd>

class RasterArt;

// A BMP file of 24 bits from a picture of 32, with its resolution. Answers a FailureCode: the disk may be full, or the
// user may have cancelled.
int WriteBitmapFile(std::ostream& stream, const RasterArt& picture);
