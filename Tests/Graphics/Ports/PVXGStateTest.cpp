/*
 * Checks what a graphics state keeps, cuts, shares and gives back as its setters run, mostly
 * through a port on counted memory. The fixture brings up the shared tables and then the port;
 * GSave and GRestore show whether a saved state and its child disturb each other. Failures are
 * made by setting memory.allowed to 0. State() answers the state that is current at that moment,
 * so a reference taken before GSave goes on naming the saved one.
 */
#include "Graphics/Ports/PVXGState.h"
#include "Graphics/PVX.h"
#include "Tests/Graphics/Ports/PlainPort.h"
#include "Tests/Graphics/Raster/TestMemory.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

class GStateTest : public testing::Test {
protected:
    GStateTest()
    {
        InitIdentityMatrix();
        EXPECT_TRUE(InitColorDefaults());
        EXPECT_TRUE(PVXInitPathStroker());
        port = NewPort<PlainPort>(memory, kPVXPostScriptPort);
    }
    ~GStateTest()
    {
        // The port goes first, so that the count of blocks covers all it took and the shared
        // tables are freed after their last user.
        PVXDeletePort(port);
        EXPECT_EQ(memory.blocks, 0) << "blocks that never came back";
        PVXCleanupPathStroker();
        FreeColorDefaults();
    }

    PVXGState& State() { return *port->CurrentGState(); }

    TestMemory memory;
    PlainPort* port;
};

// A server that only counts who holds it.
class HeldServer : public PVXServer {
public:
    // The counts never delete anything, so a server can live on the stack of a test. The state
    // must let go of it before the test ends, since the port outlives the test body.
    HeldServer() : PVXServer{}
    {
        AddRef = [](PVXServer* server) { ++server->refCount; };
        Release = [](PVXServer* server) { --server->refCount; };
    }
};

constexpr Fixed Whole(int value)
{
    return value * kFixedOne;
}

int SoftClips(const PVXGState& state)
{
    int count = 0;
    for (const PVXClipAlphaNode* node = state.softClips; node; node = node->next)
        ++count;
    return count;
}

} // namespace

TEST_F(GStateTest, StartsWithBlackAndPlainLines)
{
    const PVXGState& state = State();
    EXPECT_TRUE(state.valid && state.pathOk && state.dashOk);
    EXPECT_EQ(state.paint.model, kPVXGray);
    EXPECT_EQ(state.paint.component[0], 0);
    EXPECT_EQ(state.paint.alpha, kFixedOne);
    EXPECT_STREQ(state.paint.name, "");
    EXPECT_EQ(state.stroke.lineWidth, kFixedOne);
    EXPECT_EQ(state.stroke.miterLimit, Whole(10));
    EXPECT_NE(state.GetCalibration(kPVXCMYK), nullptr);
    EXPECT_EQ(state.GetCalibration(4), nullptr);
}

TEST_F(GStateTest, CutsProcessColoursToTheirRange)
{
    PVXGState& state = State();
    // The small numbers are raw Fixed values just above 0, so they need no cutting and show which
    // words a setter wrote.
    const PVXColor spot = {"Spot", kFixedHalf, kPVXCMYK, 0, {1, 2, 3, 4}, kFixedHalf};
    const auto components = [&] { return std::vector<Fixed>(state.paint.component, state.paint.component + 4); };
    state.SetColor(&spot);
    state.SetGray(-kFixedHalf);
    EXPECT_EQ(components(), (std::vector<Fixed>{0, 2, 3, 4})) << "the other words stay";
    EXPECT_EQ(state.paint.tint, kFixedOne);
    EXPECT_STREQ(state.paint.name, "");
    EXPECT_FALSE(state.paint.calibrated);

    // 2 is cut to 1 and the raw -1 to 0; the fourth word keeps its 4 because this setter writes
    // three.
    state.SetCalRGBColor(Whole(2), kFixedHalf, -1);
    EXPECT_EQ(components(), (std::vector<Fixed>{kFixedOne, kFixedHalf, 0, 4}));
    EXPECT_TRUE(state.paint.calibrated);
    state.SetCMYKColor(1, 2, 3, Whole(9));
    EXPECT_EQ(components(), (std::vector<Fixed>{1, 2, 3, kFixedOne}));
    EXPECT_FALSE(state.paint.calibrated);

    PVXLabCalibrationHead narrow = *state.lab.Get();
    narrow.range[0] = Whole(-10);
    narrow.range[3] = Whole(20);
    state.SetLabCalibration(&narrow);
    // The narrowed ends cut the second component from -50 to -10 and the third from 50 to 20. The
    // first stops at 100, and the fourth is still the 1 left by SetCMYKColor.
    state.SetLabColor(Whole(120), Whole(-50), Whole(50));
    EXPECT_EQ(components(), (std::vector<Fixed>{Whole(100), Whole(-10), Whole(20), kFixedOne}));
    EXPECT_EQ(state.paint.model, kPVXLab);
}

