#pragma once

#include "Fonts/TrueType/Bytecode/Rounding.h"
#include "Fonts/TrueType/Scaler/ScalerMatrix.h"
#include "Fonts/TrueType/Scaler/UnitScaling.h"
#include "Fonts/TrueType/Scaler/Zone.h"

#include <array>
#include <string_view>

// The machine that runs the hints of a TrueType font.

struct LocalGraphicsState;

using Instruction = void (*)(LocalGraphicsState& state);
using InstructionTable = std::array<Instruction, 256>;

// Called before every instruction. It stops the program by clearing the state's `trace`.
using TraceCallback = void (*)(LocalGraphicsState& state);

enum ProgramId : uint8_t { kControlValueProgram, kFontProgram, kGlyphProgram };

enum InstructionControl : uint32_t { kInhibitHinting = 1, kKeepDefaultParameters = 2 };

// The upper half of the scan control word.
enum ScanType : uint32_t { kScanWithStubs, kScanWithoutStubs, kScanWithoutDropoutControl };
constexpr int kScanTypeShift = 16;

// A function, or an instruction that the font defines: a piece of one of its two programs.
struct DefinitionRecord {
    uint32_t offset = 0, length = 0;
    ProgramId program = kGlyphProgram; // which defines nothing: this one is undefined
    uint8_t opcode = 0;
};

// What the control value program may settle for all glyphs, and each glyph for itself.
struct GraphicsParameters {
    F26Dot6 controlValueCutIn = 68;
    F26Dot6 singleWidthCutIn = 0;
    F26Dot6 singleWidth = 0;
    int16_t singleWidthInUnits = 0;
    F26Dot6 minimumDistance = kPixel;
    uint32_t scanControl = 0;
    uint32_t instructionControl = 0;
    RoundState rounding;
    int16_t deltaBase = 9, deltaShift = 3;
    bool autoFlip = true;
};

// What lives longer than one program.
struct GlobalGraphicsState {
    void SetDefaultParameters() { working = defaults = {}; }

    // Programs can loop for ever. The budget is for a whole glyph, in bytes of instructions and points moved.
    void RenewBudget() { budget = 2'000'000; }

    const InstructionTable* instructions = nullptr;
    std::vector<int32_t> stack, storage;
    std::vector<F26Dot6> controlValues;
    std::vector<DefinitionRecord> functions, instructionDefinitions;
    size_t maxInstructionDefs = 0;

    Fixed ppem = 0;
    int32_t pointSize = 0;
    UnitScaling scale;
    TransformInfo transform;
    std::array<F26Dot6, 4> engineCompensation = {}; // by the kind of distance: gray, black, white
    GraphicsParameters defaults, working;

    std::array<std::string_view, 2> programs; // by ProgramId, while one runs
    ProgramId running = kGlyphProgram;
    int64_t budget = 0;
};

InstructionTable BuildInstructionTable();

// Raises kInterpreterPanic for what is no instruction, for an operand beyond its area, and at the end of the budget.
void ExecuteProgram(GlobalGraphicsState& global, const Zone& twilight, const Zone& glyph, std::string_view program,
                    TraceCallback trace);
