/*
 * Names each kind of object by a number made of four characters, which is both its enum value and
 * its code in a file. The type table is indexed by the same values, so a new code here needs an
 * entry there before the writer can put such an object out. Changing a value changes what files
 * are made of, and of two equal values the table would only ever find the first entry.
 */
#pragma once

#include "Platform/Kernel/FourCC.h"

// The codes of the objects in a file. Types/MetafileTypeTable.cpp has their names and their fields.
enum class MetafileType : int32_t {
    // ASCII letters leave the top bit clear, so the listed codes are positive and cannot meet this
    // one. The writer takes the real code from the object instead, and refuses one equal to this
    // value.
    kUnknown = INT32_MIN, // a custom type, whose own code is negative, or one that is not listed here

    // --- The structure of a file
    kHeader = FourCC("3DMF"),
    // The letters of kHeader backwards, which is what its code becomes when read in the other byte
    // order.
    kReversedHeader = FourCC("FMD3"),
    kContainer = FourCC("cntr"),
    // Closes the container opened last. The table gives it an empty name, so no lookup by name
    // finds it.
    kEndContainer = FourCC("endc"), // stands for the end of a container; no file has it
    kBeginGroup = FourCC("bgng"),
    kEndGroup = FourCC("endg"),
    kReference = FourCC("rfrn"),
    // The space counts, since a code has four characters, as in kBox and kPoint.
    kTableOfContents = FourCC("toc "),
    // The writer makes these itself, the first time it meets a custom code.
    kTypeDeclaration = FourCC("type"),

    // --- What stands in the container of another object
    kFaceAttributeSetList = FourCC("fasl"),
    kGeometryAttributeSetList = FourCC("gasl"),
    kVertexAttributeSetList = FourCC("vasl"),
    kCameraPlacement = FourCC("cmpl"),
    kCameraRange = FourCC("cmrg"),
    kCameraViewPort = FourCC("cmvp"),
    kBottomCapAttributeSet = FourCC("bcas"),
    kCaps = FourCC("caps"),
    kFaceCapAttributeSet = FourCC("fcas"),
    kTopCapAttributeSet = FourCC("tcas"),
    kDisplayGroupState = FourCC("dgst"),
    kLightData = FourCC("lght"),
    kMeshCorners = FourCC("crnr"),
    kMeshEdges = FourCC("edge"),
    // Its points have three floats, those of kNURBCurve four.
    kNURBCurve2D = FourCC("nb2c"),
    kShaderData = FourCC("shdr"),
    kShaderTransform = FourCC("sdxf"),
    kShaderUVTransform = FourCC("sduv"),
    kTrimCurves = FourCC("trmc"),
    kImageClearColor = FourCC("imcc"),
    kImageDimensions = FourCC("imdm"),
    kImageMask = FourCC("immk"),

    // --- Attributes
    kAmbientCoefficient = FourCC("camb"),
    kDiffuseColor = FourCC("kdif"),
    kHighlightState = FourCC("hlst"),
    kNormal = FourCC("nrml"),
    kShadingUV = FourCC("shuv"),
    kSpecularColor = FourCC("kspc"),
    kSpecularControl = FourCC("cspc"),
    kSurfaceTangent = FourCC("srtn"),
    kSurfaceUV = FourCC("sruv"),
    kTransparencyColor = FourCC("kxpr"),

    // --- Renderers
    kInteractiveRenderer = FourCC("ctwn"),
    kGenericRenderer = FourCC("gnrr"),
    kWireFrame = FourCC("wrfr"),
    kZBuffer = FourCC("zbuf"),

    kAttributeSet = FourCC("attr"),

    // --- Cameras
    kOrthographicCamera = FourCC("orth"),
    kViewAngleAspectCamera = FourCC("vana"),
    kViewPlaneCamera = FourCC("vwpl"),

    // --- Geometry
    kBox = FourCC("box "),
    kCone = FourCC("cone"),
    kCylinder = FourCC("cyln"),
    kDisk = FourCC("disk"),
    kEllipse = FourCC("elps"),
    kEllipsoid = FourCC("elpd"),
    kGeneralPolygon = FourCC("gpgn"),
    kLine = FourCC("line"),
    kMarker = FourCC("mrkr"),
    kMesh = FourCC("mesh"),
    kNURBCurve = FourCC("nrbc"),
    kNURBPatch = FourCC("nrbp"),
    kPoint = FourCC("pnt "),
    kPolygon = FourCC("plyg"),
    kPolyLine = FourCC("plyl"),
    kTorus = FourCC("tors"),
    kTriangle = FourCC("trng"),
    // One letter away from kTriangle, whose data is three points and not a grid.
    kTriGrid = FourCC("trig"),

    // --- Groups
    kGroup = FourCC("grop"),
    kDisplayGroup = FourCC("dspg"),
    kIOProxyDisplayGroup = FourCC("iopx"),
    kOrderedDisplayGroup = FourCC("ordg"),
    kInfoGroup = FourCC("info"),
    kLightGroup = FourCC("lghg"),

    // --- Lights
    kAmbientLight = FourCC("ambn"),
    kDirectionalLight = FourCC("drct"),
    kPointLight = FourCC("pntl"),
    kSpotLight = FourCC("spot"),

    // --- Shaders
    kLambertIllumination = FourCC("lmil"),
    kPhongIllumination = FourCC("phil"),
    kTextureShader = FourCC("txsu"),

    // --- Styles
    kBackfacingStyle = FourCC("bckf"),
    kFillStyle = FourCC("fist"),
    kHighlightStyle = FourCC("high"),
    kInterpolationStyle = FourCC("intp"),
    kOrientationStyle = FourCC("ornt"),
    kPickIDStyle = FourCC("pkid"),
    kPickPartsStyle = FourCC("pkpt"),
    kReceiveShadowsStyle = FourCC("rcsh"),
    kSubdivisionStyle = FourCC("sbdv"),

    // --- Transforms
    kMatrix = FourCC("mtrx"),
    kQuaternion = FourCC("qtrn"),
    kRotate = FourCC("rott"),
    kRotateAboutAxis = FourCC("rtaa"),
    kRotateAboutPoint = FourCC("rtap"),
    kScale = FourCC("scal"),
    kTranslate = FourCC("trns"),

    // --- Data
    kMacintoshPath = FourCC("alis"),
    kUnixPath = FourCC("unix"),
    kCString = FourCC("strc"),
    kUnicode = FourCC("uncd"),
    kPixmapTexture = FourCC("txpm"),
    kViewHints = FourCC("vwhn"),
    // Unlike kUnknown this is a listed type, with fields of its own in the table.
    kUnknownBinary = FourCC("ukbn"),
};
