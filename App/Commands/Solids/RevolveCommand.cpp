/*
 * Turns the paths of a profile into solids of revolution and gives each of them, and the whole
 * group, a record to build them from again. Build settles the record, the profile and the axis,
 * then has Revolve fill the group. For a slanted axis, Revolve turns the paths upright, revolves
 * them and leans the finished group back. ShiftOfOld runs the same Revolve on the old object's own
 * record, to learn how far its part lies from where it was built. A refusal in Revolve ends Build,
 * and Do tells the user if the profile was the cause.
 */
#include "App/Commands/Solids/RevolveCommand.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Art/UserInterface.h"
#include "App/Commands/Solids/KeptArrangement.h"
#include "App/Commands/Solids/KeptLetters.h"
#include "App/Commands/Structure/CompoundPathCommands.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Geometry/Angles.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "Resources/StringIds.h"

#include <cmath>

namespace {

constexpr float kFullTurn = 360;
constexpr int32_t kArcsInFullTurn = 4;
constexpr float kSeamTurnOfWhole = 1; // degrees
constexpr float kSeamTurnOfPart = 0.2f;

void SetAxis(ArtExtension& record, const Art* guide, const Rect2D& bounds)
{
    // Only the two ends of the path count, whatever runs between them. A guide in which no path is
    // found falls back on the left edge, like no guide at all.
    const ArtPath* const line = !guide                               ? nullptr
                                : guide->GetType() == kTypeRasterArt ? static_cast<const ArtPath*>(guide)
                                                                     : FindFirstPath(*guide);
    record.axisStart = line ? line->path.start : Point2D(bounds.x0, bounds.y0);
    record.axisEnd = line ? line->path.GetEndPoint() : Point2D(bounds.x0, bounds.y1);
    // Halfway between the ends: a guide from (10, 0) to (30, 40) gives 20.
    record.axisX = (record.axisStart.x + record.axisEnd.x) / 2;
}

// Halfway along the axis, where the solid has it.
Vector3 MiddleOfAxis(const ArtExtension& record)
{
    const Point2D middle = Interpolate(record.axisStart, record.axisEnd, 0.5);
    return {middle.x - record.axisX, middle.y, 0};
}

// In degrees; positive when its upper end lies to the right.
double TiltOf(const ArtExtension& record)
{
    const Point2D along = record.axisEnd - record.axisStart;
    // Makes the result the same whichever way the line was drawn: (20, 40) and (-20, -40) both
    // give about 26.6 degrees. A level line is not turned round, and gives 90 or -90 by its
    // direction.
    const Point2D upward = along.y < 0 ? -along : along;
    return upward.x == 0 ? 0 : ToDegrees(std::atan2(double{upward.x}, double{upward.y}));
}

Matrix4 TurnAbout(const Vector3& point, double degrees)
{
    Matrix4 turn;
    turn.RotateZ(degrees);
    return About(point, turn);
}

// The solid of a stroke stands out of that of its fill by so many degrees at either end, where there is room.
float OverhangOf(const Art& path, float angle)
{
    constexpr float kOverhang = 1;
    // Twice the overhang is kept free, so that the longer sweep stays short of a full turn: 357
    // degrees become 359, while 358 and more get none. The sign follows the angle, so that -90
    // becomes -92.
    const bool hasRoom = angle != 0 && std::fabs(angle) < kFullTurn - 2 * kOverhang;
    return hasRoom && (path.flags & kArtStrokeOutline) ? std::copysign(kOverhang, angle) : 0;
}

// Everything but the profile.
std::unique_ptr<ArtExtension> NewRecordLike(const ArtExtension& model)
{
    auto record = std::make_unique<ArtExtension>(model.caps, model.angle);
    record->editCallback = model.editCallback;
    record->axisStart = model.axisStart;
    record->axisEnd = model.axisEnd;
    record->axisX = model.axisX;
    record->seamTurn = model.seamTurn;
    return record;
}

// The record that lets one solid be built again by itself. It takes clones, as the path is changed
// and the guide shared by the others.
std::unique_ptr<ArtExtension> NewRecordOfPath(const ArtExtension& whole, const Art* guide, const Art& path)
{
    auto record = NewRecordLike(whole);
    record->profile = std::make_unique<ArtList>();
    if (guide)
        record->profile->AppendNew(guide->Clone());
    record->profile->AppendNew(path.Clone());
    return record;
}

} // namespace