TEST_F(GStateTest, KeepsTheColourRecordOfAClientAsItIs)
{
    PVXGState& state = State();
    // A check of any kind would change a model of 77 or components of 3 and -2, so their survival
    // shows a plain copy. The null name becomes an empty one.
    const PVXColor wild = {nullptr, kFixedOne, 77, 5, {Whole(3), Whole(-2), 0, 0}, kFixedHalf};
    state.SetColor(&wild);
    EXPECT_EQ(state.paint.component[0], Whole(3));
    EXPECT_EQ(state.paint.component[1], Whole(-2));
    EXPECT_EQ(state.paint.model, 77u);
    EXPECT_EQ(state.paint.alpha, kFixedOne) << "only SetColorAlpha takes the alpha";
    EXPECT_STREQ(state.paint.name, "");

    HeldServer server;
    state.SetAlphaServer(&server);
    state.SetColorAlpha(&wild);
    EXPECT_EQ(state.paint.alpha, kFixedHalf);
    EXPECT_EQ(server.refCount, 0);
}

TEST_F(GStateTest, KeepsColourNamesOfAnyLength)
{
    PVXGState& state = State();
    const std::string longName(40, 'x');
    PVXColor color = {longName.c_str(), kFixedOne, kPVXGray, 0, {}, kFixedOne};
    const int before = memory.allocs;
    state.SetColor(&color);
    EXPECT_EQ(state.paint.name, longName);
    // Forty characters do not fit in the state itself and cost exactly one block.
    EXPECT_EQ(memory.allocs, before + 1);

    port->GSave();
    EXPECT_EQ(State().paint.name, longName);
    State().SetGray(0);
    EXPECT_STREQ(State().paint.name, "");
    State().SetColor(&state.paint); // a record whose name belongs to another state
    port->GRestore();
    EXPECT_EQ(state.paint.name, longName);

    color.name = "ten chars.";
    const int taken = memory.allocs;
    state.SetColor(&color);
    EXPECT_STREQ(state.paint.name, "ten chars.");
    EXPECT_EQ(memory.allocs, taken) << "the larger block is used again";
    // Here the source name is the state's own buffer, so it must not be cleared before it is
    // copied.
    state.SetColor(&state.paint);
    EXPECT_STREQ(state.paint.name, "ten chars.");

    const std::string longer(60, 'y');
    color.name = longer.c_str();
    // Sixty characters exceed the block made for forty, so a new one is asked for and refused; the
    // old name must not remain.
    memory.allowed = 0;
    state.SetColor(&color);
    EXPECT_TRUE(PVXGetError(port));
    EXPECT_STREQ(state.paint.name, "");
}

TEST_F(GStateTest, PutsSenselessStrokeValuesRight)
{
    PVXGState& state = State();
    state.SetLineWidth(-1);
    EXPECT_EQ(state.stroke.lineWidth, 0);
    state.SetMiterLimit(kFixedHalf);
    EXPECT_EQ(state.stroke.miterLimit, kFixedOne);
    // 3 follows 2, so a kept 0 means that the bad code was replaced and not merely ignored.
    const struct {
        int32_t given, kept;
    } codes[] = {{1, 1}, {2, 2}, {3, 0}, {-1, 0}, {0, 0}};
    for (const auto& c : codes) {
        state.SetLineCap(c.given);
        state.SetLineJoin(c.given);
        EXPECT_EQ(state.stroke.lineCap, c.kept) << c.given;
        EXPECT_EQ(state.stroke.lineJoin, c.kept) << c.given;
    }
}

TEST_F(GStateTest, ForgetsAStrokeWhoseOutlineChanges)
{
    class Knowing final : public PVXGState {
    public:
        using PVXGState::knowsStroke;
        using PVXGState::PVXGState;
    };
    Knowing state(*port, kIdentityFixedMatrix);
    // Concat with the identity changes no matrix and must still clear the flag: what counts is the
    // call, not its effect.
    const std::function<void()> changes[] = {
        [&] { state.SetLineWidth(5); },
        [&] { state.SetLineCap(1); },
        [&] { state.SetLineJoin(1); },
        [&] { state.SetMiterLimit(Whole(5)); },
        [&] { state.SetStrokeAdjust(0); },
        [&] { state.SetLineDash(0, 0, nullptr); },
        [&] { state.Translate(1, 1); },
        [&] { state.TranslateFloat(1, 1); },
        [&] { state.Scale(1, 1); },
        [&] { state.ScaleFloat(1, 1); },
        [&] { state.Concat(&kIdentityFixedMatrix, false); },
        [&] { state.SetMatrix(&kIdentityFixedMatrix, false); },
    };
    for (const auto& change : changes) {
        state.knowsStroke = true;
        change();
        EXPECT_FALSE(state.knowsStroke) << &change - changes;
    }
}

