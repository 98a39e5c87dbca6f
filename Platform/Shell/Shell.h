#pragma once

// Files, printers, other programs.
#include "Platform/Shell/Browser.h"
#include "Platform/Shell/CommonDialogs.h"
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/Shell/Exchange/Ole.h"
