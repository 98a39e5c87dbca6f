#pragma once

#include "PlugIns/Interface/KVTypes.h"

// The entries of the four built-in plug-ins through which the program draws its own windows. Each registers one type.

KVErr BuiltinViewerA(const char* caller, const char* selector, void* message);   // the outlines of an object's artwork
KVErr BuiltinViewerB(const char* caller, const char* selector, void* message);   // that artwork, painted
KVErr BuiltinViewTypeC(const char* caller, const char* selector, void* message); // a document's wireframe
KVErr BuiltinViewTypeD(const char* caller, const char* selector, void* message); // its shaded vector preview
