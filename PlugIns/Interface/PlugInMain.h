#pragma once

#include "PlugIns/Interface/KVMessages.h"

// The one function that a plug-in's file shows, under the name that its PiPL resource gives. It is defined in the
// plug-in's Main.cpp, which no test program links.
extern "C" __attribute__((visibility("default"))) KVErr PlugInMain(const char* caller, const char* selector,
                                                                   void* message) asm("main");
