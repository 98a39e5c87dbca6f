#pragma once

#include "Platform/Gdi/Metafiles.h"
#include "Platform/Gdi/Pictures/Bitmaps.h"

#include <string>
#include <string_view>

// Pictures on their way between the program and the desktop's other programs. In the middle stands a packed DIB: a
// bitmap header, colours where there are any, and the rows. What is made here has 24 bits a pixel. Empty and null where
// there is no picture.
std::string DibOfBitmap(BitmapHandle bitmap);
std::string DibOfMetafile(const METAFILEPICT& picture);
std::string DibOfPng(std::string_view file);
std::string DibOfBmp(std::string_view file);

std::string PngOfDib(std::string_view dib);
std::string BmpOfDib(std::string_view dib);
BitmapHandle BitmapOfDib(std::string_view dib);
