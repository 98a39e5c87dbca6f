/*
 * Checks the clipboard from both sides: what the program puts there is looked at as other programs
 * see it, and what others offer is read back through the program's own calls. Texts change their
 * encoding and line ends on the way, pictures change between DIB, bitmap, metafile, PNG and BMP,
 * and the program's own formats keep their bytes. Most tests use the scripted screen of the
 * fixture; the last one uses a real window on a virtual display, with xclip as the other program.
 */
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/Kernel/GlobalMemory.h"
#include "Platform/Screen/WindowedScreen.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Platform/Shell/Exchange/ClipboardPictures.h"
#include "Tests/Platform/Screen/VirtualDisplay.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

#include <cstring>
#include <thread>

namespace {

// Two pixels, red and blue, the lower row green and white.
std::string SmallDib()
{
    const BITMAPINFOHEADER header = {.width = 2, .height = 2, .bitsPerPixel = 24};
    // The lower row comes first and the bytes of a pixel run blue, green, red. A row has 2 * 3 = 6
    // bytes and is filled up to 8, since rows end at a multiple of four.
    const uint8_t rows[] = {0, 255, 0, 255, 255, 255, 0, 0, 0, 0, 255, 255, 0, 0, 0, 0};
    std::string dib(reinterpret_cast<const char*>(&header), sizeof header);
    return dib.append(reinterpret_cast<const char*>(rows), sizeof rows);
}

class ClipboardTest : public WindowFixture {
protected:
    // A test may end with the clipboard open, by a failed ASSERT or at its last line, and the next
    // one has to be able to open it.
    ~ClipboardTest() override { CloseClipboard(); }

    static std::string Read(uint32_t format) { return BytesOf(static_cast<GlobalHandle>(GetClipboardData(format))); }
    std::string Offered(const std::string& type) { return screen.ClipboardData(type); }
};

} // namespace

TEST_F(ClipboardTest, WhatAnotherProgramOffersIsReadOnce)
{
    screen.OfferFromElsewhere({{kTextType, "first"}});
    OpenClipboard(nullptr);
    *static_cast<char*>(GlobalLock(static_cast<GlobalHandle>(GetClipboardData(CF_TEXT)))) = 'F';
    // The F written into the block is still there after closing and opening, so the offer was not
    // fetched again. The first round then makes a new offer, and the second round must see that
    // instead of the kept block.
    for (const char* expected : {"First", "second"}) {
        CloseClipboard();
        OpenClipboard(nullptr);
        EXPECT_STREQ(Read(CF_TEXT).c_str(), expected);
        screen.OfferFromElsewhere({{kTextType, "second"}});
    }
    CloseClipboard();
}

TEST_F(ClipboardTest, TextGoesToAndFromOtherPrograms)
{
    ASSERT_TRUE(OpenClipboard(nullptr));
    EXPECT_FALSE(OpenClipboard(nullptr));
    EmptyClipboard();
    // The literal is split because the e would otherwise be read as part of the number \xDF. The
    // length 18 takes in both zeros at the end, which must not reach other programs.
    SetClipboardData(CF_TEXT, BlockOf(std::string("Gr\xFC\xDF"
                                                  "e\r\nzwei\rdrei\0\0",
                                                  18)));
    CloseClipboard();
    EXPECT_EQ(Offered(kTextType), "Grüße\nzwei\ndrei");

    OpenClipboard(nullptr);
    // The program gets its own text back as it stored it, with the lone \r unchanged.
    EXPECT_EQ(Read(CF_TEXT).c_str(), std::string("Gr\xFC\xDF"
                                                 "e\r\nzwei\rdrei"));
    CloseClipboard();

    screen.OfferFromElsewhere({{kTextType, "Käse\nBrot\r\n€"}});
    OpenClipboard(nullptr);
    // Coming in, a lone \n becomes \r\n while an existing \r\n is not doubled, and the euro sign
    // becomes \x80. The 14 bytes include the closing zero.
    EXPECT_EQ(Read(CF_TEXT), std::string("K\xE4se\r\nBrot\r\n\x80\0", 14));
    EXPECT_EQ(GetClipboardData(CF_DIB), nullptr);
    CloseClipboard();
    EXPECT_EQ(GetClipboardData(CF_TEXT), nullptr); // it is not open
}

