#pragma once

#include "Fonts/TrueType/Bytecode/LocalGraphicsState.h"
#include "Fonts/TrueType/Bytecode/Opcodes.h"

// The instructions by theme, each theme in the source of its name.

struct InstructionEntry {
    Opcode opcode;
    Instruction instruction;
    int forms = 1; // how many opcodes from that one on
};

using InstructionList = std::span<const InstructionEntry>;

InstructionList StackInstructions();         // pushes, arithmetic, storage
InstructionList FlowInstructions();          // conditions, jumps, definitions
InstructionList SettingInstructions();       // vectors, zones, parameters
InstructionList MeasuringInstructions();     // distances, sizes, control values
InstructionList MovingInstructions();        // single points to their places
InstructionList InterpolatingInstructions(); // other points along with them
InstructionList ExceptionInstructions();     // corrections by a pixel or less

void CallInstructionDefinition(LocalGraphicsState& state); // for every opcode that is in no list
