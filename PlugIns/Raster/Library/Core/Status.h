#pragma once

#include <cstddef>
#include <cstdint>

struct NiContext;

// 0 is success. What fails answers a bare code (the low half); each layer that passes it upward adds its category.
using NiStatus = uint32_t;

constexpr NiStatus NI_OK = 0;

#define NI_STATUS_CODE(name, number) constexpr NiStatus name = number;
#include "PlugIns/Raster/Library/Core/StatusCodes.inc"
#undef NI_STATUS_CODE

constexpr NiStatus RENDER_ERROR = 0x10000;
constexpr NiStatus ATTR_ERROR = 0x20000;
constexpr NiStatus LIGHT_ERROR = 0x40000;
constexpr NiStatus TABLE_ERROR = 0x80000;
constexpr NiStatus GEOM_ERROR = 0x100000;
constexpr NiStatus SHADOW_ERROR = 0x200000;
constexpr NiStatus PACKET_ERROR = 0x400000;
constexpr NiStatus PRIMITIVE_ERROR = 0x800000;
constexpr NiStatus USER_DEF_ERROR = 0x1000000;
constexpr NiStatus ERROR_CALLBACK_ABORT = 0x20000000;
constexpr NiStatus TERMINATE = 0x40000000; // the whole render stops; nobody reports it again

constexpr NiStatus NiStatusCode(NiStatus status)
{
    return status & 0xFFFF;
}

// A failure gains the category; success stays success.
constexpr NiStatus NiInCategory(NiStatus status, NiStatus category)
{
    return status ? status | category : NI_OK;
}

constexpr NiStatus NiFirstFailure(NiStatus first, NiStatus second)
{
    return first ? first : second;
}

// One line, cut to the buffer, which is answered.
char* NfStatusText(NiStatus status, intptr_t word, char* buffer, size_t size);

// Answers 0 to go on, anything else to stop the render.
using NiErrorCallback = int32_t (*)(NiStatus status, intptr_t word);

NiStatus NfSetErrorCallback(NiContext& context, NiErrorCallback callback);

// Gives the application its say: 0 means go on without what failed, anything else carries TERMINATE.
NiStatus NiHandleError(NiStatus status, const NiContext& context, intptr_t word = 0);

// Fills the slots that a class leaves empty: `slot = NiAnswer<STUBBED_OUT>` fits any signature.
template<NiStatus answer, class... Arguments>
NiStatus NiAnswer(Arguments...)
{
    return answer;
}
