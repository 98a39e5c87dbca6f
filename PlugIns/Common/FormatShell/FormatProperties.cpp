/*
 * Answers the host's question about needed or offered suites with a list in one block of memory.
 * NewSuiteList first computes the size and then fills the block by the same rules, so both loops
 * must change together. The block belongs to the message until FormatShellRelease frees it.
 */
#include "PlugIns/Common/FormatShell/FormatProperties.h"

#include <cstdlib>
#include <cstring>

constexpr int32_t kWordSize = sizeof(int32_t);

// A format offers no suite, but the core expects a list.
static FormatSuiteEntry filler{"Export Filler", 1};
static FormatSuiteEntry* const kExports[] = {&filler};

static int32_t PaddedSize(const char* name)
{
    // There is always room for the terminating zero: 3 characters take 4 bytes, but 4 take 8.
    return static_cast<int32_t>(std::strlen(name) / kWordSize + 1) * kWordSize;
}

static char* PutWord(char* place, int32_t word)
{
    std::memcpy(place, &word, kWordSize);
    return place + kWordSize;
}

static PIProperty* NewSuiteList(int32_t key, SuiteTable suites)
{
    int32_t length = kWordSize;
    for (const FormatSuiteEntry* const suite : suites)
        length += kWordSize + PaddedSize(suite->name) + kWordSize;
    // The zeros of calloc fill the padding behind the names.
    auto* const property = static_cast<PIProperty*>(std::calloc(1, sizeof(PIProperty) + length));
    if (!property)
        return nullptr;

    *property = {kKVVendor, key, 0, length};
    char* place = PutWord(property->Data(), static_cast<int32_t>(suites.size()));
    for (const FormatSuiteEntry* const suite : suites) {
        const int32_t nameSize = PaddedSize(suite->name);
        // The size of an entry counts the name and the version but not itself: for "Export Filler"
        // 16 + 4 = 20.
        place = PutWord(place, kWordSize + nameSize);
        std::strcpy(place, suite->name);
        place = PutWord(place + nameSize, suite->version);
    }
    return property;
}

void FormatShellProperties(KVPropertiesMessage& message, SuiteTable imports)
{
    if (message.vendor != kKVVendor || (message.key != kKVImportsProperty && message.key != kKVExportsProperty))
        return;
    if (PIProperty* const list = NewSuiteList(message.key, message.key == kKVImportsProperty ? imports : kExports)) {
        message.property = list;
        message.refCon = 0;
    }
}

void FormatShellRelease(KVPropertiesMessage& message)
{
    std::free(message.property);
    // A second release then frees nothing.
    message.property = nullptr;
}
