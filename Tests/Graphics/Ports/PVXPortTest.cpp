/*
 * Checks what a port does with the calls of a client: counting references, keeping its operations
 * in place, turning float arguments into Fixed, and handing images, text and modal updates on.
 * PlainPort notes what arrives in fields such as images, shown and calls, which the tests read
 * back and clear between cases. The memory counts its blocks, so a test also fails if a conversion
 * keeps a temporary one.
 */
#include "Graphics/PVX.h"
#include "Tests/Graphics/Ports/PlainPort.h"
#include "Tests/Graphics/Raster/TestMemory.h"

#include <gtest/gtest.h>

namespace {

class PortTest : public testing::Test {
protected:
    PortTest()
    {
        InitIdentityMatrix();
        EXPECT_TRUE(InitColorDefaults());
        EXPECT_TRUE(PVXInitPathStroker());
        port = NewPort<PlainPort>(memory, kPVXPostScriptPort);
    }
    ~PortTest()
    {
        if (port)
            PVXDeletePort(port);
        EXPECT_EQ(memory.blocks, 0) << "blocks that never came back";
        PVXCleanupPathStroker();
        FreeColorDefaults();
    }

    TestMemory memory;
    PlainPort* port;
};

// These are global because the callback is a lambda without captures. They outlast a test, so the
// count is set to 0 before use.
int notified = 0;
void* notifiedWith = nullptr;

// Counted like the objects of a client.
class LentImage final : public PVXImageSource {
public:
    int32_t QueryInterface(const void*, void**) override { return -1; }
    // Fixed answers are enough here: the object lives on the stack, and no count decides its end.
    uint32_t AddRef() override { return 1; }
    uint32_t Release() override { return 1; }
    PVXFloatImageRecord* GetImage() override
    {
        ++lent;
        return image;
    }
    void ReturnImage(PVXFloatImageRecord*) override { --lent; }

    PVXFloatImageRecord* image = nullptr;
    int lent = 0;
};

} // namespace

TEST_F(PortTest, EndsWithItsLastReference)
{
    notified = 0;
    PlainPort* other = NewPort<PlainPort>(memory, kPVXPostScriptPort, [](void* data) {
        ++notified;
        notifiedWith = data;
    });
    PVXAttachCallbackData(other, &memory);
    // The second attachment replaces the first, and it is the one the callback gets at the end.
    PVXAttachCallbackData(other, &notified);
    EXPECT_EQ(PVXGetPortCallbackData(other), &notified);

    EXPECT_EQ(PVXGetPortInterface(other)->AddRef(), 2u);
    // Two references are held here, so this call only gives one back and must not notify.
    EXPECT_EQ(PVXDeletePort(other), 1u);
    EXPECT_EQ(notified, 0);
    EXPECT_EQ(PVXDeletePort(other), 0u);
    EXPECT_EQ(notified, 1);
    EXPECT_EQ(notifiedWith, &notified);
}

TEST_F(PortTest, IsNotMadeWithoutMemory)
{
    memory.allowed = 0;
    EXPECT_EQ(NewPort<PlainPort>(memory, kPVXPostScriptPort), nullptr);
}

TEST_F(PortTest, AnswersNoQueryForAnInterface)
{
    // A value that is neither null nor made by the port shows whether the query wrote to it.
    void* untouched = this;
    EXPECT_EQ(port->QueryInterface("any", &untouched), 0x80000004u);
    EXPECT_EQ(untouched, this);
}

// Clients hold the address of the table and call its entries by their number.
TEST_F(PortTest, KeepsThePlaceOfEachOperation)
{
    // Takes the first word of the object as its table of virtual functions and calls the entries
    // as plain functions with the port as first argument, which rests on the platform's calling
    // convention. A virtual method added in the middle would shift the numbers after it.
    void** table = *reinterpret_cast<void***>(port);
    const auto call = [&](int index) { reinterpret_cast<void (*)(PVXPort*)>(table[index])(port); };
    call(5); // SetError
    EXPECT_TRUE(PVXGetError(port));
    EXPECT_FALSE(PVXGetError(port)) << "reading the flag clears it";

    reinterpret_cast<void (*)(PVXPort*, Fixed)>(table[71])(port, 3 * kFixedOne); // SetGray
    EXPECT_EQ(port->CurrentGState()->paint.component[0], kFixedOne);
    call(87); // BeginModalUpdate
    call(90); // EndModalUpdate, the last one
    EXPECT_EQ(port->calls, "be");
}