TEST_F(ClipboardTest, FormatsOfTheProgramsOwnKeepTheirNamesAndBytes)
{
    const uint32_t tag = RegisterClipboardFormatA("VertiscapeTag"), lm = RegisterClipboardFormatA("ZENTU LM3");
    EXPECT_NE(tag, lm);
    EXPECT_EQ(RegisterClipboardFormatA("VertiscapeTag"), tag);
    // Seven bytes with three zeros at the end, which would be lost if the data were treated as
    // text.
    const std::string bytes("%!PS\0\0\0", 7);

    OpenClipboard(nullptr);
    EmptyClipboard();
    SetClipboardData(tag, BlockOf("VertiscapeTag"));
    SetClipboardData(lm, BlockOf("older"));
    // The same format once more, without emptying in between: the later data replaces the earlier.
    SetClipboardData(lm, BlockOf(bytes));
    CloseClipboard();
    EXPECT_EQ(Offered("ZENTU LM3"), bytes);

    OpenClipboard(nullptr);
    EXPECT_EQ(Read(tag), "VertiscapeTag");
    CloseClipboard();
    screen.OfferFromElsewhere({{"ZENTU LM3", bytes}});
    OpenClipboard(nullptr);
    EXPECT_EQ(GetClipboardData(tag), nullptr); // the program sees that somebody else has the clipboard now
    EXPECT_EQ(Read(lm), bytes);
}

TEST_F(ClipboardTest, PicturesGoBothWaysInEveryForm)
{
    const std::string dib = SmallDib();
    const DeviceContext recorder = CreateMetaFileA();
    SetWindowExtEx(recorder, 2, 2, nullptr);
    StretchDIBits(recorder, 0, 0, 2, 2, 0, 0, 2, 2, dib.data() + 40,
                  reinterpret_cast<const BITMAPINFOHEADER*>(dib.data()), DIB_RGB_COLORS, SRCCOPY);
    // The size is in hundredths of a millimetre: two pixels at 96 to the inch are 2 * 2540 / 96 =
    // 52.9, so 53.
    const METAFILEPICT picture = {MM_ANISOTROPIC, 53, 53, CloseMetaFile(recorder)};
    const struct {
        const char* what;
        uint32_t format;
        void* data;
    } cases[] = {
        {"dib", CF_DIB, BlockOf(dib)},
        {"bitmap", CF_BITMAP, BitmapOfDib(dib)},
        {"metafile", CF_METAFILEPICT, BlockOf({reinterpret_cast<const char*>(&picture), sizeof picture})},
    };
    // Whichever form is put in, the same bytes must come out as DIB, PNG and BMP. The handles
    // belong to the clipboard once they are set, so they are not freed here.
    for (const auto& c : cases) {
        OpenClipboard(nullptr);
        EmptyClipboard();
        SetClipboardData(c.format, c.data);
        EXPECT_EQ(Read(CF_DIB), dib) << c.what;
        CloseClipboard();
        EXPECT_EQ(DibOfPng(Offered("image/png")), dib) << c.what;
        EXPECT_EQ(DibOfBmp(Offered("image/bmp")), dib) << c.what;
    }

    for (const char* type : {"image/png", "image/bmp"}) {
        screen.OfferFromElsewhere({{type, Offered(type)}});
        OpenClipboard(nullptr);
        EXPECT_EQ(Read(CF_DIB), dib) << type;
        EXPECT_EQ(DibOfBitmap(static_cast<BitmapHandle>(GetClipboardData(CF_BITMAP))), dib) << type;
        EXPECT_EQ(GetClipboardData(CF_METAFILEPICT), nullptr); // would lose the exact size
        CloseClipboard();
        // Puts the picture back as the program's own, because the next round takes its bytes from
        // what the program offers.
        OpenClipboard(nullptr);
        EmptyClipboard();
        SetClipboardData(CF_DIB, BlockOf(dib));
        CloseClipboard();
    }
}

