/*
 * Keeps the last dialog's error in one static number, which reading does not clear.
 */
#include "Platform/Shell/DialogError.h"

#include "Platform/Shell/CommonDialogs.h"

static uint32_t lastError = 0;

void SetDialogError(uint32_t error)
{
    lastError = error;
}

uint32_t CommDlgExtendedError()
{
    return lastError;
}
