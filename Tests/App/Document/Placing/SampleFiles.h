#pragma once

#include "App/Art/Picture/RasterArt.h"
#include "App/Document/Clipboard/GlobalBlocks.h"
#include "Platform/Gdi/Pictures/Bitmaps.h"
#include "Tests/App/Document/DocumentFixture.h"

// A square of 100 points in the custom colour "Sea", which has that much cyan.
std::string SeaSquare(const std::string& cyan = "1");
// A square filled with a pattern of magenta triangles.
std::string PatternedSquare();

std::string PackedDib(const BITMAPINFOHEADER& header, const std::string& colorsAndRows);
std::string TwoByTwoDib(); // red and green above blue and white
std::string BitmapFileOf(const std::string& packedDib, uint32_t colorBytes = 0);

// "ff0000 00ff00 / 0000ff ffffff": the rows from the top; "none" for null.
std::string PixelsOf(const RasterArt* picture);
constexpr char kTwoByTwo[] = "ff0000 00ff00 / 0000ff ffffff";

class TransferFixture : public DocumentFixture {
public:
    void Place(const std::string& content, const std::string& name = "art.lm"); // with the entry for all formats
    DocumentWindow& NewDocument();

    const ArtList& ArtOf(int object); // as it came
    const RasterArt* PictureOf(int object);
    ColorValue FillOf(const Art& art) { return (*Doc().scene->attributeTable)[art.GetAttrIndex()].fillColor; }
    int AttributeCount() { return Doc().scene->attributeTable->Count(); }
    float CyanOfSea(); // among the document's custom colours; -1 when it is not
    void Paint(int object, const ColorValue& fill);
    ColorValue FillOf(int object);
};
