#include "App/Framework/Drawing/GraphicsLibrary.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/IO/FileFixtures.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

// The program's own ports, on the pixels of 1 and of 8 bits that previews have.
TEST(EpsPreviewOnPorts, BlackIsInkAndTheRestStaysWhite)
{
    StartGraphicsLibrary();
    Drawing2D drawing;
    drawing.Add(NewSquare(0, 0, 32), drawing.attributes.AddForColor(ColorValue::Gray(0)));
    drawing.Add(NewSquare(32, 0, 32), drawing.attributes.AddForColor(ColorValue()));
    const auto tiffOf = [&drawing](PreviewKind kind) {
        const std::string file = drawing.Write(kWriteLM6, kind);
        return file.substr(file.find("%%EOF"));
    };
    const std::string bitRow = "\xFD\xFF\xFD\x00"s;   // four bytes of ink and four without
    const std::string colorRow = "\xE1\xF8\xE1\xFF"s; // 32 times the cube's black, and its white
    EXPECT_NE(tiffOf(kBitmapPreview).find(bitRow + bitRow), std::string::npos);
    EXPECT_NE(tiffOf(kColorPreview).find(colorRow + colorRow), std::string::npos);
    EXPECT_NE(tiffOf(kColorPreview).find(bitRow + bitRow), std::string::npos);
    StopGraphicsLibrary();
}
