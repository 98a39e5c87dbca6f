/*
 * Runs small bytecode programs in a font built in memory and checks what they leave behind: a
 * number in storage, moved points or an error. FontWith puts the program into glyph 0, beside a
 * font program with a few functions and a control value program that the test may supply.
 * ScalerFixture then opens the font at 16 pixels, and fitting glyph 0 runs the code. At that size
 * font units equal 64ths of a pixel, so coordinates and control values can be read straight from
 * the tables below.
 */
#include "Fonts/Outline.h"
#include "Fonts/TrueType/Bytecode/LocalGraphicsState.h"
#include "Tests/Fonts/TrueType/ScalerFixture.h"

#include <gtest/gtest.h>

namespace {

using Program = std::vector<Code>;

// The upright edges at 19 and 205 are off the grid, so rounding them shows: 19 goes to 0 and 205
// to 192.
const Polygon kShape = {{19, 0}, {19, 100}, {25, 200}, {205, 200}, {205, 0}};

// Function 0 doubles, 1 calls itself, 2 does nothing; the instruction 0x91 adds one.
TinyFont FontWith(const Program& glyph, const Program& preparation = {})
{
    return {{SimpleGlyphData({kShape}, glyph)},
            {{"cvt ", Words({128, 100})},
             {"prep", Assemble(preparation)},
             {"fpgm", Assemble({0, kFDEF, kDUP, kADD, kENDF, 1, kFDEF, 1, kCALL, kENDF, 2, kFDEF, kENDF, 0x91, kIDEF, 1,
                                kADD, kENDF})}}};
}

// The appended code pushes 0 and swaps it below the program's result, because kWS takes the value
// from the top and the index from beneath it. The program must therefore leave its result on top
// of the stack.
int32_t ResultOf(Program program, FontMatrix m = {16, 0, 0, 16})
{
    program.insert(program.end(), {0, kSWAP, kWS});
    ScalerFixture scaler(FontWith(program).File());
    scaler.SetSize(m.a, m.b, m.c, m.d);
    EXPECT_EQ(scaler.Fit(0), kScalerOk);
    return scaler.state.global.storage[0];
}

// Distances are in 64ths: 96 * 96 / 64 = 144, and 64 / 3 is cut to 21. With a period of 128 and a
// phase of 64, 150 lies between 64 and 192 and goes to the nearer, 192. The jump of 4 passes its
// own byte and the three bytes that push 6, so 5 stays on top.
TEST(Bytecode, Computes)
{
    // 0x5959 holds the byte of kEIF twice, so a skip that did not step over pushed data would stop
    // inside it. In an exception the high digit counts sizes from the base, 9 unless kSDB sets it:
    // 0x7F is for 9 + 7 = 16 pixels and adds a whole pixel, 100 + 64 = 164. 0x8F is for 17, and
    // the 100 expected in the last case shows that the list ends there, before the 0x7F pushed
    // after it.
    const struct {
        const char* what;
        Program program;
        int32_t result;
    } cases[] = {
        {"a product", {96, 96, kMUL}, 144},
        {"a truncated quotient", {1, 3, kDIV}, 21},
        {"division by zero", {-64, 0, kDIV}, INT32_MIN},
        {"the third comes to the top", {1, 2, 3, kROLL}, 1},
        {"a copy from below", {7, 8, 9, 3, kCINDEX}, 7},
        {"odd rounds to the grid, whatever the state", {kRDTG, 96, kODD}, 0},
        {"half grid keeps the sign", {kRTHG, -3, kROUND}, -32},
        {"double grid", {kRTDG, 50, kROUND}, 64},
        {"up to the grid", {kRUTG, -65, kROUND}, -128},
        {"a period of two pixels with a phase of one", {0xA8, kSROUND, 150, kROUND}, 192},
        {"a diagonal period", {0x48, kS45ROUND, 100, kROUND}, 90},
        {"nested conditions skip pushed data", {0, kIF, 1, kIF, 0x5959, kELSE, kEIF, 5, kELSE, 6, kEIF}, 6},
        {"a jump counts from itself", {5, 4, kJMPR, 6}, 5},
        {"a loop", {3, 4, 0, kLOOPCALL}, 48},
        {"an instruction of the font's", {3, Opcode(0x91)}, 4},
        {"the version", {1, kGETINFO}, 2},
        {"the advance", {kPushAdvanceWidth}, 500},
        {"the designed distance ignores hints", {3, 64, kSHPIX, 3, 0, kMDOriginal}, 186},
        {"the current one does not", {3, 64, kSHPIX, 3, 0, kMDCurrent}, 250},
        {"one point gives the x axis", {kSVTCA, 1, 1, kSPVTL, kGPV, kPOP}, 0x4000},
        {"an exception for this size", {0x7F, 1, 1, kDELTAC1, 1, kRCVT}, 164},
        {"in the second range", {0, kSDB, 0x00, 1, 1, kDELTAC2, 1, kRCVT}, 36},
        {"none behind one for a larger size", {0x8F, 0, 0x7F, 1, 2, kDELTAC1, 1, kRCVT}, 100},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ResultOf(c.program), c.result) << c.what;
}

// Along x a pixel size of 8 halves the control value 128 to 64. A value written in pixels has to
// be converted the opposite way, or the 50 would not be read back as 50. For kGETINFO, 0x200 is
// added to the version 2 when stretched and 0x100 when turned.
TEST(Bytecode, SizesFollowTheProjectionWhenStretched)
{
    const FontMatrix narrow = {8, 0, 0, 16};
    EXPECT_EQ(ResultOf({kMPPEM}, narrow), 8);
    EXPECT_EQ(ResultOf({kSVTCA, kMPPEM}, narrow), 16);
    EXPECT_EQ(ResultOf({0, kRCVT}, narrow), 64);
    EXPECT_EQ(ResultOf({0, 50, kWCVTP, 0, kRCVT}, narrow), 50);
    EXPECT_EQ(ResultOf({7, kGETINFO}, narrow), 0x202);
    EXPECT_EQ(ResultOf({7, kGETINFO}, {16, 4, -4, 16}), 0x102);
}

TEST(Bytecode, MovesPoints)
{
    // For the first stem, 186 is near enough to the control value 128, so point 4 lands at 0 +
    // 128; point 2 keeps its share, 6 * 128 / 186 = 4. Against 100 the difference of 86 is too
    // large, so 186 itself is rounded to 192, giving 19 + 192 = 211. In the case near right
    // angles, reaching x = 83 exactly would push the point some 3666 units up; instead it moves 64
    // along the freedom vector.
    const struct {
        const char* what;
        Program program;
        Polygon points;
    } cases[] = {
        {"a stem from a control value, the rest interpolated",
         {0, kMDAP | 1, 4, 0, kMIRP | 4, kIUP | 1},
         {{0, 0}, {0, 100}, {4, 200}, {128, 200}, {128, 0}}},
        {"a control value that is too far off",
         {4, 1, kMIRP | 4},
         {{19, 0}, {19, 100}, {25, 200}, {205, 200}, {211, 0}}},
        {"the minimum distance", {2, kMDRP | 8}, {{19, 0}, {19, 100}, {83, 200}, {205, 200}, {205, 0}}},
        {"the single width", {30, kSSW, 40, kSSWCI, 2, kMDRP}, {{19, 0}, {19, 100}, {49, 200}, {205, 200}, {205, 0}}},
        {"two points meet", {1, 2, kALIGNPTS}, {{19, 0}, {22, 100}, {22, 200}, {205, 200}, {205, 0}}},
        {"where two lines cross", {2, 0, 3, 1, 4, kISECT}, {{19, 0}, {19, 100}, {81, 67}, {205, 200}, {205, 0}}},
        {"a contour follows rp1", {0, kMDAP | 1, 0, kSHC | 1}, {{0, 0}, {0, 100}, {6, 200}, {186, 200}, {186, 0}}},
        {"nearly at right angles, a move is not amplified",
         {286, 16381, kSFVFS, 0, 83, kSCFS},
         {{20, 64}, {19, 100}, {25, 200}, {205, 200}, {205, 0}}},
        {"a stem narrowed at its nearer end, with its neighbours",
         {4, 0, 0, kAdjustNearerEnd},
         {{33, 0}, {33, 100}, {33, 200}, {205, 200}, {205, 0}}},
        {"or at the end that is named",
         {0, 4, 0, kAdjustFirstEnd},
         {{19, 0}, {19, 100}, {25, 200}, {159, 200}, {159, 0}}},
    };
    for (const auto& c : cases) {
        ScalerFixture scaler(FontWith(c.program).File());
        EXPECT_EQ(scaler.Fit(0), kScalerOk) << c.what;
        EXPECT_EQ(scaler.Points(), c.points) << c.what;
    }
}

TEST(Bytecode, PanicsAtWhatItMustNotDo)
{
    // Several operands are the first beyond their range: five points and four phantom ones make 9
    // invalid, and there are two control values and two zones. A jump of -3 returns to the three
    // bytes that push it, and -4 goes one byte before the program. The huge loop asks for 30000 *
    // 30000 / 64, about 14 million, calls of an empty function.
    const struct {
        const char* what;
        Program program;
    } cases[] = {
        {"an undefined opcode", {Opcode(0x92)}},
        {"the reserved one", {kReserved}},
        {"an end without a definition", {kENDF}},
        {"a definition in a glyph", {3, kFDEF, kENDF}},
        {"an undefined function", {3, kCALL}},
        {"endless recursion", {1, kCALL}},
        {"an endless loop", {-3, kJMPR}},
        {"a huge loop", {30000, 30000, kMUL, 2, kLOOPCALL}},
        {"a jump before the start", {-4, kJMPR}},
        {"an empty stack", {kPOP}},
        {"a full stack", Program(17, 0)},
        {"data beyond the end", {kPUSHW}},
        {"an IF without an end", {0, kIF}},
        {"a point", {9, kMDAP}},
        {"a zone", {2, kSZP0}},
        {"a control value", {2, kRCVT}},
        {"storage", {4, kRS}},
    };
    for (const auto& c : cases) {
        ScalerFixture scaler(FontWith(c.program).File());
        EXPECT_EQ(scaler.Fit(0), kInterpreterPanic) << c.what;
        // After the panic the same scaler must still give the designed shape, untouched by what
        // the program did.
        EXPECT_EQ(scaler.Fit(0, Hinting::off), kScalerOk) << c.what;
        EXPECT_EQ(scaler.Points(), kShape) << c.what;
    }
}

TEST(Bytecode, TheControlValueProgramSettlesThingsForAllGlyphs)
{
    const struct {
        const char* what;
        Program preparation;
        F26Dot6 x;
    } cases[] = {
        {"nothing", {}, 0},
        {"the rounding", {kRUTG}, 64},
        {"its settings are not to stay", {kRUTG, 2, 2, kINSTCTRL}, 0},
        {"no hinting", {1, 1, kINSTCTRL}, 19},
        {"both", {1, 1, kINSTCTRL, 2, 2, kINSTCTRL}, 19},
    };
    for (const auto& c : cases) {
        // The glyph rounds point 0 from 19, then changes the rounding and turns hinting off. The
        // second fit must give the same x, so neither change may outlast the glyph.
        ScalerFixture scaler(FontWith({0, kMDAP | 1, kRTHG, 1, 1, kINSTCTRL}, c.preparation).File());
        for (int again = 0; again < 2; ++again) {
            ASSERT_EQ(scaler.Fit(0), kScalerOk);
            EXPECT_EQ(scaler.Points()[0].x, c.x) << c.what;
        }
    }
}

// Both programs hold an opcode that panics, so success shows that neither ran. One pixel in a
// single direction is enough.
TEST(Bytecode, NothingButTheFontProgramRunsAtOnePixel)
{
    ScalerFixture scaler(FontWith({kReserved}, {kReserved}).File());
    EXPECT_EQ(scaler.Fit(0), kInterpreterPanic);
    scaler.SetSize(1);
    EXPECT_EQ(scaler.Fit(0), kScalerOk);
    scaler.SetSize(16, 0, 0, 1);
    EXPECT_EQ(scaler.Fit(0), kScalerOk);
}

TEST(Bytecode, ATraceSeesEachInstructionAndMayStopBeforeOne)
{
    // Static, because the trace is a lambda without captures and cannot reach a local.
    static std::vector<int> seen;
    seen.clear();
    ScalerFixture scaler(FontWith({1, 0, kCALL, kReserved}).File());
    ScalerSelectGlyph(scaler.state, 0);
    const auto trace = [](LocalGraphicsState& state) {
        seen.push_back(state.opcode);
        if (state.opcode == kReserved)
            state.trace = nullptr;
    };
    EXPECT_EQ(ScalerFitGlyph(scaler.state, Hinting::on, trace), kScalerOk);
    // The trace is called before the instruction runs, and clearing it stops the program:
    // kReserved is recorded but does not panic. The kENDF of function 0 is not seen.
    EXPECT_EQ(seen, (std::vector<int>{kPUSHW, kPUSHW, kCALL, kDUP, kADD, kReserved}));
}

} // namespace
