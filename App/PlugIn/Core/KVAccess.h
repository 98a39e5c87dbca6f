#pragma once

#include "App/PlugIn/Core/KVPlugins.h"

// A plug-in whose code is loaded. It stays so without any reference, until a flush.
struct KVAccess {
    static constexpr char kTag[] = "an KVAccess";

    KVAccess* next;
    KVPlugin* plugin;
    KVEntry entry;
    int32_t refCount;
    ModuleHandle module;
};

extern const KVAccessSuite kKVAccess;

KVAccess* KVAccessOf(const KVPlugin& plugin); // null while it is not loaded
KVPlugin* KVCurrentPlugin();                  // whose code is being called, or null

// Unloads the code, unless the plug-in objects.
KVErr KVDisposeAccess(KVAccess* access);
// Disposes those that nobody holds and the procedure agrees to.
KVErr KVFlushAccesses(KVFlushProc flushProc, int32_t* count);
KVErr KVFlushAlways(const char* caller, KVAccess* access, int32_t* unload);
// At the very end: unloads what is still held, without a word.
void KVForgetAccesses();

// The module that holds the plug-in's resources; null while it is not loaded.
ModuleHandle GetPluginResourceHandle(KVPlugin* plugin);
