/*
 * Answers the clipboard, selection, arranging and file commands for the window's flat artwork.
 * With no text open, a method mostly returns a Command built on the artwork, which does nothing
 * until it is run. While a text is open, cutting, pasting, clearing and selecting act on it at
 * once through textEdit and return null, so null can mean that the work is already done.
 * Transforming, importing, exporting and printing first call FinishTextEdit and do nothing when
 * the text has to stay open.
 */
#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Art/Text/ArtText.h"
#include "App/Commands/Notices.h"
#include "App/Commands/State/FlagCommands.h"
#include "App/Commands/Structure/ClearCommand.h"
#include "App/Commands/Structure/ClipGroupCommands.h"
#include "App/Commands/Structure/CompoundPathCommands.h"
#include "App/Commands/Structure/CreateOutlinesCommand.h"
#include "App/Commands/Transform/ArrangeCommand.h"
#include "App/Document/Clipboard/ArtCopy.h"
#include "App/Document/Clipboard/Clipboard.h"
#include "App/Document/Export/ExportDocument.h"
#include "App/Document/Printing/Printing.h"
#include "App/Framework/Application/Application.h"
#include "App/Views/Drawing/PenTool.h"
#include "App/Views/Typing/TextEditState.h"

// With a text open only a range of characters counts: a bare caret, say from 5 to 5, is no
// selection, whatever is selected in the artwork.
bool ObjectWindow::HasSelection()
{
    if (!IsEditingText())
        return artwork && artwork->IsSelected();
    const TextBuffer& text = textEdit->textArt->buffer;
    return text.SelectionStart() != text.SelectionEnd();
}

bool ObjectWindow::CanSelectAll()
{
    return artwork && !artwork->children.IsEmpty();
}

// --- The clipboard

bool ObjectWindow::CanPaste()
{
    const Clipboard& store = *owner->clipboard;
    const bool hasArt = store.HasData(kStoreArtwork) || store.HasData(kStorePicture) || store.HasData(kStoreBitmap);
    // Text counts whether or not a text is open; art and pictures count only while none is, as in
    // Paste.
    return store.HasData(kStoreText) || (hasArt && !IsEditingText()) || store.IsAwaited();
}

Command* ObjectWindow::Copy()
{
    const bool isCopied = IsEditingText() ? textEdit->CopyText() : StoreSelectedArt(*this);
    return isCopied ? NewCommand<CopyCommand>() : nullptr;
}

Command* ObjectWindow::Cut()
{
    // The art is stored first, and the command is made only if that worked, so art that never
    // reached the clipboard is not cut.
    if (!IsEditingText())
        return StoreSelectedArt(*this, LockedItems::kStay) ? NewCommand<CutCommand>(*artwork) : nullptr;
    textEdit->CutText();
    return nullptr;
}

Command* ObjectWindow::Paste()
{
    const Clipboard& store = *owner->clipboard;
    // Artwork goes before text, and text before pictures. With both artwork and text on the
    // clipboard, an open text receives the characters, and otherwise the art is pasted.
    if (store.HasData(kStoreArtwork) && !IsEditingText())
        return NewPasteArtCommand(*this, kStoreArtwork, PlaceForArt());
    if (store.HasData(kStoreText)) {
        // Has to outlive the call below, which gets a pointer into its bytes and not a string of
        // its own.
        const LockedBlock text(store.GetData(kStoreText));
        textEdit->PasteText({reinterpret_cast<const char*>(text.bytes.data()), text.bytes.size()});
    }
    for (const FourCharCode picture : {kStorePicture, kStoreBitmap})
        if (store.HasData(picture) && !IsEditingText())
            return NewPasteArtCommand(*this, picture);
    return nullptr;
}

// --- Commands on the selection. An open text is changed at once, without one.

Command* ObjectWindow::NewClearCommand()
{
    // While the pen can take back a point, clearing removes that point and leaves the selection
    // alone.
    if (!IsEditingText())
        return penTool->CanTakeBackPoint() ? penTool->TakeBackPoint() : EditorWindow::NewClearCommand();
    textEdit->ClearText();
    return nullptr;
}

Command* ObjectWindow::NewSelectAllCommand()
{
    if (!IsEditingText())
        return EditorWindow::NewSelectAllCommand();
    textEdit->SelectText(0, textEdit->textArt->buffer.Count());
    return nullptr;
}

Command* ObjectWindow::NewDeselectCommand()
{
    if (!IsEditingText())
        return EditorWindow::NewDeselectCommand();
    // Collapses the range to its end: 3 to 8 becomes a caret at 8, and the text stays open.
    const int32_t end = textEdit->textArt->buffer.SelectionEnd();
    textEdit->SelectText(end, end);
    return nullptr;
}

// Copies of a text are made of its outlines.
Command* ObjectWindow::NewTransformCommand(const Matrix4& matrix, bool copies, bool isDuplicate)
{
    return FinishTextEdit() ? EditorWindow::NewTransformCommand(matrix, copies, isDuplicate) : nullptr;
}

Command* ObjectWindow::NewTransformAgainCommand()
{
    // Goes through NewTransformCommand so that an open text is closed here too. A nonzero
    // transformTag asks for copies again.
    return NewTransformCommand(artwork->transform, artwork->transformTag != 0, false);
}

Command* ObjectWindow::NewArrangeCommand26()
{
    return NewCommand<BringToFrontCommand>(*artwork);
}

Command* ObjectWindow::NewArrangeCommand27()
{
    return NewCommand<SendToBackCommand>(*artwork);
}

Command* ObjectWindow::NewCompoundPathCommand()
{
    return NewCommand<MakeCompoundPathCommand>(*artwork, *GetArtworkAttributes());
}

Command* ObjectWindow::NewReleaseCompoundCommand()
{
    return NewCommand<ReleaseCompoundPathCommand>(*artwork);
}

Command* ObjectWindow::NewGroupArtCommand()
{
    return NewCommand<MakeClipGroupCommand>(*artwork);
}

Command* ObjectWindow::NewUngroupArtCommand()
{
    return NewCommand<ReleaseClipGroupCommand>(*artwork);
}

Command* ObjectWindow::NewArtHideCommand()
{
    return NewCommand<GuidesCommand>(*artwork, GuidesCommand::kMake);
}

Command* ObjectWindow::NewArtShowCommand()
{
    return NewCommand<GuidesCommand>(*artwork, GuidesCommand::kRelease);
}

Command* ObjectWindow::NewCreateOutlinesCommand()
{
    return NewCommand<CreateOutlinesCommand>(*artwork);
}

// --- Files

Command* ObjectWindow::Import()
{
    return FinishTextEdit() ? AskForFileToPlace(*this, PlaceForArt()) : nullptr;
}

Command* ObjectWindow::Export()
{
    // The export happens within this call, so null is returned whether or not it took place.
    if (FinishTextEdit())
        ExportDocument(*this);
    return nullptr;
}

void ObjectWindow::Print(bool askUser, int)
{
    if (!FinishTextEdit())
        return;
    // The art is passed by address and lives until printing returns; when it tests false, nothing
    // is printed.
    if (const WindowArt art(*this); art)
        PrintDocumentWindow(*this, askUser, &art);
}
