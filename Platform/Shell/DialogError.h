#pragma once

#include <cstdint>

// What CommDlgExtendedError answers from now on; 0 when a dialog begins.
void SetDialogError(uint32_t error);
