/*
 * Fills the table that leads from an opcode to its handler. The fallback must go in first, since
 * the lists then overwrite the opcodes they cover.
 */
#include "Fonts/TrueType/Bytecode/Instructions.h"

InstructionTable BuildInstructionTable()
{
    InstructionTable table;
    table.fill(CallInstructionDefinition);
    for (const InstructionList theme :
         {StackInstructions(), FlowInstructions(), SettingInstructions(), MeasuringInstructions(), MovingInstructions(),
          InterpolatingInstructions(), ExceptionInstructions()}) {
        for (const InstructionEntry& entry : theme)
            std::fill_n(&table[entry.opcode], entry.forms, entry.instruction);
    }
    return table;
}
