/*
 * Sizes the interpreter's memory from the 'maxp' limits and runs the font program, the control
 * value program and glyph programs in it. The runs share `global` and the twilight zone, so what
 * one leaves there is what the next finds. Space must be allocated before a run, and
 * `global.scale` must be set before the control value program, which starts from freshly scaled
 * values.
 */
#include "Fonts/TrueType/Scaler/ScalerState.h"

#include "Fonts/FontBytes.h"

namespace {

// The font's two programs, within the interpreter's reach for one run: functions are places in them.
class BoundPrograms {
public:
    explicit BoundPrograms(ScalerState& state)
        : global(state.global),
          controlValueProgram(state.tables.GetSfntTable(kControlValueProgramTable, TableNeed::optional)),
          fontProgram(state.tables.GetSfntTable(kFontProgramTable, TableNeed::optional))
    {
        // The order has to match ProgramId, which indexes this list.
        global.programs = {controlValueProgram, fontProgram};
    }
    // The views are dropped before the members below give their bytes back to the client.
    ~BoundPrograms() { global.programs = {}; }

private:
    GlobalGraphicsState& global;
    const FetchedBytes controlValueProgram, fontProgram;
};

// A font's own two programs see no glyph.
void RunOwnProgram(ScalerState& state, ProgramId program, TraceCallback trace)
{
    // Comes first, because the program to run is looked up in the list that this fills.
    const BoundPrograms bound(state);
    state.global.SetDefaultParameters();
    state.global.RenewBudget();
    state.global.running = program;
    ExecuteProgram(state.global, state.twilightLayout.BindZone(), {}, state.global.programs[program], trace);
}

} // namespace

void ScalerState::AllocatePrivateFontSpace()
{
    global.storage.assign(2 * maxProfile.maxStorage, 0);
    global.functions.assign(maxProfile.maxFunctionDefs, {});
    global.instructionDefinitions.clear();
    global.maxInstructionDefs = maxProfile.maxInstructionDefs;
    global.controlValues.clear();

    const int32_t twilightPoints = maxProfile.maxTwilightPoints;
    twilightLayout.SetZoneLayout(twilightPoints, 1);
    // One contour spans all the points. With no twilight points its end is -1, which makes
    // PointsOf answer an empty span.
    twilightLayout.contours[0] = {0, twilightPoints - 1};
}

// An empty glyph has a contour of one point, whatever the font says.
void ScalerState::AllocateWorkSpace()
{
    // The phantom points come on top of the larger limit: a font that claims 0 points still gets 1
    // + 4.
    global.stack.assign(maxProfile.maxStackElements, 0);
    glyphLayout.SetZoneLayout(std::max<size_t>({maxProfile.maxPoints, maxProfile.maxCompositePoints, 1}) +
                                  kPhantomPoints,
                              std::max<size_t>({maxProfile.maxContours, maxProfile.maxCompositeContours, 1}));
}

void ScalerState::ScaleControlValues()
{
    const FetchedBytes table = tables.GetSfntTable(kControlValueTable, TableNeed::optional);
    // An odd last byte is ignored, and a missing table leaves no values.
    global.controlValues.resize(std::string_view(table).size() / sizeof(int16_t));
    FontBytes values(table);
    for (F26Dot6& value : global.controlValues)
        value = global.scale(values.S16());
}

void ScalerState::ClearTwilightZone()
{
    std::ranges::fill(twilightLayout.points, ZonePoint());
}

void ScalerState::RunFontProgram(TraceCallback trace)
{
    global.instructionDefinitions.clear();
    RunOwnProgram(*this, kFontProgram, trace);
}

void ScalerState::RunControlValueProgram(TraceCallback trace)
{
    constexpr Fixed kDiagonalAndHalfAUnit = 93194; // a pixel as wide as its diagonal needs no compensation
    // The shift turns 16.16 into 26.6, and the 512 within the constant rounds it. A diameter of
    // 65536 gives 27658 >> 10 = 27; one of 92682 gives 0.
    const F26Dot6 compensation = (kDiagonalAndHalfAUnit - pixelDiameter) >> kFixedTo26Dot6;
    global.engineCompensation = {0, compensation, -compensation, 0};
    ScaleControlValues();
    ClearTwilightZone();
    RunOwnProgram(*this, kControlValueProgram, trace);

    // Glyphs start from the state this program ends with, unless it asked to keep the defaults;
    // its instruction control carries over either way. A program that raises does not get here.
    if (!(global.working.instructionControl & kKeepDefaultParameters))
        global.defaults = global.working;
    global.defaults.instructionControl = global.working.instructionControl;
}

void ScalerState::RunGlyphProgram(const Zone& zone, std::string_view program, TraceCallback trace)
{
    // Function definitions point into the font's two programs, so both are fetched for a glyph as
    // well. Unlike RunOwnProgram, this neither resets the parameters nor renews the budget.
    const BoundPrograms bound(*this);
    global.running = kGlyphProgram;
    ExecuteProgram(global, twilightLayout.BindZone(), zone, program, trace);
}
