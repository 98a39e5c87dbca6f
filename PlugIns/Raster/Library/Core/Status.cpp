/*
 * Puts a status into words and lets the application decide whether a failure ends the render. The
 * high half of a status holds category bits and the low half one code; NfStatusText looks up both
 * in tables. NiHandleError asks the callback kept in the context and turns its answer into success
 * or a terminating status.
 */
#include "PlugIns/Raster/Library/Core/Status.h"

#include "PlugIns/Raster/Tables/Context.h"

#include <cstdio>
#include <cstring>

namespace {

struct Name {
    NiStatus value;
    const char* text;
};

#define NI_STATUS_CODE(name, number) {number, #name},
constexpr Name kCodes[] = {
#include "PlugIns/Raster/Library/Core/StatusCodes.inc"
};
#undef NI_STATUS_CODE

constexpr Name kCategories[] = {
    {RENDER_ERROR, "RENDER_ERROR"},     {ATTR_ERROR, "ATTR_ERROR"},
    {LIGHT_ERROR, "LIGHT_ERROR"},       {TABLE_ERROR, "TABLE_ERROR"},
    {GEOM_ERROR, "GEOM_ERROR"},         {SHADOW_ERROR, "SHADOW_ERROR"},
    {PACKET_ERROR, "PACKET_ERROR"},     {PRIMITIVE_ERROR, "PRIMITIVE_ERROR"},
    {USER_DEF_ERROR, "USER_DEF_ERROR"}, {ERROR_CALLBACK_ABORT, "ERROR_CALLBACK_ABORT"},
    {TERMINATE, "TERMINATE"},
};

constexpr const char* kUnknown = "UNKNOWN";

const char* NameOfCode(NiStatus code)
{
    for (const Name& name : kCodes) {
        if (name.value == code)
            return name.text;
    }
    return kUnknown;
}

} // namespace

char* NfStatusText(NiStatus status, intptr_t, char* buffer, size_t size)
{
    // strcat checks no room: all eleven names with their bars take 146 characters and a
    // terminator. Further categories must keep the sum within this size.
    constexpr size_t kRoomForAll = 256;
    char categories[kRoomForAll] = "";
    // Several bits may be set: 0x30000 gives "RENDER_ERROR|ATTR_ERROR" and is printed as 3.
    for (const Name& name : kCategories) {
        if (status & name.value)
            std::strcat(std::strcat(categories, *categories ? "|" : ""), name.text);
    }
    std::snprintf(buffer, size, "Morvel error: Category: %s (%u)  Code: %s (%u)\n", *categories ? categories : kUnknown,
                  status >> 16, NameOfCode(NiStatusCode(status)), NiStatusCode(status));
    return buffer;
}

NiStatus NfSetErrorCallback(NiContext& context, NiErrorCallback callback)
{
    context.errorCallback = callback;
    return NI_OK;
}

NiStatus NiHandleError(NiStatus status, const NiContext& context, intptr_t word)
{
    // Passes through unreported, so a failure that has stopped the render does not reach the
    // callback again in outer layers.
    if (status & TERMINATE)
        return status;
    // Without a callback nothing stops, and the failure is answered with NI_OK.
    const bool stops = context.errorCallback && context.errorCallback(status, word) != 0;
    return stops ? status | ERROR_CALLBACK_ABORT | TERMINATE : NI_OK;
}