TEST_F(GStateTest, DropsNegativeDashes)
{
    const Fixed dashes[] = {3, -1, 4};
    // The -1 falls out and the others close up, so the count goes from 3 to 2; the phase is kept
    // as given.
    State().SetLineDash(7, 3, dashes);
    const PVXStrokeParams& stroke = State().stroke;
    ASSERT_EQ(stroke.dashCount, 2);
    EXPECT_EQ(stroke.dashArray[0], 3);
    EXPECT_EQ(stroke.dashArray[1], 4);
    EXPECT_EQ(stroke.dashPhase, 7);
}

TEST_F(GStateTest, ChangesSharedPartsOnlyForItself)
{
    PVXGState& parent = State();
    // Twenty dashes are more than the ten a state has room for, so they sit in a block that both
    // states can share after GSave.
    Fixed dashes[20];
    std::fill(std::begin(dashes), std::end(dashes), 5);
    parent.SetLineDash(0, 20, dashes);
    const Fixed gamma = parent.gray.Get()->gamma;

    port->GSave();
    // Compares addresses: the child uses the parent's very array until it sets dashes of its own.
    EXPECT_EQ(State().stroke.dashArray, parent.stroke.dashArray);
    const Fixed two[] = {1, 2};
    State().SetLineDash(0, 2, two);
    PVXGrayCalibrationHead head = *parent.gray.Get();
    State().SetGrayCalibration(&head);
    EXPECT_EQ(State().gray.Get(), parent.gray.Get()) << "the same values need no record of their own";
    head.gamma = gamma + 1;
    State().SetGrayCalibration(&head);
    EXPECT_EQ(State().gray.Get()->gamma, gamma + 1);
    port->GRestore();

    EXPECT_EQ(parent.stroke.dashCount, 20);
    EXPECT_EQ(parent.stroke.dashArray[19], 5);
    EXPECT_EQ(parent.gray.Get()->gamma, gamma);
}

TEST_F(GStateTest, IsLeftWithoutDashesThatFitNowhere)
{
    Fixed dashes[20] = {};
    State().SetLineDash(0, 20, dashes);
    port->GSave();
    memory.allowed = 0;
    // The twenty dashes still belong to the saved state too, so the child cannot write over their
    // block and must ask for another, which is refused.
    State().SetLineDash(0, 15, dashes);
    EXPECT_FALSE(State().dashOk);
    EXPECT_EQ(State().stroke.dashCount, 0) << "there is no room for more than ten";
    memory.allowed = 100;
}

TEST_F(GStateTest, HoldsItsServersOnce)
{
    HeldServer color, alpha;
    PVXGState& state = State();
    PlainPort* pattern = NewPort<PlainPort>(memory, kPVXPatternPort);
    EXPECT_TRUE(state.SetPattern(pattern, &kIdentityFixedMatrix, false));
    state.SetColorServerKeepPattern(&color);
    state.SetAlphaServer(&alpha);
    // Setting the same server twice must count once: the 2 after GSave is one for each state.
    state.SetAlphaServer(&alpha);
    EXPECT_EQ(state.GetPattern(), pattern);
    port->GSave();
    EXPECT_EQ(color.refCount, 2);
    EXPECT_EQ(alpha.refCount, 2);
    port->GRestore();
    // Unlike the call that keeps the pattern, this one drops it, while the server stays held once.
    state.SetColorServer(&color);
    EXPECT_EQ(color.refCount, 1);
    EXPECT_EQ(state.GetPattern(), nullptr);
    const Fixed half = kFixedHalf;
    state.SetOpacity(&half);
    // ClipAlpha multiplies: 1 * 0.5 * 0.5 is 0.25, which is kFixedHalf / 2.
    state.ClipAlpha(&half);
    state.ClipAlpha(&half);
    EXPECT_EQ(state.clipAlpha, kFixedHalf / 2);
    EXPECT_EQ(alpha.refCount, 0);
    state.SetGray(0);
    EXPECT_EQ(color.refCount, 0);
    EXPECT_EQ(PVXDeletePort(pattern), 0u);
}

