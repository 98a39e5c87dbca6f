#pragma once

#include "App/Geometry/Contour/PtrListOfPath2D.h"
#include "App/Scene/Solids/Revolution/ArcTable.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Solids/SolidAssembly.h"

class CapArt;

// One revolution of art, which it changes. Runs inside a FailureTrap.
class Revolution {
public:
    Revolution(RevolveParams& params, Art& art);

    std::unique_ptr<GObject> Build(); // null for the reasons in the state of the parameters

private:
    // --- The profile (Revolution.cpp). False ends the build.
    bool IsFullTurn() const;
    bool LiesOnAxis() const;
    bool IsClosedSolid(const Path2D& outline) const;
    bool RevolveProfile(Path2D& contour);
    bool RevolvePath(Path2D& contour);

    // --- What it sweeps (RevolutionSurfaces.cpp)
    void RevolvePiece(const Path2D& contour, const ContourPiece& piece);
    void RevolveRun(const Path2D& contour, const ContourPiece& run);
    void BuildFlatRing(const Point2D& from, const Point2D& to, const ContourPiece& piece);
    void BuildEndCap(const Point2D& end, bool facesUp);

    struct Rim {
        Point2D point;
        bool smooth;
    };
    std::unique_ptr<Region3D> NewRing(const Rim& outer, const Rim& inner) const; // it faces down

    // --- The caps (RevolutionCaps.cpp)
    bool PassesEndCaps(const Path2D& contour); // which may cross it; false when the user minds
    void BuildRevolveCaps();
    void BuildEndCaps();
    void BuildClosedSideCaps(const CapArt& capArt);
    void BuildCutSideCaps();
    void BuildOpenSideCaps(const std::vector<const Path2D*>& border);
    void FinishSideCaps(Region3D& startCap, std::unique_ptr<Region3D> endCap, float nearX, float farX,
                        const Rect2D& bounds);

    RevolveParams& params;
    Art& art;
    const bool isCompound;
    const std::vector<ArtPath*> paths;
    const float axisX;
    const ArcTable arcTable;
    PtrListOfPath2D pieces; // of a single path that crosses the axis
    CrossingWarning warning;
    SolidAssembly solid;
};
