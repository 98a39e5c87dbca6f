/*
 * Records drawing calls and plays them on other contexts. CreateMetaFileA makes a context with a
 * recording, the drawing calls add to it, and CloseMetaFile turns it into a read-only record with
 * a handle of its own.
 */
#include "Platform/Gdi/ContextRecord.h"
#include "Platform/Gdi/HandleTable.h"

namespace {

using MetafileTable = HandleTable<MetafileHandle, const MetafileRecord>;

MetafileTable& Metafiles()
{
    static MetafileTable& table = *new MetafileTable;
    return table;
}

} // namespace

DeviceContext CreateMetaFileA()
{
    const auto context = std::make_shared<ContextRecord>();
    context->recording = std::make_unique<MetafileRecord>();
    return AddContext(context);
}

MetafileHandle CloseMetaFile(DeviceContext dc)
{
    ContextRecord* context = ContextRecord::Of(dc);
    if (!context || !context->recording)
        return nullptr;
    // Taken out of the context before DeleteDC lets go of it.
    const std::shared_ptr<const MetafileRecord> metafile = std::move(context->recording);
    DeleteDC(dc);
    return metafile->isComplete ? Metafiles().Add(metafile) : nullptr;
}

bool PlayMetaFile(DeviceContext dc, MetafileHandle metafile)
{
    const std::shared_ptr<const MetafileRecord> record = Metafiles().Find(metafile);
    // SaveDC answers 0 for an unknown context, so this checks dc as well; the matching RestoreDC
    // undoes the state changes that the calls make.
    if (!record || SaveDC(dc) == 0)
        return false;
    for (const auto& call : record->calls)
        call(dc);
    return RestoreDC(dc, -1);
}

MetafileHandle CopyMetaFileA(MetafileHandle metafile)
{
    const std::shared_ptr<const MetafileRecord> record = Metafiles().Find(metafile);
    // Both handles share one record, which is never changed, and each is deleted on its own.
    return record ? Metafiles().Add(record) : nullptr;
}

bool DeleteMetaFile(MetafileHandle metafile)
{
    return Metafiles().Remove(metafile) != nullptr;
}
