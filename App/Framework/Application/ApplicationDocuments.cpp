/*
 * Creates, opens and finds the windows of documents, and those of the objects within them. A new
 * document is created, titled and, if it comes from a file, read before ShowDocument puts it on
 * the list; until then a failure ends in Discard. Object windows are told apart by their resource
 * id and reach their document through GetDocument. ForEachWindow and FindObjectWindow are the
 * searches on which the closing and refreshing of object windows rest.
 */
#include "App/Framework/Application/Application.h"

#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Scene/Objects/GGroup.h"
#include "Platform/User/User.h"
#include "Resources/StringIds.h"

static ViewWindow* AsObjectWindow(Window& window)
{
    // The resource id stands in for a type check: a window with kObjectWindowId has to be a
    // ViewWindow, or the cast is invalid.
    return window.GetResourceId() == kObjectWindowId ? static_cast<ViewWindow*>(&window) : nullptr;
}

ViewWindow* AsViewWindow(Window* window)
{
    if (window && window->GetResourceId() == kDocumentWindowId)
        return static_cast<ViewWindow*>(window);
    return window ? AsObjectWindow(*window) : nullptr;
}

// Deletes a window that has not got into the list. It may have been the current one already.
static void Discard(Application& owner, Window* window)
{
    // Null is accepted too, as after a NewDocument that has made nothing: it is not listed, and
    // deleting null does nothing.
    owner.RemoveWindow(window);
    owner.BroadcastDocumentChanged();
}

// One that is alone fills the frame: a smaller window would lie half under the tools.
void Application::ShowDocument(ViewWindow& document, bool isAlone)
{
    AddWindow(&document);
    document.Show();
    if (isAlone && !IsZoomed(document.handle))
        SendMessageA(mdiClient, WM_MDIMAXIMIZE, AsParam(document.handle), 0);
}

ViewWindow* Application::NewUntitledDocument(bool zoom)
{
    // Asked before ShowDocument, whose AddWindow may put the new window into the menu's list.
    const bool isAlone = windowMenuWindows.empty();
    ViewWindow* const document = NewDocument();
    if (!document || !document->Create()) {
        Discard(*this, document);
        ErrorAlert(kStringsFailures, kFailureNoNewDocument);
        return nullptr;
    }
    // The count rises only after Create has succeeded, so a failure uses up no number; the first
    // document gets 1.
    document->SetTitle(LoadUIString(kStringsGeneral, kGeneralUntitled) + std::to_string(++untitledCount));
    if (zoom)
        document->Zoom();
    ShowDocument(*document, isAlone);
    return document;
}

bool Application::IsOpen(const FileSpec& file, const Window* besides) const
{
    // A document passes itself as `besides`, so that its own file does not count as taken.
    return FirstWindow([&](Window& window) { return &window != besides && window.fileSpec.IsSameFileAs(file); });
}

bool Application::AskWhereToWrite(FileSpec& file, FourCharCode& format, const std::string& title, const Window* besides)
{
    // Asks again after each file that is open elsewhere, until one is free or the user cancels.
    while (AskSaveFile(file, format, title)) {
        if (!IsOpen(file, besides))
            return true;
        ErrorAlert(kStringsFailures, kFailureAlreadyOpen);
    }
    return false;
}

void Application::Open()
{
    FileSpec file;
    if (FourCharCode format = 0; AskOpenFile(file, format, kOpenDocument, nullptr, false))
        OpenDocument(file, format);
}

ViewWindow* Application::OpenDocument(const FileSpec& named, FourCharCode type)
{
    FileSpec file = named;
    file.RememberState(); // what is saved while it is read is not what was read
    if (IsOpen(file)) {
        ErrorAlert(kStringsFailures, kFailureAlreadyOpen);
        return nullptr;
    }
    const bool isAlone = windowMenuWindows.empty();
    ViewWindow* const document = NewDocument();
    if (!document || !document->Create()) {
        Discard(*this, document);
        NoMemoryAlert();
        return nullptr;
    }
    document->SetTitle(file.GetName());
    if (!document->ReadFile(file, type)) { // which has said why
        Discard(*this, document);
        return nullptr;
    }
    ShowDocument(*document, isAlone);
    CloseStartUpDocument(document);
    return document;
}