RevolveCommand::RevolveCommand(Request request, std::unique_ptr<ArtExtension> settings)
    : ReplaceObjectCommand(kUndoRevolve, std::move(request)),
      settings(std::move(settings))
{
}

int RevolveCommand::Do()
{
    const int answer = ReplaceObjectCommand::Do();
    // Revolve only notes that the profile crosses the axis; other refusals pass without this
    // message.
    if (answer == kCommandRefused && isProfileUnusable)
        userInterface->ErrorAlert(kErrorProfileUnusable);
    return answer;
}

int RevolveCommand::Build(GGroup& solids, Matrix4& matrix)
{
    const ArtList* const drawn = NewProfile();
    // A new profile takes just the settings, and gets its axis below. Without one, the whole
    // record is cloned, with its profile and the axis that goes with it.
    std::unique_ptr<ArtExtension> record(drawn ? NewRecordLike(*settings).release() : settings->Clone());
    if (drawn) {
        Profile profile = OutlineProfile(*drawn);
        record->profile = std::move(profile.outlined);
        record->replacementProfile = std::move(profile.drawn);
    }
    if (!record->profile)
        return kCommandRefused;

    Rect2D bounds;
    record->profile->GetBoundsExact(bounds, false, nullptr);
    const std::unique_ptr<ArtList> leaves = LeavesOf(*record->profile);
    // Sought among the leaves, so a hidden or locked guide does not set the axis.
    const Art* const guide = leaves->FirstAnswer([](const Art& art) { return art.flags & kArtGuide ? &art : nullptr; });
    if (drawn) {
        SetAxis(*record, guide, bounds);
        // Built again, it keeps an upright axis in its place, and about a slanted one whatever is drawn as it was.
        if (const ArtExtension* const old = OldRecord(); old && TiltOf(*record) != 0)
            record->axisX = old->axisX;
    }
    const bool isNew = !request.oldObject || request.oldObject->GetType() == kTypeArtGObject;
    // Only for a new solid. One that is built again keeps the turn from the settings, or its seam
    // would move.
    if (isNew)
        record->seamTurn = record->angle == kFullTurn ? kSeamTurnOfWhole : kSeamTurnOfPart;

    // Copies, because Revolve turns them in place when the axis is slanted, and the profile in the
    // record must stay as drawn.
    ArtList paths;
    if (drawn || !request.oldObject || !TakeKeptLetters(*record->profile, *request.oldObject, paths))
        leaves->CollectPathCopiesAll(paths, 0);
    if (const int refusal = Revolve(paths, *record, guide, 0, solids))
        return refusal;
    // Goes into the solids themselves and not into the matrix, which places the group as a whole.
    if (const Vector3 shift = ShiftOfOld(); shift != Vector3())
        solids.FreezeTransform(Translation(shift));
    matrix = PlaceFor(bounds);
    // Revolve leaves axisX out of its solids. A new one gets it back here, to lie where it was
    // drawn.
    if (isNew)
        matrix = Translation({record->axisX, 0, 0}) * matrix;
    // Comes last, since it empties `record`, which the steps above still read.
    solids.extension = std::move(record);
    return 0;
}

