/*
 * Checks the metafile reader and writer against each other and against files spelled out by hand,
 * in text and in both byte orders. Words, Framed, Header and Toc build binary files, while
 * Labelled and Custom build objects for the writer. Many tests write objects, read them back and
 * compare the two lists with ExpectSame. Tables of bad files and bad objects pin down the error
 * code for each, and the last test spoils good files at random.
 */
#include "PlugIns/Metafile/Library/MetafileContents.h"
#include "PlugIns/Metafile/Library/MetafileReader.h"
#include "PlugIns/Metafile/Library/Types/MetafileTypeTable.h"
#include "Tests/PlugIns/Metafile/MemoryMetafile.h"

#include <gtest/gtest.h>

using namespace std::string_literals;
using enum MetafileType;

namespace {

// --- Big-endian files, spelled out

std::string Words(std::initializer_list<uint32_t> words)
{
    // The highest byte comes first, whatever the machine does: 0x10000 gives 0, 1, 0, 0.
    std::string bytes;
    for (const uint32_t word : words)
        bytes += {char(word >> 24), char(word >> 16), char(word >> 8), char(word)};
    return bytes;
}

// The size counts the data without the 8 bytes of type and size before it. The positions in the
// tests below are added up from this: an empty box takes 8 bytes.
std::string Framed(const std::string& type, const std::string& data = "")
{
    return type + Words({static_cast<uint32_t>(data.size())}) + data;
}

// It takes 8 + 16 = 24 bytes, so the first object after it lies at 24. toc is the position of the
// table of contents, or 0 if there is none.
std::string Header(uint32_t toc = 0, uint32_t version = 0x10000)
{
    return Framed("3DMF", Words({version, 0, 0, toc}));
}

// A table with one entry of 16 bytes: the id, a position in two words and a type. With its frame
// it takes 8 + 44 = 52 bytes. next is the position of a further table, 0 for none.
std::string Toc(uint32_t next, uint32_t seed, int32_t typeSeed, uint32_t id, uint32_t position, const char* type)
{
    return Framed("toc ", Words({0, next, seed, static_cast<uint32_t>(typeSeed), 1, 16, 1, id, 0, position}) + type);
}

std::string Times(int count, const std::string& text)
{
    return count == 0 ? "" : text + Times(count - 1, text);
}

// --- Objects

const MetafileObject kStart = MetafileObject(kHeader).Add(MetafileHeader());

MetafileObject Labelled(MetafileType type, int32_t id, const std::string& name = "")
{
    MetafileObject object(type);
    object.label = {id, name};
    return object;
}

MetafileObject Custom(int32_t code, const std::string& name, MetafileEncoding encoding = MetafileEncodingText)
{
    MetafileObject object;
    object.code = code;
    object.name = name;
    object.encoding = encoding;
    return object;
}

void ExpectSame(const MetafileObjects& found, const MetafileObjects& wanted)
{
    // Ends this call if the counts differ, as the loop reads both lists by one index.
    ASSERT_EQ(found.size(), wanted.size());
    for (std::size_t index = 0; index < found.size(); ++index) {
        const MetafileObject &a = found[index], &b = wanted[index];
        EXPECT_EQ(std::tie(a.type, a.numbers, a.code, a.name), std::tie(b.type, b.numbers, b.code, b.name)) << index;
        // An unknown object may come back with more bytes than were wanted, so just its beginning
        // is compared.
        EXPECT_TRUE(a.type == kUnknown ? a.bytes.starts_with(b.bytes) : a.bytes == b.bytes) << index;
        // Names of labels are left out because a binary table holds ids alone. No label counts as
        // id 0.
        EXPECT_EQ(a.label ? a.label->id : 0, b.label ? b.label->id : 0) << index;
        ExpectSame(a.nested, b.nested);
    }
}

TEST(Metafile, EveryTypeGoesThroughEveryEncodingAndBack)
{
    const ReadMetafile first(kEveryMetafileType);
    ASSERT_EQ(first.error, 0) << first.Types();
    EXPECT_EQ(MetafileTypes().size(), 103u); // the header has two codes
    for (const MetafileTypeEntry& type : MetafileTypes()) {
        // The reader uses these three itself and doesn't hand them over as objects.
        const bool isHidden =
            type.code == kReversedHeader || type.code == kTableOfContents || type.code == kTypeDeclaration;
        EXPECT_EQ(first.All(type.code).empty(), isHidden) << type.name;
    }

    for (const MetafileEncoding encoding : kAllEncodings) {
        const WrittenMetafile written(encoding, first.objects);
        // The objects were read from text, and the bytes of unknown ones mean nothing in a binary
        // file. The writer reports that but still finishes, since the file is read back without an
        // error below.
        EXPECT_EQ(written.error, encoding == MetafileEncodingText ? 0 : int32_t{kMetafileForeignBytes});
        const ReadMetafile again(written.content);
        EXPECT_EQ(again.error, 0) << encoding;
        ExpectSame(again.objects, first.objects);
        EXPECT_EQ(again.objects.at(0).seeds, (MetafileSeeds{9, -6}));
    }
}

TEST(Metafile, ABinaryFileHasTheseBytes)
{
    // The long index 258 needs two bytes, 0x0102, which are filled up to four. So are the five
    // bytes of Unicode, and the strings with their closing zero.
    const std::string text = R"(3DMetafile ( 1 0 Normal t> ) a: Container ( CString ( "four" ) CString ( "five." ) )
        FaceAttributeSetList ( 256 Exclude 1 258 ) Unicode ( 5 0x0102 0x030405 ) SpecularControl ( 1 )
        t: TableOfContents ( n> 4 -1 0 12 1 3 a> ))";
    // The table lies at 24 + 40 + 24 + 20 + 12 = 120. Its entry gives the position of the
    // container, 24, but the type of the first object within it, strc.
    EXPECT_EQ(Transcoded(text, MetafileEncodingSwapped),
              Header(120) + Framed("cntr", Framed("strc", "four\0\0\0\0"s) + Framed("strc", "five.\0\0\0"s)) +
                  Framed("fasl", Words({256, 1, 1, 0x01020000})) + Framed("uncd", Words({5, 0x01020304, 0x05000000})) +
                  Framed("cspc", Words({0x3F800000})) + Toc(0, 4, -1, 3, 24, "strc"));
    // The native order has its low byte first here, so type names come out reversed as well: cntr
    // is rtnc, and 120 is 0x78 followed by zeros.
    EXPECT_TRUE(
        Transcoded(text, MetafileEncodingNative).starts_with("FMD3\x10\0\0\0\1\0\0\0\0\0\0\0\0\0\0\0\x78\0\0\0rtnc"s));
    // Without a label there is no table, and its position in the header stays 0.
    EXPECT_EQ(WrittenMetafile(MetafileEncodingSwapped, {kStart}).content, Header());
}

