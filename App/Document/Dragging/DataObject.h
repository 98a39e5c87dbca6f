#pragma once

#include "Platform/Shell/Exchange/Counted.h"

#include <functional>
#include <vector>

// What a drag carries. A format is rendered when a target asks for it, and anew each time.
class CDataObject final : public Counted<IDataObject, IID_IDataObject> {
public:
    using Renderer = std::function<void*(uint16_t format)>; // answers a handle for the receiver, or null

    void FInit(Renderer renderer) { render = std::move(renderer); } // an empty one when the drag is over
    void AddFormat(uint16_t format);

    OleResult GetData(FORMATETC* format, StorageMedium* medium) override; // whether it was added or not
    OleResult GetDataHere(FORMATETC*, StorageMedium*) override { return DV_E_FORMATETC; }
    OleResult QueryGetData(FORMATETC* format) override;
    OleResult GetCanonicalFormatEtc(FORMATETC* in, FORMATETC* out) override;
    OleResult SetData(FORMATETC* format, StorageMedium* medium, bool release) override; // keeps nothing
    OleResult EnumFormatEtc(uint32_t direction, IEnumFORMATETC** result) override;
    OleResult DAdvise(FORMATETC* format, uint32_t flags, IAdviseSink* sink, uint32_t* connection) override;
    OleResult DUnadvise(uint32_t connection) override;
    OleResult EnumDAdvise(IUnknown** result) override;

private:
    Renderer render;
    std::vector<FORMATETC> formats;
    Held<IDataAdviseHolder> adviseHolder;
};

// --- For anybody's data object
bool DataObjectHasFormat(IDataObject& data, uint16_t format);
bool DataObjectGetData(IDataObject& data, uint16_t format, StorageMedium& medium); // which the caller releases

// Whoever calls an interface may be another program's library: no exception must reach it.
template<class Work>
OleResult WithoutExceptions(Work work) noexcept
try {
    return work();
} catch (...) {
    return E_OUTOFMEMORY;
}
