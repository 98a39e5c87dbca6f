/*
 * Reads options of the form name=value out of a text and stores each through the pointer of the
 * record with that name; variables for which the text has no word keep their defaults.
 */
#include "PlugIns/Raster/Tables/Options.h"

#include "PlugIns/Raster/Library/Core/Memory.h"
#include "PlugIns/Raster/Library/Core/Words.h"

#include <cstring>

NiStatus NiParseOptions(const NiOptionRecord* options, const char* text)
{
    if (!text || !*text)
        return NI_OK;
    const NiText copy = NiCopyText(text);
    if (!copy)
        return TABLE_ERROR | NO_MEMORY;

    const NiWords words = NiSplitWords(copy.get());
    for (const char* word : words.All()) {
        const char* equals = std::strchr(word, '=');
        if (!equals)
            continue;
        const NiOptionRecord* option = options;
        // The whole name must match, up to the equals sign. If a name comes twice, both are stored
        // in turn.
        while (option->name && option->name != std::string_view(word, equals))
            ++option;
        if (option->name && option->type <= PT_INT2_ARRAY)
            NiGetValue(option->type, equals + 1, option->value);
    }
    return NI_OK;
}

NiStatus NiParseOption(const char* name, NiParamType type, void* value, const char* text)
{
    const NiOptionRecord options[] = {{name, value, type}, {}};
    return NiParseOptions(options, text);
}