TEST_F(GStateTest, PopsSoftClipsWithoutTouchingSavedOnes)
{
    HeldServer first, second, third;
    PVXGState& saved = State();
    saved.ClipAlphaServer(&first);
    saved.ClipAlphaServer(&second);
    port->GSave();
    // The child pops a node that the saved state still uses, so the node has to live on. The third
    // server then goes on top of the first in the child's list alone.
    State().PopClipAlphaServer();
    State().ClipAlphaServer(&third);
    State().PopClipAlphaServer();
    EXPECT_EQ(third.refCount, 0);
    EXPECT_EQ(SoftClips(State()), 1);
    EXPECT_EQ(SoftClips(saved), 2);
    port->GRestore();
    EXPECT_EQ(SoftClips(saved), 2);
    EXPECT_EQ(saved.softClips->server, &second);

    memory.allowed = 0;
    saved.ClipAlphaServer(&third);
    EXPECT_TRUE(PVXGetError(port));
    EXPECT_EQ(SoftClips(saved), 2);
    saved.PopClipAlphaServer();
    saved.PopClipAlphaServer();
    // One pop more than there are clips: on an empty list it does nothing.
    saved.PopClipAlphaServer();
    EXPECT_EQ(first.refCount + second.refCount + third.refCount, 0);
}

TEST_F(GStateTest, IgnoresThePathAfterAFailureUntilTheNextOne)
{
    PVXGState& state = State();
    const PVXPoint point = {kFixedOne, kFixedOne};
    PVXMoveTo(port, &point);
    memory.allowed = 0;
    // The path may have spare room left, so lines are added until it has to grow and fails.
    while (state.pathOk)
        PVXLineTo(port, &point);
    EXPECT_TRUE(PVXGetError(port));
    memory.allowed = 100;
    const int32_t count = state.path.SegmentCount();
    PVXLineTo(port, &point);
    EXPECT_EQ(state.path.SegmentCount(), count);
    PVXNewPath(port);
    PVXMoveTo(port, &point);
    EXPECT_EQ(state.path.SegmentCount(), 1);
    // The read above cleared the flag, and the ignored line did not raise it again.
    EXPECT_FALSE(PVXGetError(port));
}

TEST_F(GStateTest, RemembersTheMatrixUnderWhichAPatternWasSet)
{
    PVXGState& state = State();
    PVXTranslate(port, Whole(5), 0);
    // A million is beyond a 16.16 Fixed, which ends below 32768, so it would not survive a
    // conversion.
    const PVXFloatMatrix huge = {1, 0, 0, 1, 1e6f, 0};
    PVXSetPattern(port, nullptr, &huge, true);
    PVXTranslate(port, Whole(7), 0);
    // The base keeps the 5 from the time of the setting; the later 7 reaches only the path, which
    // has 5 + 7 = 12.
    EXPECT_EQ(state.GetPatternBaseMatrix().Tx(), 5);
    EXPECT_EQ(state.GetPatternMatrix().Tx(), 1e6);
    EXPECT_EQ(state.path.Matrix().Tx(), 12);
}

TEST_F(GStateTest, StrokesAPathIntoItsOwnOutline)
{
    PVXGState& state = State();
    PVXScale(port, Whole(2), Whole(2));
    state.SetLineWidth(Whole(3));
    const auto outline = [&](int32_t dashes, Fixed length) {
        const Fixed pattern[] = {length, length};
        state.SetLineDash(0, dashes, pattern);
        state.NewPath();
        state.MoveTo({Whole(10), Whole(10)});
        state.LineTo({Whole(20), Whole(10)});
        EXPECT_TRUE(state.stroke.StrokePathInPlace(state.path, false));
        PVXRect bounds = {};
        EXPECT_TRUE(state.path.Bounds(bounds));
        return bounds;
    };
    // On the device the line runs from 20 to 40 at y 20, and the width of 3 becomes 6, so 3 lie on
    // each side: 17 to 23.
    EXPECT_EQ(outline(0, 0), (PVXRect{Whole(20), Whole(17), Whole(40), Whole(23)}));
    // Dashes of 4 cover 10 to 14 and 18 to 20, so the far end is reached as before.
    EXPECT_EQ(outline(2, Whole(4)), (PVXRect{Whole(20), Whole(17), Whole(40), Whole(23)}));
    // One dash of 6 ends at 16, which is 32 on the device; the gap takes the rest.
    EXPECT_EQ(outline(2, Whole(6)), (PVXRect{Whole(20), Whole(17), Whole(32), Whole(23)}));
    EXPECT_EQ(state.path.Matrix().A(), 2) << "the path has its matrix back";

    PVXRect rectangle = {0, 0, Whole(10), Whole(10)};
    EXPECT_EQ(state.stroke.OutsetByMiter(rectangle), Whole(30));
    EXPECT_EQ(rectangle, (PVXRect{Whole(-30), Whole(-30), Whole(40), Whole(40)}));
}
