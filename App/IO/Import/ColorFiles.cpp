/*
 * Fills colour dictionaries from files: from the user's own or the factory's set of colours, or
 * from a document. Text artwork is read for the colours of its header alone, while a native
 * document is read whole and its colours are gathered afterwards. ReadFromDocument settles first
 * whether the file exists and what type it has, and then reads inside a FailureTrap and tells the
 * user what went wrong.
 */
#include "App/Art/UserInterface.h"
#include "App/Geometry/View/Camera.h"
#include "App/IO/Import/LineamIO.h"
#include "App/IO/Native/NativeDocument.h"
#include "App/IO/Native/NativeReader.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/Scene/Light.h"
#include "App/Scene/Objects/Scene3D.h"
#include "Resources/StringIds.h"

namespace {

// Both run inside a FailureTrap.

void ReadArtworkColors(std::istream& stream, PaintAttributeTable& attributes)
{
    std::unique_ptr<ArtList> noArt;
    LineamIO().Import(attributes, noArt, stream, kImportCheckHeader | kImportColorsOnly);
}

// False when it has none.
bool ReadColorsOfFile(const FileSpec& file, FourCharCode type, CCDict& colors)
{
    PaintAttributeTable attributes;
    // Colours collect in a dictionary of their own, so a failure during reading leaves the
    // caller's as it was.
    attributes.dictionary = new CCDict;
    if (type == kFileTypeText || type == kFileTypeEps)
        ReadArtworkColors(*OpenFileStream(file, kTextStream), attributes);
    else if (type == kFileTypeZV3F || type == kFileTypeZV3E) {
        // The reader needs somewhere to put the whole document; all but the attributes is dropped
        // at the end of this block.
        Scene3D scene;
        Camera camera;
        OwningList<Light> lights;
        IntRect pageRect, printRect;
        NativeReader(file).ReadObject({scene, camera, attributes, lights, pageRect, printRect});
        AddCustomColorsOf(attributes, *attributes.dictionary);
    }
    // This has to be asked before the loop below, which empties the dictionary.
    const bool hasColors = !attributes.dictionary->entries.IsEmpty();
    while (ColorValue* color = attributes.dictionary->entries.PopFront())
        colors.Add(color, true);
    return hasColors;
}

// Documents of version 9 pass for later ones, since their number has a blank before it; only so are they read.
FourCharCode GuessType(const FileSpec& file)
{
    const std::unique_ptr<std::istream> artwork = OpenFileStream(file, kBinaryStream);
    TextScanner scanner(*artwork);
    if (LineamIO().CheckHeader(scanner) == 0)
        return kFileTypeText;
    // The check of the header has already read from the first stream, so the second guess opens
    // the file anew.
    return GuessNativeFile(*OpenFileStream(file, kBinaryStream));
}

} // namespace

int CCDict::LoadArtworkColors(PaintAttributeTable& attributes, bool useDefaults)
{
    const FileSpec userFile(userInterface->UserColorsPath().c_str());
    const bool usesOwn = !useDefaults && FileSpecExists(userFile);
    const std::unique_ptr<std::istream> stream =
        OpenFileStream(usesOwn ? userFile : FileSpec(userInterface->FactoryColorsPath().c_str()), kTextStream);
    // The answer is non-zero for failure, so a file that can't be opened counts as one only if the
    // defaults were asked for.
    if (stream->fail())
        return useDefaults; // a new document can do without
    return FailureTrap::Run([&] { ReadArtworkColors(*stream, attributes); }) != kFailNone;
}

ColorReading CCDict::ReadFromDocument(const FileSpec& file, FourCharCode type)
{
    if (!FileSpecExists(file)) {
        userInterface->FailureAlert(kFailureCannotOpen);
        return kColorsFileNotOpened;
    }
    if (type == 0)
        type = GuessType(file);
    if (type == 0) {
        userInterface->ErrorAlert(kErrorUnknownFormat);
        return kColorsOfUnknownFile;
    }
    int failure;
    bool hasColors = false;
    {
        // The block ends the busy cursor before an alert can appear.
        const BusyCursorGuard busy;
        failure = FailureTrap::Run([&] { hasColors = ReadColorsOfFile(file, type, *this); });
    }
    // A user who cancelled gets no alert. As hasColors is then still false, the answer is
    // kColorsFailed, the same as for a file without colours.
    if (failure && failure != kFailUserCancel)
        userInterface->NoMemoryAlert();
    if (!failure && !hasColors)
        userInterface->ErrorAlert(kErrorNoColorsInFile);
    return hasColors ? kColorsRead : kColorsFailed;
}
