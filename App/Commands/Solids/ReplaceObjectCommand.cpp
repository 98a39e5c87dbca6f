/*
 * Builds solids from a profile and puts them into the scene in place of an old object, or as a new
 * one. Do checks the request, has BuildObject assemble one object from what Build makes, and
 * leaves the change itself to sceneEdit and TreeEditCommand::Redo. On the way the new object takes
 * over place, surfaces and flags from the old one, and successors records which part follows
 * which, so that HandOverWindows can move windows either way. The functions at the end help with
 * the art, the place and the collecting of solids.
 */
#include "App/Commands/Solids/ReplaceObjectCommand.h"

#include "App/Art/Lists/PreparedArt.h"
#include "App/Art/Text/FontList.h"
#include "App/Art/UserInterface.h"
#include "App/Commands/Solids/KeptArrangement.h"
#include "App/Commands/Solids/Lineage.h"
#include "App/Commands/Solids/SurfaceHeirs.h"
#include "App/Commands/Structure/NewNames.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Commands/Workspace.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Solids/CapNotices.h"
#include "App/System/Failure.h"
#include "Resources/StringIds.h"

// The base is initialised before the member, so it still reads the parameter before that is moved
// from.
ReplaceObjectCommand::ReplaceObjectCommand(CommandName nameId, Request request)
    : TreeEditCommand(nameId, FlagsToBuild(request.oldObject), request.scene),
      request(std::move(request))
{
}

int ReplaceObjectCommand::Do()
{
    Object3D* const old = request.oldObject;
    // Noted now, because the profile is dropped before this is asked.
    const bool keepsProfile = !request.profile;
    const bool isProfileEmpty = request.profile && request.profile->IsEmpty();
    // An old object must still be in the scene. An empty profile is accepted only with one, and
    // then means that it is deleted.
    if (old ? SceneEdit::IndexOf(*old) < 0 : !request.profile || isProfileEmpty)
        return kCommandRefused;

    std::unique_ptr<Object3D> made;
    if (const int failure = isProfileEmpty ? 0 : BuildObject(made))
        return failure;
    request.profile.reset();
    if (!made && keepsProfile) { // it is a text that can't be drawn here
        if (!programFonts)
            userInterface->ErrorAlert(kErrorNoFonts);
        return kCommandRefused;
    }
    if (!made) {
        if (old)
            sceneEdit.Delete(*old);
        return TreeEditCommand::Redo();
    }

    Object3D& object = *made;
    request.scene.Select(0, 0);
    object.Select(1, 0);
    if (old)
        sceneEdit.Replace(*old, made.release());
    else
        sceneEdit.Add(request.scene, made.release());
    // The base's Redo, since the one of this class would also report the art as applied again.
    return TreeEditCommand::Redo();
}

int ReplaceObjectCommand::Redo()
{
    const int failure = TreeEditCommand::Redo();
    // Nothing was added when the old object was only deleted.
    if (!failure && request.takesDrawing && !sceneEdit.Added().IsEmpty())
        workspace->AppliedArtRedone(*sceneEdit.Added()[0]);
    return failure;
}

void ReplaceObjectCommand::HandOverWindows(bool isUndone)
{
    if (isUndone && request.takesDrawing && !sceneEdit.Added().IsEmpty())
        workspace->AppliedArtUndone(*sceneEdit.Added()[0]);
    for (const auto& [old, heir] : successors)
        workspace->RetargetObjectWindows(request.document, isUndone ? *heir : *old, isUndone ? *old : *heir);
}

int ReplaceObjectCommand::BuildObject(std::unique_ptr<Object3D>& object)
{
    // Cleared first, so that TellUser speaks of this build alone.
    RasterArtNotice = ExpandedArtNotice = false;
    // Kept apart from the trap's result: a failure inside the trap returns 1, while a refusal
    // comes back as Build gave it.
    int refusal = 0;
    const auto build = [&] {
        auto solids = std::make_unique<GGroup>();
        Matrix4 matrix;
        refusal = Build(*solids, matrix);
        if (refusal || solids->children.IsEmpty())
            return;
        for (Object3D* solid : solids->children) {
            if (request.oldObject)
                solid->TakePlaceOf(*request.oldObject, matrix);
            else
                solid->Transform(matrix, false);
        }
        solids->FollowChildren();

        std::unique_ptr<Object3D> made;
        GGroup* const oldGroup = request.oldObject ? AsGroup(request.oldObject) : nullptr;
        // With its old profile a group remains one even if a single solid is left; with a new
        // profile it may become a plain solid.
        const bool staysGroup = oldGroup && !request.profile;
        if (staysGroup) {
            KeepArrangement(*solids, *oldGroup);
        } else if (oldGroup) {
            KeepPlaces(*solids, *oldGroup);
            TakeInGuests(*solids, *oldGroup);
        }
        if (solids->children.Count() == 1 && !staysGroup) { // it stands for the whole profile
            made.reset(solids->RemoveFirstChild());
            // The group is destroyed when this lambda ends, so the solid must let go of it and
            // take the extension along.
            made->parent = nullptr;
            made->extension = std::move(solids->extension);
        } else {
            made = std::move(solids);
        }
        made->SetName(request.name.c_str());
        if (request.oldObject)
            TakeOverFromOld(*made);
        // Set last, so that a failure further up leaves it null.
        object = std::move(made);
    };
    // The guard lives only as long as this statement, so the busy cursor is over before TellUser
    // shows its alerts.
    if (const BusyCursorGuard busy; FailureTrap::Run(build))
        return 1;
    if (!refusal)
        TellUser();
    return refusal;
}

