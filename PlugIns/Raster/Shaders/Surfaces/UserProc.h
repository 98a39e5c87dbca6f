#pragma once

#include "PlugIns/Raster/Library/Core/Color.h"
#include "PlugIns/Raster/Library/Core/Vector.h"

// An application's own procedure, which the descriptor "userDef name=..." calls for every sample.

enum NiUserField : uint32_t {
    USER_COLOR = 0x1, // may be changed
    USER_POINT = 0x2,
    USER_NORMAL = 0x4, // may be changed
    USER_REFLECT = 0x8,
    USER_UV = 0x10,
    USER_OBJECT_POINT = 0x20,
    USER_TANGENTS = 0x40,
};

struct NiUserSample {
    NiColorSample color;
    NiVector P, N, R;
    NiVector2 uv;
    NiVector Pobj, dPdv, dPdu;
    uint32_t mask; // the fields that are filled; the procedure leaves those in it that it has changed
};

// Any of the functions may be null. A failure of one is that of the procedure.
struct NiUserProc {
    char name[64] = {};
    NiStatus (*init)(char* descriptor, void** data) = nullptr; // the text lasts as long as the procedure
    NiStatus (*shade)(void* data, NiUserSample* sample) = nullptr;
    NiStatus (*dispose)(void* data) = nullptr; // null, unless `init` has run and set it
    uint32_t flags = 0;                        // the fields that it wants
    NiUserProc* next = nullptr;
};

// The list stays the application's, and must outlive the renderers.
NiStatus NfSetUserProcs(NiContext* context, NiUserProc* first);

// The first of that name, or NULL_DESCRIPTOR.
NiStatus NiFindUserProc(const NiContext& context, const char* name, const NiUserProc*& found);
