#pragma once

#include "App/Art/Picture/RasterData.h"
#include "Tests/App/Document/DocumentFixture.h"

class RasterArt;
class Surface3D;

// The whole program, with four quarters of different colours to map onto a solid: as a picture, or as paths that the
// vector renderer bends and lights by itself.
class MappedPictures : public DocumentFixture {
public:
    struct Form {
        RasterColourMode mode = kRasterRGB;
        int32_t side = 64; // pixels
        int32_t resolution = 72;
        bool isStriped = false; // red, with every fourth column black, instead of the quarters
    };

    void ShowAlone(Object3D* solid, int32_t shader); // takes it over
    static RasterArt* NewPicture(const Form& form);  // from 0, 0 to 1, 1
    void MapPicture(const Form& form);               // onto all of its surfaces
    void MapPaths(RasterColourMode mode);
    void MapChecks(int perSide); // red squares, as on a chessboard

    int32_t PaintOf(const ColorValue& fill, int32_t shader);
    uint32_t ColorAt(const Vector3& point); // on the screen, as 0xRRGGBB

private:
    void Map(const std::function<void(ArtList& art, const Rect2D& frame)>& fill);
    void AppendSquare(ArtList& art, const Rect2D& place, const ColorValue& fill);
};