void ReplaceObjectCommand::TakeOverFromOld(Object3D& object)
{
    Object3D& old = *request.oldObject;
    if (old.GetType() != kTypeArtGObject)
        InheritSurfaces(object, old, *request.scene.attributeTable);
    // Hidden and locked go to the parts as well, the other two flags to the object itself alone.
    object.SetFlagsDeep(old.flags & kObjectHiddenOrLocked);
    object.SetFlags(old.flags & (kObjectHiddenOrLocked | kObjectMappedAsOne | kObjectSharesArt));
    FindSuccessors(object);
}

void ReplaceObjectCommand::FindSuccessors(Object3D& object)
{
    successors = {{request.oldObject, &object}};
    if (!AsGroup(request.oldObject) && !AsGroup(&object))
        return;
    const std::vector<Object3D*> solids = PartsOf(*request.oldObject), parts = PartsOf(object);
    // Kinship needs at least one solid on either side.
    if (solids.empty() || parts.empty())
        return;
    const Kinship kinship(parts, solids);
    // Only two that choose each other make a pair. If old solids 0 and 1 were united in part 0,
    // and that follows 0, solid 1 gets none; otherwise undoing would find two old ones for one
    // heir.
    for (std::ptrdiff_t i = 0; i < std::ssize(solids); i++)
        if (const std::ptrdiff_t part = kinship.successors[i]; part >= 0 && kinship.models[part] == i)
            successors.push_back({solids[i], parts[part]});
}

void ReplaceObjectCommand::TellUser() const
{
    if (hadStrokes)
        userInterface->ErrorAlert(kErrorStrokesOutlined);
    if (RasterArtNotice)
        userInterface->ErrorAlert(kErrorPictureOnCaps);
    if (ExpandedArtNotice)
        userInterface->ErrorAlert(kErrorPatternOnCaps);
}

// --- For the generators

const ArtList* ReplaceObjectCommand::NewProfile() const
{
    const Object3D* const old = request.oldObject;
    if (request.profile || !old || old->GetType() != kTypeArtGObject)
        return request.profile.get();
    return static_cast<const ArtGObject*>(old)->GetEffectiveArt();
}

ReplaceObjectCommand::Profile ReplaceObjectCommand::OutlineProfile(const ArtList& drawn)
{
    Profile profile{std::unique_ptr<ArtList>(drawn.Clone()), nullptr};
    // With strokes, outlined keeps the converted copy and drawn gets the art as it was. Without
    // them outlined is replaced by a fresh copy and drawn stays null. The flag is kept for
    // TellUser.
    hadStrokes = OutlineStrokes(*profile.outlined, *request.scene.attributeTable, OutlinedItem::kGoesUnlessFilled);
    (hadStrokes ? profile.drawn : profile.outlined).reset(drawn.Clone());
    return profile;
}

std::unique_ptr<ArtList> ReplaceObjectCommand::LeavesOf(const ArtList& profile)
{
    std::unique_ptr<ArtList> leaves(profile.CloneFiltered(false, false));
    leaves->FlattenCollect();
    return leaves;
}

// Guides are left out, and so are paths that become outlines without being filled. A filled path
// that becomes an outline is still built.
bool ReplaceObjectCommand::IsBuilt(const Art& path)
{
    return !(path.flags & kArtGuide) && (path.flags & (kArtFilled | kArtBecomesOutline)) != kArtBecomesOutline;
}

// A new object is moved by the view's offset; for an old one this is the identity, as TakePlaceOf
// puts the solids in place.
Matrix4 ReplaceObjectCommand::PlaceFor(const Rect2D& profileBounds) const
{
    return request.oldObject ? Matrix4() : Translation(request.view.CentreOffset(BBox3D(profileBounds)));
}

// The count is read before adding, so the first solid is named with 0. The pointer lets go only
// once AddChild has returned, and owns the solid until then.
void ReplaceObjectCommand::AddSolid(GGroup& solids, std::unique_ptr<GObject> solid) const
{
    NameNumberedFrom(*solid, request.name.c_str(), solids.children.Count());
    solids.AddChild(solid.get());
    solid.release();
}
