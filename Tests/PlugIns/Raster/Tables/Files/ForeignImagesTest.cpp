/*
 * Exchanges TGA and BMP files with command-line tools in both directions, and builds rarer kinds
 * byte by byte. The fixture makes PPM input and file headers and runs the tools inside the test's
 * folder. Expected pixels are listed from the top row down, whereas these files normally start
 * with the bottom row, which is why several byte strings seem upside down. Files are also handed
 * to LoadMutants, including those that are refused.
 */
#include "PlugIns/Raster/Tables/TableOpen.h"
#include "Tests/PlugIns/Raster/Tables/TableBench.h"

// TGA and BMP files as Netpbm and GraphicsMagick write and read them, and by hand what these don't write.

namespace {

using namespace std::string_literals;
using enum NiDataType;

// Repeated as text in AsPpm's header, so both have to change together. With an odd width, BMP rows
// need padding.
constexpr NiExtent kExtent{37, 23};

struct ForeignImages : TableBench {
    static std::string AsPpm(const Pixels& pixels)
    {
        std::string ppm = "P6\n37 23\n255\n";
        for (const NiRGBA8 pixel : pixels)
            ppm += {char(pixel.r), char(pixel.g), char(pixel.b)};
        return ppm;
    }

    static Pixels Greyed(Pixels pixels)
    {
        for (NiRGBA8& pixel : pixels)
            pixel.g = pixel.b = pixel.r;
        return pixels;
    }

    void Run(const std::string& command) const
    {
        // Needs Netpbm and GraphicsMagick on the path. A failed ASSERT leaves Run but not the test
        // that called it.
        ASSERT_EQ(std::system(("cd '" + folder.Real("") + "' && (" + command + ") 2>/dev/null").c_str()), 0) << command;
    }

    static std::string TGAHeader(char type, char width, char height, char depth, char descriptor = 0)
    {
        // Width and height fill just their low bytes, so sizes end at 255.
        return {0, 0, type, 0, 0, 0, 0, 0, 0, 0, 0, 0, width, 0, height, 0, depth, descriptor};
    }

