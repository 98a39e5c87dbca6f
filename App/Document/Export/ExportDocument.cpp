/*
 * Takes the Export command from its questions to a finished file. The type chosen decides the
 * path: vector artwork for text and EPS, a 3DMF file, or pixels for the rest. Pixels come from the
 * view type's own rendering or from rasterized art, and are written as BMP here or by a plug-in.
 * The writers hand a function to WriteOrTell, which runs it on a draft of the file and turns its
 * failure code into an alert.
 */
#include "App/Document/Export/ExportDocument.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Groups/ShownBounds.h"
#include "App/Document/Export/BitmapFile.h"
#include "App/Document/Export/ExportQuestions.h"
#include "App/Document/Export/ViewPicture.h"
#include "App/Document/Files/MetafileDocument.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Geometry/Saturate.h"
#include "App/IO/Export/WriteArtwork.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/Render/RenderDriver.h"
#include "App/System/BusyTicker.h"
#include "App/System/Failure.h"
#include "App/System/ScopedValue.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cerrno>

namespace {

constexpr int kFailTooLargeForFormat = -2; // beside the FailureCodes

// An answer that isn't in the table becomes kFailDiskFull, for which WriteOrTell shows its general
// message that the file cannot be written.
int FailureOfPlugIn(KVErr answer)
{
    const std::pair<KVErr, int> known[] = {
        {kKVNoError, kFailNone},
        {kLMStopped, kFailUserCancel},
        {kLMOutOfMemory, kFailOutOfMemory},
        {KVErrOutOfMemory, kFailOutOfMemory},
        {ENOMEM, kFailOutOfMemory},
        {EACCES, kFailNotWritable},
        {kLMTooLarge, kFailTooLargeForFormat},
    };
    const auto found = std::ranges::find(known, answer, &std::pair<KVErr, int>::first);
    return found == std::end(known) ? kFailDiskFull : found->second;
}

int WriteThroughPlugIn(RasterArt& picture, FileDraft& draft, FourCharCode type)
{
    const FileFormat* const format = application->fileFormatRegistry->FindFormat(FileFormatRegistry::kExportable, type);
    if (!format || !format->GetPlugin())
        return kFailDiskFull;
    const int failure = FailureOfPlugIn(format->Send(kLMGoSelector, draft.Lend(), kLMWrite, &picture));
    // A plug-in may report success although the user cancelled meanwhile. The cancel replaces only
    // kFailNone, so that a real failure is still told.
    return failure == kFailNone && ProgressWasCancelled() ? static_cast<int>(kFailUserCancel) : failure;
}

std::unique_ptr<RasterArt> AskForPictureOf(const WindowArt& art)
{
    constexpr int32_t kBytesPerPixel = 3, kPixelsPerInch = 72;
    constexpr float kHalfPixel = 0.5f; // of the thinnest strokes, which have no width
    if (!art)
        return nullptr;
    Rect2D area = ShownBoundsOf(*art.list, *art.attributes);
    // A negative inset enlarges the area by half a point on each side. At 72 pixels to the inch a
    // point is one pixel, so strokes along the edge aren't cut through.
    if (art.list->GetFlagsUnion() & kArtStroked)
        area.Inset(-kHalfPixel, -kHalfPixel);
    // This also grows the area to whole pixels. The size may change in the question that follows,
    // but the area stays, and RasterizeArea fits it to whatever size was chosen.
    PictureSize size = SizeInWholePixels(area, kPixelsPerInch);
    if (!AskPictureSize(kBytesPerPixel, size))
        return nullptr;
    std::unique_ptr<RasterArt> picture = RasterizeArea(art, area, size.width, size.height);
    if (picture)
        picture->resolution = size.resolution;
    return picture;
}

void ExportAsArtwork(ViewWindow& window, const FileSpec& file, FourCharCode type)
{
    WriteMode mode = kWriteLM6;
    PreviewKind preview = type == kFileTypeEps ? kNoPreview : kPlainFile;
    if (!AskExportOptions(mode, preview))
        return;
    if (const WindowArt art = WindowArt::Of(window))
        ExportArtwork(window, art, file, type, mode, preview);
}

void ExportAsPicture(ViewWindow& window, const FileSpec& file, FourCharCode type)
{
    DocumentWindow* const document = AsDocument(window);
    // Only a document with a view type that isn't a vector one renders its own pixels; any other
    // window has its art rasterized.
    const std::unique_ptr<RasterArt> picture =
        document && !document->IsVectorViewType() ? AskForPixelPicture(*document) : AskForPictureOf(WindowArt(window));
    if (picture)
        ExportPicture(*picture, file, type);
}

} // namespace

