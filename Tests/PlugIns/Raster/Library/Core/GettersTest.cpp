/*
 * Tests how parameter text is split into words and turned into typed values. The getters take
 * partial or malformed lists and fill the gaps, and NiGetValue writes the result to raw storage,
 * whose bounds are tested too.
 */
#include "PlugIns/Raster/Library/Core/Getters.h"
#include "PlugIns/Raster/Library/Core/Words.h"

#include <gtest/gtest.h>

namespace {

TEST(NiWords, QuotesKeepBlanks)
{
    const std::pair<std::string, std::string> cases[] = {
        {" phong\tks=1  kd=2 ", "phong|ks=1|kd=2|"},
        {"name=\"a b\" x", "name=\"a b\"|x|"},
        {"\"a b\"c d", "a b|c|d|"},
        {"\"open end", "open end|"},
        {"a=\"open end", "a=\"open end|"},
        {"\xE4 \xFF", "\xE4|\xFF|"},
        {" ", ""},
    };
    // The text is copied because NiSplitWords takes a pointer to writable characters. A quote that
    // opens a word is dropped, one within a word stays, and both protect blanks.
    for (auto [text, expected] : cases) {
        const NiWords words = NiSplitWords(text.data());
        std::string joined;
        for (const char* word : words.All())
            joined += word + std::string("|");
        EXPECT_EQ(joined, expected);
    }
    std::string forty;
    for (int i = 0; i < 40; ++i)
        forty += "w ";
    EXPECT_EQ(NiSplitWords(forty.data()).count, 32);
    EXPECT_EQ(NiNameCompare("Map.TGA", "map.tga"), 0);
    // 1 means that the names differ.
    EXPECT_EQ(NiNameCompare("map", "maps"), 1);
}

TEST(NiGetters, WhatIsMissingTakesTheDefaultOfItsType)
{
    EXPECT_EQ(NiGetColor(".5"), (NiColor{0.5f, 1, 1, 1}));
    EXPECT_EQ(NiGetFloat3("+1e1,x,-3junk"), (NiVector{10, 0, -3}));
    EXPECT_EQ(NiGetColorPair("1,0,0"), (NiColorSample{{1, 0, 0, 1}, {1, 0, 0, 1}}));
    // The fifth number starts the filter, whose gaps become 1. Without it the filter repeats the
    // color.
    EXPECT_EQ(NiGetColorPair("1,0,0,0,0").filter, (NiColor{0, 1, 1, 1}));
    EXPECT_EQ(NiGetColorFixed(""), (std::array<int16_t, 4>{1024, 1024, 1024, 1024}));
    // Half of 255 is cut to 127, and missing bytes are 0 here.
    EXPECT_EQ(NiGetColorBytes("1,0.5"), (std::array<uint8_t, 4>{255, 127, 0, 0}));
    EXPECT_EQ(NiGetFixed("1.5"), 98304);
    EXPECT_EQ(NiGetInt2("2.9,-4"), (std::array{2, -4}));
}

TEST(NiGetters, FillExactlyTheStorageOfTheirType)
{
    // The extra element shows a write past the batch, as the count would be one too high.
    std::array<float, kNiBatch + 1> samples = {};
    NiGetValue(PT_FLOAT_ARRAY, "0.25", samples.data());
    EXPECT_EQ(std::ranges::count(samples, 0.25f), kNiBatch);

    std::array<float, 9> matrix;
    NiGetValue(PT_MATRIX3, "2,3,x,5", matrix.data());
    // The numbers run down the columns: 3 lands at index 3 and 5 at index 1. The unreadable third
    // and all missing ones keep the identity's values.
    EXPECT_EQ(matrix, (std::array<float, 9>{2, 5, 0, 3, 1, 0, 0, 0, 1}));

    char text[8];
    // Seven characters and the terminator fit, so longer text is cut.
    for (const auto& [given, kept] : {std::pair{"\"a b\"", "a b"}, {"0123456789", "0123456"}, {"\"", ""}}) {
        NiGetValue(PT_STRING, given, text, sizeof text);
        EXPECT_STREQ(text, kept);
    }
    for (const auto& [type, size] : {std::pair{0, 0}, {4, 4}, {8, 12}, {12, 8}, {17, 0}, {25, 1}, {34, 32}, {40, 0}})
        EXPECT_EQ(NiParamTypeSize(NiParamType(type)), size_t(size)) << type;
}

} // namespace