// About a slanted axis. Once its part is built again, that is where it was, and has the shift still.
Vector3 RevolveCommand::ShiftOfOld()
{
    const ArtExtension* const whole = OldRecord();
    const std::vector<Object3D*> parts = whole ? PartsOf(*request.oldObject) : std::vector<Object3D*>();
    const auto* const part = parts.empty() ? nullptr : static_cast<ArtExtension*>(parts[0]->extension.get());
    // With an upright axis there is nothing to make up for, and the old part need not be built
    // again.
    if (!part || !part->profile || TiltOf(*part) == 0)
        return {};
    ArtList paths;
    LeavesOf(*part->profile)->CollectPathCopiesAll(paths, 0);
    GGroup again;
    // No guide is passed: it would only be cloned into records that are dropped along with
    // `again`.
    Revolve(paths, *part, nullptr, RevolveParams::ConfirmationAsked, again);
    return ShiftOf(*parts[0], again);
}

// With their axis where it was drawn, but for its `axisX`.
int RevolveCommand::Revolve(const ArtList& paths, const ArtExtension& whole, const Art* guide, uint32_t state,
                            GGroup& solids)
{
    constexpr uint32_t kStopped =
        RevolveParams::CrossesAxis | RevolveParams::ConfirmationAsked | RevolveParams::ProfileOnAxis;
    const double tilt = TiltOf(whole);
    RevolveParams params;
    params.state = state;
    for (Art* path : paths) {
        if (!IsBuilt(*path))
            continue;
        // Has to come before the path is turned, so that the record holds it as drawn. Otherwise
        // the next build would turn it a second time.
        auto record = NewRecordOfPath(whole, guide, *path);
        if (tilt != 0) // so that the axis stands upright
            path->Transform(TurnAbout(InSpace(Interpolate(whole.axisStart, whole.axisEnd, 0.5)), tilt), false);

        const float overhang = OverhangOf(*path, whole.angle);
        params.segments = kArcsInFullTurn;
        params.endCaps = params.sideCaps = whole.caps != 0;
        params.state &= ~RevolveParams::ClosedSolid; // or an open solid behind a closed one would lack its inside
        // A stroke of a 90 degree solid sweeps 92; the turn by the overhang further down shares
        // the surplus between both ends.
        params.SetAngle(whole.angle + 2 * overhang);
        params.SetAxis(whole.axisStart, whole.axisEnd);
        std::unique_ptr<GObject> solid(params.RevolveArt(*path));
        userInterface->SpinBusyCursor();
        if (!solid && (params.state & kStopped)) {
            // Of the three reasons to stop, only this one is the fault of the profile that Do
            // reports.
            isProfileUnusable = params.state & RevolveParams::CrossesAxis;
            return kCommandRefused;
        }
        // No solid and no reason to stop: this path is passed over and the rest are still built.
        if (!solid)
            continue;

        if (overhang != 0) {
            Matrix4 turn;
            turn.RotateAxis({0, 1, 0}, overhang);
            solid->FreezeTransform(turn);
        }
        solid->extension = std::move(record);
        AddSolid(solids, std::move(solid));
    }
    Matrix4 place;
    // The seam turn comes first, while the axis still stands upright; after the lean it would
    // swing the solids off their axis.
    place.RotateY(whole.seamTurn);
    // middle.x is 0 unless Build has kept the axisX of the old object: with an axis now centred on
    // 25 and an old axisX of 20, the solids move by 5.
    if (const Vector3 middle = MiddleOfAxis(whole); tilt != 0)
        place *= TurnAbout({0, middle.y, 0}, -tilt) * Translation({middle.x, 0, 0});
    if (place != Matrix4() && !solids.children.IsEmpty())
        solids.FreezeTransform(place);
    // Also the answer when no path gave a solid and the group is empty.
    return 0;
}

const ArtExtension* RevolveCommand::OldRecord() const
{
    // The kind is checked before the cast, as the old object may come from another generator.
    const ObjectExtension* const record = request.oldObject ? request.oldObject->extension.get() : nullptr;
    return record && record->kind == kGeneratorRevolve ? static_cast<const ArtExtension*>(record) : nullptr;
}
