#pragma once

#include "App/PlugIn/Core/KVCore.h"

extern const KVInterfaceSuite kKVInterface;
extern const KVCachesSuite kKVCaches;

// Loads the plug-in when needed. The message may be null; `result` gets the plug-in's answer.
KVErr KVSendMessage(KVPlugin* plugin, const char* caller, const char* selector, void* message, KVErr* result);

// Names the adapter in the message and sends it to the adapter's plug-in. Without `answer`, an error that this answers
// counts as one of the sending.
KVErr KVSendToAdapter(KVAdapter& adapter, const char* selector, KVAdapterMessage& message, KVErr* answer = nullptr);

// Once only; whatever the plug-in answers, it counts as started.
void KVStartPlugin(KVPlugin& plugin);
