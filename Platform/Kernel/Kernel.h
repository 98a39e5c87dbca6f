#pragma once

// Everything that the program asks of the system apart from windows and drawing.
#include "Platform/Kernel/Clock.h"
#include "Platform/Kernel/Debugger.h"
#include "Platform/Kernel/Files.h"
#include "Platform/Kernel/GlobalMemory.h"
#include "Platform/Kernel/LastError.h"
#include "Platform/Kernel/Locale.h"
#include "Platform/Kernel/MemoryStatus.h"
#include "Platform/Kernel/Modules.h"
#include "Platform/Kernel/Parameters.h"
#include "Platform/Kernel/Paths.h"
#include "Platform/Kernel/PixelRect.h"
#include "Platform/Kernel/Processes.h"
#include "Platform/Kernel/Registry.h"
#include "Platform/Kernel/Resources.h"
#include "Platform/Kernel/SharedMemory.h"