    // Its palette is red, green and blue.
    static std::string BMPHeader(char width, int height, char depth, char compression)
    {
        // The height takes four bytes so that it can be negative, meaning top row first. Pixels
        // start at 66: 54 bytes of header and three palette entries of four bytes, each blue,
        // green, red and zero.
        std::string header(54, '\0');
        header.replace(0, 2, "BM").replace(22, 4, reinterpret_cast<const char*>(&height), 4);
        header[10] = 66, header[14] = 40, header[18] = width, header[28] = depth, header[30] = compression;
        return header + "\0\0\xFF\0\0\xFF\0\0\xFF\0\0\0"s;
    }
};

TEST_F(ForeignImages, AreReadAsTheyWereWritten)
{
    // The colours are limited to what the palette can hold; with more, the tool would have to
    // refuse or change them.
    const struct {
        const char *command, *name;
        int colors;
        size_t offset; // of a byte that proves the kind of file
        char kind;
    } cases[] = {
        {"pamtotga -rgb -norle in.ppm >", "a.tga", 200, 2, 2},
        {"pamtotga -rgb in.ppm >", "a.tga", 200, 2, 10},
        {"pamtotga -cmap -norle in.ppm >", "a.tga", 200, 2, 1},
        {"pamtotga -cmap in.ppm >", "a.tga", 200, 2, 9},
        {"ppmtopgm in.ppm | pamtotga -mono -norle >", "grey.tga", 200, 2, 3},
        {"ppmtopgm in.ppm | pamtotga -mono >", "grey.tga", 200, 2, 11},
        {"gm convert in.ppm -matte -type TrueColorMatte ", "a.tga", 200, 16, 32},
        {"ppmtobmp -bpp 1 in.ppm >", "a.bmp", 2, 28, 1},
        {"ppmtobmp -bpp 4 in.ppm >", "a.bmp", 16, 28, 4},
        {"ppmtobmp -bpp 8 in.ppm >", "a.bmp", 200, 28, 8},
        {"ppmtobmp -bpp 24 in.ppm >", "a.bmp", 200, 28, 24},
        {"gm convert in.ppm -type Palette -compress RLE ", "a.bmp", 200, 30, 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.command);
        const Pixels colorful = Pattern(kExtent, false, c.colors);
        const Pixels pixels = c.name == "grey.tga"s ? Greyed(colorful) : colorful;
        folder.Write("in.ppm", AsPpm(pixels));
        Run(std::string(c.command) + c.name);
        // Tools choose some details themselves, so this proves that the intended kind was written
        // before its reading is judged.
        ASSERT_EQ(folder.Read(c.name).at(c.offset), c.kind);
        for (const NiDataType type : {RGBA8, RGB8, RGBA8Run})
            EXPECT_EQ(PixelsOf(Load(type, c.name).get()), pixels);
        LoadMutants(RGBA8, c.name);
    }
}

TEST_F(ForeignImages, ProgramsReadOurTGAFiles)
{
    for (const int depth : {8, 15, 16, 24, 32}) {
        for (const char* compress : {" compress=0", " compress=1"}) {
            const std::string options = "pixeldepth=" + std::to_string(depth) + compress;
            Pixels pixels = Pattern(kExtent, false);
            if (depth == 8)
                pixels = Greyed(pixels);
            else if (depth < 24) // programs widen five bits differently, but for these
                std::ranges::transform(pixels, pixels.begin(), [](NiRGBA8 pixel) {
                    // Takes a different bit from each channel and makes it 0 or 255, the values on
                    // which every way of widening agrees.
                    return NiRGBA8{uint8_t(pixel.r % 2 * 255), uint8_t(pixel.g % 4 / 2 * 255),
                                   uint8_t(pixel.b % 8 / 4 * 255), 255};
                });
            Save(Image(pixels, kExtent).get(), NiOrganisation::TGA, "a.tga", options.c_str());
            EXPECT_EQ(PixelsOf(Load(RGBA8, "a.tga").get()), pixels) << options;
            Run("tgatoppm a.tga | pamdepth 255 > out.ppm");
            EXPECT_EQ(folder.Read("out.ppm"), AsPpm(pixels)) << options;
        }
    }
}

TEST_F(ForeignImages, TGAPacketsEndAt128PixelsAndWithTheRow)
{
    Save(Image(Pixels(260, kRed), {130, 2}).get(), NiOrganisation::TGA, "a.tga", "compress=1 pixeldepth=24");
    // The top bit marks a run and the rest is its length less one: FF is 128 pixels and 81 the
    // other 2. The second row starts a packet of its own although its colour is the same.
    const std::string row = "\xFF\0\0\xFF\x81\0\0\xFF"s;
    EXPECT_EQ(folder.Read("a.tga"), TGAHeader(10, char(130), 2, 24) + row + row);

    const NiTableRef file = Make(RGBA8, {2, 2}, NiOrganisation::TGA, "b.tga", "compress=1");
    // The file begins with the bottom row, so the top left pixel isn't the first to be written.
    EXPECT_EQ(Write(file.get(), {0, 0}, Pixels(2)), TABLE_ERROR | SEQUENTIAL_WRITE_ONLY);
}

TEST_F(ForeignImages, OfRareKindsAreDecodedOrRefused)
{
    const std::string red = "\0\0\xFF"s, green = "\0\xFF\0"s, blue = "\xFF\0\0"s;
    // Two entries, from index 300 on.
    const std::string mapped = TGAHeader(1, 1, 1, 16).replace(1, 7, "\1\1\x2C\1\2\0\x20"s) + red + '\1' + blue + '\2';
    // In across rows, 82 is a run of three reds that fills the bottom row and enters the top one.
    // Five bits widen with ones below them, so 1 becomes 15 while 0 stays 0. In nibbles, a run of
    // 3 with 12 alternates colours 1, 2, 1, and a literal of five nibbles is padded to an even
    // number of bytes. A BMP that ends before all rows are filled is refused.
    const struct {
        const char* name;
        std::string bytes;
        Pixels pixels;
        NiStatus code = NI_OK;
    } cases[] = {
        {"top down.tga", TGAHeader(2, 1, 2, 24, 0x20) + red + blue, {kRed, kBlue}},
        {"right to left.tga", TGAHeader(2, 2, 1, 24, 0x10) + red + blue, {kBlue, kRed}},
        {"across rows.tga", TGAHeader(10, 2, 2, 24) + '\x82' + red + '\0' + green, {kRed, kGreen, kRed, kRed}},
        {"16 bits.tga", TGAHeader(2, 2, 1, 16) + "\xFF\x7F\1\0"s, {{255, 255, 255, 255}, {0, 0, 15, 255}}},
        {"8 bits.tga", TGAHeader(2, 1, 1, 8) + '\x3D', {{255, 191, 127, 255}}},
        {"wide index.tga", mapped + "\x2D\1", {{0, 0, 255, 2}}},
        {"below the map.tga", mapped + "\x2B\1", {}, BAD_FILE},
        {"behind the map.tga", mapped + "\x2E\1", {}, BAD_FILE},
        {"top down", BMPHeader(1, -2, 8, 0) + "\0\0\0\0\2\0\0\0"s, {kRed, kBlue}},
        {"nibbles",
         BMPHeader(8, 1, 4, 2) + "\3\x12\0\5\x01\x20\x10\0\0\1"s,
         {kGreen, kBlue, kGreen, kRed, kGreen, kBlue, kRed, kGreen}},
        {"literals", BMPHeader(4, 1, 8, 1) + "\0\3\2\1\0\0\1\2\0\0\0\1"s, {kBlue, kGreen, kRed, kBlue}},
        {"no line ends", BMPHeader(2, 2, 8, 1) + "\3\1\1\2\0\1"s, {kGreen, kBlue, kGreen, kGreen}},
        {"early end", BMPHeader(2, 2, 8, 1) + "\2\1\0\0\0\1"s, {}, BAD_FILE},
        {"delta", BMPHeader(2, 1, 8, 1) + "\0\2\1\0\1\1"s, {}, NOT_SUPPORTED},
        {"behind the palette", BMPHeader(1, 1, 8, 0) + "\3\0\0\0"s, {}, BAD_FILE},
        {"32 bits", BMPHeader(1, 1, 32, 0) + "\0\0\0\0"s, {}, FORMAT_NOT_SUPPORTED},
    };
    for (const auto& c : cases) {
        folder.Write(c.name, c.bytes);
        NiTableRef table;
        EXPECT_EQ(TryLoad(table, RGBA8, c.name), NiInCategory(c.code, TABLE_ERROR)) << c.name;
        if (c.code == NI_OK) {
            EXPECT_EQ(PixelsOf(table.get()), c.pixels) << c.name;
        }
        LoadMutants(RGBA8Run, c.name);
    }
}

TEST_F(ForeignImages, TGAPacketsAcrossRowsAreFoundAgain)
{
    folder.Write("a.tga", TGAHeader(11, 3, 30, 8) + "\xA7\1\xB1\2"); // 40 pixels and 50
    const NiTableRef file = Open(RGB8, "a.tga");
    // Jumps back and forth, so the reader has to find its place inside packets. The first one ends
    // after pixel 39, which is x = 0 of file row 13; x = 1 already belongs to the second.
    for (const auto& [x, fileRow, grey] : {std::array{0, 29, 2}, {0, 13, 1}, {1, 13, 2}, {2, 0, 1}, {0, 20, 2}})
        EXPECT_EQ(Read<NiRGB8>(file.get(), {x, 29 - fileRow}, 1).at(0).r, grey) << fileRow;
}

TEST_F(ForeignImages, BMPRunsAreOnlyReadAndOnlyInOrder)
{
    folder.Write("runs", BMPHeader(2, 2, 8, 1) + "\2\1\0\0\2\2\0\1"s);
    const NiTableRef file = Open(RGBA8, "runs");
    // The top row comes last in the file, so asking for it first breaks the order.
    Read<NiRGBA8>(file.get(), {0, 0}, 2, TABLE_ERROR | SEQUENTIAL_READ_ONLY);
    EXPECT_EQ(Write(file.get(), {}, Pixels(1)), TABLE_ERROR | NOT_SUPPORTED);
    // The copy can't satisfy both sides: the BMP gives its bottom row first and the run file wants
    // its top row first.
    EXPECT_EQ(NiTableCopy(file.get(), Make(RGBA8, {2, 2}, NiOrganisation::RunFile, "own").get()),
              TABLE_ERROR | SEQUENTIAL_WRITE_ONLY);
}

} // namespace
