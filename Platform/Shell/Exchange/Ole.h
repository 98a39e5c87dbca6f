#pragma once

#include "Platform/User/Windows/Windows.h"

// Objects that offer data to others, and dragging them from window to window. Interfaces count their references; the
// last Release destroys. 0 and above are successes.
using OleResult = int32_t;
constexpr OleResult S_OK = 0, S_FALSE = 1, DATA_S_SAMEFORMATETC = 2, DRAGDROP_S_DROP = 3, DRAGDROP_S_CANCEL = 4,
                    DRAGDROP_S_USEDEFAULTCURSORS = 5;
constexpr OleResult E_FAIL = -1, E_NOINTERFACE = -2, E_OUTOFMEMORY = -3, E_INVALIDARG = -4, E_POINTER = -5,
                    E_NOTIMPL = -6, DV_E_FORMATETC = -7, OLE_E_NOTRUNNING = -8, DRAGDROP_E_ALREADYREGISTERED = -9,
                    DRAGDROP_E_NOTREGISTERED = -10, OLE_E_ADVISENOTSUPPORTED = -11;

enum InterfaceId : uint32_t {
    IID_IUnknown,
    IID_IDataObject,
    IID_IEnumFORMATETC,
    IID_IDropSource,
    IID_IDropTarget,
    IID_IDataAdviseHolder,
    IID_IAdviseSink,
};

class IUnknown {
public:
    virtual OleResult QueryInterface(InterfaceId id, void** result) = 0;
    virtual uint32_t AddRef() = 0;
    virtual uint32_t Release() = 0;

protected:
    ~IUnknown() = default;
};

constexpr uint32_t DVASPECT_CONTENT = 1;
constexpr uint32_t TYMED_HGLOBAL = 1, TYMED_GDI = 16, TYMED_MFPICT = 32;
struct FORMATETC {
    uint16_t clipboardFormat = 0;
    void* targetDevice = nullptr;
    uint32_t aspect = DVASPECT_CONTENT;
    int32_t index = -1;
    uint32_t medium = TYMED_HGLOBAL;
};

struct StorageMedium {
    uint32_t medium = 0;
    void* handle = nullptr;            // a GlobalHandle or a BitmapHandle
    IUnknown* releaseObject = nullptr; // frees the handle in its receiver's place when there is one
};
void ReleaseStgMedium(StorageMedium* medium);

struct OwnedMedium : StorageMedium {
    OwnedMedium() = default;
    OwnedMedium(const OwnedMedium&) = delete;
    ~OwnedMedium() { ReleaseStgMedium(this); }
};

class IEnumFORMATETC : public IUnknown {
public:
    virtual OleResult Next(uint32_t count, FORMATETC* entries, uint32_t* fetched) = 0;
    virtual OleResult Skip(uint32_t count) = 0;
    virtual OleResult Reset() = 0;
    virtual OleResult Clone(IEnumFORMATETC** result) = 0;

protected:
    ~IEnumFORMATETC() = default;
};

// Told when data that it asked for changes.
class IAdviseSink : public IUnknown {
public:
    virtual void OnDataChange(FORMATETC* format, StorageMedium* medium) = 0;

protected:
    ~IAdviseSink() = default;
};

constexpr uint32_t DATADIR_GET = 1, DATADIR_SET = 2;
class IDataObject : public IUnknown {
public:
    virtual OleResult GetData(FORMATETC* format, StorageMedium* medium) = 0;
    virtual OleResult GetDataHere(FORMATETC* format, StorageMedium* medium) = 0;
    virtual OleResult QueryGetData(FORMATETC* format) = 0;
    virtual OleResult GetCanonicalFormatEtc(FORMATETC* in, FORMATETC* out) = 0;
    virtual OleResult SetData(FORMATETC* format, StorageMedium* medium, bool release) = 0;
    virtual OleResult EnumFormatEtc(uint32_t direction, IEnumFORMATETC** result) = 0;
    virtual OleResult DAdvise(FORMATETC* format, uint32_t flags, IAdviseSink* sink, uint32_t* connection) = 0;
    virtual OleResult DUnadvise(uint32_t connection) = 0;
    virtual OleResult EnumDAdvise(IUnknown** result) = 0;

protected:
    ~IDataObject() = default;
};

// Remembers who wants to be told.
class IDataAdviseHolder : public IUnknown {
public:
    virtual OleResult Advise(IDataObject* data, FORMATETC* format, uint32_t flags, IAdviseSink* sink,
                             uint32_t* connection) = 0;
    virtual OleResult Unadvise(uint32_t connection) = 0;
    virtual OleResult EnumAdvise(IUnknown** result) = 0; // an IEnumFORMATETC of what they asked for
    virtual OleResult SendOnDataChange(IDataObject* data, uint32_t reserved, uint32_t flags) = 0;

protected:
    ~IDataAdviseHolder() = default;
};
OleResult CreateDataAdviseHolder(IDataAdviseHolder** result);

constexpr uint32_t DROPEFFECT_NONE = 0, DROPEFFECT_COPY = 1, DROPEFFECT_MOVE = 2;
class IDropSource : public IUnknown {
public:
    virtual OleResult QueryContinueDrag(bool escapePressed, uint32_t keyState) = 0; // MK_...
    virtual OleResult GiveFeedback(uint32_t effect) = 0;

protected:
    ~IDropSource() = default;
};

class IDropTarget : public IUnknown {
public:
    virtual OleResult DragEnter(IDataObject* data, uint32_t keyState, PixelPoint point, uint32_t* effect) = 0;
    virtual OleResult DragOver(uint32_t keyState, PixelPoint point, uint32_t* effect) = 0;
    virtual OleResult DragLeave() = 0;
    virtual OleResult Drop(IDataObject* data, uint32_t keyState, PixelPoint point, uint32_t* effect) = 0;

protected:
    ~IDropTarget() = default;
};

OleResult OleInitialize(void* reserved); // from here on, the drags of other programs reach the targets
void OleUninitialize();
OleResult RegisterDragDrop(WindowHandle window, IDropTarget* target); // takes a reference until it is revoked
OleResult RevokeDragDrop(WindowHandle window);
// Runs until the source drops or cancels, and answers which. It holds a reference to the data meanwhile. Other programs
// are offered the types of the clipboard, and only ever copy. Their files come as
// CF_HDROP: the program's paths, each ended by a NUL, and one more at the end.
OleResult DoDragDrop(IDataObject* data, IDropSource* source, uint32_t allowed, uint32_t* effect);
