/*
 * Writes custom colours as a small PostScript artwork file, for an export or to put the program's
 * colours back into the user's file. Both ways end in SaveColorsOrTell, where SaveColors does the
 * writing and its answer becomes an alert. WriteColorFile lays out the text itself: header,
 * declarations, then a page with one small path.
 */
#include "App/Dialog/Paint/ColorFile.h"

#include "App/Art/Paint/CCDict.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/UserInterface.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/DataFiles.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/IO/Export/CustomColorComment.h"
#include "App/IO/Export/PsOutput.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/System/Failure.h"
#include "Resources/StringIds.h"

#include <ostream>

// Stops short of %%EndComments, because the colour declarations belong among the header comments.
// kEmptyPage closes them.
constexpr char kHeader[] = R"(%!PS-Zentu-3.0
%%BoundingBox: 0 0 0 0
%LM5_FileFormat 3.0
%LM3_ColorUsage: Color
)";

constexpr char kEmptyPage[] = R"(%%EndComments
%%BeginProlog
%%EndProlog
%%BeginSetup
Zentu_level2_LM5 /initialize get exec
Zentu_cshow /initialize get exec
Zentu_ColorImage_LM6 /initialize get exec
Zentu_Lineamentor_LM5 /initialize get exec
%%EndSetup
%LM5_BeginLayer
1 1 1 1 0 0 0 79 128 255 Lb
(Layer 1) Ln
1 g
0 0 m
100 100 l
f
)";

void WriteColorFile(std::ostream& stream, const CCDict& colors)
{
    PsOutput output;
    const PsOutput::Attachment attachment(output, stream);
    TextOutput(stream) << kHeader;
    // The first entry is flagged, as it opens the list that the others continue. An empty
    // dictionary declares nothing.
    for (int32_t i = 0; i < colors.entries.Count(); ++i)
        DeclareCustomColor(TextOutput(stream), *colors.entries[i], i == 0);
    TextOutput(stream) << kEmptyPage;
    output.EndDocument();
}

// Answers 0, or a FailureString.
static int SaveColors(const FileSpec& file, const CCDict& colors)
{
    const BusyCursorGuard busy;
    const int failure = WriteWholeFile(file, [&](FileDraft& draft) {
        // The trap turns a failure inside the writing into a number, which WriteWholeFile gets as
        // the result of the callback.
        return FailureTrap::Run([&] { WriteColorFile(*draft.Open(kTextStream), colors); });
    });
    // A file that cannot be written to is told apart from writing that failed on the way; 0 stays
    // 0.
    return failure == kFailNotWritable ? kFailureCannotCreate : failure ? kFailureCannotWrite : 0;
}

static void SaveColorsOrTell(Application& owner, const FileSpec& file, const CCDict& colors)
{
    if (const int failure = SaveColors(file, colors))
        owner.ErrorAlert(kStringsFailures, failure);
}

void ExportColors(Application& owner, const CCDict& colors)
{
    FileSpec file;
    file.SetName(dataFiles.userColors.FileSystemName()); // with its folder
    FourCharCode format = 0;
    if (!owner.AskWhereToWrite(file, format, LoadUIString(kStringsFileDialogs, kPromptExportColors)))
        return;
    if (file.IsSameFileAs(dataFiles.programColors))
        owner.ErrorAlert(kStringsFailures, kFailureFactoryColors);
    SaveColorsOrTell(owner, file, colors);
}

void RestoreUserColorFile(Application& owner)
{
    PaintAttributeTable attributes;
    attributes.dictionary = new CCDict;
    // A result other than 0 means that the colours were not loaded, and then the user's file is
    // not touched.
    if (!attributes.dictionary || CCDict::LoadArtworkColors(attributes, true))
        owner.NoMemoryAlert();
    else if (FileSpecExists(dataFiles.userColors))
        SaveColorsOrTell(owner, dataFiles.userColors, *attributes.dictionary);
}