TEST(Metafile, ATextFileHasThisLayout)
{
    // The container with the label lies at 24 + 28 = 52 and the table at 52 + 68 + 32 + 12 + 8 =
    // 172. The group's state 3 is made of two flags, 1 and 2, which the text spells out by name.
    const std::string binary = Header(172) + Framed("bgng", Framed("dspg") + Framed("dgst", Words({3}))) +
                               Framed("cntr", Framed("plyg", Words({3, 0x3EAAAAAB, 0, 0, 0, 0, 0, 0, 0, 0x501502F9})) +
                                                  Framed("strc", "'\t\0\0"s)) +
                               Framed("uncd", Words({17, 0xABCDEF01, 2, 3, 4, 0x05000000})) +
                               Framed("caps", Words({0})) + Framed("endg") + Toc(0, 3, -1, 2, 52, "plyg");
    // A binary file has no names for labels, so the writer makes one from the id 2. The 17 bytes
    // are broken after 16, and the filling behind them is dropped.
    EXPECT_EQ(Transcoded(binary, MetafileEncodingText),
              "3DMetafile ( 1 0 Normal toc> ) \n"
              "BeginGroup ( \n\tDisplayGroup ( ) \n\tDisplayGroupState ( Inline | DoNotDraw ) \n\t) \n"
              "MF3DLabel_2: \nContainer ( \n"
              "\tPolygon ( \n\t\t3 # nVertices\n\t\t0.3333333 0 0 #0 \n\t\t0 0 0 #1 \n\t\t0 0 1e+10 #2 \n\t\t) \n"
              "\tCString ( \"\\'\\t\") \n\t) \n"
              "Unicode ( \n\t17 \n\t0xABCDEF01000000020000000300000004\n\t0x05\n\t) \n"
              "Caps ( None ) \nEndGroup ( ) \n"
              "toc: \nTableOfContents ( \n\tnextTOC> 3 # reference Seed\n\t-1 # type Seed\n"
              "\t1 16 # tocEntry type/size\n\t1 # nEntries\n\t2 MF3DLabel_2> Polygon \n\t) \n");
}

