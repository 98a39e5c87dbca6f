#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Commands/NamedCommand.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <array>
#include <memory>

// Maps art onto one surface, or wraps it around the six faces of a box laid out as a cross: faces 0 to 3 in a row,
// 4 above face 1 and 5 below it. Without art the mapping is cleared.
class MapArtworkCommand : public NamedCommand {
public:
    static constexpr int kBoxFaces = 6;
    // The greatest corner of each is the size of that face in the art; a single surface has the first.
    using FaceRects = std::array<Rect2D, kBoxFaces>;

    // The surface does not count when it wraps.
    MapArtworkCommand(Scene3D& scene, Object3D& object, Surface3D* surface, std::unique_ptr<ArtList> art, bool wraps,
                      const FaceRects& faceRects, MapMode mode);
    ~MapArtworkCommand() override;

    int Do() override;
    int Undo() override;
    int Redo() override;

private:
    // What a surface has not got at present. It holds a reference to each list.
    struct Mapping {
        Surface3D* surface = nullptr;
        ArtList* prepared = nullptr;
        ArtList* drawn = nullptr;
        std::shared_ptr<const Matrix4> drawnAt;
        Point2D offset;
        Point2D scale;
    };

    bool FindSurfaces();
    int PrepareLists();
    void PlaceOnSurface();
    void PlaceAroundBox();
    void Exchange();

    Scene3D& scene;
    Object3D& object;
    std::unique_ptr<ArtList> art;
    const bool wraps;
    const FaceRects faceRects;
    const MapMode mode;
    std::array<Mapping, kBoxFaces> mappings;
    int count = 0;
    bool sharesArt = false; // as the object does not at present
};
