/*
 * Saves a document in a native format or as 3DMF. Save and SaveAs first settle what the user has
 * to decide, and WriteFile does the writing. It renumbers the attributes for the time of writing
 * and makes that final, along with the window's new file and format, only once the whole file is
 * written. For native formats the attribute table also grows for a while by colours that nothing
 * uses.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Art/Paint/CCDict.h"
#include "App/Commands/Notices.h"
#include "App/Document/Files/MetafileDocument.h"
#include "App/Document/Files/StoredDocument.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Alerts.h"
#include "App/IO/Native/NativeDocument.h"
#include "App/IO/Native/OStrm3D.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Scene/Light.h"
#include "App/Scene/Objects/AttributeCompaction.h"
#include "App/System/Failure.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

namespace {

constexpr int kKeepFormat = 3; // of the buttons of kTemplateOlderFormat

// Object windows keep an undo of their own, so clearing the document's alone would leave commands
// that know the scene as it was before.
void ClearUndoOfAll(DocumentWindow& document)
{
    document.ClearUndo();
    document.owner->ForEachWindow(&document, [](ViewWindow& objectWindow) {
        objectWindow.ClearUndo();
        return 0;
    });
}

// A file has custom colours only in its attributes. Those that nothing is painted with, and that new documents lack,
// are given attributes while it is written.
class UnusedColors {
public:
    explicit UnusedColors(PaintAttributeTable& table) : table(table), countBefore(table.Count()) {}
    ~UnusedColors()
    {
        // Taken from the end, so the numbers of the older attributes hold: with 12 before and 3
        // added, 15 shrink back to 12. Whatever else is appended meanwhile goes too.
        while (table.Count() > countBefore)
            delete table.TakeLast();
    }

    int AddToTable()
    {
        // Gathers the colours that need no help: those that new documents have, and those that an
        // attribute already uses.
        PaintAttributeTable known;
        known.dictionary = new CCDict;
        if (!known.dictionary || CCDict::LoadArtworkColors(known, false))
            return kFailOutOfMemory;
        if (const int failure = FailureTrap::Run([&] { AddCustomColorsOf(table, *known.dictionary); }))
            return failure;
        for (const ColorValue* color : table.dictionary->entries) {
            const int32_t place = known.dictionary->Find(*color);
            // Being found is not enough. A colour whose components differ from the known entry
            // still has to be written.
            const bool isKnown = place >= 0 && known.dictionary->entries[place]->SameComponents(*color);
            // What was added before a failure is removed by the destructor.
            if (!isKnown && table.AddForColor(*color) == PaintAttributeTable::kNoIndex)
                return kFailOutOfMemory;
        }
        return kFailNone;
    }

private:
    PaintAttributeTable& table;
    const int32_t countBefore;
};

int WriteNative(DocumentWindow& document, FileDraft& draft, int32_t version)
{
    const BusyCursorGuard busy;
    Scene3D& scene = *document.scene;
    // Has to live until the stream is done. It ends with this function, so its attributes are gone
    // before WriteFile commits or undoes the renumbering.
    UnusedColors unused(*scene.attributeTable);
    if (const int failure = unused.AddToTable())
        return failure;
    const int failure = FailureTrap::Run([&] {
        OStrm3D stream(draft.Open(kTextStream), version);
        WriteNativeDocument(stream, {scene, document.GetCamera(), *scene.attributeTable, *scene.lights,
                                     document.pageRect, document.printRect});
    });
    // The oldest format has no matrices, so they have gone into the surfaces, of which a view type may keep copies.
    if (DocumentChangeNotice reshaped; version == kVersionZV3D && document.viewHandlers)
        document.viewHandlers->Notify(reshaped);
    return failure;
}

} // namespace

bool DocumentWindow::Save()
{
    if (untitled)
        return SaveAs();
    if (!AskObjectWindows())
        return false;
    const FourCharCode opened = fileType;
    if (!isFormatChosen && HoldsMoreThan(*this, opened)) {
        // Yes changes to kFileTypeZV3F; 3 keeps the old format and is remembered, so the question
        // does not come again; any other answer ends the saving with nothing written.
        const int answer = AskInFront(kTemplateOlderFormat);
        isFormatChosen = answer == kKeepFormat;
        if (answer == kAlertYes)
            fileType = kFileTypeZV3F;
        else if (!isFormatChosen)
            return false;
    }
    if (ViewWindow::Save())
        return true;
    // The change of format was only for this attempt, so a failed or cancelled one must not leave
    // it behind.
    fileType = opened;
    return false;
}

bool DocumentWindow::SaveAs()
{
    const bool isSaved = AskObjectWindows() && ViewWindow::SaveAs();
    // Or-ed, so that a cancelled SaveAs does not forget an earlier choice.
    isFormatChosen |= isSaved;
    return isSaved;
}

bool DocumentWindow::WriteFile(const FileSpec& file, FourCharCode variant)
{
    const int32_t version = VersionOfVariant(variant);
    // A variant without a version can be written only if it is 3DMF.
    if (!scene || (version == 0 && variant != kFileType3DMF))
        return false;
    // The commands that could be undone know the attributes by their old numbers, which come back after a failure.
    std::optional<AttributeCompaction> compaction;
    const auto write = [&](FileDraft& draft) {
        if (version == kVersionZV3D) // it changes the objects even if it fails
            ClearUndoOfAll(*this);
        compaction.emplace(*scene, this, true);
        return variant == kFileType3DMF ? Write3DMFViaPlugin(*this, *draft.Open(kBinaryStream))
                                        : WriteNative(*this, draft, version);
    };
    FileState known = fileSpec.knownState;
    const int failure = WriteWholeFile(file, write, &known);
    if (failure != kFailNone) {
        fileSpec.knownState = known;
        // Gives the attributes their old numbers back before an alert comes up. The undo stays
        // usable, except where the oldest format had it cleared before writing.
        compaction.reset();
        if (failure != kFailUserCancel)
            application->ErrorAlert(kStringsFailures, kFailureCannotWrite);
        return false;
    }
    // Counts on write having run, since compaction is empty until then. From here on the new
    // numbers are final, so commands with the old ones have to go.
    compaction->Commit();
    ClearUndoOfAll(*this);
    fileSpec = file;
    // Comes after the assignment of the file, which would otherwise replace the state that the
    // writing left in known.
    fileSpec.knownState = known;
    fileType = variant;
    return true;
}
