/*
 * Walks through lists of clipboard formats and answers questions about them. FormatList hands out
 * copies of its entries from a moving place, FormatsOf drains such an enumerator into plain format
 * numbers, and HasFormat and TymedForFormat match formats with the media that carry them.
 */
#include "Platform/Shell/Exchange/FormatList.h"

#include "Platform/Shell/Exchange/Clipboard.h"

#include <algorithm>

OleResult FormatList::Next(uint32_t count, FORMATETC* to, uint32_t* fetched)
{
    if (!to || (!fetched && count != 1))
        return E_POINTER;
    // place never exceeds the size, so this cannot wrap. With 3 entries, place 2 and count 2, one
    // entry is copied and S_FALSE returned.
    const size_t taken = std::min<size_t>(count, entries.size() - place);
    std::copy_n(entries.begin() + static_cast<ptrdiff_t>(place), taken, to);
    place += taken;
    if (fetched)
        *fetched = static_cast<uint32_t>(taken);
    return taken == count ? S_OK : S_FALSE;
}

OleResult FormatList::Skip(uint32_t count)
{
    // Too long a skip moves nothing, unlike Next, which gives what is left.
    const bool isThere = count <= entries.size() - place;
    place = isThere ? place + count : place;
    return isThere ? S_OK : S_FALSE;
}

OleResult FormatList::Reset()
{
    place = 0;
    return S_OK;
}

OleResult FormatList::Clone(IEnumFORMATETC** result)
try {
    // The copy goes on from the same place and keeps the owner alive too.
    auto* const copy = new FormatList(entries, owner.get());
    copy->place = place;
    *result = copy;
    return S_OK;
} catch (const std::bad_alloc&) {
    *result = nullptr;
    return E_OUTOFMEMORY;
}

std::vector<uint16_t> FormatsOf(IDataObject& data)
{
    IEnumFORMATETC* made = nullptr;
    if (data.EnumFormatEtc(DATADIR_GET, &made) != S_OK || !made)
        return {};
    const Held<IEnumFORMATETC> list(made);
    std::vector<uint16_t> formats;
    for (FORMATETC entry; list->Next(1, &entry, nullptr) == S_OK;)
        formats.push_back(entry.clipboardFormat);
    return formats;
}

bool HasFormat(const std::vector<FORMATETC>& entries, const FORMATETC& wanted)
{
    return std::ranges::any_of(entries, [&wanted](const FORMATETC& entry) {
        return entry.clipboardFormat == wanted.clipboardFormat && (entry.medium & wanted.medium);
    });
}

uint32_t TymedForFormat(uint16_t format)
{
    return format == CF_BITMAP ? TYMED_GDI : format == CF_METAFILEPICT ? TYMED_MFPICT : TYMED_HGLOBAL;
}