TEST(Metafile, TextMaySayOneThingInManyWays)
{
    // Flags take C's way of writing numbers, so 011 is octal, 9 = 1 + 8. A plain number doesn't:
    // 010 is ten there. -1 wraps to the largest unsigned value, 1E-400 becomes 0, and the index
    // 257 is cut to a byte, 1, as there are no more than 255 faces. A byte 0xFF ends the file,
    // except within a string.
    const std::pair<const char*, const char*> cases[] = {
        {" # (\"\r fillstyle(#)\nPOINTS)", "FillStyle ( Points )"},
        {"FillStyle ( 0x2 ) DisplayGroupState ( 011 )",
         "FillStyle ( Points ) DisplayGroupState ( Inline|NoBoundingSphere )"},
        {"Point ( +.5 -0x1p3 1E-400 )", "Point ( 0.5 -8 0 )"},
        {"PickIDStyle ( -1 ) PickIDStyle ( 010 )", "PickIDStyle ( 4294967295 ) PickIDStyle ( 10 )"},
        {"FaceAttributeSetList ( 255 0 1 257 )", "FaceAttributeSetList ( 255 Include 1 1 )"},
        {"Unicode ( 2 0xab # c\n 0xCd ) CString ( \"\\q\" )", "Unicode ( 2 0xABCD ) CString ( \"q\" )"},
        {"Container(Container()Box())Cone()\xFF Disk(", "Container ( Container ( ) Box ( ) ) Cone ( )"},
        {"CString(\"A\xFF\")\xFF", "CString ( \"A\\\xFF\" )"},
    };
    for (const auto& [odd, plain] : cases) {
        SCOPED_TRACE(odd);
        const ReadMetafile read(odd);
        EXPECT_EQ(read.error, 0);
        ExpectSame(read.objects, ReadMetafile(plain).objects);
    }
}

TEST(Metafile, UnknownObjectsKeepTheirNamesAndBytes)
{
    // The brackets in the quotes and in the comment must not close Odd, or the container would end
    // too early.
    const ReadMetafile text("Container ( Odd ( a (b) \")\" # )\n) ) x:Box()");
    ASSERT_EQ(text.Types(), "Container ? ) Box");
    EXPECT_EQ(text.objects[1].name + '/' + text.objects[1].bytes, "Odd/a (b) \")\" # )\n");
    // No table gives this label an id, so it is -1, which the writer refuses.
    EXPECT_EQ(text.objects[3].label, (MetafileLabel{-1, ""}));

    // The size of 5 is taken as it is: the box follows at once, without filling.
    const ReadMetafile binary(Header() + Framed("odd!", "abcde") + Framed("box "));
    ASSERT_EQ(binary.Types(), "3DMetafile ? Box");
    EXPECT_EQ(binary.objects[1].code, FourCC("odd!"));
    EXPECT_EQ(binary.objects[1].bytes, "abcde");
}

TEST(Metafile, LabelsAreFoundThroughAChainOfTablesAndOnCustomTypes)
{
    // The first table lies at 24 + 8 + 8 = 40, the second at 40 + 52 = 92.
    const ReadMetafile chain(Header(40) + Framed("box ") + Framed("cone") + Toc(92, 9, -2, 8, 24, "box ") +
                             Toc(0, 3, -7, 2, 32, "cone"));
    ASSERT_EQ(chain.Types(), "3DMetafile Box Cone");
    // Of the seeds 9 and 3 the higher is kept, of the type seeds -2 and -7 the lower.
    EXPECT_EQ(chain.objects[0].seeds, (MetafileSeeds{9, -7}));
    // Both ids in one number: 8 for the box and 2 for the cone.
    EXPECT_EQ(chain.objects[1].label->id * 10 + chain.objects[2].label->id, 82);

    for (const MetafileEncoding encoding : kAllEncodings) {
        // Two objects of one custom type, so its name has to serve the second as well. In this
        // list a container's end is an object of its own.
        MetafileObjects objects = {kStart, Custom(-3, "Ours", encoding), Custom(-3, "Ours", encoding),
                                   Labelled(kContainer, 5), MetafileObject(kEndContainer)};
        objects[1].label = {4, "mine"};
        const WrittenMetafile written(encoding, objects);
        EXPECT_EQ(written.error, 0);
        ExpectSame(ReadMetafile(written.content).objects, objects);
    }
}