TEST_F(PortTest, HandsFloatsOnAsFixed)
{
    PVXGState* state = port->CurrentGState();
    port->SetLineWidthFloat(-0.5f);
    EXPECT_EQ(state->stroke.lineWidth, 0);
    // 2.50001 * 65536 is about 163840.66; the fraction is dropped, where rounding would give
    // 163841.
    port->SetLineWidthFloat(2.50001f);
    EXPECT_EQ(state->stroke.lineWidth, 163840);
    port->SetMiterLimitFloat(4);
    EXPECT_EQ(state->stroke.miterLimit, 4 * kFixedOne);
    port->SetLabColorFloat(50, -20.5f, 300);
    EXPECT_EQ(state->paint.component[0], 50 * kFixedOne);
    EXPECT_EQ(state->paint.component[1], -20 * kFixedOne - kFixedHalf);
    EXPECT_EQ(state->paint.component[2], 100 * kFixedOne) << "cut to the range of the calibration";
    port->SetCalCMYKColorFloat(0, 0.25f, 0.5f, 1e30f);
    EXPECT_EQ(state->paint.component[3], kFixedOne) << "no float is too large";
    port->StartTransparencyGroupFloat(1, 2, 3.5f, -4);
    EXPECT_EQ(port->group, (PVXRect{1 * kFixedOne, 2 * kFixedOne, 229376, -4 * kFixedOne}));
}

TEST_F(PortTest, ConvertsAnyNumberOfDashes)
{
    const float dashes[12] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
    const int before = memory.blocks;
    port->SetLineDashFloat(0.5f, 12, dashes);
    const PVXStrokeParams& stroke = port->CurrentGState()->stroke;
    ASSERT_EQ(stroke.dashCount, 12);
    EXPECT_EQ(stroke.dashArray[11], 12 * kFixedOne);
    EXPECT_EQ(stroke.dashPhase, kFixedHalf);
    EXPECT_EQ(memory.blocks, before + 1) << "only the state's own array stays";

    // The old twelve dashes must survive, so the memory for the conversion has to be had before
    // the state is touched.
    memory.allowed = 0;
    port->SetLineDashFloat(0, 11, dashes);
    EXPECT_TRUE(PVXGetError(port));
    EXPECT_EQ(stroke.dashCount, 12) << "nothing was set";
}

TEST_F(PortTest, ConvertsTheDecodeOfFloatImages)
{
    const float decode[8] = {0, 0.5f, 0.25f, 1, 1, 0, 0.75f, 0.125f};
    const float alphaDecode[2] = {1, 0};
    uint8_t pixels[4] = {};
    const PVXFloatMatrix matrix = {1, 0, 0, 1, 0, 0};
    PVXFloatImageRecord image = {};
    image.bounds = {0, 0, 1, 1};
    image.base = pixels;
    image.decode = decode;
    image.alphaBase = pixels;
    image.alphaDecode = alphaDecode;

    // A decode has two values per component: the three of RGB make 6, and alpha adds a pair for 8.
    // The byte order flag must not change the count.
    const struct {
        const char* what;
        uint16_t colorSpace;
        size_t values;
    } cases[] = {
        {"gray", kPVXGray, 2},
        {"RGB", kPVXRGB, 6},
        {"little-endian RGB", kPVXRGB | kPVXLittleEndian, 6},
        {"RGB with alpha", kPVXRGB | kPVXHasAlpha, 8},
        {"CMYK", kPVXCMYK, 8},
        {"Lab", kPVXLab, 6},
    };
    for (const auto& c : cases) {
        port->images.clear();
        image.colorSpace = c.colorSpace;
        port->ImageFloat(&image, &matrix, kPVXImageCalibrated);
        ASSERT_EQ(port->images.size(), 1u) << c.what;
        const PlainPort::Image& drawn = port->images[0];
        ASSERT_EQ(drawn.decode.size(), c.values) << c.what;
        for (size_t i = 0; i < c.values; ++i)
            EXPECT_EQ(drawn.decode[i], Fixed(decode[i] * 65536)) << c.what << i;
        EXPECT_EQ(drawn.flags, kPVXImageCalibrated | kPVXImageFloatMatrix);
        EXPECT_EQ(drawn.record.alphaBase, pixels);
        EXPECT_EQ(drawn.alphaDecode, (std::vector<Fixed>{kFixedOne, 0}));
    }

    port->images.clear();
    image.colorSpace = 9;
    port->ImageFloat(&image, &matrix, 0);
    EXPECT_EQ(port->images[0].record.decode, nullptr) << "an unknown model has no components to decode";
    // An image of this kind is not passed on at all, unlike the one with an unknown model.
    image.kind = 1;
    port->images.clear();
    port->ImageFloat(&image, &matrix, 0);
    EXPECT_TRUE(port->images.empty());
}

TEST_F(PortTest, GivesLentImagesBack)
{
    const PVXFloatMatrix matrix = {1, 0, 0, 1, 0, 0};
    uint8_t pixels[4] = {};
    PVXFloatImageRecord image = {};
    image.alphaBase = pixels;
    LentImage source;
    port->ImageFromServer(&source, &matrix, 0);
    port->ClipAlphaImageFromServer(&source, &matrix, 0);
    EXPECT_TRUE(port->images.empty());

    // GetImage counts a loan even when it hands out null, and nothing need be returned for that,
    // so the count starts again here.
    source.lent = 0;
    source.image = &image;
    port->ImageFromServer(&source, &matrix, 0);
    port->ClipAlphaImageFromServer(&source, &matrix, 0);
    ASSERT_EQ(port->images.size(), 2u);
    EXPECT_EQ(port->images[0].record.alphaBase, pixels);
    EXPECT_TRUE(port->images[1].isClip);
    EXPECT_EQ(port->images[1].record.alphaBase, nullptr) << "a soft clip has no alpha of its own";
    image.kind = 1;
    // A refused image has to be returned too: lent is 0 only if all three loans since the reset
    // came back.
    port->ClipAlphaImageFromServer(&source, &matrix, 0);
    EXPECT_EQ(source.lent, 0);
}

