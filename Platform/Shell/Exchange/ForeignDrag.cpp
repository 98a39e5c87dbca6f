/*
 * Brings drags from other programs, and files dropped from the desktop, to this program's drop
 * targets. TakeForeignDrag receives the screen's events and passes them to MoveTo, DropAt or
 * EndForeignDrag. These share one visit, which holds the target that the drag is over and the data
 * made for it. A target gets DragEnter first, then DragOver for further moves, and at last either
 * Drop or DragLeave. The data is a ForeignData, which fetches and converts contents only when
 * GetData asks.
 */
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Platform/Shell/Exchange/DesktopFormats.h"
#include "Platform/Shell/Exchange/DropTargets.h"
#include "Platform/Shell/Exchange/FormatList.h"
#include "Platform/User/ScreenAccess.h"

#include <algorithm>
#include <charconv>
#include <sstream>

namespace {

constexpr char kFileListType[] = "text/uri-list";

// What another program has dragged here. It is fetched when it is asked for.
class ForeignData final : public Counted<IDataObject, IID_IDataObject> {
public:
    ForeignData(const std::vector<uint16_t>& formats, std::function<void*(uint16_t)> fetch) : fetch(std::move(fetch))
    {
        for (const uint16_t format : formats)
            entries.push_back({.clipboardFormat = format, .medium = TymedForFormat(format)});
    }

    OleResult GetData(FORMATETC* format, StorageMedium* medium) override
    {
        if (QueryGetData(format) != S_OK)
            return DV_E_FORMATETC;
        *medium = {TymedForFormat(format->clipboardFormat), fetch(format->clipboardFormat)};
        return medium->handle ? S_OK : E_FAIL;
    }
    OleResult GetDataHere(FORMATETC*, StorageMedium*) override { return DV_E_FORMATETC; }
    OleResult QueryGetData(FORMATETC* format) override
    {
        return (format->aspect & DVASPECT_CONTENT) && HasFormat(entries, *format) ? S_OK : DV_E_FORMATETC;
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
        *result = direction == DATADIR_GET ? new FormatList(entries) : nullptr;
        return *result ? S_OK : E_NOTIMPL;
    }
    OleResult DAdvise(FORMATETC*, uint32_t, IAdviseSink*, uint32_t*) override { return OLE_E_ADVISENOTSUPPORTED; }
    OleResult DUnadvise(uint32_t) override { return OLE_E_ADVISENOTSUPPORTED; }
    OleResult EnumDAdvise(IUnknown**) override { return OLE_E_ADVISENOTSUPPORTED; }

private:
    std::vector<FORMATETC> entries;
    const std::function<void*(uint16_t)> fetch;
};

// The real paths among the lines of addresses.
std::vector<std::string> FilesOf(const std::string& addresses)
{
    constexpr std::string_view kScheme = "file://";
    constexpr int kHexadecimal = 16;
    std::vector<std::string> files;
    std::istringstream lines(addresses);
    // Reading stops at any white space, so CR LF line ends vanish too. A space inside a path has
    // to arrive as %20.
    for (std::string line; lines >> line;) {
        if (!line.starts_with(kScheme))
            continue;
        std::string& file = files.emplace_back();
        for (size_t at = line.find('/', kScheme.size()); at < line.size(); ++at) {
            uint8_t byte = line[at];
            if (byte == '%' && at + 2 < line.size()) {
                std::from_chars(&line[at + 1], &line[at + 3], byte, kHexadecimal);
                at += 2;
            }
            file += static_cast<char>(byte);
        }
    }
    return files;
}

GlobalHandle BlockOfFiles(const std::vector<std::string>& files)
{
    std::string paths;
    for (const std::string& file : files)
        paths += ProgramPath(file) + '\0';
    return files.empty() ? nullptr : BlockOf(paths + '\0');
}

IDataObject* NewDataOf(const ScreenEvent& event)
{
    if (!event.drag)
        return new ForeignData({CF_HDROP}, [files = event.files](uint16_t) { return BlockOfFiles(files); });

    // The lambdas hold their own copies of the pointer, so the drag object lives as long as the
    // data does.
    const auto offers = [drag = event.drag](const std::string& type) {
        return std::ranges::count(drag->Types(), type);
    };
    // HandleFromDesktop tries PNG and then BMP though perhaps only one is offered, so a type that
    // is not offered reads as empty.
    const auto read = [drag = event.drag, offers](const std::string& type) {
        return offers(type) ? drag->Data(type) : "";
    };
    std::vector<uint16_t> formats = FormatsOfTypes(event.drag->Types());
    if (offers(kFileListType))
        formats.push_back(CF_HDROP);
    return new ForeignData(formats, [read](uint16_t format) {
        return format == CF_HDROP ? BlockOfFiles(FilesOf(read(kFileListType))) : HandleFromDesktop(format, read);
    });
}

// A drag's stay over one target.
struct Visit {
    // Only compared with the drag of a new event, never dereferenced; null for dropped files.
    const IncomingDrag* drag = nullptr;
    Held<IDropTarget> target;
    Held<IDataObject> data;
    bool isWanted = false;
};
Visit visit;

void MoveTo(const ScreenEvent& event)
{
    IDropTarget* const below = DropTargetAt(event.point);
    uint32_t effect = DROPEFFECT_COPY;
    OleResult answer = E_FAIL;
    // The same target under a different drag counts as a new visit, because the data is different.
    if (below && below == visit.target.get() && event.drag.get() == visit.drag) {
        answer = below->DragOver(0, event.point, &effect);
    } else {
        EndForeignDrag();
        if (below) {
            visit = {event.drag.get(), NewReference(below), Held<IDataObject>(NewDataOf(event))};
            answer = below->DragEnter(visit.data.get(), 0, event.point, &effect);
        }
    }
    visit.isWanted = answer >= S_OK && (effect & DROPEFFECT_COPY);
}

bool DropAt(PixelPoint point)
{
    // A drop counts only where the last move was accepted; over another target it ends like a drag
    // that leaves.
    if (!visit.isWanted || DropTargetAt(point) != visit.target.get()) {
        EndForeignDrag();
        return false;
    }
    // Emptied before the call, so a target that revokes itself during Drop gets no DragLeave as
    // well. Until the end, last keeps the target and the data alive.
    const Visit last = std::exchange(visit, {});
    uint32_t effect = DROPEFFECT_COPY;
    return last.target->Drop(last.data.get(), 0, point, &effect) >= S_OK && effect != DROPEFFECT_NONE;
}

} // namespace

void EndForeignDrag()
{
    // The visit is emptied before DragLeave, so a nested call finds nothing to end.
    if (const Visit last = std::exchange(visit, {}); last.target)
        last.target->DragLeave();
}

void TakeForeignDrag(const ScreenEvent& event)
{
    if (event.kind == ScreenEvent::kDragMoved) {
        MoveTo(event);
        event.drag->Answer(visit.isWanted);
    } else if (event.kind == ScreenEvent::kDragDropped) {
        // Finish runs only after the target's Drop has returned, so the target can fetch contents
        // before the drag is finished.
        event.drag->Finish(DropAt(event.point));
    } else if (event.kind == ScreenEvent::kFilesDropped) {
        // Files come in a single event without earlier moves, so this call is what sends the
        // DragEnter.
        MoveTo(event);
        DropAt(event.point);
    } else {
        EndForeignDrag();
    }
}
