/*
 * Frees what a storage medium carries, through its release object if it has one, else as clipboard
 * data of the matching format, and then clears the record.
 */
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Platform/Shell/Exchange/Ole.h"

void ReleaseStgMedium(StorageMedium* medium)
{
    if (medium->releaseObject)
        medium->releaseObject->Release();
    else if (medium->handle)
        FreeClipboardData(medium->medium == TYMED_GDI      ? CF_BITMAP
                          : medium->medium == TYMED_MFPICT ? CF_METAFILEPICT
                                                           : CF_TEXT,
                          medium->handle);
    *medium = {};
}
