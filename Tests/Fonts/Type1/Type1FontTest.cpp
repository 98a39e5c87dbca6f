/*
 * Writes small Type 1 fonts to a temporary folder and opens them, to check that names, styles and
 * widths come out whatever the packing. A font is a clear part followed by an encrypted one, in
 * plain binary, in hexadecimal or cut into segments. Each result is one line of text that the
 * tests compare, or "none" if no face could be opened.
 */
#include "Tests/Fonts/TestFonts.h"
#include "Tests/Fonts/Type1/TinyType1Font.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {

const std::string kEntries = "/FontType 1 def /FontName/Tiny-Bold def /FontMatrix[.001 0 0 .001 0 0]def\n"
                             "/FontBBox{-10 -200 500 800}def /FamilyName(Tiny)def /FullName (Tiny Bold) def\n";

std::string ClearPart(const std::string& entries)
{
    return "%!PS\n" + entries + "currentfile eexec\n";
}

// With one glyph, 321 units wide.
std::string EncryptedPart(const char* glyph = "A")
{
    std::string cipher;
    uint16_t key = 55665;
    // The four spaces fill the place of the leading bytes that a reader drops after decryption.
    // The first becomes F9, which is no hexadecimal digit, so the data can be told from
    // hexadecimal text.
    for (const char plain : "    " + PrivatePartOf({{".notdef", "0 1 hsbw endchar"}, {glyph, "0 321 hsbw endchar"}})) {
        cipher += char(plain ^ key >> 8);
        // The cast keeps bytes from 128 up positive, and the unsigned factor keeps the product,
        // which can pass 3 billion, from overflowing an int.
        key = uint16_t((uint8_t(cipher.back()) + key) * 52845u + 22719u);
    }
    return cipher;
}

std::string InHex(const std::string& bytes)
{
    std::string text;
    for (const uint8_t byte : bytes)
        text += {"0123456789abcdef"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
    return text.insert(64, "\r\n");
}

std::string Segment(char kind, const std::string& bytes)
{
    // The length is little-endian with only its two lower bytes filled, so a segment holds at most
    // 65535 bytes.
    return std::string{'\x80', kind, char(bytes.size()), char(bytes.size() >> 8), 0, 0} + bytes;
}

// Its names, and how wide the glyph of the code 65 is.
std::string Described(const std::string& file)
{
    const TemporaryFolder folder;
    folder.Write("font", file);
    const auto font = OpenFace(folder.Real("font"));
    if (!font)
        return "none";
    const long width = std::lround(1000 * font->OutlineOf(GlyphOfCode(*font, 'A')).advance);
    return font->postScriptName + ',' + font->family + ',' + font->style + ',' + std::to_string(width);
}

TEST(Type1Font, IsReadInEveryFormThatSuchFilesHave)
{
    const std::string clear = ClearPart(kEntries), cipher = EncryptedPart();
    // Names FontName and FontType without defining them; the real entries come after it.
    const std::string lookForItself = "FontDirectory/Tiny-Bold known{/Tiny-Bold findfont dup/FontName known{dup\n"
                                      "/UniqueID get 5 eq exch/FontType get 1 eq and}{pop false}ifelse}if\n";
    // The cut after nine bytes falls inside the encrypted data, so decryption must carry its key
    // over into the next segment.
    const struct {
        const char* what;
        std::string file;
    } cases[] = {
        {"binary", clear + cipher},
        {"hexadecimal", clear + InHex(cipher)},
        {"in segments", Segment(1, clear) + Segment(2, cipher.substr(0, 9)) + Segment(2, cipher.substr(9)) + "\x80\3"},
        {"it first looks for itself in the printer", ClearPart(lookForItself + kEntries) + cipher},
        {"a longer key comes first", ClearPart("/FontNameSuffix /X def " + kEntries) + cipher},
        {"symbols", ClearPart(kEntries + "/Encoding 256 array dup 65/star put def ") + EncryptedPart("star")},
        {"characters by their numbers", clear + EncryptedPart("uni0041")},
        {"octal codes", ClearPart(kEntries + "/Encoding 256 array dup 8#101 /star put def ") + EncryptedPart("star")},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Described(c.file), "Tiny-Bold,Tiny,Bold,321") << c.what;
}

TEST(Type1Font, DesignsOfOneFamilyAndWeightHaveStylesOfTheirOwn)
{
    const auto named = [](const std::string& full) {
        // These entries come before kEntries, which has a FullName of its own, so the first
        // definition has to win. TYSS10 names neither family nor weight and is added to the style;
        // a full name with both adds nothing.
        return Described(ClearPart("/FullName (" + full + ") def /Weight (Medium) def " + kEntries) + EncryptedPart());
    };
    EXPECT_EQ(named("TYSS10"), "Tiny-Bold,Tiny,Medium TYSS10,321");
    EXPECT_EQ(named("Our Tiny Medium"), "Tiny-Bold,Tiny,Medium,321");
}

TEST(Type1Font, ItsNameTellsTheStyleWhereNothingElseDoes)
{
    // Leaves out FontName and FontType, which stand before FontMatrix, and puts only FontType
    // back, so the name from the loop is the only one.
    const std::string kOtherEntries = kEntries.substr(kEntries.find("/FontMatrix")) + "/FontType 1 def ";
    for (const auto& [name, style] :
         {std::pair("Tiny-BoldIt", "Bold It"), {"Tiny-ExtraLight", "Extra Light"}, {"Tiny", ""}})
        EXPECT_EQ(
            Described(ClearPart("/FullName (Tiny) def /FontName /" + std::string(name) + " def " + kOtherEntries) +
                      EncryptedPart()),
            std::string(name) + ",Tiny," + style + ",321");
}

TEST(Type1Font, OtherKindsArePassedOver)
{
    // Each entry goes before kEntries, so FontType 3 and the zero matrix are met ahead of the
    // usable values.
    for (const char* entry : {"/FontType 3 def ", "/BlendAxisTypes [/Weight] def ", "/FontMatrix [0 0 0 0 0 0] def "})
        EXPECT_EQ(Described(ClearPart(entry + kEntries) + EncryptedPart()), "none") << entry;
}

} // namespace
