/*
 * Turns LM text, BMP files and whatever a plug-in can open into art. The readers answer an
 * ImportResult, in which zero is success, so that a caller can test for failure and pass it on as
 * it is. Text is read against a working copy of the paint table, which is swapped with the
 * caller's once the import has returned. A plug-in is first asked whether it takes the file and
 * then told to read it. The tests for a kind of file open a stream of their own and leave nothing
 * behind.
 */
#include "App/Document/Placing/ArtReaders.h"

#include "App/Art/Artwork.h"
#include "App/Art/Paint/CCDict.h"
#include "App/Art/UserInterface.h"
#include "App/Document/Clipboard/DibPictures.h"
#include "App/Document/Files/WarningsDialog.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/IO/Import/LineamIO.h"
#include "App/IO/Import/ReadingWarnings.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/System/Failure.h"
#include "Resources/StringIds.h"

#include <istream>

ImportResult RefuseImport(int error)
{
    userInterface->ErrorAlert(error);
    return kImportRefused;
}

std::unique_ptr<PaintAttributeTable> WorkingCopyOf(const PaintAttributeTable& table)
{
    std::unique_ptr<PaintAttributeTable> copy(table.Clone());
    // A table without a dictionary gets an empty one in its copy, so that users of the copy can
    // reach the dictionary's entries without a test for null.
    if (copy)
        copy->dictionary = table.dictionary ? table.dictionary->Clone() : new CCDict;
    return copy && copy->dictionary ? std::move(copy) : nullptr;
}

// --- Artwork

bool IsArtworkFile(const FileSpec& file)
{
    const std::unique_ptr<std::istream> stream = OpenFileStream(file, kBinaryStream);
    TextScanner scanner(*stream);
    return LineamIO().CheckHeader(scanner) == 0;
}

ImportResult ReadArtwork(std::istream& stream, PaintAttributeTable& paint, std::unique_ptr<ArtList>& art,
                         uint32_t& status)
{
    const BusyCursorGuard busy;
    ClearReadingWarnings();
    const int failure = FailureTrap::Run([&] {
        // A failure takes all memory back, also that of the patterns which paint refers to.
        const std::unique_ptr<PaintAttributeTable> paintRead = WorkingCopyOf(paint);
        // Raised inside the trap, so it ends in the same answer as a failure within the import.
        if (!paintRead)
            RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
        std::unique_ptr<ArtList> read;
        status = LineamIO().Import(*paintRead, read, stream, kImportCheckHeader);
        // Both results are handed over after the import has returned. A failure before this leaves
        // the caller's art and table as they were.
        art = std::move(read);
        paint.Swap(*paintRead);
    });
    // Whatever failure the trap has caught is answered as lack of memory.
    return failure ? kImportNoMemory : kImported;
}

ImportResult ReadArtworkFile(const FileSpec& file, PaintAttributeTable& paint, std::unique_ptr<ArtList>& art)
{
    uint32_t status = 0;
    // kImported is zero, so this branch is taken for failures alone.
    if (const ImportResult failure = ReadArtwork(*OpenFileStream(file, kBinaryStream), paint, art, status))
        return failure;
    if (status & kReadForeign)
        return RefuseImport(kErrorForeignPostScript);
    const bool isCutShort = status & kReadCutShort;
    // Must come after ReadArtwork, which clears the warnings when it starts, and before the report
    // that shows them.
    if (isCutShort)
        AddReadingWarning(LoadUIString(kStringsText, kReadingTextIncomplete).c_str());
    ReportReadingWarnings();
    if (ShowStatusAlerts(status))
        return kImportRefused;
    // Empty art is refused as foreign, unless the text was cut short. Then the user has already
    // been warned, and the empty list is answered as imported; ImportCommand::Do refuses it
    // without another message.
    return art->IsEmpty() && !isCutShort ? RefuseImport(kErrorForeignPostScript) : kImported;
}

// --- BMP files

