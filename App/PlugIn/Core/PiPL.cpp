/*
 * Reads properties out of raw bytes and checks each length before it follows it. PiPLReader steps
 * through a body, bounded by a count and by the bytes left, while the functions below it look into
 * the data of a single property. Damaged data end the reading or give an empty answer instead of
 * an error.
 */
#include "App/PlugIn/Core/PiPL.h"

#include "Platform/Kernel/Modules/Resources.h"

#include <cstring>

static constexpr size_t kWord = sizeof(int32_t);

static int32_t WordAt(const char* bytes)
{
    int32_t word;
    // Copied bytewise because the address may not be a multiple of 4.
    std::memcpy(&word, bytes, kWord);
    return word;
}

// A body that lies in no resource was made by running code, which is trusted.
PiPLReader::PiPLReader(const void* body) : next(static_cast<const char*>(body)), bytesLeft(ResourceBytesFrom(body))
{
    constexpr size_t kVersionAndCount = 2 * kWord;
    // No resource means no known size, so the count in the body is then the one thing that ends
    // the walk.
    if (bytesLeft == 0)
        bytesLeft = SIZE_MAX;
    // Too short for version and count: `countLeft` stays 0, and Next gives false at once.
    if (bytesLeft < kVersionAndCount)
        return;
    countLeft = WordAt(next + kWord);
    next += kVersionAndCount;
    bytesLeft -= kVersionAndCount;
}

bool PiPLReader::Next(PIProperty& head, const char*& data)
{
    if (countLeft < 1 || bytesLeft < sizeof head)
        return false;
    std::memcpy(&head, next, sizeof head);
    const size_t size = sizeof head + PaddedLength(head.length);
    // The sign needs its own test: a length of -8 would wrap around to a size smaller than the
    // head and pass the second one. A length of 5 takes 8 bytes behind the head.
    if (head.length < 0 || size > bytesLeft)
        return false;
    data = next + sizeof head;
    next += size;
    bytesLeft -= size;
    --countLeft;
    return true;
}

bool KVHasKindProperty(const void* body)
{
    PiPLReader reader(body);
    PIProperty head;
    const char* data;
    while (reader.Next(head, data)) {
        // Any length above 0 will do for reading a word, since Next has checked the data padded to
        // 4 bytes.
        if (head.vendor == kKVVendor && head.key == kKVKindProperty && head.length > 0 && WordAt(data) == kKVKind)
            return true;
    }
    return false;
}

static std::string_view DataOf(const PIProperty* property)
{
    return property && property->length > 0 ? std::string_view(property->Data(), property->length) : "";
}

uint32_t PropertyWord(const PIProperty* property)
{
    return DataOf(property).size() >= kWord ? WordAt(property->Data()) : 0;
}

const char* PropertyText(const PIProperty* property)
{
    return DataOf(property).find('\0') != std::string_view::npos ? property->Data() : nullptr;
}

bool ExportsSuite(const PIProperty* exports, std::string_view name, int32_t apiVersion)
{
    std::string_view rest = DataOf(exports);
    rest.remove_prefix(std::min(kWord, rest.size()));
    for (uint32_t count = PropertyWord(exports); count > 0 && rest.size() >= kWord; --count) {
        // A name of 2 letters with its zero is padded to 4 bytes, and the version adds 4, so the
        // length is 8. A negative one becomes huge as unsigned and fails the test against the
        // rest.
        const size_t length = static_cast<uint32_t>(WordAt(rest.data())); // of the padded name and the version
        rest.remove_prefix(kWord);
        // Below 4 there is no room for the version, and the subtraction that follows would wrap
        // around.
        if (length < kWord || length > rest.size())
            return false;
        const std::string_view padded = rest.substr(0, length - kWord);
        if (padded.substr(0, padded.find('\0')) == name && WordAt(rest.data() + padded.size()) == apiVersion)
            return true;
        rest.remove_prefix(length);
    }
    return false;
}
