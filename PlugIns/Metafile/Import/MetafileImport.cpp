/*
 * Reads a file's groups into the active scene and its view hints into the document's camera. One
 * input is shared by all levels: each group consumes records up to its own end, calls itself for
 * groups inside, and leaves the next record to the level above. What is made is owned here until a
 * parent has accepted it, so an exception disposes of objects that are still loose. Objects added
 * to the scene before a failure aren't taken out again here.
 */
#include "PlugIns/Interface/LMSuites.h"
#include "PlugIns/Interface/ZVSceneSuites.h"
#include "PlugIns/Metafile/Import/MetafileSolids.h"
#include "PlugIns/Metafile/MetafilePlugIn.h"
#include "PlugIns/Metafile/MetafileRecords.h"

namespace {

using enum MetafileType;

// --- Groups

// The members of one group of the file. Its matrix is its own: neither inherited nor handed down.
class GroupLevel {
public:
    GroupLevel(MetafileInput& input, ZVObject* parent) : input(input), parent(parent) {}

    void Read(); // up to its end

private:
    void ReadGroup();
    void ReadProxy();
    // Replaces the matrix instead of multiplying it, so it holds for the solids that follow until
    // the next matrix record.
    void SetTransform(const MetafileObject& matrix) { transform = WithZTurnedRound(FloatsOf<ZVMatrix>(matrix)); }
    void AddSolid(MadeObject solid, const ZVMatrix& matrix) const;
    void Add(MadeObject child) const;

    MetafileInput& input;
    ZVObject* const parent;
    ZVMatrix transform;
};

void MetafileImportGroup(MetafileInput& input, ZVObject* parent)
{
    GroupLevel(input, parent).Read();
}

void GroupLevel::Read()
{
    // The end of the file closes a group as well. Object points into the input and is overwritten
    // by the next read, so it isn't used after a branch has read on.
    for (const MetafileObject* object = input.Next(); object && object->type != kEndGroup; object = input.Next()) {
        if (object->type == kBeginGroup) {
            object->nested.front().type == kIOProxyDisplayGroup ? ReadProxy() : ReadGroup();
        } else if (object->type == kMatrix) {
            // Null for records that aren't imported as geometry; those are passed over.
            SetTransform(*object);
        } else if (MadeObject solid = MetafileImportGeometry(input, *object, parent)) {
            AddSolid(std::move(solid), transform);
        }
    }
}

// A group of one is that one, and an empty group nothing.
void GroupLevel::ReadGroup()
{
    const ZVGroupTable& groups = *Objects().group;
    MadeObject group = Made(groups.GroupNew(parent), groups.GroupDispose);
    // The new group is the parent for the members, which can be counted once its end has been
    // read.
    MetafileImportGroup(input, group.get());

    const int32_t members = groups.GroupCountChildren(group.get());
    if (members > 1) {
        Add(std::move(group));
    } else if (members == 1) {
        // Taken out before the emptied group is disposed of at the end of this method.
        ZVObject* const member = groups.GroupRemoveChildAtCursor(group.get());
        // The member may be a group or a solid, and each has its own way to be disposed of should
        // adding it fail.
        const bool isGroup = Objects().any->GetType(member) == kZVGroup;
        Add(Made(member, isGroup ? groups.GroupDispose : Objects().gObject->GObjectDispose));
    }
}

// A proxy offers one thing in several forms, of which only the program's own is taken.
void GroupLevel::ReadProxy()
{
    MadeObject solid = NewSolid(parent);
    std::optional<ZVMatrix> placement; // a solid has one for all its surfaces
    // Starts at 1 for the proxy's own group, whose beginning has already been read. A group inside
    // raises it to 2 and its end lowers it to 1; the proxy's end gives 0, and nothing more is
    // read. So the forms that aren't taken are consumed as well.
    for (int openGroups = 1; const MetafileObject* const object = openGroups > 0 ? input.Next() : nullptr;) {
        openGroups += (object->type == kBeginGroup) - (object->type == kEndGroup);
        // The matrix in force at the last own surface becomes the placement.
        if (object->type == kMatrix)
            SetTransform(*object);
        else if (MetafileImportOwnSurface(*object, solid.get()))
            placement = transform;
    }
    // Without any own surface the solid is dropped and disposed of here.
    if (placement)
        AddSolid(std::move(solid), *placement);
}

void GroupLevel::AddSolid(MadeObject solid, const ZVMatrix& matrix) const
{
    Objects().object3D->Object3DApplyTransform(solid.get(), &matrix);
    Add(std::move(solid));
}

void GroupLevel::Add(MadeObject child) const
{
    // The parent owns the child only after a successful call. Until then the handle keeps it, and
    // the exception disposes of it.
    MetafileRequire(Objects().group->GroupAddChild(parent, child.get()) == 0, kMetafilePlugInNoMemory);
    child.release();
}

// --- The camera

// The values are taken as they stand in the file.
void ApplyViewHint(const MetafileObject& hint, ZVCamera* camera)
{
    constexpr int32_t kParallel = 0;
    const auto& cameras = Host<ZVCameraSuite>();
    if (hint.type == kCameraPlacement) {
        // Nine floats in the order of the names. FloatsOf throws if one isn't finite, before the
        // camera has been touched.
        const auto [location, pointOfInterest, up] = FloatsOf<std::array<ZVPoint3D, 3>>(hint);
        cameras.SetPosition(camera, &location);
        cameras.SetDirection(camera, &pointOfInterest);
        cameras.SetUp(camera, &up);
    } else if (hint.type == kCameraRange) {
        const auto [hither, yon] = FloatsOf<std::array<float, 2>>(hint);
        cameras.SetHither(camera, hither);
        cameras.SetYon(camera, yon);
    } else if (hint.type == kOrthographicCamera) {
        cameras.SetProjection(camera, kParallel);
    } else if (hint.type == kViewAngleAspectCamera) {
        cameras.SetProjection(camera, kZVPerspective);
        // Only the first number of the record is used.
        cameras.SetViewAngle(camera, FloatsOf<float>(hint));
    }
}

// Their container may hold a group of lights. Without a container they end where the scene begins.
void MetafileImportViewHints(MetafileInput& input)
{
    // Hints in a container are read with Next, which also passes over the groups in there, until
    // the depth falls: read at depth 1, they end with the record that leads to 0. At depth 0
    // NextDetail stops before a group and holds it back for ReadScene.
    const int own = input.Depth();
    while (const MetafileObject* const hint = own > 0 ? input.Next() : input.NextDetail()) {
        if (input.Depth() < own)
            return;
        ApplyViewHint(*hint, Host<ZVCameraSuite>().GetDocumentCamera());
    }
}

// Members of an outermost group go straight into the scene without a group of their own, as export
// writes the scene itself as the outermost group. Records outside of groups are ignored, except
// for view hints.
void ReadScene(MetafileInput input, ZVObject* scene)
{
    while (const MetafileObject* const object = input.Next()) {
        if (object->type == kBeginGroup)
            MetafileImportGroup(input, scene);
        else if (object->type == kViewHints)
            MetafileImportViewHints(input);
    }
}

} // namespace

KVErr MetafileImport(ZVStream* input)
{
    ZVObject* const scene = Objects().scene->GetActiveScene();
    if (!scene)
        return kLMNoDocument;
    // The input is opened inside the attempt, so a file that can't be opened ends in an error code
    // too.
    return MetafileAttempt([&] { ReadScene(MetafileInput(input), scene); }, kMetafilePlugInNoMemory);
}
