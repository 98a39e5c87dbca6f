/*
 * Turns a flat profile into a group of solids, straight or with a bevel, one for each path that
 * yields one. Build takes the new profile or else the one in the old object's record, gathers its
 * paths, picks the bevel and hands both to Extrude. The group's record keeps the whole profile and
 * each solid's record its own path, so that a later rebuild can start from either.
 */
#include "App/Commands/Solids/ExtrudeCommand.h"

#include "App/Art/UserInterface.h"
#include "App/Commands/Solids/KeptArrangement.h"
#include "App/Commands/Solids/KeptLetters.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Solids/SolidBuilder.h"

#include <algorithm>

namespace {

// A copy whose longer side is as long as the depth, in the middle of a square of that size. Null for a point.
std::unique_ptr<Art> FitToDepth(const Art& bevel, float depth)
{
    const Rect2D bounds = bevel.Bounds();
    const double side = std::max(bounds.x1 - bounds.x0, bounds.y1 - bounds.y0);
    // Guards the division below; on null, Extrude builds without a bevel.
    if (side <= 0)
        return nullptr;
    // At a depth of 50, art of 20 by 10 grows by 2.5 to 50 by 25, and spans 0 to 50 and 12.5 to
    // 37.5.
    Matrix4 fit = Translation(-InSpace(bounds.GetCenter()));
    fit.Scale(1 / side, 1 / side, 1);
    fit.Translate(0.5, 0.5, 0);
    fit.Scale(depth, depth, 1);
    std::unique_ptr<Art> fitted(bevel.Clone());
    fitted->Transform(fit, false);
    return fitted;
}

// The solid of a stroke stands out of that of its fill by one unit on either side.
void RaiseStroke(GObject& solid, float depth)
{
    if (depth <= 1)
        return;
    // A depth of 10 gives a factor of 1.2 about the middle at 5, so 0 to 10 becomes -1 to 11.
    Matrix4 stretch;
    stretch.Scale(1, 1, 2.0 / depth + 1);
    solid.FreezeTransform(About({0, 0, depth / 2}, stretch));
}

} // namespace

ExtrudeCommand::ExtrudeCommand(Request request, std::unique_ptr<RefExtension> settings,
                               std::unique_ptr<ArtList> bevelArt)
    : ReplaceObjectCommand(kUndoExtrude, std::move(request)),
      settings(std::move(settings)),
      bevelArt(std::move(bevelArt))
{
}

const RefExtension* ExtrudeCommand::OldRecord() const
{
    const ObjectExtension* const record = request.oldObject ? request.oldObject->extension.get() : nullptr;
    // The cast holds only for this kind; an old object of another generator counts as having no
    // record.
    return record && record->kind == kGeneratorExtrude ? static_cast<const RefExtension*>(record) : nullptr;
}

int ExtrudeCommand::Build(GGroup& solids, Matrix4& matrix)
{
    const ArtList* drawn = NewProfile();
    const bool isNew = drawn;
    if (const RefExtension* const old = OldRecord(); old && !drawn)
        drawn = old->memoryList ? old->memoryList.get() : old->artList.get();
    if (!drawn)
        return kCommandRefused;
    Rect2D bounds;
    drawn->GetBounds(bounds, false, nullptr);
    matrix = PlaceFor(bounds);

    Profile profile = OutlineProfile(*drawn);
    ArtList paths;
    // Only a profile from the old record gets as far as TakeKeptLetters, so the old object isn't
    // null there. The paths have to be copied before the outlined art moves into the record.
    if (isNew || !TakeKeptLetters(*drawn, *request.oldObject, paths))
        LeavesOf(*profile.outlined)->CollectPathCopiesAll(paths, 0);
    const std::unique_ptr<Art> bevel = ChooseBevel();
    auto record = NewRecord(bevel.get());
    record->artList = std::move(profile.outlined);
    record->memoryList = std::move(profile.drawn);
    solids.extension = std::move(record);
    if (const int refusal = Extrude(paths, *settings, bevel.get(), 0, solids))
        return refusal;
    if (const Vector3 shift = ShiftOfOld(); shift != Vector3())
        solids.FreezeTransform(Translation(shift));
    return 0;
}

// Of one with a bevel that grows outward. Once its part is built again, that is where it was, and has the shift still.
Vector3 ExtrudeCommand::ShiftOfOld() const
{
    const std::vector<Object3D*> parts = OldRecord() ? PartsOf(*request.oldObject) : std::vector<Object3D*>();
    // PartsOf leaves out guests, so a part has a record of the extruded kind and the cast holds.
    const auto* const part = parts.empty() ? nullptr : static_cast<RefExtension*>(parts[0]->extension.get());
    if (!part || !part->artList || !part->art || part->setting2 != 0)
        return {};
    ArtList paths;
    LeavesOf(*part->artList)->CollectPathCopiesAll(paths, 0);
    GGroup again;
    // With the flag set beforehand, the first path without a solid ends this trial. Its answer is
    // ignored, as ShiftOf gives no shift for an empty group.
    Extrude(paths, *part, part->art.get(), SolidBuilder::ConfirmationAsked, again);
    return ShiftOf(*parts[0], again);
}

std::unique_ptr<Art> ExtrudeCommand::ChooseBevel() const
{
    if (!bevelArt)
        return std::unique_ptr<Art>(OldRecord() && OldRecord()->art ? OldRecord()->art->Clone() : nullptr);
    // Flattening changes the list, so it is done to a clone and bevelArt stays as it was given.
    const std::unique_ptr<ArtList> leaves(bevelArt->Clone());
    leaves->Flatten();
    ArtList paths;
    leaves->CollectPathCopiesAll(paths, 0);
    return std::unique_ptr<Art>(paths.PopFront());
}

std::unique_ptr<RefExtension> ExtrudeCommand::NewRecord(const Art* bevel) const
{
    auto record = std::make_unique<RefExtension>(settings->setting1);
    record->setting2 = settings->setting2;
    record->depth = settings->depth;
    record->editCallback = settings->editCallback;
    // The bevel is kept in its own size, as Extrude fits it to the depth each time.
    record->art.reset(bevel ? bevel->Clone() : nullptr);
    return record;
}

int ExtrudeCommand::Extrude(const ArtList& paths, const RefExtension& whole, const Art* bevel, uint32_t flags,
                            GGroup& solids) const
{
    const float depth = whole.depth;
    const std::unique_ptr<Art> section = bevel ? FitToDepth(*bevel, depth) : nullptr;
    SolidBuilder builder{.capEnds = whole.setting1 != 0, .flags = flags};
    if (section)
        builder.flags |= whole.setting2 == 0 ? SolidBuilder::BevelOutward : SolidBuilder::BevelInward;

    for (Art* path : paths) {
        if (!IsBuilt(*path))
            continue;
        std::unique_ptr<GObject> solid(section ? builder.Build(*section, *path) : builder.BuildExtrusion(*path, depth));
        userInterface->SpinBusyCursor();
        // Build passes no flags, so there the builder itself must have set this one. Without it, a
        // path that gives no solid is merely left out.
        if (!solid && (builder.flags & SolidBuilder::ConfirmationAsked))
            return kCommandRefused;
        if (!solid)
            continue;
        if (!section && (path->flags & kArtStrokeOutline))
            RaiseStroke(*solid, depth);

        // PathBehind finds this path again when letters or places are to be kept.
        auto record = NewRecord(bevel);
        record->artList = std::make_unique<ArtList>();
        record->artList->AppendNew(path->Clone());
        solid->extension = std::move(record);
        AddSolid(solids, std::move(solid));
    }
    return 0;
}
