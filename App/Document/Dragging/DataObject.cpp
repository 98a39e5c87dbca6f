/*
 * Implements the OLE data object of a drag, and two helpers for asking any data object. The list
 * of formats is only what the object advertises and answers queries from, while the data comes
 * from the render function at the time of the request. Once that function has been replaced by an
 * empty one, the object can outlive the drag but gives no more data.
 */
#include "App/Document/Dragging/DataObject.h"

#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/Shell/Exchange/FormatList.h"

static FORMATETC EntryFor(uint16_t format)
{
    return {.clipboardFormat = format, .medium = TymedForFormat(format)};
}

void CDataObject::AddFormat(uint16_t format)
{
    formats.push_back(EntryFor(format));
}

OleResult CDataObject::GetData(FORMATETC* format, StorageMedium* medium)
{
    if (!format || !medium)
        return E_OUTOFMEMORY;
    *medium = {};
    if (!(format->aspect & DVASPECT_CONTENT) || format->clipboardFormat == CF_HDROP)
        return DV_E_FORMATETC;
    // A target may still hold the object after the drag, when the renderer is empty and must not
    // be called.
    if (!render)
        return OLE_E_NOTRUNNING;
    return WithoutExceptions([&] {
        // The medium names no other owner, so the receiver frees the handle. A null handle leaves
        // the medium empty and is reported as a format that can't be had.
        if (void* const handle = render(format->clipboardFormat))
            *medium = {TymedForFormat(format->clipboardFormat), handle};
        return medium->handle ? S_OK : DV_E_FORMATETC;
    });
}

OleResult CDataObject::QueryGetData(FORMATETC* format)
{
    if (!(format->aspect & DVASPECT_CONTENT))
        return DV_E_FORMATETC;
    // S_FALSE counts as a success in COM, so a caller has to compare with S_OK, as
    // DataObjectHasFormat does.
    return render && HasFormat(formats, *format) ? S_OK : S_FALSE;
}

OleResult CDataObject::GetCanonicalFormatEtc(FORMATETC*, FORMATETC* out)
{
    if (!out)
        return E_INVALIDARG;
    out->targetDevice = nullptr;
    return DATA_S_SAMEFORMATETC;
}

OleResult CDataObject::SetData(FORMATETC*, StorageMedium* medium, bool release)
{
    // With the release flag the medium has become this object's to free, even though its data is
    // not used. Without the flag it stays the caller's.
    if (medium && release)
        ReleaseStgMedium(medium);
    return S_OK;
}

OleResult CDataObject::EnumFormatEtc(uint32_t direction, IEnumFORMATETC** result)
{
    *result = nullptr;
    if (direction != DATADIR_GET)
        return E_FAIL;
    return WithoutExceptions([&] {
        *result = new FormatList(formats, this);
        return S_OK;
    });
}

OleResult CDataObject::DAdvise(FORMATETC* format, uint32_t flags, IAdviseSink* sink, uint32_t* connection)
{
    return WithoutExceptions([&] {
        // The holder is made at the first request and used again while it exists. If it can't be
        // made, the answer is E_OUTOFMEMORY.
        if (IDataAdviseHolder* made = nullptr; !adviseHolder && CreateDataAdviseHolder(&made) == S_OK)
            adviseHolder.reset(made);
        return adviseHolder ? adviseHolder->Advise(this, format, flags, sink, connection) : E_OUTOFMEMORY;
    });
}

OleResult CDataObject::DUnadvise(uint32_t connection)
{
    const Held<IDataAdviseHolder> holder = std::move(adviseHolder);
    return holder ? holder->Unadvise(connection) : E_FAIL;
}

OleResult CDataObject::EnumDAdvise(IUnknown** result)
{
    return WithoutExceptions([&] { return adviseHolder ? adviseHolder->EnumAdvise(result) : E_FAIL; });
}

bool DataObjectHasFormat(IDataObject& data, uint16_t format)
{
    FORMATETC entry = EntryFor(format);
    return data.QueryGetData(&entry) == S_OK;
}

bool DataObjectGetData(IDataObject& data, uint16_t format, StorageMedium& medium)
{
    FORMATETC entry = EntryFor(format);
    return data.GetData(&entry, &medium) >= S_OK;
}
