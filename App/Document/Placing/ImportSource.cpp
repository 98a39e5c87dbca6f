/*
 * Remembers where art is to come from and reads it when the command asks. The functions that make
 * a source fill in just what its origin needs, and Read branches on that origin. Text goes through
 * a stream to ReadArtwork, a picture is cloned into a new list, copied art is handed out, and a
 * file goes to the reader for its type. A file of type 0 is identified first, and the type found
 * is kept.
 */
#include "App/Document/Placing/ImportSource.h"

#include "App/Art/Picture/RasterArt.h"
#include "App/Document/Files/WarningsDialog.h"
#include "App/Document/Placing/ArtReaders.h"
#include "App/Framework/Application/Application.h"
#include "App/IO/Streams/FileTypes.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "Resources/StringIds.h"

#include <istream>

static bool IsArtworkType(FourCharCode type)
{
    return type == kFileTypeText || type == kFileTypeEps;
}

ImportSource ImportSource::OfFile(const FileSpec& file, FourCharCode type)
{
    ImportSource source(kFile);
    source.file = file;
    source.type = type;
    return source;
}

ImportSource ImportSource::OfArtworkText(GlobalHandle block)
{
    ImportSource source(kText);
    source.text = block;
    return source;
}

ImportSource ImportSource::OfPicture(const RasterArt& picture)
{
    ImportSource source(kPicture);
    source.picture = &picture;
    return source;
}

ImportSource ImportSource::OfArt(const ArtList& art)
{
    ImportSource source(kArt);
    // Without memory the copy is null, which Read answers with kImportNoMemory.
    source.copies.reset(art.Clone());
    return source;
}

bool ImportSource::BringsNames() const
{
    // For a file given with type 0 this is settled only after Read has identified it.
    return origin == kText || IsArtworkType(type);
}

ImportResult ImportSource::Read(PaintAttributeTable& paint, std::unique_ptr<ArtList>& art)
{
    if (origin == kText) {
        const std::unique_ptr<std::istream> stream = FileSpec::OpenInputStream(text);
        uint32_t untold = 0;
        return stream ? ReadArtwork(*stream, paint, art, untold) : kImportNoMemory;
    }
    // Copied art leaves the source here; a second Read would find null and answer kImportNoMemory.
    art.reset(origin == kArt ? copies.release() : new ArtList);
    if (!art || (origin == kPicture && art->AppendNew(picture->Clone())))
        return kImportNoMemory;
    return origin == kFile ? ReadFile(paint, art) : kImported;
}

ImportResult ImportSource::ReadFile(PaintAttributeTable& paint, std::unique_ptr<ArtList>& art)
{
    // Shown before the reading starts, because ReadArtwork clears the collected warnings.
    if (WarnOfOldFile(file))
        ReportReadingWarnings();
    if (const ImportResult failure = type ? kImported : IdentifyFile())
        return failure;
    if (IsArtworkType(type))
        return ReadArtworkFile(file, paint, art);
    if (type == kFileTypeBitmap)
        return ReadBitmapFile(file, *art);
    const FileFormat* const format = application->fileFormatRegistry->FindFormat(FileFormatRegistry::kImportable, type);
    return format && format->GetPlugin() ? ReadThroughPlugIn(*format, file, *art) : kImportRefused;
}

ImportResult ImportSource::IdentifyFile()
{
    // LM text is tried first, then the plug-ins in the order of the registry. BMP comes last, so a
    // plug-in that accepts such a file is preferred to the reader here.
    if (IsArtworkFile(file)) {
        type = kFileTypeText;
        return kImported;
    }
    for (const FileFormat& format : application->fileFormatRegistry->Formats(FileFormatRegistry::kImportable)) {
        if (!format.GetPlugin())
            continue;
        // Just asks whether the plug-in takes the file, without an artwork to fill. A refusal
        // leads to the next format, but lack of memory ends the search.
        const KVErr answer = format.Send(kLMCheckSelector, file.FileSystemName(), kLMImport);
        if (answer == kLMOutOfMemory)
            return kImportNoMemory;
        if (answer == kKVNoError) {
            type = format.GetType();
            return kImported;
        }
    }
    if (!IsBitmapFile(file))
        return RefuseImport(kErrorUnknownFormat);
    type = kFileTypeBitmap;
    return kImported;
}