bool WriteOrTell(const FileSpec& file, const std::function<int(FileDraft& draft)>& write)
{
    const MessageDelay untilTheFileIsWhole;
    // The busy cursor lasts only as long as the writing and is gone before an alert appears. A
    // cancel gives false like a failure, but shows no message.
    const int failure = WriteWholeFile(file, [&](FileDraft& draft) {
        const BusyCursorGuard busy;
        return write(draft);
    });
    if (failure != kFailNone && failure != kFailUserCancel)
        application->ErrorAlert(kStringsFailures, failure == kFailNotWritable         ? kFailureCannotCreate
                                                  : failure == kFailOutOfMemory       ? kFailureNoMemory
                                                  : failure == kFailTooLargeForFormat ? kFailureFormatTooSmall
                                                                                      : kFailureCannotWrite);
    return failure == kFailNone;
}

void SetUpForWindow(PsOutput& output, ViewWindow& window, WriteMode mode, PreviewKind preview)
{
    output.SetMode(mode);
    output.previewKind = preview;
    output.origin = PrintOrigin(window);
    output.pageRect = window.pageRect;
    output.printRect = window.printRect;
}

void ExportDocument(ViewWindow& window)
{
    FileSpec file;
    if (!application->AskWhereToWrite(file, window.exportType, LoadUIString(kStringsFileDialogs, kPromptExport)))
        return;
    // Read after the dialog, where the user may have picked another type.
    const FourCharCode type = window.exportType;
    if (type == kFileTypeText || type == kFileTypeEps)
        ExportAsArtwork(window, file, type);
    else if (type != kFileType3DMF)
        ExportAsPicture(window, file, type);
    else if (DocumentWindow* const document = AsDocument(window))
        ExportMetafile(*document, file);
}

// The export is over when this returns, and null leaves no command to be done.
Command* DocumentWindow::Export()
{
    ExportDocument(*this);
    return nullptr;
}

bool ExportArtwork(ViewWindow& window, const WindowArt& art, const FileSpec& file, FourCharCode type, WriteMode mode,
                   PreviewKind preview)
{
    // The header lists the custom colours, which the table of rendered art does not know.
    const ScopedValue lent(art.attributes->dictionary, window.GetColorDictionary());
    return WriteOrTell(file, [&](FileDraft& draft) {
        // A failure raised deep in the writing ends at the trap and comes back as a code, which
        // WriteOrTell can then tell.
        return FailureTrap::Run([&] {
            PsOutput output;
            SetUpForWindow(output, window, mode, preview);
            WriteArtworkFile(*draft.Open(ModeOfType(type)), output, *art.list, *art.attributes);
        });
    });
}

bool ExportPicture(RasterArt& picture, const FileSpec& file, FourCharCode type)
{
    return WriteOrTell(file, [&](FileDraft& draft) {
        return type == kFileTypeBitmap ? WriteBitmapFile(*draft.Open(kBinaryStream), picture)
                                       : WriteThroughPlugIn(picture, draft, type);
    });
}

bool ExportMetafile(DocumentWindow& document, const FileSpec& file)
{
    return WriteOrTell(file,
                       [&](FileDraft& draft) { return Write3DMFViaPlugin(document, *draft.Open(kBinaryStream)); });
}

std::unique_ptr<RasterArt> RasterizeArea(const WindowArt& art, const Rect2D& area, int32_t width, int32_t height)
{
    constexpr float kSpare = 0.01f;          // of a pixel, so that rounding loses none
    constexpr int64_t kManyPixels = 1 << 24; // only to clear them takes a while
    const BusyCursorGuard busy;
    // The total is the number of drawings expected for all the leaves together. The callback below
    // advances it by one for each drawing and answers whether the user has cancelled.
    const ProgressScope progress(kProgressMessageRendering, kDrawingsOfEachArt * art.list->CountLeavesAll(0));
    // The product is taken in 64 bits, as 70000 by 70000 would overflow 32. The limit is
    // 16,777,216 pixels: 4096 by 4096 just stays within it, 5000 by 4000 does not.
    if (int64_t{width} * height > kManyPixels)
        ProgressAwaitFrame();
    const WatchedDrawing drawing([] {
        ProgressIncrement();
        return ProgressPollCancel();
    });
    // Each direction has its own scale. For 100 pixels over 50 points it is 100.01 / 50 = 2.0002
    // pixels to the point, a trifle more than 2.
    std::unique_ptr<RasterArt> picture(
        RasterizeArtList(*art.list, *art.attributes, (static_cast<float>(width) + kSpare) / (area.x1 - area.x0),
                         (static_cast<float>(height) + kSpare) / (area.y1 - area.y0), &area));
    // Asked before the test for null, so that a cancelled drawing that left no picture isn't told
    // as a lack of memory.
    if (ProgressPollCancelNow())
        return nullptr;
    if (!picture)
        application->NoMemoryAlert();
    return picture;
}
