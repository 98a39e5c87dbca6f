/*
 * Finishes the open text of a window for the life of an object and reopens it afterwards, by
 * calling Do and Undo on a command of its own instead of handing it to the window.
 */
#include "App/Views/Typing/TextPause.h"

#include "App/Framework/Application/Application.h"
#include "App/PlugIn/Views/ViewHandlerSet.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Typing/TextCommand.h"
#include "App/Views/Typing/TextEditState.h"

static bool Holds(const ObjectWindow& window, const ArtText* text)
{
    bool isFound = false;
    const auto compare = [&](const Art& found) {
        isFound |= &found == text;
        return 1;
    };
    window.artwork->ForEachOfType(compare, kTypeArtText);
    return isFound;
}

TextPause::TextPause(ObjectWindow& window)
    : window(window),
      text(window.IsEditingText() ? window.textEdit->textArt : nullptr)
{
    if (!text)
        return;
    finish.reset(new FinishTextCommand(*window.textEdit, *text));
    hasFailed = !finish || finish->Do();
    if (hasFailed) {
        finish.reset();
        application->NoMemoryAlert();
    }
    // Holds compares addresses only, so it can be asked about a text that has gone.
    isRemoved = !Holds(window, text); // as it shows nothing; the command keeps it
}

TextPause::~TextPause()
{
    // The window must be known to be listed before Holds looks into its artwork.
    if (!finish || !application->IsListed(&window) || !(isRemoved || Holds(window, text)))
        return;
    finish->Undo();
    window.viewHandlers->Notify(*finish); // an open text has no marks
}