TEST_F(PortTest, DrawsImagesWithoutLookingBehindTheColourTable)
{
    // As clients have it that know no alpha.
    alignas(PVXImageRecord) uint8_t head[offsetof(PVXImageRecord, alphaBase)] = {};
    auto* image = reinterpret_cast<PVXImageRecord*>(head);
    const uint8_t table[4] = {};
    image->colorTable = table;
    PVXImage(port, image, &kIdentityFixedMatrix, 0);
    EXPECT_EQ(port->images[0].record.colorTable, table);
    EXPECT_EQ(port->images[0].record.alphaBase, nullptr);
}

TEST_F(PortTest, ConvertsTextRecordByRecord)
{
    const float extras[6] = {1, 2, 3, 4, 5, 6};
    PVXFloatShowRecord second = {};
    second.extraCount = 6;
    second.extras = extras;
    second.flags = kPVXShowRelative;
    second.originX = 0.5f;
    // Copied before it is linked and changed, so both records start with the same six extras and
    // origin.
    PVXFloatShowRecord first = second;
    first.next = &second;
    first.fontMatrix[0] = 12;
    first.flags = kPVXShowAbsolute;
    const int before = memory.blocks;

    port->ShowFloat(&first, kPVXShowFill);
    ASSERT_EQ(port->shown.size(), 2u);
    EXPECT_EQ(port->shown[0].fontMatrix[0], 12 * kFixedOne);
    EXPECT_EQ(port->shown[1].origin.x, kFixedHalf);
    EXPECT_EQ(port->shown[1].flags, kPVXShowRelative);
    EXPECT_EQ(port->shownExtras[0].size(), 4u) << "the first record has room for four";
    EXPECT_EQ(port->shownExtras[1].size(), 6u);
    EXPECT_EQ(memory.blocks, before);

    // The first record needs no memory. With 0 allocations the second is never made; with 1 it is
    // made, but its extras are not. Neither case raises the error flag.
    const struct {
        int left;
        size_t shown;
        const char* what;
    } cases[] = {{0, 1, "the list ends early"}, {1, 2, "without its extras"}};
    for (const auto& c : cases) {
        port->shown.clear();
        port->shownExtras.clear();
        memory.allowed = c.left;
        port->ShowFloat(&first, kPVXShowFill);
        ASSERT_EQ(port->shown.size(), c.shown) << c.what;
        EXPECT_EQ(port->shownExtras.back().size(), c.left == 0 ? 4u : 0u) << c.what;
        EXPECT_EQ(memory.blocks, before);
        EXPECT_FALSE(PVXGetError(port));
    }
}

TEST_F(PortTest, ResolvesHintedPointsWithoutAMatrix)
{
    // The term lies directly behind the point, since the call gets the point's address alone. It
    // adds 0.5 to x and 1 to y, so (1, 2) becomes (1.5, 3).
    struct {
        PVXHintedPoint point;
        PVXHintTerm term;
    } hinted = {{{kFixedOne, 2 * kFixedOne}, 1}, {0, kFixedHalf, kFixedOne, 0}};
    PVXHintedMoveTo(port, &hinted.point);
    PVXPoint current;
    ASSERT_TRUE(port->CurrentGState()->path.CurrentPoint(current));
    EXPECT_EQ(current, (PVXPoint{kFixedOne + kFixedHalf, 3 * kFixedOne}));
}

TEST_F(PortTest, PassesTheModesOfAModalUpdate)
{
    // Modes 0 to 3 each lead to one operation of the port, noted as a letter; the others call none
    // and still answer true.
    const struct {
        int32_t mode;
        bool answer;
        const char* call;
    } cases[] = {{1, true, "b"}, {0, true, "e"}, {2, true, "n"}, {3, false, "r"}, {7, true, ""}, {-1, true, ""}};
    for (const auto& c : cases) {
        port->calls.clear();
        EXPECT_EQ(PVXSetPortModalUpdate(port, c.mode), c.answer) << c.mode;
        EXPECT_EQ(port->calls, c.call) << c.mode;
    }
}

TEST_F(PortTest, SetsTheDefaultCalibrationWithoutAPort)
{
    PVXGrayCalibration before;
    // With a null port this reads the default calibration, the same one that is set below.
    MakeGrayCalibration(nullptr, &before);
    PVXGrayCalibrationHead head = before;
    head.gamma = 2 * kFixedOne;
    PVXSetGrayCalibration(nullptr, &head);

    PVXGrayCalibration now;
    MakeGrayCalibration(nullptr, &now);
    EXPECT_EQ(now.gamma, 2 * kFixedOne);
    // The fixture's port was made before the change and keeps the gamma it had.
    EXPECT_EQ(port->CurrentGState()->gray.Get()->gamma, before.gamma);
}
