#pragma once

#include "App/IO/Streams/FileTypes.h"
#include "App/Scene/Mesh/PatchEdge.h"

#include <cstddef>
#include <iosfwd>
#include <span>
#include <string_view>

struct Keyword;

// A document is text: records that open with a keyword, and their fields one to a line.

constexpr std::string_view kNativeMagic = "%!Zentu-Vertiscape"; // the first line of the newest variant
constexpr std::size_t kLongestNativeName = 31;

// What earlier versions pass over as comments, each with numbers behind a colon.
constexpr std::string_view kDrawnAtNote = "# art drawn at";                // an object's matrix of then
constexpr std::string_view kPacesNote = "# art measured along its curves"; // without it, with each patch taken for even
constexpr std::string_view kSeamTurnNote = "# seam turned by"; // degrees about the axis of a revolved object
constexpr std::string_view kOfStrokeNote = "# built from the outline of a stroke"; // which the art does not tell

// The words of the format. Those of records are their tags too.
enum NativeKeyword : int {
    kTagCamera = 1,
    kTagGObject = 2,
    kTagCapObject = 3,
    kTagGGroup = 4,
    kTagPatchMesh = 5,
    kTagPolygon3D = 6,
    kTagRegion3D = 7,
    kTagRegion2D = 8,
    kTagXform = 9,
    kTagBBox = 10,
    kTagArtwork = 11,
    kTagEnd = 12,
    kTagAttribute = 13,
    kTagLight = 14,
    kTagSpot = 15,
    kTagLocal = 16,
    kTagInfinite = 17,
    kTagPolyMesh = 18,
    kTagArtGObject = 19,
    kTagPageRect = 20,
    kTagPrintRect = 21,
    kTagCamera2 = 22,
    kTagVersion = 99,
    kWordPhong = 325,
    kWordMetal = 326,
    kWordFlat = 327,
    kWordDiffuse = 337,
};

extern const std::span<const Keyword> NativeKeywords;
std::string_view WordOf(NativeKeyword keyword);

// By the numbers that they stand for.
constexpr NativeKeyword kShaderWords[] = {kWordPhong, kWordMetal, kWordFlat, kWordDiffuse};
constexpr NativeKeyword kLightKindWords[] = {kTagSpot, kTagInfinite, kTagLocal};

// Of a patch's neighbours: left, right, top and bottom.
constexpr PatchEdge kNativeEdgeOrder[] = {kEdgeU0, kEdgeU1, kEdgeV1, kEdgeV0};

// The versions that are written.
enum NativeVersion : int32_t { kVersionZV3D = 9, kVersionZV3E = 17, kVersionZV3F = 19 };

// The first version that has each of these.
enum NativeFeature : int32_t {
    kSinceColorKinds = 1,
    kSinceBlendSteps = 2,
    kSinceSecondGroupBounds = 3, // until kSinceObjectCorners
    kSinceObjectFlags = 4,
    kSinceSecondArtMatrix = 5, // until kSinceObjectNames
    kSinceShortAttributes = 6, // earlier ones end in two groups that mean nothing now
    kSinceViewCode = 7,
    kSinceObjectCorners = 8, // until kSinceObjectNames
    kSinceMapPlacement = 9,
    kSinceIndexedArtPaint = 10,
    kSinceIsometricView = 10,
    kSincePageRects = 10,
    kSinceObjectNames = 11, // and extensions
    kSinceStrokeStyles = 11,
    kSinceShadeColor = 12,
    kSinceCustomLens = 13,
    kSinceMeasuredMeshArt = 16,
    kSinceMiterLimit = 17,
    kSinceViewAngles = 18,
    kSinceNamedViews = 19,
    kSinceSurfaceNames = 19,
};

int32_t VersionOfVariant(FourCharCode variant); // 0 for what is no variant

// These look at the first hundred characters of a stream, which they use up.
FourCharCode RecognizeNativeFile(std::istream& stream);             // the variant, or 0
bool CheckNativeHeader(std::istream& stream, FourCharCode variant); // stricter about the version
FourCharCode GuessNativeFile(std::istream& stream); // laxer: what this program wrote as version 9 passes for ZV3E