namespace {

// The two bytes of the signature and the 12 of BitmapFileHeader. The offset of the pixels counts
// from the start of the file, so it includes them.
constexpr uint32_t kFileHeaderSize = 14;

// What follows the signature, little-endian as this machine is.
struct BitmapFileHeader {
    uint32_t fileSize = 0;
    uint32_t reserved = 0;
    uint32_t pixelOffset = 0;
};

bool TakeSignature(std::istream& stream)
{
    // Leaves the stream just behind the two letters, where BitmapFileHeader begins.
    return stream.get() == 'B' && stream.get() == 'M';
}

bool ReadBytes(std::istream& stream, void* to, std::size_t count)
{
    return !stream.read(static_cast<char*>(to), static_cast<std::streamsize>(count)).fail();
}

// Sound perhaps, but not read here: compressed or with a place of its own for each color, from the top down, or with so
// many bits for each pixel.
bool IsOfOtherKind(const BITMAPINFOHEADER& header)
{
    return header.compression != 0 || header.height < 0 || header.bitsPerPixel == 4 || header.bitsPerPixel == 16;
}

std::size_t BytesLeft(std::istream& stream)
{
    const std::streampos here = stream.tellg();
    const std::streampos end = stream.seekg(0, std::ios::end).tellg();
    // Goes back to where the stream was, so that the caller can read on; zero when that fails.
    return stream.seekg(here) ? static_cast<std::size_t>(end - here) : 0;
}

} // namespace

bool IsBitmapFile(const FileSpec& file)
{
    return TakeSignature(*OpenFileStream(file, kBinaryStream));
}

ImportResult ReadBitmapFile(const FileSpec& file, ArtList& art)
{
    const std::unique_ptr<std::istream> stream = OpenFileStream(file, kBinaryStream);
    BitmapFileHeader head;
    if (!TakeSignature(*stream) || !ReadBytes(*stream, &head, sizeof head) || head.reserved != 0 ||
        head.pixelOffset >= head.fileSize || head.pixelOffset < kFileHeaderSize)
        return RefuseImport(kErrorUnknownFormat);

    // With a pixel offset of 54 in a file of 154 bytes, 140 bytes are left here: 40 of info and
    // 100 of pixels. The subtraction cannot wrap, since offsets below 14 were refused above.
    const std::size_t size = BytesLeft(*stream), infoSize = head.pixelOffset - kFileHeaderSize;
    if (infoSize >= size)
        return RefuseImport(kErrorUnknownFormat);
    const BlockArray<uint8_t> bytes = IsMemoryLow(size) ? nullptr : AllocateArray<uint8_t>(size);
    if (!bytes)
        return kImportNoMemory;
    if (!ReadBytes(*stream, bytes.get(), size))
        return RefuseImport(kErrorUnknownFormat);

    const std::span<const uint8_t> info(bytes.get(), infoSize), pixels(bytes.get() + infoSize, size - infoSize);
    // This test comes before the general one so that a known but unsupported kind gets its own
    // message instead of that for an unknown format.
    if (const auto header = ReadDibHeader(info); header && IsOfOtherKind(*header))
        return RefuseImport(kErrorBitmapKind);
    const std::optional<Dib> dib = Dib::Check(info, pixels);
    if (!dib)
        return RefuseImport(kErrorUnknownFormat);
    const BusyCursorGuard busy;
    return art.AppendNew(DibToRasterArt(*dib).release()) ? kImportNoMemory : kImported;
}

// --- Through plug-ins

// The plug-in fills an artwork of its own, so that nothing of a failure is left in the window's.
ImportResult ReadThroughPlugIn(const FileFormat& format, const FileSpec& file, ArtList& art)
{
    Artwork filled;
    const auto send = [&](const char* selector) {
        const BusyCursorGuard busy;
        return format.Send(selector, file.FileSystemName(), kLMImport, &filled);
    };
    if (const KVErr refusal = send(kLMCheckSelector)) {
        userInterface->ErrorAlert(kErrorUnknownFormat);
        return refusal == kLMOutOfMemory ? kImportNoMemory : kImportRefused;
    }
    const KVErr answer = send(kLMGoSelector);
    if (answer == kLMOutOfMemory)
        return kImportNoMemory;
    // A plug-in that answers kLMStopped is refused without a message. TIFF has a text of its own.
    if (answer && answer != kLMStopped)
        format.GetType() == FourCC("TIFF") ? userInterface->ErrorAlert(kErrorTiffKind)
                                           : userInterface->FailureAlert(kFailureCannotOpen);
    if (answer)
        return kImportRefused;

    if (art.MoveAllFrom(filled.children))
        return kImportNoMemory;
    // A parent that still pointed to the local artwork would dangle once this function has
    // returned.
    for (Art* picture : art)
        picture->parent = nullptr;
    return kImported;
}