TEST(Metafile, EachOfManyLabelsFindsItsObject)
{
    // Odd ids have no name and even ones do, so made-up and given names are mixed in the text.
    MetafileObjects objects = {kStart};
    for (int32_t id = 1; id <= 2000; ++id) // a text longer than one read
        objects.push_back(Labelled(kBox, id, id % 2 ? "" : "Even" + std::to_string(id)));
    for (const MetafileEncoding encoding : kAllEncodings)
        ExpectSame(ReadMetafile(WrittenMetafile(encoding, objects).content).objects, objects);
    // Labels are matched without regard to case, so both entries mean the same box. The first one
    // wins and also gives the spelling.
    EXPECT_EQ(ReadMetafile("AB: Box ( ) TableOfContents ( n> 9 -1 0 12 2  3 ab> 4 Ab> )").objects.at(0).label,
              (MetafileLabel{3, "ab"}));
}

TEST(Metafile, ABadFileIsRefusedWithItsCode)
{
    // The text cases mostly break one rule each. Among the binary ones, the table positions lead
    // to a box, beyond the end of the file, or back to the table itself, which would otherwise go
    // round for ever.
    const struct {
        std::string content;
        MetafileError error;
    } cases[] = {
        {"3DM", kMetafileStreamFailed},
        {" # nothing\n", kMetafileNoObjects},
        {"Box ( ) )", kMetafileMalformed},
        {"Container ( Box ( )", kMetafileMalformed},
        {"Box ( ) Cone", kMetafileMalformed},
        {"Box ( 1 2 3 4 )", kMetafileMalformed},
        {"Point ( 1 2 3 4 )", kMetafileMalformed},
        {"a: b: Box ( )", kMetafileTwoLabels},
        {"Box Cone ( )", kMetafileBadTypeName},
        {std::string(1024, 'a') + " ( )", kMetafileBadTypeName},
        {"Type ( -2 \"" + std::string(1024, 'a') + "\" )", kMetafileBadTypeName},
        {"CString ( a )", kMetafileNoQuote},
        {"Unicode ( 2 0xABC )", kMetafileOddDigits},
        {"FillStyle ( 4 )", kMetafileNotInTable},
        {"Caps ( 5 )", kMetafileNotInTable},
        {"Caps ( Top | Side )", kMetafileNotInTable},
        {"BeginGroup ( Group ( ) Box ( ) )", kMetafileBadGroupState},
        {"BeginGroup ( Container ( ) )", kMetafileMalformed},
        {"BeginGroup ( )", kMetafileMalformed},
        {"Type ( 5 \"a\" )", kMetafileBadCustomType},
        {"Type ( -5 \"a\" ) Type ( -5 \"a\" )", kMetafileBadCustomType},
        {"FaceAttributeSetList ( 1 Include 2 0 0 )", kMetafileTooManyIndices},
        {"MeshCorners ( 0 )", kMetafileNoCorners},
        {"MeshEdges ( 0 )", kMetafileNoEdges},
        {"MeshCorners ( 1 0 0 )", kMetafileCornerWithoutFaces},
        {"NURBPatch ( 2 1 )", kMetafileOrderTooLow},
        {"NURBCurve ( 2 1 )", kMetafileTooFewPoints},
        {"GeneralPolygon ( 0 )", kMetafileNoContours},
        {"PolyLine ( 2 0 0 0 1 1 1 )", kMetafileTooFewVertices},
        {"TriGrid ( 1 5 )", kMetafileTooFewVertices},
        {"Mesh ( 2 )", kMetafileTooFewVertices},
        {"Marker ( 0 0 0 1 0 1 0 0 )", kMetafileEmptyImage},
        {"EndGroup ( )", kMetafileUnmatchedEndGroup},
        {"TableOfContents ( n> 2 -1 0 12 1 2 a> )", kMetafileBadReference},
        {Header(0, 0x5), kMetafileVersionZero},
        {Header(0, 0x10001), kMetafileVersionTooNew},
        {Header() + Framed("cspc", Words({0, 0})), kMetafileDataLeft},
        {Header() + Framed("strc", "open"), kMetafileMalformed},
        {Header() + Framed("endc"), kMetafileMalformed},
        {Header() + Framed("cntr", "box " + Words({4})), kMetafileOverrunsContainer},
        {Header(24) + Framed("box "), kMetafileMalformed},
        {Header(999), kMetafileMalformed},
        {Header(24) + Toc(24, 2, -1, 1, 0, "box "), kMetafileMalformed},
        // These ask for more than there is.
        {Header() + "box " + Words({UINT32_MAX}), kMetafileStreamFailed},
        {Header() + Framed("trig", Words({UINT32_MAX, UINT32_MAX})), kMetafileMalformed},
        {Header() + Framed("immk", Words({1, 0x10000, 0x10000})), kMetafileMalformed},
        {"ImageMask ( 1 4294967295 4294967295 0x00 )", kMetafileMalformed},
        {Times(kMetafileDeepestNesting + 1, "BeginGroup ( Group ( ) )"), kMetafileMalformed},
        {Times(3000, "BeginGroup (") + Times(3000, ")"), kMetafileMalformed},
        {Times(3000, "Container (") + Times(3000, ")"), kMetafileMalformed},
    };
    // Huge counts must not wrap: 0x10000 times 0x10000 is 0 in 32 bits and would pass as an empty
    // image. The deeply nested files must end with an error rather than use up the stack. Some
    // contents are thousands of characters long, so a message shows the first 60.
    for (const auto& c : cases)
        EXPECT_EQ(ReadMetafile(c.content).error, c.error) << c.content.substr(0, 60);
    // The 2 makes the reader stop after the header and the container, with the box still to come.
    EXPECT_EQ(ReadMetafile(Header() + Framed("cntr", Framed("box ")), 2).error, kMetafileClosedInsideObject);
}

