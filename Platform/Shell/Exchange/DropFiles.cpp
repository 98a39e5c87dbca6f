/*
 * Drops a list of files on the registered target at a point, as a whole drag made in one call.
 * DropFiles wraps the paths in a DroppedFiles object that offers CF_HDROP alone, asks the target
 * with DragEnter, and then ends with either Drop or DragLeave. The target gets the list through
 * GetData, during those calls or later if it keeps a reference.
 */
#include "Platform/Kernel/Paths.h"
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Platform/Shell/Exchange/DropTargets.h"
#include "Platform/Shell/Exchange/FormatList.h"

namespace {

class DroppedFiles final : public Counted<IDataObject, IID_IDataObject> {
public:
    explicit DroppedFiles(const std::vector<std::string>& files)
    {
        for (const std::string& file : files)
            paths += ProgramPath(file) + '\0';
        // The extra NUL marks the end of the list: files A and B give A, NUL, B, NUL, NUL.
        paths += '\0';
    }

    OleResult GetData(FORMATETC* format, StorageMedium* medium) override
    {
        if (QueryGetData(format) != S_OK)
            return DV_E_FORMATETC;
        *medium = {TYMED_HGLOBAL, BlockOf(paths), nullptr};
        // The block is new for each call and the receiver's to free, as releaseObject is null.
        return medium->handle ? S_OK : E_OUTOFMEMORY;
    }
    OleResult GetDataHere(FORMATETC*, StorageMedium*) override { return DV_E_FORMATETC; }
    OleResult QueryGetData(FORMATETC* format) override
    {
        const bool fits = format->clipboardFormat == CF_HDROP && (format->medium & TYMED_HGLOBAL) &&
                          (format->aspect & DVASPECT_CONTENT);
        return fits ? S_OK : DV_E_FORMATETC;
    }
    OleResult GetCanonicalFormatEtc(FORMATETC* in, FORMATETC* out) override
    {
        *out = *in;
        out->targetDevice = nullptr;
        return DATA_S_SAMEFORMATETC;
    }
    OleResult SetData(FORMATETC*, StorageMedium*, bool) override { return E_NOTIMPL; }
    OleResult EnumFormatEtc(uint32_t direction, IEnumFORMATETC** result) override
    {
        *result = direction == DATADIR_GET ? new FormatList({FORMATETC{.clipboardFormat = CF_HDROP}}) : nullptr;
        return *result ? S_OK : E_NOTIMPL;
    }
    OleResult DAdvise(FORMATETC*, uint32_t, IAdviseSink*, uint32_t*) override { return OLE_E_ADVISENOTSUPPORTED; }
    OleResult DUnadvise(uint32_t) override { return OLE_E_ADVISENOTSUPPORTED; }
    OleResult EnumDAdvise(IUnknown**) override { return OLE_E_ADVISENOTSUPPORTED; }

private:
    std::string paths;
};

} // namespace

void DropFiles(PixelPoint point, const std::vector<std::string>& files)
{
    IDropTarget* const target = DropTargetAt(point);
    if (!target || files.empty())
        return;
    // The target's own code may revoke its registration during these calls, so this reference
    // keeps it alive until the end.
    target->AddRef();
    IDataObject* const data = new DroppedFiles(files);
    uint32_t effect = DROPEFFECT_COPY;
    // Success alone is not enough: the target must also leave copy in the effect.
    const bool isWanted = target->DragEnter(data, 0, point, &effect) >= 0 && (effect & DROPEFFECT_COPY);
    if (isWanted)
        target->Drop(data, 0, point, &effect);
    else
        target->DragLeave();
    data->Release();
    target->Release();
}
