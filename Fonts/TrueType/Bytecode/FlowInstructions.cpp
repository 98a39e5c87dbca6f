/*
 * Decides which bytes of a program run next, through branches, jumps, calls and definitions.
 * Skipped code is walked instruction by instruction with the same cursor that execution uses, so a
 * missing end makes TakeCode panic. A definition stores only where its body lies within its
 * program; a call finds those bytes through the global list of programs and runs them as a nested
 * span.
 */
#include "Fonts/TrueType/Bytecode/Instructions.h"

namespace {

using State = LocalGraphicsState;

void SkipInlineData(State& s, uint8_t opcode)
{
    // Pushed data must be stepped over, or a byte in it that equals the code of EIF or ENDF would
    // end the search. kPUSHB is followed by one byte and the opcode after it by two; kPUSHW is
    // followed by one word.
    if (opcode >= kPUSHB && opcode < kPUSHW + kShortPushes)
        s.TakeCode(opcode < kPUSHW ? opcode - kPUSHB + 1 : 2 * (opcode - kPUSHW + 1));
    else if (opcode == kNPUSHB || opcode == kNPUSHW)
        s.TakeCode(*s.TakeCode(1) * (opcode == kNPUSHW ? 2 : 1));
}

// Answers its opcode.
uint8_t SkipInstruction(State& s)
{
    const uint8_t opcode = *s.TakeCode(1);
    SkipInlineData(s, opcode);
    return opcode;
}

// Past the EIF that matches, or past `earlierEnd` where that belongs to the same IF.
void SkipBranch(State& s, Opcode earlierEnd)
{
    // Each nested IF raises the level, so its ELSE and EIF don't end the search.
    for (int level = 1; level > 0;) {
        const uint8_t opcode = SkipInstruction(s);
        if (opcode == kIF)
            ++level;
        else if (opcode == kEIF || (opcode == earlierEnd && level == 1))
            --level;
    }
}

void If(State& s)
{
    if (!s.Pop())
        SkipBranch(s, kELSE);
}

// The offset counts from the jump itself.
void Jump(State& s, int64_t offset)
{
    // `next` is already past the opcode, hence the 1: a jump at 20 by 5 lands on 25. A target past
    // the end is cut to it below, which ends the span.
    const int64_t target = s.next - 1 - s.start + offset;
    if (target < 0)
        InterpreterPanic();
    // Run has paid for the code ahead, but code gone over again costs anew: an offset of -10 costs
    // 11. An offset of 0 repeats the jump itself and costs 1 each time, so the budget ends it.
    if (offset <= 0)
        s.Spend(1 - offset);
    s.next = s.start + std::min(target, s.end - s.start);
}

template<bool wanted>
void JumpOn(State& s)
{
    // Both operands are popped even when there is no jump.
    const bool condition = s.Pop();
    const int32_t offset = s.Pop();
    if (condition == wanted)
        Jump(s, offset);
}

// Takes the body up to its ENDF. A glyph's program is gone with the glyph, so it can't define anything.
DefinitionRecord ReadDefinition(State& s)
{
    const ProgramId program = s.global.running;
    // Offsets are stored relative to `start`, so the program itself must be running here, not a
    // function called from it.
    if (program == kGlyphProgram || s.start != reinterpret_cast<const uint8_t*>(s.global.programs[program].data()))
        InterpreterPanic();
    const uint8_t* const body = s.next;
    while (SkipInstruction(s) != kENDF) {
    }
    // `next` is past the ENDF, so the 1 keeps that opcode out of the body.
    return {static_cast<uint32_t>(body - s.start), static_cast<uint32_t>(s.next - 1 - body), program};
}

void DefineFunction(State& s)
{
    DefinitionRecord& function = CheckedAt(s.global.functions, s.Pop());
    function = ReadDefinition(s);
}

DefinitionRecord* FindInstructionDefinition(State& s, uint8_t opcode)
{
    const auto found = std::ranges::find(s.global.instructionDefinitions, opcode, &DefinitionRecord::opcode);
    return found == s.global.instructionDefinitions.end() ? nullptr : &*found;
}

void DefineInstruction(State& s)
{
    const uint8_t opcode = static_cast<uint8_t>(s.Pop());
    DefinitionRecord definition = ReadDefinition(s);
    definition.opcode = opcode;
    // A redefinition reuses the old record, so it works even when the maximum is reached.
    if (DefinitionRecord* const old = FindInstructionDefinition(s, opcode))
        *old = definition;
    else if (s.global.instructionDefinitions.size() < s.global.maxInstructionDefs)
        s.global.instructionDefinitions.push_back(definition);
    else
        InterpreterPanic();
}

std::string_view BodyOf(const State& s, const DefinitionRecord& definition)
{
    // An undefined record names kGlyphProgram, which has no entry among the programs, so calling
    // it panics here.
    const std::string_view program = CheckedAt(s.global.programs, definition.program);
    if (size_t{definition.offset} + definition.length > program.size())
        InterpreterPanic();
    return {program.data() + definition.offset, definition.length};
}

std::string_view PopFunction(State& s)
{
    return BodyOf(s, CheckedAt(s.global.functions, s.Pop()));
}

void LoopCall(State& s)
{
    // The function is looked up even if the count is 0 or less and nothing runs.
    const std::string_view body = PopFunction(s);
    for (int32_t count = s.Pop(); count > 0; --count)
        s.Run(body);
}

// ReadDefinition consumes the ENDF of each definition and leaves it out of the body, so one that
// gets executed belongs to none.
void Panic(State&)
{
    InterpreterPanic();
}

constexpr InstructionEntry kInstructions[] = {
    {kIF, If},
    {kELSE, [](State& s) { SkipBranch(s, kEIF); }},
    {kEIF, [](State&) {}},
    {kJMPR, [](State& s) { Jump(s, s.Pop()); }},
    {kJROT, JumpOn<true>},
    {kJROF, JumpOn<false>},
    {kFDEF, DefineFunction},
    {kIDEF, DefineInstruction},
    {kCALL, [](State& s) { s.Run(PopFunction(s)); }},
    {kLOOPCALL, LoopCall},
    {kENDF, Panic},
    {kReserved, Panic},
};

} // namespace

InstructionList FlowInstructions()
{
    return kInstructions;
}

void CallInstructionDefinition(LocalGraphicsState& state)
{
    const DefinitionRecord* const definition = FindInstructionDefinition(state, state.opcode);
    if (!definition)
        InterpreterPanic();
    state.Run(BodyOf(state, *definition));
}
