#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Art/ObjectNames.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Commands/Solids/CommitArtGObjectCommand.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/EditableDrawing.h"
#include "App/System/Failure.h"
#include "App/Views/Drawing/PenTool.h"
#include "Resources/StringIds.h"

constexpr char kLostMark[] = "Lost"; // of an object that has left windows behind

// --- Loading and applying

bool ObjectWindow::LoadObject()
{
    if (object)
        return LoadArt(static_cast<ArtGObject*>(object)->GetEffectiveArt());
    SetName(GetScene()->AssignUniqueName(nullptr, kNameOfPlacedArt));
    return true;
}

bool ObjectWindow::LoadArt(const ArtList* art)
{
    if (artwork->ReplaceChildren(art))
        return false;
    RegisterTextArt(*artwork);
    artwork->Select(0, 0);
    return true;
}

void ObjectWindow::DropArtwork()
{
    ClearUndo();
    penTool->ClearCurrentPath();
    commandProcessor->ResetToBase();
    LoadArt(nullptr);
    ClearChanged();
}

void ObjectWindow::LoadAnew()
{
    DropArtwork();
    if (LoadObject())
        return FlushView();
    owner->NoMemoryAlert();
    owner->RemoveWindow(this);
}

bool ObjectWindow::CanChangeObject() const
{
    const bool isLocked = object && !locksObject && !MayEditDrawing(*object, DrawingAccess::kApply);
    if (isLocked)
        ErrorAlert(kErrorObjectLocked);
    return !isLocked;
}

int ObjectWindow::ApplyToDocument()
{
    if (!FinishTextEdit())
        return kFailOutOfMemory;
    if (!IsDirty())
        return 0;
    if (!CanChangeObject())
        return kCommandRefused;
    const bool isEmpty = artwork->children.IsEmpty();
    if (isEmpty && !object) {
        owner->RemoveWindow(this);
        application->BroadcastDocumentChanged();
        return kEmptied;
    }
    std::unique_ptr<ArtList> art(isEmpty ? nullptr : artwork->children.Clone());
    if (!isEmpty && !art) {
        owner->NoMemoryAlert();
        return kFailOutOfMemory;
    }
    Scene3D& scene = *GetScene();
    Command* const commit = NewCommand<CommitArtGObjectCommand>(scene, static_cast<ArtGObject*>(object), std::move(art),
                                                                newObjectPosition, name);
    if (const int failure = commit ? documentWindow.DoCommand(commit) : kFailOutOfMemory)
        return failure;
    if (isEmpty) // the object has taken its windows along
        return kEmptied;
    if (!object)
        Adopt(*scene.children[scene.children.Count() - 1]);
    locksObject = !MayEditDrawing(*object, DrawingAccess::kApply);
    ClearChanged();
    return 0;
}

// --- As the document changes

void ObjectWindow::Adopt(Object3D& shown)
{
    object = &shown;
    lostObject = 0;
    UpdateTitle();
}

void ObjectWindow::Retarget(Object3D& toShow)
{
    if (WindowType() != kPlacedArtWindow || toShow.GetType() == kTypeArtGObject)
        Adopt(toShow);
    else
        LoseObject();
}

void ObjectWindow::LoseObject()
{
    if (!OutlivesObject())
        owner->RemoveWindow(this);
}

// The object is marked, since another may come to lie at its address. Without memory for that it is not known again.
bool ObjectWindow::OutlivesObject()
{
    if (artwork->children.IsEmpty() || !(IsDirty() || IsEditingText()))
        return false;
    newObjectPosition = object->Bounds().GetCenter();
    lostObject = object->GetTagValue(kLostMark);
    if (!HasLostObject())
        object->SetTagValue(lostObject = ++lastLostObject, kLostMark);
    object = nullptr;
    ShowChanged(true);
    return true;
}

bool ObjectWindow::TakeBackObject(Object3D& returned)
{
    if (!HasLostObject() || returned.GetTagValue(kLostMark) != lostObject)
        return false;
    Adopt(returned);
    ShowChanged(DiffersFromDocument());
    return true;
}

void ObjectWindow::AppliedArtUndone()
{
    ++undoneApplies;
    ShowChanged(DiffersFromDocument());
}

// A window that was opened since the Undo, and in which nothing is drawn yet, shows the art again.
void ObjectWindow::AppliedArtRedone()
{
    if (!changed)
        return LoadAnew();
    --undoneApplies;
    ShowChanged(DiffersFromDocument());
}

// So does what is drawn here, also since it was last applied, or the old paint would come back with the next Apply.
void ObjectWindow::AppliedArtRepainted(const NewPaint& newPaint)
{
    const auto follow = [&](Art& art) {
        const auto paint = newPaint.find(art.GetAttrIndex());
        if (paint != newPaint.end() && art.GetType() != kTypeArtGroup)
            art.SetAttrIndex(GetArtworkAttributes(), paint->second, false);
        return 0;
    };
    for (Art* const item : artwork->children)
        item->ForEachOfType(follow, 0);
    commandProcessor->ForgetMark(); // a colour that is undone and redone here is not what the document has
    FlushView();
}

bool ObjectWindow::DiffersFromDocument() const
{
    return HasLostObject() || undoneApplies != 0 || !commandProcessor->IsAtMark();
}