TEST(Metafile, WhatCouldNotBeReadIsNotWritten)
{
    // These objects are built by hand, since the reader would refuse most of them. The second
    // polygon promises three vertices but has the numbers of one. The labels a and A clash because
    // case doesn't count when a label is looked up.
    const struct {
        MetafileObjects objects;
        MetafileError error;
    } cases[] = {
        {{MetafileObject(kPolygon).Add(2, 0, 0, 0, 0, 0, 0)}, kMetafileTooFewVertices},
        {{MetafileObject(kPolygon).Add(3, 0, 0, 0)}, kMetafileMalformed},
        {{MetafileObject(kReference).Add(1, 2)}, kMetafileMalformed},
        {{MetafileObject(kUnicode).Add(1)}, kMetafileMalformed},
        {{MetafileObject(kCaps).Add(5)}, kMetafileNotInTable},
        {{MetafileObject(kBeginGroup)}, kMetafileNoGroupObject},
        {{MetafileObject(kEndContainer)}, kMetafileUnmatchedEnd},
        {{MetafileObject(kContainer)}, kMetafileClosedInsideObject},
        {{Labelled(kBox, -1)}, kMetafileBadReference},
        {{Labelled(kBox, 1, "a"), Labelled(kBox, 1, "b")}, kMetafileSameLabelId},
        {{Labelled(kBox, 1, "a"), Labelled(kBox, 2, "A")}, kMetafileSameLabelText},
        {{Labelled(kBox, 1, "a b")}, kMetafileUnprintable},
        {{Custom(INT32_MIN, "Odd")}, kMetafileBadCustomType},
        {{Custom(-2, "a"), Custom(-2, "b")}, kMetafileBadCustomType},
    };
    for (const auto& c : cases)
        EXPECT_EQ(WrittenMetafile(MetafileEncodingText, c.objects).error, c.error) << &c - cases;
    // The encoding is refused even though there is no object to write.
    EXPECT_EQ(WrittenMetafile(MetafileEncoding{3}, {}).error, kMetafileBadEncoding);
}

TEST(Metafile, AFullStreamIsToldWhereverItEnds)
{
    const MetafileObjects objects = {kStart, Labelled(kBox, 1)};
    for (const MetafileEncoding encoding : kAllEncodings) {
        // The room runs from one byte too few down to none, so a failure at the very last byte
        // must be told as well.
        for (std::size_t room = WrittenMetafile(encoding, objects).content.size(); room-- > 0;)
            ASSERT_EQ(WrittenMetafile(encoding, objects, room).error, kMetafileStreamFailed) << room;
    }
}

TEST(Metafile, ASpoiledFileGivesAnErrorOrObjectsThatCanBeWritten)
{
    // One good file for each encoding, holding every type.
    std::vector<std::string> samples;
    for (const MetafileEncoding encoding : kAllEncodings)
        samples.push_back(Transcoded(kEveryMetafileType, encoding));
    ReadMutatedMetafiles(samples, 3000, [](const std::string& content) {
        const ReadMetafile read(content);
        // Objects read before an error are written too, as the writer has to cope with whatever
        // the reader leaves.
        const WrittenMetafile written(MetafileEncodingNative, read.objects);
        // Types are compared just when both went well, since a file with an error may break off
        // anywhere.
        if (!read.error && !written.error) {
            EXPECT_EQ(ReadMetafile(written.content).Types(), read.Types());
        }
        return read.error;
    });
}

} // namespace
