#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Art/ObjectNames.h"
#include "App/Art/Text/FontList.h"
#include "App/Commands/Solids/CommitArtGObjectCommand.h"
#include "App/Dialog/Artwork/ObjectWindowBar.h"
#include "App/Dialog/Artwork/TextPalette.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/PlugIn/Views/ViewHandlerSet.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/System/Failure.h"
#include "App/Views/Drawing/PenTool.h"
#include "App/Views/Typing/TextEditState.h"
#include "App/Views/Typing/TextPause.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

namespace {

struct WindowForm {
    int title;                      // a CaptionString
    IntRect Preferences::*lastRect; // null when it is not remembered
};

// By ObjectWindowType
constexpr WindowForm kForms[] = {
    {kCaptionArtworkWindow, &Preferences::objectWindowRectD},
    {kCaptionProfileWindow, &Preferences::objectWindowRectC},
    {kCaptionBevelWindow, &Preferences::objectWindowRectB},
    {kCaptionOutlineWindow, &Preferences::objectWindowRectA},
    {kCaptionMappingWindow, nullptr},
};
static_assert(std::size(kForms) == kMappingWindow + 1);

} // namespace

ObjectWindow* AsObjectWindow(Window* window)
{
    return dynamic_cast<ObjectWindow*>(window);
}

// --- Life

ObjectWindow::ObjectWindow(Application* owner, DocumentWindow& document, Object3D* object, WindowKindCode kindCode)
    : EditorWindow(owner, kindCode),
      documentWindow(document),
      object(object)
{
}

ObjectWindow::~ObjectWindow()
{
    ClearUndo(); // while what the commands work on is still there
    bar.reset();
    viewHandlers.reset();
    artwork.reset();
}

bool ObjectWindow::Open(ObjectWindow* window)
{
    const bool isCreated = window && window->Create();
    if (!isCreated)
        application->NoMemoryAlert();
    if (!isCreated || !window->Arrange()) {
        application->RemoveWindow(window);
        return false;
    }
    window->UpdateTitle();
    application->AddWindow(window);
    window->Show();
    return true;
}

bool ObjectWindow::CreateViewContents(WindowHandle view)
{
    if (!ViewWindow::CreateViewContents(view))
        return false;
    pageMapping.reset(new ViewMapping(viewPort.get()));
    viewMapping = pageMapping.get();
    artwork.reset(new Artwork);
    textEdit.reset(new TextEditState(*this));
    penTool.reset(new PenTool(*this));
    if (!pageMapping || !artwork || !textEdit || !penTool || !GetArtworkAttributes())
        return false;
    const Point2D corner(static_cast<float>(pasteboardWidth / 2), static_cast<float>(pasteboardHeight / 2));
    pageMapping->SetPageRect(-corner, corner);
    if (!TextPalette::GetStyle(textEdit->font) && owner->fontList)
        owner->fontList->ChooseStartFont(textEdit->font);

    viewHandlers.reset(new ViewHandlerSet);
    if (!viewHandlers || !viewHandlers->Init(*this))
        return false;
    SetDrawMode(drawMode);
    return LoadObject() && dragDrop.Register(view);
}

bool ObjectWindow::Arrange()
{
    SetRect(*RememberedRect());
    return PrepareView();
}

IntRect* ObjectWindow::RememberedRect() const
{
    IntRect Preferences::*const lastRect = kForms[WindowType()].lastRect;
    return lastRect ? &(preferences.*lastRect) : nullptr;
}

// Before a save too, after which it stays open. So whatever is not applied stays, also after a No.
bool ObjectWindow::Close()
{
    const TextPause pause(*this); // who saves in the middle of a word goes on typing
    if (pause.HasFailed())
        return false;
    penTool->ClearCurrentPath();
    if (!IsDirty())
        return true;
    const int answer = AskSaveChanges();
    if (answer != kAlertYes)
        return answer != kAlertClosed && answer != kAlertCancel;
    const int result = ApplyToDocument();
    return result == 0 || result == kEmptied;
}

int ObjectWindow::AskSaveChanges()
{
    return AskInFront(kTemplateApplyChanges);
}

// --- Its object

void ObjectWindow::SetName(const std::string& text)
{
    name = text.substr(0, kLongestObjectName);
}

void ObjectWindow::UpdateTitle()
{
    if (object && object->GetName())
        SetName(object->GetName());
    SetTitle(documentWindow.GetTitle() +
             FillInText(LoadUIString(kStringsCaptions, kForms[WindowType()].title), {name}));
}

const BaseObject* ObjectWindow::ShownObject() const
{
    return object;
}

Scene3D* ObjectWindow::GetScene()
{
    return documentWindow.GetScene();
}

PaintAttributeTable* ObjectWindow::GetArtworkAttributes()
{
    return GetScene()->attributeTable.get();
}

CCDict* ObjectWindow::GetColorDictionary()
{
    return documentWindow.GetColorDictionary();
}

ViewHandlerAdapter* ObjectWindow::GetViewHandlers()
{
    return viewHandlers.get();
}

// --- Text

bool ObjectWindow::IsEditingText() const
{
    return textEdit && textEdit->textArt;
}

void ObjectWindow::RegisterTextArt(Art& art)
{
    textEdit->Attach(art);
}

bool ObjectWindow::FinishTextEdit()
{
    return !IsEditingText() || textEdit->CommitTextEdit();
}
