/*
 * Builds the small files that the import, clipboard-like and printing checks feed to the program,
 * and gives their fixture its steps and queries. Artwork is put together as text and bitmaps as
 * raw bytes in memory. PixelsOf turns a picture back into text, which can be compared with
 * kTwoByTwo.
 */
#include "Tests/App/Document/Placing/SampleFiles.h"

#include "App/Art/Paint/CCDict.h"
#include "App/Art/Picture/RasterData.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/Scene/Objects/ArtGObject.h"

constexpr char kSquare[] = "0 0 m 0 100 L 100 100 L 100 0 L 0 0 L f\n%%EOF\n";

std::string SeaSquare(const std::string& cyan)
{
    // The colour is declared in the header and then chosen with the same values for the fill that
    // follows.
    return "%!PS-Zentu-3.0\n%%CMYKCustomColor: " + cyan + " 0 0.5 0 (Sea)\n%%EndSetup\n" + cyan +
           " 0 0.5 0 (Sea) 0 x\n" + kSquare;
}

std::string PatternedSquare()
{
    // The tile is 50 points wide and high, with a triangle that stays 5 points off its edges. The
    // setup defines the pattern before the fill names it.
    return std::string("%!PS-Zentu-3.0\n%%BeginSetup\n%LM3_BeginPattern: (Teeth)\n(Teeth) 0 0 50 50 [\n"
                       "(0 1 0 0 k 5 5 m 5 45 L 45 45 L 5 5 L f) &\n] E\n%LM3_EndPattern\n%%EndSetup\n"
                       "(Teeth) 0 0 1 1 0 0 0 0 0 [1 0 0 1 0 0] p\n") +
           kSquare;
}

template<class Record>
static std::string BytesOfRecord(const Record& record)
{
    return {reinterpret_cast<const char*>(&record), sizeof record};
}

std::string PackedDib(const BITMAPINFOHEADER& header, const std::string& colorsAndRows)
{
    return BytesOfRecord(header) + colorsAndRows;
}

std::string TwoByTwoDib()
{
    // Rows go from the bottom up, with blue first in a pixel: blue and white, then red and green.
    // Two pixels take 6 bytes, and 2 more fill the row up to a multiple of 4. The explicit 16
    // keeps the zeros.
    return PackedDib({.width = 2, .height = 2, .bitsPerPixel = 24},
                     {"\xff\0\0\xff\xff\xff\0\0\0\0\xff\0\xff\0\0\0", 16});
}

std::string BitmapFileOf(const std::string& packedDib, uint32_t colorBytes)
{
    // With "BM" in front these three numbers complete the 14 bytes of the file header: file size,
    // reserved, and start of the pixels. That start is 14 + 40 = 54, moved on by a colour table if
    // there is one.
    const uint32_t head[] = {static_cast<uint32_t>(14 + packedDib.size()), 0, 54 + colorBytes};
    return "BM" + BytesOfRecord(head) + packedDib;
}

std::string PixelsOf(const RasterArt* picture)
{
    if (!picture)
        return "none";
    std::string text;
    const RasterData& raster = *picture->raster;
    for (int32_t y = 0; y < raster.Height(); ++y) {
        for (int32_t x = 0; x < raster.Width(); ++x) {
            // A pixel takes four bytes, of which the first is not part of the colour.
            const uint8_t* const pixel = raster.pixels + y * raster.rowBytes + x * 4;
            char digits[7];
            std::snprintf(digits, sizeof digits, "%02x%02x%02x", pixel[1], pixel[2], pixel[3]);
            text += (x ? " " : y ? " / " : "") + std::string(digits);
        }
    }
    return text;
}

void TransferFixture::Place(const std::string& content, const std::string& name)
{
    folder.Write(name, content);
    AnswerFileDialog(name, app->fileFormatRegistry->Formats(FileFormatRegistry::kImportable).size() + 1);
    Choose(kMenuImport);
}

DocumentWindow& TransferFixture::NewDocument()
{
    Choose(kMenuNew);
    Doc().ApplyCameraSettings(DocumentWindow::kParallelLens, {0, 0}, 0);
    ChooseViewType(kViewNameWireframe);
    return Doc();
}

const ArtList& TransferFixture::ArtOf(int object)
{
    // The object must be an ArtGObject, which is not checked here; PictureOf looks at the type
    // before it calls this.
    return *static_cast<ArtGObject&>(Object(object)).GetEffectiveArt();
}

const RasterArt* TransferFixture::PictureOf(int object)
{
    if (object >= ObjectCount() || Object(object).GetType() != kTypeArtGObject)
        return nullptr;
    const Art* const art = ArtOf(object)[0];
    return art->GetType() == kTypeRasterArt ? static_cast<const RasterArt*>(art) : nullptr;
}

float TransferFixture::CyanOfSea()
{
    for (const ColorValue* color : Doc().GetColorDictionary()->entries)
        if (std::string(color->GetName()) == "Sea")
            return color->c;
    return -1;
}

void TransferFixture::Paint(int object, const ColorValue& fill)
{
    PaintAttributeTable& table = *Doc().scene->attributeTable;
    // Changes the table and the object directly, without a command, so there is nothing to undo.
    Object(object).SetAttrIndex(&table, table.AddForColor(fill), false);
}

ColorValue TransferFixture::FillOf(int object)
{
    IntList indexes;
    Object(object).CollectAttrIndexes(indexes, false);
    // Only the first attribute counts, and the object must have one.
    return (*Doc().scene->attributeTable)[indexes[0]].fillColor;
}
