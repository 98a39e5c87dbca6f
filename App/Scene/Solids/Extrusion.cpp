/*
 * Sweeps the outlines of an item along z, from 0 to the depth, and shuts the ends with caps if
 * asked. Build takes the paths in turn, cuts each into pieces that become flat quads or curved
 * meshes, and adds the caps once all sides are there. Sides, caps and attribute gather in members,
 * so an Extrusion serves for one build. Corners are marked in the item's own paths, not in a copy.
 */
#include "App/Scene/Solids/CapArt.h"
#include "App/Scene/Solids/SolidAssembly.h"
#include "App/Scene/Solids/SolidBuilder.h"

namespace {

// One plain extrusion.
class Extrusion {
public:
    Extrusion(SolidBuilder& builder, Art& item, float depth)
        : capEnds(builder.capEnds),
          warning(builder.flags, SolidBuilder::ConfirmationAsked),
          item(item),
          paths(PathsOf(item)),
          depth(depth),
          attrIndex(PickAttrIndex(item))
    {
    }

    std::unique_ptr<GObject> Build()
    {
        for (ArtPath* path : paths) {
            // One refused outline ends the whole build, and the sides made so far go with the
            // Extrusion.
            if (!warning.PassesOutline(path->path))
                return nullptr;
            ExtrudePath(path->path);
        }
        // The first path decides for all: if it is open, there are no caps, even when others are
        // closed.
        if (capEnds && !paths.empty() && paths[0]->path.EndsAtStart())
            BuildExtrusionCaps();
        return solid.FinishWithCenter(attrIndex);
    }

private:
    void ExtrudePath(Path2D& contour)
    {
        // Set anew for each contour before its sides are added; the caps set it once more at the
        // end.
        solid.closed = capEnds && contour.EndsAtStart();
        for (const ContourPiece& piece : CutIntoPieces(contour)) {
            if (piece.straight)
                ExtrudeLine(contour, piece);
            else
                ExtrudeRun(contour, piece);
        }
    }

    void ExtrudeLine(const Path2D& contour, const ContourPiece& line)
    {
        const Point2D &a = contour.GetAnchor(line.first), &b = contour.GetAnchor(line.first + 1);
        solid.AddQuad({{{a.x, a.y, 0}, {a.x, a.y, depth}, {b.x, b.y, depth}, {b.x, b.y, 0}}},
                      SmoothSurfaceFlags(line, kEdgeU0));
    }

    // u follows the contour, v the depth.
    void ExtrudeRun(const Path2D& contour, const ContourPiece& run)
    {
        auto mesh = std::make_unique<PatMesh>();
        mesh->CreatePatches(run.count, 1, run.isLoop, false, kPatchStraightV | SmoothPatchFlags(run, kEdgeU0));
        mesh->flags |= kSurfaceStraightAlongV | kSurfaceMapExtruded | SmoothSurfaceFlags(run, kEdgeU0);
        for (BezierPatch* patch : mesh->Patches()) {
            // Patch ids count along the run: id 2 in a run that starts at segment 3 takes segment
            // 5.
            const Bezier2D curve = CubicOf(contour, run.first + patch->id);
            SetControlPoints(*patch, [&](int row, int column) {
                const Point2D& point = ControlPoint(curve, row);
                // The columns stand at thirds of the depth, so 12 gives z = 0, 4, 8 and 12. With 3
                // in place of 3.0 the division would drop the fraction, and the inner columns
                // would fall to 0.
                return Vector3(point.x, point.y, static_cast<float>(depth * (column / 3.0)));
            });
        }
        solid.AddSide(std::move(mesh));
    }

    void BuildExtrusionCaps()
    {
        auto front = std::make_unique<Region3D>();
        front->SetFromPath2D(paths[0]->path);
        for (std::size_t i = 1; i < paths.size(); i++)
            AddEmptyHole(*front, {}).FromPath2D(paths[i]->path);
        FrameAcrossXY(*front);

        CapArt art;
        art.TakePicture(*paths[0]);
        art.TakePattern(item);
        art.PutOn(*front);
        // Has to happen before Build finishes the solid, which is when the attribute is handed
        // over.
        if (!art.IsEmpty())
            attrIndex = 0;

        // Made from the front, which therefore needs its holes, frame and art by now. Only the
        // back is then moved to the far end.
        std::unique_ptr<Region3D> back = Reversed(*front);
        back->TranslatePoints({0, 0, depth});
        solid.closed = true;
        solid.AddCap(std::move(front));
        solid.AddCap(std::move(back));
    }

    const bool capEnds;
    CrossingWarning warning;
    Art& item;
    const std::vector<ArtPath*> paths;
    const float depth;
    int32_t attrIndex;
    SolidAssembly solid;
};

} // namespace

GObject* SolidBuilder::BuildExtrusion(Art& item, float depth)
{
    return BuildInTrap([&] { return Extrusion(*this, item, depth).Build(); });
}
