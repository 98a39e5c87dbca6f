#include "Platform/Shell/Exchange/FormatList.h"

#include <algorithm>

OleResult FormatList::Next(uint32_t count, FORMATETC* to, uint32_t* fetched)
{
    if (!to || (!fetched && count != 1))
        return E_POINTER;
    const size_t taken = std::min<size_t>(count, entries.size() - place);
    std::copy_n(entries.begin() + static_cast<ptrdiff_t>(place), taken, to);
    place += taken;
    if (fetched)
        *fetched = static_cast<uint32_t>(taken);
    return taken == count ? S_OK : S_FALSE;
}

OleResult FormatList::Skip(uint32_t count)
{
    const bool isThere = count <= entries.size() - place;
    place = isThere ? place + count : entries.size();
    return isThere ? S_OK : S_FALSE;
}

OleResult FormatList::Reset()
{
    place = 0;
    return S_OK;
}

OleResult FormatList::Clone(IEnumFORMATETC** result)
{
    auto* const copy = new FormatList(entries);
    copy->place = place;
    *result = copy;
    return S_OK;
}
