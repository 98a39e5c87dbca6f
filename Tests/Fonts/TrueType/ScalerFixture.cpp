/*
 * Builds TrueType files in memory and opens them in a scaler that counts its table fetches. Words
 * and Assemble make the bytes, the two glyph builders wrap them into outlines, and TinyFont::File
 * adds the required tables and the directory. ScalerFixture keeps the file, serves tables from it
 * through callbacks and sets 16 pixels, so a test need only call Fit and read Points.
 */
#include "Tests/Fonts/TrueType/ScalerFixture.h"

#include "Fonts/FontBytes.h"

#include <gtest/gtest.h>

// Keeps the low 16 bits of each number, so -2 becomes FF FE.
std::string Words(const std::vector<int>& words)
{
    std::string bytes;
    for (const int word : words)
        bytes += {char(word >> 8), char(word)};
    return bytes;
}

std::string Assemble(const std::vector<Code>& program)
{
    std::string bytes;
    for (const Code& code : program)
        bytes += code.bytes;
    return bytes;
}

// Coordinates are stored as steps from the point before, also across contours: the y values 0,
// 200, 0 become 0, 200, -200. The flag byte 1 marks a point on the curve and leaves both steps as
// full words.
std::string SimpleGlyphData(const std::vector<Polygon>& contours, const std::vector<Code>& program)
{
    std::vector<int> ends, xs, ys;
    ScalerVector pen;
    for (const Polygon& contour : contours) {
        for (const ScalerVector& point : contour) {
            xs.push_back(point.x - pen.x);
            ys.push_back(point.y - pen.y);
            pen = point;
        }
        ends.push_back(int(xs.size()) - 1);
    }
    const std::string instructions = Assemble(program), allOnCurve(xs.size(), 1);
    return Words({int(contours.size()), 0, 0, 0, 0}) + Words(ends) + Words({int(instructions.size())}) + instructions +
           allOnCurve + Words(xs) + Words(ys);
}

std::string CompositeGlyphData(const std::vector<int>& words)
{
    return Words({-1, 0, 0, 0, 0}) + Words(words);
}

std::string TinyFont::File() const
{
    // The map keeps the tags sorted, as the directory needs them. The first offset of "loca" is 0,
    // and each glyph adds the offset of its end.
    std::map<std::string, std::string> all = {{"loca", Words({0, 0})}, {"name", Words({0, 0, 6})}};
    const int count = int(glyphs.size());
    for (int glyph = 0; glyph < count; ++glyph) {
        all["glyf"] += glyphs[glyph];
        all["loca"] += Words({0, int(all["glyf"].size())});
        all["hmtx"] += Words({500 + 100 * glyph, 0});
    }
    all["head"] = Words({1, 0, 0, 0, 0, 0, 0x5F0F, 0x3CF5, 0, 1024}) + std::string(30, 0) + Words({1, 0});
    all["hhea"] = std::string(34, 0) + Words({count});
    all["maxp"] = Words({1, 0, count, 20, 4, 40, 8, 2, 4, 2, 4, 1, 16, 0, 0, 0});
    // Last, so that a test's table replaces the one built above.
    for (const auto& [tag, bytes] : tables)
        all[tag] = bytes;

    std::string directory = Words({1, 0, int(all.size()), 0, 0, 0}), data;
    for (const auto& [tag, bytes] : all) {
        // Offsets count from the start of the file: 12 bytes of header and 16 for each table come
        // first, so with seven tables the data begins at 124.
        directory += tag + Words({0, 0, 0, int(12 + 16 * all.size() + data.size()), 0, int(bytes.size())});
        data += bytes;
    }
    return directory + data;
}

ScalerFixture::ScalerFixture(std::string bytes) : file(std::move(bytes))
{
    const auto access = [](void* data, uint64_t offset, uint32_t& length, const char* tag, uint32_t) -> const char* {
        ScalerFixture& self = *static_cast<ScalerFixture*>(data);
        // A fetch that fails is not counted, as there is nothing to release.
        if (!*tag || offset + length > self.file.size())
            return nullptr;
        ++self.fetches;
        return self.file.data() + offset;
    };
    const auto release = [](void* data, const char*) { --static_cast<ScalerFixture*>(data)->fetches; };
    ScalerSetUp(state);
    openError = ScalerOpenFont(state, {this, access, release}, FontBytes(file, 12).Take(16 * FontBytes(file, 4).U16()));
    SetSize(16);
}

ScalerFixture::~ScalerFixture()
{
    EXPECT_EQ(fetches, 0);
}

ScalerError ScalerFixture::SetSize(double a, double b, double c, double d)
{
    return ScalerSetTransformation(state,
                                   {FixedFromDouble(a), FixedFromDouble(b), FixedFromDouble(c), FixedFromDouble(d)});
}

// Selecting comes first, since fitting works on the selected glyph; an error there is returned and
// nothing is fitted.
ScalerError ScalerFixture::Fit(uint32_t glyph, Hinting hinting)
{
    const ScalerError error = ScalerSelectGlyph(state, glyph);
    return error ? error : ScalerFitGlyph(state, hinting);
}

Polygon ScalerFixture::Points() const
{
    Polygon points;
    // The phantom points are the last ones of the zone.
    for (const ZonePoint& point : state.glyph.points.first(state.glyph.points.size() - kPhantomPoints))
        points.push_back(point.current);
    return points;
}

// GoogleTest calls this to show points when a comparison fails.
void PrintTo(const ScalerVector& v, std::ostream* out)
{
    *out << '(' << v.x << ", " << v.y << ')';
}
