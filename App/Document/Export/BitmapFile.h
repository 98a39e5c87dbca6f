#pragma once

#include <iosfwd>

class RasterArt;

// A BMP file of 24 bits from a picture of 32, with its resolution. False when the stream has failed.
bool WriteBitmapFile(std::ostream& stream, const RasterArt& picture);
