#pragma once

// Files, printers, other programs.
#include "Platform/Shell/Browser.h"
#include "Platform/Shell/Clipboard.h"
#include "Platform/Shell/CommonDialogs.h"
#include "Platform/Shell/Ole.h"
