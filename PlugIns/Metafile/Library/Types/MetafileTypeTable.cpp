/*
 * Describes the data of the listed types as lists of fields, which MetafileWriteFields is given
 * when an object is written. Small functions build the fields, one function per theme gathers the
 * entries, and TypeTable joins them and indexes them by code and by name. Fields stand in the
 * order of the data, so a count has to come before the rules, repeats and raw data that use it.
 * The table is built on the first lookup and does not change afterwards, so the pointers handed
 * out stay good.
 */
#include "PlugIns/Metafile/Library/Types/MetafileTypeTable.h"

#include "PlugIns/Metafile/Library/Types/LetterCase.h"

#include <unordered_map>

namespace {

using enum MetafileType;
using enum MetafileCount;
using Field = MetafileField;
using Types = std::vector<MetafileTypeEntry>;

// --- Enumerations

constexpr MetafileEnumRow kBooleans[] = {{0, "False"}, {1, "True"}};
constexpr MetafileEnumRow kFallOffs[] = {{0, "None"}, {1, "Linear"}, {2, "Exponential"}, {3, "Cosine"}};
constexpr MetafileEnumRow kPixelTypes[] = {{0, "RGB8"}, {1, "RGB16"}, {2, "RGB24"}, {3, "RGB32"}};
constexpr MetafileEnumRow kByteOrders[] = {{0, "BigEndian"}, {1, "LittleEndian"}};
constexpr MetafileEnumRow kBackfacings[] = {{0, "Both"}, {1, "Culled"}, {2, "Flipped"}};
constexpr MetafileEnumRow kFills[] = {{0, "Filled"}, {1, "Edges"}, {2, "Points"}, {3, "Empty"}};
constexpr MetafileEnumRow kInterpolations[] = {{0, "None"}, {1, "Vertex"}, {2, "Pixel"}};
constexpr MetafileEnumRow kOrientations[] = {{0, "CounterClockwise"}, {1, "Clockwise"}};
// SubdivisionStyle relies on the constant method being 0 and the others being above it.
constexpr MetafileEnumRow kSubdivisions[] = {{0, "Constant"}, {1, "WorldSpace"}, {2, "ScreenSpace"}};
constexpr MetafileEnumRow kAxes[] = {{0, "X"}, {1, "Y"}, {2, "Z"}};
constexpr MetafileEnumRow kBoundaries[] = {{0, "Wrap"}, {1, "Clamp"}};
constexpr MetafileEnumRow kPackings[] = {{0, "Include"}, {1, "Exclude"}};

// --- Flags

constexpr MetafileEnumRow kHeaderFlags[] = {{0, "Normal"}, {1, "Stream"}, {2, "Database"}};
// Each state but None is one bit, so 5 stands for Inline and NoBoundingBox together.
constexpr MetafileEnumRow kGroupStates[] = {{0, "None"},          {1, "Inline"},           {2, "DoNotDraw"},
                                            {4, "NoBoundingBox"}, {8, "NoBoundingSphere"}, {16, "DoNotPick"}};
constexpr MetafileEnumRow kPickParts[] = {{0, "Object"}, {1, "Face"}, {2, "Edge"}, {4, "Vertex"}};
constexpr MetafileEnumRow kCapFlags[] = {{0, "None"}, {1, "Bottom"}, {2, "Top"}};

// --- Amounts

MetafileAmount operator+(MetafileCount a, MetafileCount b)
{
    // Nothing is added yet: the result only remembers which counts to add, and Of does it once
    // their values are known. The lambda captures nothing, so it fits the plain function pointer.
    return {a, b, [](uint64_t x, uint64_t y) { return x + y; }};
}

MetafileAmount operator*(MetafileCount a, MetafileCount b)
{
    return {a, b, [](uint64_t x, uint64_t y) { return x * y; }};
}

// 1 when it holds, else 0.
MetafileAmount Exceeds(MetafileCount a, MetafileCount b = kNone)
{
    // Without b the comparison is with the slot of kNone, which starts at 0 and has to stay so.
    // Exceeds(kIndices) is then 1 for 5 indices and 0 for none, which makes it a condition for
    // Repeat.
    return {a, b, [](uint64_t x, uint64_t y) -> uint64_t { return x > y; }};
}

MetafileAmount IsWithin(MetafileCount a, MetafileCount b = kNone)
{
    // Equal counts pass. Without b this holds only for 0, the exact opposite of Exceeds.
    return {a, b, [](uint64_t x, uint64_t y) -> uint64_t { return x <= y; }};
}

// --- Fields

const Field kUns32{Field::kUns32}, kInt32{Field::kInt32}, kString{Field::kString};
const Field kBreak{Field::kBreak}, kNumbered{Field::kNumberedComment};

Field Floats(uint32_t count)
{
    // For this kind the member least is the exact number of floats, not a minimum.
    return {.kind = Field::kFloats, .least = count};
}

Field Enum(MetafileEnumTable table, MetafileCount keptAs = kNone)
{
    return {.kind = Field::kEnum, .keptAs = keptAs, .table = table};
}

Field Flags(MetafileEnumTable table)
{
    return {.kind = Field::kFlags, .table = table};
}

const Field kFloat = Floats(1), kF2 = Floats(2), kF3 = Floats(3), kF4 = Floats(4), kBool = Enum(kBooleans);

Field Count(MetafileCount count)
{
    return {.kind = Field::kUns32, .keptAs = count};
}

Field IndexAmong(MetafileCount count)
{
    return {.kind = Field::kIndex, .amount = count};
}

Field RawData(MetafileAmount length)
{
    return {.kind = Field::kRawData, .amount = length};
}

Field Repeat(MetafileAmount times, MetafileFields parts)
{
    // Zero times leaves the parts out and once includes them, so an amount of 0 or 1 serves as an
    // if.
    return {.kind = Field::kRepeat, .amount = times, .parts = std::move(parts)};
}

Field AtLeast(MetafileAmount amount, uint32_t least, MetafileError error, Field::Kind kind = Field::kRule)
{
    // Belongs before the fields that depend on the amount, so that a bad number fails before they
    // are reached.
    return {.kind = kind, .amount = amount, .least = least, .error = error};
}

Field Comment(std::string_view words)
{
    return {.kind = Field::kComment, .comment = words};
}

// --- What several types have

MetafileFields Lines(const MetafileFields& fields)
{
    // Two fields a and b become break, a, break, b, break.
    MetafileFields lines = {kBreak};
    for (const Field& field : fields)
        lines.insert(lines.end(), {field, kBreak});
    return lines;
}

Field Numbered(MetafileAmount times, const Field& element)
{
    return Repeat(times, {element, kNumbered});
}

// With 10 items, 3 indices give the rule an amount of 1 and pass, while 11 give 0 and fail. The
// outer Repeat runs once or not at all: it leaves out the line breaks when there are no indices.
// Each index is only as wide as kItems demands.
MetafileFields AttributeSetList()
{
    return {kBreak,
            Count(kItems),
            Enum(kPackings),
            Count(kIndices),
            AtLeast(IsWithin(kIndices, kItems), 1, kMetafileTooManyIndices),
            Repeat(Exceeds(kIndices), Lines({Repeat(kIndices, {IndexAmong(kItems)})}))};
}

MetafileFields VertexList()
{
    return {kBreak, Count(kVertices), AtLeast(kVertices, 3, kMetafileTooFewVertices), Comment("nVertices"),
            Numbered(kVertices, kF3)};
}

MetafileFields Curve(MetafileFields fields, const Field& point)
{
    // The fields passed in come first, a line break for NURBCurve and nothing for NURBCurve2D. A
    // curve has as many knots as its order and points together, so order 4 with 7 points needs 11.
    fields.insert(fields.end(), {Count(kOrder), AtLeast(kOrder, 2, kMetafileOrderTooLow), Comment("order"),
                                 Count(kItems), AtLeast(kItems, 2, kMetafileTooFewPoints), Comment("nPoints"),
                                 Numbered(kItems, point), Comment("knots"), Numbered(kOrder + kItems, kFloat)});
    return fields;
}

// --- The table

// clang-format off
Types Structure()
{
    // The two headers share a name, and the index by name keeps the first. kHeader therefore has
    // to stand before kReversedHeader, or a lookup by name would find the reversed one.
    return {
        {kHeader, "3DMetafile"},
        {kReversedHeader, "3DMetafile"},
        {kContainer, "Container"},
        {kEndContainer, ""},
        {kBeginGroup, "BeginGroup"},
        {kEndGroup, "EndGroup"},
        {kReference, "Reference", {kUns32}},
        {kTableOfContents, "TableOfContents"},
        {kTypeDeclaration, "Type"},
        {kGroup, "Group"},
        {kDisplayGroup, "DisplayGroup"},
        {kIOProxyDisplayGroup, "IOProxyDisplayGroup"},
        {kOrderedDisplayGroup, "OrderedDisplayGroup"},
        {kInfoGroup, "InfoGroup"},
        {kLightGroup, "LightGroup"},
        {kDisplayGroupState, "DisplayGroupState", {Flags(kGroupStates)}},
    };
}

Types Geometry()
{
    constexpr auto kMayBeAbsent = MetafileTypeEntry::kMayBeAbsent;
    // GeneralPolygon counts kVertices afresh for each contour, so the inner Repeat has its own
    // length every round. Mesh puts faces and contours in one run: 6 faces and 1 contour make 7
    // lists of at least 3 indices, which are plain kUns32 and not kIndex. Its minimum of vertices
    // is a rule for reading only. NURBPatch pairs kOrder with the columns and kOrderAlongV with
    // the rows, so order 4 with 5 columns has 9 knots along u.
    Types types = {
        {kBox, "Box", Lines({kF3, kF3, kF3, kF3}), kMayBeAbsent},
        {kCone, "Cone", Lines({kF3, kF3, kF3, kF3}), kMayBeAbsent},
        {kCylinder, "Cylinder", Lines({kF3, kF3, kF3, kF3}), kMayBeAbsent},
        {kEllipsoid, "Ellipsoid", Lines({kF3, kF3, kF3, kF3}), kMayBeAbsent},
        {kDisk, "Disk", Lines({kF3, kF3, kF3}), kMayBeAbsent},
        {kEllipse, "Ellipse", Lines({kF3, kF3, kF3}), kMayBeAbsent},
        {kTorus, "Torus", Lines({kF3, kF3, kF3, kF3, kFloat}), kMayBeAbsent},
        {kPoint, "Point", {kF3}},
        {kLine, "Line", Lines({kF3, kF3})},
        {kTriangle, "Triangle", Lines({kF3, kF3, kF3})},
        {kPolygon, "Polygon", VertexList()},
        {kPolyLine, "PolyLine", VertexList()},
        {kGeneralPolygon, "GeneralPolygon", {
            kBreak, Count(kContours), AtLeast(kContours, 1, kMetafileNoContours), Comment("nContours"),
            Repeat(kContours, {Count(kVertices), AtLeast(kVertices, 3, kMetafileTooFewVertices), kNumbered,
                               Repeat(kVertices, {kF3, kBreak})})}},
        {kTriGrid, "TriGrid", {
            Comment("numRows"), Count(kRows), AtLeast(kRows, 2, kMetafileTooFewVertices),
            Count(kColumns), AtLeast(kColumns, 2, kMetafileTooFewVertices), Comment("numColumns"),
            Numbered(kRows * kColumns, kF3)}},
        {kMesh, "Mesh", {
            kBreak, Count(kVertices), AtLeast(kVertices, 3, kMetafileTooFewVertices, Field::kRuleForReading),
            Comment("nVertices"), Numbered(kVertices, kF3),
            Count(kFaces), Comment("nFaces"), Count(kContours), Comment("nContours"),
            Repeat(kFaces + kContours, {Count(kIndices), AtLeast(kIndices, 3, kMetafileTooFewVertices),
                                        Repeat(kIndices, {kUns32}), kNumbered})}},
        {kNURBCurve, "NURBCurve", Curve({kBreak}, kF4)},
        {kNURBPatch, "NURBPatch", {
            kBreak, Count(kOrder), AtLeast(kOrder, 2, kMetafileOrderTooLow),
            Count(kOrderAlongV), AtLeast(kOrderAlongV, 2, kMetafileOrderTooLow),
            Count(kColumns), AtLeast(kColumns, 2, kMetafileTooFewPoints),
            Count(kRows), AtLeast(kRows, 2, kMetafileTooFewPoints),
            kBreak, Numbered(kColumns * kRows, kF4),
            kBreak, Comment("uKnots"), Numbered(kOrder + kColumns, kFloat),
            kBreak, Comment("vKnots"), Numbered(kOrderAlongV + kRows, kFloat)}},
        {kMarker, "Marker", {
            kF3, kUns32, Count(kRows), Count(kRowBytes), kInt32, kInt32,
            AtLeast(kRows * kRowBytes, 1, kMetafileEmptyImage), RawData(kRows * kRowBytes)}},
    };
    // Done for the whole list, so a type added above needs no mark of its own.
    for (MetafileTypeEntry& type : types)
        type.isGeometry = true;
    return types;
}

Types PartsOfGeometry()
{
    return {
        {kFaceAttributeSetList, "FaceAttributeSetList", AttributeSetList()},
        {kGeometryAttributeSetList, "GeometryAttributeSetList", AttributeSetList()},
        {kVertexAttributeSetList, "VertexAttributeSetList", AttributeSetList()},
        {kCaps, "Caps", {Flags(kCapFlags)}},
        {kBottomCapAttributeSet, "BottomCapAttributeSet"},
        {kFaceCapAttributeSet, "FaceCapAttributeSet"},
        {kTopCapAttributeSet, "TopCapAttributeSet"},
        {kMeshCorners, "MeshCorners", {
            kBreak, Count(kItems), AtLeast(kItems, 1, kMetafileNoCorners), Comment("nCorners"),
            Repeat(kItems, {kUns32, Count(kFaces), AtLeast(kFaces, 1, kMetafileCornerWithoutFaces),
                            Repeat(kFaces, {kUns32}), kNumbered})}},
        {kMeshEdges, "MeshEdges", {
            kBreak, Count(kItems), AtLeast(kItems, 1, kMetafileNoEdges), Comment("nEdges"),
            Repeat(kItems, {kUns32, kUns32, kNumbered})}},
        {kTrimCurves, "TrimCurves"},
        {kNURBCurve2D, "NURBCurve2D", Curve({}, kF3)},
    };
}

Types AttributesAndShaders()
{
    // The size of a pixmap is rows times bytes per row, both taken as given: 64 rows of 96 bytes
    // make 6144, whatever the pixel type says. A pixmap of no bytes fails before its data.
    return {
        {kAttributeSet, "AttributeSet"},
        {kAmbientCoefficient, "AmbientCoefficient", {kFloat}},
        {kDiffuseColor, "DiffuseColor", {kF3}},
        {kHighlightState, "HighlightState", {kBool}},
        {kNormal, "Normal", {kF3}},
        {kShadingUV, "ShadingUV", {kF2}},
        {kSpecularColor, "SpecularColor", {kF3}},
        {kSpecularControl, "SpecularControl", {kFloat}},
        {kSurfaceTangent, "SurfaceTangent", {kF3, kF3}},
        {kSurfaceUV, "SurfaceUV", {kF2}},
        {kTransparencyColor, "TransparencyColor", {kF3}},
        {kLambertIllumination, "LambertIllumination"},
        {kPhongIllumination, "PhongIllumination"},
        {kTextureShader, "TextureShader"},
        {kShaderData, "ShaderData", {Enum(kBoundaries), Enum(kBoundaries)}},
        {kShaderTransform, "ShaderTransform", Lines({kF4, kF4, kF4, kF4})},
        {kShaderUVTransform, "ShaderUVTransform", Lines({kF3, kF3, kF3})},
        {kPixmapTexture, "PixmapTexture", {
            kBreak, kUns32, Count(kRows), Count(kRowBytes),
            kBreak, kUns32, Enum(kPixelTypes),
            kBreak, Enum(kByteOrders), Enum(kByteOrders),
            AtLeast(kRows * kRowBytes, 1, kMetafileEmptyImage), RawData(kRows * kRowBytes)}},
    };
}

Types StylesAndTransforms()
{
    // SubdivisionStyle has two shapes. Method 0 makes IsWithin 1 and Exceeds 0, so two whole
    // numbers follow; method 2 turns both round, and one float follows. Another row in
    // kSubdivisions with a value above 0 would get the float too.
    return {
        {kBackfacingStyle, "BackfacingStyle", {Enum(kBackfacings)}},
        {kFillStyle, "FillStyle", {Enum(kFills)}},
        {kHighlightStyle, "HighlightStyle"},
        {kInterpolationStyle, "InterpolationStyle", {Enum(kInterpolations)}},
        {kOrientationStyle, "OrientationStyle", {Enum(kOrientations)}},
        {kPickIDStyle, "PickIDStyle", {kUns32}},
        {kPickPartsStyle, "PickPartsStyle", {Flags(kPickParts)}},
        {kReceiveShadowsStyle, "ReceiveShadowsStyle", {kBool}},
        {kSubdivisionStyle, "SubdivisionStyle", {
            Enum(kSubdivisions, kMethod), // the constant one is 0
            Repeat(IsWithin(kMethod), {kUns32, kUns32}), Repeat(Exceeds(kMethod), {kFloat})}},
        {kMatrix, "Matrix", Lines({kF4, kF4, kF4, kF4})},
        {kQuaternion, "Quaternion", {kF4}},
        {kRotate, "Rotate", {Enum(kAxes), kFloat}},
        {kRotateAboutAxis, "RotateAboutAxis", {kF3, kF3, kFloat}},
        {kRotateAboutPoint, "RotateAboutPoint", {Enum(kAxes), kFloat, kF3}},
        {kScale, "Scale", {kF3}},
        {kTranslate, "Translate", {kF3}},
    };
}

Types View()
{
    // AmbientLight has no fields, as its brightness and colour are left to LightData, an object of
    // its own. ImageMask, unlike Marker and PixmapTexture, has no rule on its size and may be
    // empty.
    return {
        {kViewHints, "ViewHints"},
        {kOrthographicCamera, "OrthographicCamera", {Floats(4)}},
        {kViewAngleAspectCamera, "ViewAngleAspectCamera", {Floats(2)}},
        {kViewPlaneCamera, "ViewPlaneCamera", {Floats(5)}},
        {kCameraPlacement, "CameraPlacement", Lines({kF3, kF3, kF3})},
        {kCameraRange, "CameraRange", {Floats(2)}},
        {kCameraViewPort, "CameraViewPort", {kF2, Floats(2)}},
        {kAmbientLight, "AmbientLight"},
        {kDirectionalLight, "DirectionalLight", {kF3, kBool}},
        {kPointLight, "PointLight", {kF3, Floats(3), kBool}},
        {kSpotLight, "SpotLight", {kF3, kF3, kBool, Floats(5), Enum(kFallOffs)}},
        {kLightData, "LightData", {kBool, kFloat, kF3}},
        {kInteractiveRenderer, "InteractiveRenderer"},
        {kGenericRenderer, "GenericRenderer"},
        {kWireFrame, "WireFrame"},
        {kZBuffer, "ZBuffer"},
        {kImageClearColor, "ImageClearColor", {kF3}},
        {kImageDimensions, "ImageDimensions", {kUns32, kUns32}},
        {kImageMask, "ImageMask", {kBreak, kUns32, Count(kRows), Count(kRowBytes), RawData(kRows * kRowBytes)}},
    };
}

Types Data()
{
    return {
        {kMacintoshPath, "MacintoshPath", {kString}},
        {kUnixPath, "UnixPath", {kString}},
        {kCString, "CString", {kString}},
        {kUnicode, "Unicode", {kBreak, Count(kItems), RawData(kItems)}},
        {kUnknownBinary, "UnknownBinary", {kBreak, kInt32, Count(kItems), Enum(kByteOrders), RawData(kItems)}},
    };
}
// clang-format on

struct TypeTable {
    TypeTable()
    {
        for (const auto theme :
             {Structure, Geometry, PartsOfGeometry, AttributesAndShaders, StylesAndTransforms, View, Data})
            std::ranges::move(theme(), std::back_inserter(entries));
        // Only now that entries has its final size may pointers into it be taken, as growing the
        // vector could move its elements.
        for (const MetafileTypeEntry& entry : entries) {
            byCode.emplace(entry.code, &entry);
            // kEndContainer has no name, and must not be found under an empty one.
            if (!entry.name.empty())
                byName.emplace(InLowerCase(entry.name), &entry);
        }
    }

    Types entries;
    std::unordered_map<MetafileType, const MetafileTypeEntry*> byCode;
    std::unordered_map<std::string, const MetafileTypeEntry*> byName;
};

const TypeTable& Table()
{
    // Built once, by the first caller; the language makes other threads wait for it.
    static const TypeTable table;
    return table;
}

const MetafileTypeEntry* Find(const auto& index, const auto& key)
{
    const auto found = index.find(key);
    return found == index.end() ? nullptr : found->second;
}

} // namespace

std::span<const MetafileTypeEntry> MetafileTypes()
{
    return Table().entries;
}

const MetafileTypeEntry* MetafileFindTypeByCode(MetafileType code)
{
    // kUnknown has no entry and gives null, so callers have to deal with custom types beforehand,
    // as the writer does.
    return Find(Table().byCode, code);
}

const MetafileTypeEntry* MetafileFindTypeByName(std::string_view name)
{
    // The index holds lower case, so the key needs the same: BOX and box both find kBox.
    return Find(Table().byName, InLowerCase(name));
}

MetafileEnumTable MetafileHeaderFlags()
{
    // Offered apart from the table because the header's entry has no fields to hold it.
    return kHeaderFlags;
}
