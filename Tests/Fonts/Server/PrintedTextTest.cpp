/*
 * Draws the same text twice, straight into pixels and through the fixture's page, whose PostScript
 * is then interpreted into pixels that have to match. Both runs share DrawText, so the two pages
 * get the same calls in the same order. These cover filling, stroking, clipping, chained records
 * and matrices that turn or mirror.
 */
#include "Tests/Fonts/Server/ShownText.h"
#include "Tests/Graphics/PostScript/PSInterpreter.h"

namespace {

using PrintedText = PSInterpreter;

constexpr int kWidth = 640, kHeight = 560;

void DrawText(const Page& page, SBFont& trueType, SBFont& type1)
{
    // The record comes by value, so setting next here leaves the caller's alone. The chain from
    // following to raised therefore counts only where following is itself passed as next; shown
    // directly, it is drawn without raised.
    const auto show = [&](PVXShowRecord record, uint32_t flags, PVXShowRecord* next = nullptr) {
        record.next = next;
        record.fontServer = OutlineServer(); // hints would move edges on the raster port
        PVXShow(page, &record, flags);
    };
    // Pieces go on where those before them have ended.
    PVXShowRecord following = ShowRecordOf(type1, "Og", 90), raised = ShowRecordOf(trueType, "\xC5", 60, 5, -15);
    following.flags = 0;
    following.next = &raised;
    raised.flags = kPVXShowRelative;
    page.Color(0xC00000).Width(3);
    show(ShowRecordOf(trueType, "B a", 90, 10, 90), kPVXShowFill | kPVXShowKeepEnd, &following);
    page.Color(0x0000C0);
    show(following, kPVXShowFill);

    show(ShowRecordOf(type1, "R&", 110, 10, 200), kPVXShowStroke);
    show(ShowRecordOf(trueType, "R", 110, 190, 200), kPVXShowFill | kPVXShowStroke, &following);

    double x = 10;
    // The plus promotes the first flag, so that both entries of the braced list have one type.
    for (const uint32_t flags : {+kPVXShowClip, kPVXShowClip | kPVXShowStroke}) {
        for (PVXShowRecord* const next : std::array<PVXShowRecord*, 2>{nullptr, &raised}) {
            PVXGSave(page);
            show(ShowRecordOf(trueType, "8", 130, x, 330), flags, next);
            // Leaves the rectangle as the whole path, so that the green shows the shape of the
            // clip.
            PVXNewPath(page);
            page.Color(0x008000).Rectangle(0, 220, kWidth, 300);
            PVXFill(page);
            PVXGRestore(page);
            x += 150;
        }
    }

    const PVXFixedMatrix turned = Turned(25, 2, 30, 410), mirrored = MatrixOf(-3, 0, 0.8, 1.5, 600, 500);
    PVXGSave(page);
    PVXConcat(page, &turned, false);
    show(ShowRecordOf(trueType, "Sw", 40), kPVXShowFill, &raised);
    PVXGRestore(page);
    PVXConcat(page, &mirrored, false);
    show(ShowRecordOf(trueType, "PL", 70), kPVXShowStroke);
}

TEST_F(PrintedText, IsFilledStrokedAndClipsAsOnARasterPort)
{
    const auto trueType = OpenFace(kDejaVuSans), type1 = OpenFace(kNimbusSans);
    Page direct(kWidth, kHeight), printed(kWidth, kHeight, kPVXRGB, 24);
    DrawText(direct, *trueType, *type1);
    DrawText(page, *trueType, *type1);
    Interpret(printed.pixels);
    direct.Look("text-direct");
    printed.Look("text-printed");
    // Two blank pages would be equal too.
    EXPECT_GT(std::ranges::count(direct.Painted({0, 0, kWidth, kHeight}), '#'), 20000);
    EXPECT_EQ(Differences(direct.pixels, printed.pixels, kHeight - 1), "");
}

} // namespace