// The empty document of the start gives way to the first one that is opened, unless something was done in it.
void Application::CloseStartUpDocument(const Window* opened)
{
    Window* const first = FirstWindow(
        [opened](Window& window) { return &window != opened && window.viewStateChanged && !window.IsDirty(); });
    ViewWindow* const view = AsViewWindow(first);
    // The visit answers 1 at once, so the result is 1 if the document has any object window and 0
    // if it has none.
    const bool hasObjectWindow = view && ForEachWindow(view->GetDocument(), [](ViewWindow&) { return 1; });
    // Without such a document `first` is null, which CloseWindow takes as not listed and ignores.
    if (!hasObjectWindow) // whose drawing may be yet to be applied
        CloseWindow(first);
}

DocumentWindow* Application::CurrentDocument() const
{
    ViewWindow* const view = AsViewWindow(currentWindow);
    return view ? view->GetDocument() : nullptr;
}

ViewWindow* Application::FindObjectWindow(const BaseObject* object, int windowType) const
{
    return AsViewWindow(FirstWindow([=](Window& window) {
        const ViewWindow* const view = AsObjectWindow(window);
        // A null object matches nothing; otherwise it would find the windows that show no object.
        return object && view && view->ShownObject() == object &&
               (windowType == kAnyWindowType || view->WindowType() == windowType);
    }));
}

void Application::CloseObjectWindows(BaseObject* object)
{
    // The members go first, and groups among them are handled by the same call, down to any depth.
    if (object && object->GetType() == kTypeGGroup)
        for (Object3D* const member : static_cast<GGroup*>(object)->children)
            CloseObjectWindows(member);

    bool wasCurrent = false;
    while (ViewWindow* const window = FindObjectWindow(object, kAnyWindowType)) {
        if (window->OutlivesObject())
            continue;
        // Noted before the removal, because RemoveWindow makes another window the current one.
        wasCurrent = wasCurrent || window == currentWindow;
        RemoveWindow(window);
    }
    // One notice after the loop instead of one for each window, as it updates the menus and all
    // windows.
    if (wasCurrent)
        BroadcastDocumentChanged();
}

int Application::ForEachWindow(const DocumentWindow* document, const std::function<int(ViewWindow&)>& visit)
{
    int answer = 0;
    // ForAllWindows cannot be stopped early, so after the first answer other than 0 the remaining
    // windows are passed over without a visit.
    ForAllWindows([&](Window& window) {
        ViewWindow* const view = AsObjectWindow(window);
        if (answer == 0 && view && view->GetDocument() == document)
            answer = visit(*view);
    });
    return answer;
}

void Application::RefreshMappingWindows(const DocumentWindow* document)
{
    ForEachWindow(document, [](ViewWindow& view) {
        // Filling the window again would overwrite what the user has entered but not applied, so
        // such a window keeps its old contents.
        const bool hasWorkToLose = view.IsChanged() || view.IsEditingText();
        if (view.WindowType() == ViewWindow::kMappingWindowType && !hasWorkToLose)
            view.Fill();
        return 0;
    });
}

// Memory is low: this walk takes none.
int Application::TrimAllUndo()
{
    int deleted = 0;
    // ForAllWindows would copy the list and thus allocate. Walking the list itself means that
    // TrimUndo must not open or close windows.
    for (Window* const window : windows)
        deleted += window->TrimUndo();
    return deleted;
}

void Application::RedrawMarkedWindows()
{
    ForAllWindows([](Window& window) {
        if (ViewWindow* const view = AsViewWindow(&window))
            view->RefreshMarked();
    });
}
