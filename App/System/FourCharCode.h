#pragma once

#include "Platform/Kernel/FourCC.h"
