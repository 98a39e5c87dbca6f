#pragma once

#include "PlugIns/Interface/KVTypes.h"

#include <cstddef>
#include <string_view>

// Reading what a plug-in says of itself. Files are not believed: nothing is read beyond the resource or the property.

constexpr size_t PaddedLength(size_t length)
{
    return (length + 3) / 4 * 4;
}

// Walks the properties of a PiPL resource's body, which need not be aligned.
class PiPLReader {
public:
    explicit PiPLReader(const void* body);

    // False behind the last property that is whole.
    bool Next(PIProperty& head, const char*& data);

private:
    const char* next;
    size_t bytesLeft;
    int32_t countLeft = 0;
};

bool KVHasKindProperty(const void* body);

// The first word of the data; 0 without a property or without that many data.
uint32_t PropertyWord(const PIProperty* property);
// Null unless the data hold a text with its end.
const char* PropertyText(const PIProperty* property);
bool ExportsSuite(const PIProperty* exports, std::string_view name, int32_t apiVersion);
