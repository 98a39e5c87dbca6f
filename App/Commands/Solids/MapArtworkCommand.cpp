/*
 * Gives surfaces new art with its mapping, and takes it back, by swapping. Do collects the
 * surfaces, makes the two lists of art, works out offset and scale, and keeps the result in the
 * mappings until Exchange trades it for what the surfaces hold. From then on the mappings keep the
 * former state, so Undo and Redo need only the same swap. The surfaces get nothing new before that
 * swap, which lets Do give up at an earlier step.
 */
#include "App/Commands/Solids/MapArtworkCommand.h"

#include "App/Art/Lists/PreparedArt.h"
#include "App/Art/UserInterface.h"
#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/System/Failure.h"
#include "App/System/Flags.h"

#include <utility>

MapArtworkCommand::MapArtworkCommand(Scene3D& scene, Object3D& object, Surface3D* surface, std::unique_ptr<ArtList> art,
                                     bool wraps, const FaceRects& faceRects, MapMode mode)
    : NamedCommand(kUndoMapArtwork, kCmdUndoable | kCmdMappingChanged | RedrawOf(object)),
      scene(scene),
      object(object),
      art(std::move(art)),
      wraps(wraps),
      faceRects(faceRects),
      mode(mode)
{
    mappings[0].surface = surface;
}

// After Do or Redo these are the former lists, after Undo the new ones; either way the references
// held here are this command's to give back.
MapArtworkCommand::~MapArtworkCommand()
{
    for (const Mapping& mapping : mappings)
        for (ArtList* list : {mapping.prepared, mapping.drawn})
            if (list)
                list->Release();
}

int MapArtworkCommand::Do()
{
    if (!FindSurfaces())
        return kCommandRefused;
    const BusyCursorGuard busy;
    if (art && !art->IsEmpty()) {
        for (int i = 0; i < count; i++) // art has no place on a face without area
            if (!mappings[i].surface->IsPatchMesh() && (faceRects[i].x1 == 0 || faceRects[i].y1 == 0))
                return kCommandRefused;
        if (PrepareLists())
            return 1;
        if (wraps)
            PlaceAroundBox();
        else
            PlaceOnSurface();
        // Without art this stays false and the lists stay null, so that the swap clears both the
        // flag and the surface.
        sharesArt = wraps;
    }
    art.reset();
    Exchange();
    return 0;
}

int MapArtworkCommand::Undo()
{
    Exchange();
    for (int i = 0; i < count; i++)
        workspace->AppliedArtUndone(*mappings[i].surface);
    return 0;
}

int MapArtworkCommand::Redo()
{
    Exchange();
    for (int i = 0; i < count; i++)
        workspace->AppliedArtRedone(*mappings[i].surface);
    return 0;
}

// Reads the present offset and scale into the mappings, so that clearing the art leaves those two
// as they were. An object to be wrapped that has fewer than six surfaces is refused.
bool MapArtworkCommand::FindSurfaces()
{
    object.ResetSurfaceIterator();
    for (count = 0; count < (wraps ? kBoxFaces : 1); count++) {
        Mapping& mapping = mappings[count];
        if (wraps)
            mapping.surface = object.NextSurface();
        if (!mapping.surface)
            return false;
        mapping.offset = mapping.surface->GetMapOffset();
        mapping.scale = mapping.surface->GetMapScale();
    }
    return true;
}

int MapArtworkCommand::PrepareLists()
{
    ArtList* prepared = nullptr;
    ArtList* drawn = nullptr;
    const int failure = FailureTrap::Run([&] {
        std::unique_ptr<ArtList> shown = PrepareArt(*art, *scene.attributeTable).art, opened(art->Clone());
        const auto matrix = std::make_shared<const Matrix4>(object.GetMatrix());
        // Wrapped art stays in its own coordinates, since the six faces share the lists and differ
        // only in offset and scale.
        if (!wraps) {
            mappings[0].surface->MapShownArtToParams(*shown, mode, matrix.get());
            mappings[0].surface->MapArtToParams(*opened, mode, matrix.get());
        }
        mappings[0].drawnAt = matrix;
        // Released only after the mapping steps; until then the unique pointers own the lists.
        prepared = shown.release();
        drawn = opened.release();
    });
    if (failure)
        return 1;
    // The first mapping takes over the reference that each list came with, and the others add
    // their own, as the destructor releases once per mapping.
    for (int i = 0; i < count; i++) {
        mappings[i].prepared = prepared;
        mappings[i].drawn = drawn;
        mappings[i].drawnAt = mappings[0].drawnAt;
        if (i > 0) {
            prepared->AddReference();
            drawn->AddReference();
        }
    }
    return 0;
}

// On a patch mesh the art itself has been brought into the mesh's parameters.
void MapArtworkCommand::PlaceOnSurface()
{
    Mapping& mapping = mappings[0];
    if (mapping.surface->IsPatchMesh())
        return;
    const Point2D extent = mapping.surface->GetMapExtent();
    mapping.offset = Point2D();
    mapping.scale = {extent.x / faceRects[0].x1, extent.y / faceRects[0].y1};
}

// Offsets are in the art's units and bring the near corner of a face to 0. With widths 4, 10, 4,
// 10, a height of 20 and a bottom 4 high, face 1 gets (-4, -4), face 2 (-14, -4), the top (-4,
// -24) and the bottom (-4, 0).
void MapArtworkCommand::PlaceAroundBox()
{
    constexpr int kTop = 4;
    constexpr int kBottom = 5;
    const float row = faceRects[kBottom].y1;
    float left = 0;
    for (int i = 0; i < kTop; i++) {
        mappings[i].offset = {-left, -row};
        left += faceRects[i].x1;
    }
    mappings[kTop].offset = {-faceRects[0].x1, -(row + faceRects[0].y1)};
    mappings[kBottom].offset = {-faceRects[0].x1, 0};
    for (int i = 0; i < kBoxFaces; i++)
        mappings[i].scale = {1 / faceRects[i].x1, 1 / faceRects[i].y1};
}

// The references change hands with the lists.
void MapArtworkCommand::Exchange()
{
    for (int i = 0; i < count; i++) {
        Mapping& mapping = mappings[i];
        std::swap(mapping.prepared, mapping.surface->artB[0]);
        std::swap(mapping.drawn, mapping.surface->artC[0]);
        std::swap(mapping.drawnAt, mapping.surface->drawnAt);
        std::swap(mapping.offset, mapping.surface->mapOffset);
        std::swap(mapping.scale, mapping.surface->mapScale);
    }
    // The object's flag is read before SetFlag writes the new one, so this too is a swap that a
    // second call turns back.
    SetFlag(object.flags, kObjectSharesArt, std::exchange(sharesArt, (object.flags & kObjectSharesArt) != 0));
}