TEST_F(ClipboardTest, PicturesKeepTheirResolution)
{
    constexpr int32_t kPerMetre = 11811; // 300 to the inch
    std::string dib = SmallDib();
    // Writes both resolutions straight into the bytes of the header, as the DIB is kept in a
    // string.
    for (const size_t place :
         {offsetof(BITMAPINFOHEADER, pixelsPerMetreX), offsetof(BITMAPINFOHEADER, pixelsPerMetreY)})
        std::memcpy(&dib[place], &kPerMetre, sizeof kPerMetre);
    EXPECT_EQ(DibOfPng(PngOfDib(dib)), dib);
    EXPECT_EQ(DibOfBmp(BmpOfDib(dib)), dib);
}

TEST_F(ClipboardTest, DamagedPicturesAreNone)
{
    const std::string dib = SmallDib(), bmp = BmpOfDib(dib), png = PngOfDib(dib);
    // Tries each length short of the whole file, so the cut falls once at every place in the
    // headers and the pixels.
    for (size_t size = 0; size < bmp.size(); ++size)
        EXPECT_EQ(DibOfBmp(bmp.substr(0, size)), "") << size;
    EXPECT_EQ(DibOfPng(png.substr(0, png.size() / 2)), "");
    // 50 bytes hold the header of 40 but only 10 of the 16 bytes of pixels.
    EXPECT_EQ(PngOfDib(dib.substr(0, 50)), "");
    std::string farPixels = bmp;
    // The four bytes at 10 say where the pixels of a BMP begin. This largest value lies far
    // outside the file, and adding a size to it would overflow 32 bits.
    farPixels.replace(10, 4, "\xFF\xFF\xFF\xFF");
    EXPECT_EQ(DibOfBmp(farPixels), "");
}

TEST_F(ClipboardTest, ADamagedPictureDoesNotHideTheSoundOneBesideIt)
{
    std::string png = PngOfDib(SmallDib());
    // Past the four letters of the name and two more bytes, this hits the compressed pixels, so
    // the damage shows only once they are unpacked.
    png[png.find("IDAT") + 6] ^= 0x55; // its header is sound
    screen.OfferFromElsewhere({{"image/png", png}, {"image/bmp", BmpOfDib(SmallDib())}});
    OpenClipboard(nullptr);
    EXPECT_EQ(Read(CF_DIB), SmallDib());
    CloseClipboard();
}

TEST(ClipboardOfTheDesktop, IsSharedWithOtherPrograms)
{
    setenv("LC_ALL", "C.UTF-8", 1);
    const VirtualDisplay display;
    if (!display.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    std::string problem;
    std::unique_ptr<WindowedScreen> screen = WindowedScreen::Open(&problem);
    ASSERT_TRUE(screen) << problem;
    // From here on the clipboard calls go to the real window.
    SetScreen(screen.get());

    const uint32_t lm = RegisterClipboardFormatA("ZENTU LM3");
    OpenClipboard(nullptr);
    EmptyClipboard();
    SetClipboardData(CF_TEXT, BlockOf(std::string("Gr\xFC\xDF"
                                                  "e\0",
                                                  6)));
    SetClipboardData(lm, BlockOf("%!PS"));
    SetClipboardData(CF_DIB, BlockOf(SmallDib()));
    CloseClipboard();
    EXPECT_EQ(OutputOf("xclip -selection clipboard -o"), "Grüße");
    EXPECT_EQ(OutputOf("xclip -selection clipboard -o -t 'ZENTU LM3'"), "%!PS");
    EXPECT_EQ(DibOfPng(OutputOf("xclip -selection clipboard -o -t image/png")), SmallDib());

    const uint32_t number = screen->ClipboardNumber();
    std::system("printf 'from elsewhere' | xclip -selection clipboard -i >/dev/null 2>&1");
    for (int i = 0; i < 200 && screen->ClipboardNumber() == number; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    OpenClipboard(nullptr);
    EXPECT_EQ(GetClipboardData(lm), nullptr);
    // Fourteen letters and the closing zero that CF_TEXT has to end with.
    EXPECT_EQ(BytesOf(static_cast<GlobalHandle>(GetClipboardData(CF_TEXT))), std::string("from elsewhere\0", 15));
    CloseClipboard();
    // Taken back before the screen is destroyed at the end of the scope, so that no pointer to it
    // is left behind.
    SetScreen(nullptr);
}
