#pragma once

#include "Platform/User/Windows/WindowRecord.h"

// Null when no class has that name or atom.
ClassRecord* FindClass(NameOrNumber name);
