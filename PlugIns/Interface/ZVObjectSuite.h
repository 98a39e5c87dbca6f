#pragma once

#include "Platform/Kernel/GlobalMemory.h"
#include "PlugIns/Interface/ZVTypes.h"

// The objects of a document. A plug-in asks an object's type and calls the table for that; a function that is given an
// object of another type treats it as null.
//
// What makes an object gives it its parent, and a 3D object a name, but does not add it to the parent's list.

enum ZVObjectType : int32_t {
    kZVArt = 100, // the hundreds are the families
    kZVArtwork = 101,
    kZVArtGroup = 102,
    kZVArtCompound = 103,
    kZVArtPath = 104,
    kZVArtText = 105,
    kZVRasterArt = 106,
    kZVObject3D = 300,
    kZVScene = 301,
    kZVGroup = 302,
    kZVGObject = 303,
    kZVArtObject = 304,
    kZVSurface = 400,
    kZVPatchMesh = 401,
    kZVPolygon = 403,
    kZVRegion = 404,
};

struct ZVGenericTable {
    int32_t (*GetTypeGroup)(ZVObject* object);
    int32_t (*GetType)(ZVObject* object);
    const char* (*GetName)(ZVObject* object); // null without one
    // Keys have up to five characters; a value of 0 is none. Nothing of this is copied or saved.
    uintptr_t (*GetNamedData)(ZVObject* object, const char* key);
    void (*SetNamedData)(ZVObject* object, const char* key, uintptr_t value);
    int32_t (*IsHidden)(ZVObject* object);
    int32_t (*IsLocked)(ZVObject* object);
    int32_t (*IsSelected)(ZVObject* object);
    int32_t (*IsFullySelected)(ZVObject* object);
};

struct ZVArtTable {
    int32_t (*ArtGetAttrIndex)(ZVObject* art);
};

struct ZVArtworkTable {
    void (*DoNothing)(ZVObject* artwork);
};

// The art and what lies below it, if it has the type (0: any), until the visitor answers other than 0. 1 for null.
using ZVArtTraverse = int32_t (*)(ZVObject* art, ZVVisitor<ZVObject> visit, void* reference, int32_t type);

struct ZVArtTreeTable {
    ZVArtTraverse ArtTraverse;
};

struct ZVArtTextTable {
    // The ZVPath2D of a path or a picture, the ZVArtList of a text; stored and answered. Without `body`, the art.
    void* (*ArtTextGetBody)(ZVObject* art, void** body);
    ZVArtTraverse ArtTextTraverse;
};

enum ZVColorMode : int16_t { kZVGrayPixels = 0, kZVRGBPixels = 1, kZVCMYKPixels = 2 };

// Draws the picture as the surface shows it into the pixels of `warped`, which has 32 bits of zeros for each.
// Answers something else than 0 without memory, or when the user has cancelled.
using ZVRasterMapProc = int32_t (*)(ZVObject* source, ZVObject* warped, ZVObject* surface, const ZVCamera* camera,
                                    ZVObject* scene);
// The scene is going, and what was kept for drawing its pictures again should go, too. Nothing can be asked of it.
using ZVRasterForgetProc = void (*)(ZVObject* scene);

// Pixels lie from the top row down; those of 32 bits are the bytes 0, red, green, blue.
struct ZVRasterTable {
    void (*RasterSetCurrent)(ZVRasterMapProc procedure);
    ZVObject* (*RasterNew)();
    void (*RasterDispose)(ZVObject* raster);
    void (*RasterGetBounds)(ZVObject* raster, ZVBox2D* bounds); // in pixels
    void (*RasterGetPixels)(ZVObject* raster, uint8_t** pixels);
    void (*RasterGetRowBytes)(ZVObject* raster, int32_t* rowBytes);
    void (*RasterGetDepth)(ZVObject* raster, int16_t* colorMode);
    void (*RasterGetChannels)(ZVObject* raster, int16_t* bitsPerPixel);
    void (*RasterSetBounds)(ZVObject* raster, const ZVBox2D* bounds);
    void (*RasterSetPixels)(ZVObject* raster, uint8_t* pixels); // takes over a block of the memory suite
    void (*RasterSetRowBytes)(ZVObject* raster, int32_t rowBytes);
    void (*RasterSetDepth)(ZVObject* raster, int16_t colorMode);
    void (*RasterSetChannels)(ZVObject* raster, int16_t bitsPerPixel);
    void (*RasterGetArtBounds)(ZVObject* raster, ZVPoint2D* min, ZVPoint2D* max);
    void (*RasterGetPlacement)(ZVObject* raster, ZVPoint2D* a, ZVPoint2D* b);
    // The rows from `first` up to `end`, as far as the picture has them. Setting answers 1, or 0 without memory.
    void (*RasterGetRows)(ZVObject* raster, int32_t first, int32_t end, uint8_t* buffer);
    int32_t (*RasterSetRows)(ZVObject* raster, int32_t first, int32_t end, const uint8_t* buffer);
    void (*RasterGetOutline)(ZVObject* raster, ZVPath2D** outline); // in the map space of its surface
    void (*RasterGetMatrix)(ZVObject* raster, ZVMatrix* matrix);    // from the unit square to the page
    void (*RasterSetMatrix)(ZVObject* raster, const ZVMatrix* matrix);
    void (*RasterGetWord57)(ZVObject* raster, int32_t* imageKind); // 1: the first row lies at the matrix's origin
    void (*RasterSetWord57)(ZVObject* raster, int32_t imageKind);
    void (*RasterGetResolution)(ZVObject* raster, int32_t* pixelsPerInch);
    void (*RasterSetResolution)(ZVObject* raster, int32_t pixelsPerInch);
    void (*RasterResetPixels)(ZVObject* raster);
    void (*RasterSetForget)(ZVRasterForgetProc procedure); // of the same plug-in as the current one
};

// Surfaces have their points in the space of their object. Its transform takes them into the scene, whatever groups it
// lies in.
struct ZVObject3DTable {
    void (*Object3DGetBounds)(ZVObject* object, ZVBox3D* box); // in the scene
    int32_t (*Object3DIsMarked)(ZVObject* object);             // any change of the object clears the mark
    void (*Object3DMark)(ZVObject* object);
    void (*Object3DClearMarks)(ZVObject* object);
    void (*Object3DGetTransform)(ZVObject* object, ZVMatrix* matrix);
    void (*Object3DSetTransform)(ZVObject* object, const ZVMatrix* matrix);
    void (*Object3DApplyTransform)(ZVObject* object, const ZVMatrix* matrix); // to what is selected of it
};

struct ZVSceneTable {
    // 1 as soon as the visitor answers other than 0, and for null.
    int32_t (*SceneForEachLight)(ZVObject* scene, ZVVisitor<ZVLight> visit, void* reference);
    int32_t (*SceneForEachAttribute)(ZVObject* scene, ZVVisitor<ZVAttrDictEntry> visit, void* reference);
    ZVObject* (*GetActiveScene)(); // null unless the current window is a document's
};

// A scene is a group too.
struct ZVGroupTable {
    // Any 3D object, parents first; the visitor answers a ZVVisit. Answers what it did last, and 1 for null.
    int32_t (*GroupVisit)(ZVObject* group, ZVVisitor<ZVObject> visit, void* reference, int32_t onlySelected,
                          int32_t skipHidden, int32_t skipLocked);
    int32_t (*GroupCountChildren)(ZVObject* group); // -1 for null
    ZVObject* (*GroupNew)(ZVObject* parent);
    void (*GroupDispose)(ZVObject* group);
    int32_t (*GroupAddChild)(ZVObject* group, ZVObject* child); // 0, or 1 without memory
    ZVObject* (*GroupRemoveChildAtCursor)(ZVObject* group);
    int32_t (*GroupCountRenderUnits)(ZVObject* group, int32_t onlySelected);
};

using ZVBuildSolid = ZVObject* (*)(ZVObject* parent, const ZVPoint3D* center, const ZVPoint3D* size, int32_t attrIndex);

struct ZVGObjectTable {
    ZVArtList* (*GObjectGetArtwork)(ZVObject* object); // what was extruded or revolved
    // Until the visitor answers 1 or 2, which is handed on; 2 for null.
    int32_t (*GObjectForEachSurface)(ZVObject* object, ZVVisitor<ZVObject> visit, void* reference,
                                     int32_t onlySelected);
    int32_t (*GObjectCountSurfaces)(ZVObject* object);
    ZVObject* (*GObjectGetSurface)(ZVObject* object, int32_t index);
    ZVObject* (*GObjectNew)(ZVObject* parent);
    ZVBuildSolid GObjectBuildBox;
    ZVBuildSolid GObjectBuildCone;
    ZVBuildSolid GObjectBuildCylinder;
    ZVBuildSolid GObjectBuildSphere;
    void (*GObjectDispose)(ZVObject* object);
    int32_t (*GObjectAddSurface)(ZVObject* object, ZVObject* surface); // 0, or 1 without memory
    void (*GObjectGetVectorA)(ZVObject* object, ZVPoint3D* center);
    void (*GObjectGetVectorB)(ZVObject* object, ZVPoint3D* size);
    void (*GObjectSetVectorA)(ZVObject* object, const ZVPoint3D* center);
    void (*GObjectSetVectorB)(ZVObject* object, const ZVPoint3D* size);
};

// Flat artwork that stands in the scene.
struct ZVArtObjectTable {
    int32_t (*ArtObjectForEach)(ZVObject* object, ZVVisitor<ZVObject> visit, void* reference);  // 1 without art
    int32_t (*ArtObjectGetAttribute)(ZVObject* object, int32_t index, ZVAttrDictEntry** entry); // 0, or 1
    void (*ArtObjectGetBounds)(ZVObject* object, ZVBox2D* bounds);
    // That part of the unit square over the artwork as a new picture, which is the caller's.
    ZVObject* (*ArtObjectRenderPreview)(ZVObject* object, const ZVBox2D* part, int32_t width, int32_t height);
};

struct ZVSurfaceTable {
    ZVObject* (*SurfaceGetParent)(ZVObject* surface);
    int32_t (*SurfaceGetAttributes)(ZVObject* surface, ZVAttrDictEntry** entry); // 0, or 1 outside a scene
    int32_t (*SurfaceGetAttrIndex)(ZVObject* surface);
    void (*SurfaceSetAttrIndex)(ZVObject* surface, int32_t index);
    void (*SurfaceGetMapOffset)(ZVObject* surface, ZVPoint2D* offset);
    void (*SurfaceGetMapScale)(ZVObject* surface, ZVPoint2D* scale);
    void (*SurfaceExtendBounds)(ZVObject* surface, ZVBox3D* box);       // sets it to the surface's bounds
    int32_t (*SurfaceGetArtBounds)(ZVObject* surface, ZVBox2D* bounds); // in map space; 0 without mapped art
    // That part of map space as a new picture, which is the caller's.
    ZVObject* (*SurfaceRenderArtPreview)(ZVObject* surface, const ZVBox2D* part, int32_t width, int32_t height);
    void (*SurfaceGetMappingRect)(ZVObject* surface, const ZVPoint3D* point, ZVPoint2D* inMap); // a mesh answers 0, 0
    int32_t (*SurfaceIsSelected)(ZVObject* surface);
    int32_t (*SurfaceIsFullySelected)(ZVObject* surface);
};

// The record of a surface as a document has it, written into a block that grows, or read from one. 1, or 0 on failure.
using ZVWriteSurface = int32_t (*)(ZVObject* surface, GlobalHandle block);
using ZVReadSurface = int32_t (*)(ZVObject* surface, GlobalHandle block, ZVAttrDict* dictionary);

struct ZVPatchMeshTable {
    ZVObject* (*PatchMeshNew)(ZVObject* object);
    int32_t (*PatchMeshGetWord19)(ZVObject* mesh);                                           // its columns
    int32_t (*PatchMeshGetWord20)(ZVObject* mesh);                                           // its rows
    int32_t (*PatchMeshGetWord21)(ZVObject* mesh);                                           // its patches
    void (*PatchMeshGetPatch)(ZVObject* mesh, int32_t column, int32_t row, ZVPatch** patch); // or the closest
    void (*PatchMeshGetPatchAt)(ZVObject* mesh, int32_t index, ZVPatch** patch);
    ZVWriteSurface PatchMeshCall;
    ZVReadSurface PatchMeshCall2;
};

struct ZVPolygonTable {
    ZVObject* (*PolygonNew)(ZVObject* parent);
    void (*PolygonDispose)(ZVObject* polygon); // or any other surface
    int32_t (*PolygonCountVertices)(ZVObject* polygon);
    void (*PolygonGetVertex)(ZVObject* polygon, int32_t index, ZVPoint3D* vertex);
    int32_t (*PolygonSetVertices)(ZVObject* polygon, int32_t count,
                                  const ZVPoint3D* vertices); // 0, or 1 without memory
    void (*PolygonGetNormal)(ZVObject* polygon, ZVPoint3D* normal);
    void (*PolygonSetVector)(ZVObject* polygon, const ZVPoint3D* normal);
};

struct ZVRegionTable {
    ZVObject* (*RegionNew)(ZVObject* parent);
    void (*RegionDispose)(ZVObject* region);
    int32_t (*RegionCountContours)(ZVObject* region);               // 1 for null
    ZVPath3D* (*RegionGetContour)(ZVObject* region, int32_t index); // the outline, then the holes
    void (*RegionGetNormal)(ZVObject* region, ZVPoint3D* normal);
    void (*RegionSetVector)(ZVObject* region, const ZVPoint3D* normal);
    // The origin of map space, and the ends of its edges along v and along u.
    void (*RegionGetFrame)(ZVObject* region, ZVPoint3D* origin, ZVPoint3D* up, ZVPoint3D* across);
    int32_t (*RegionTakeContours)(ZVObject* region, ZVPath3D* outline); // destroys the path; 0, or 1 without memory
    int32_t (*RegionAddHole)(ZVObject* region, ZVPath3D* hole);         // 1 when it has taken it
    ZVWriteSurface RegionWriteNative;
    ZVReadSurface RegionReadFromGlobal;
};

struct ZVBaseObjectSuite {
    static constexpr char kName[] = "ZV BaseObject Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    const ZVGenericTable* any;
    const ZVArtTable* art;
    const ZVArtworkTable* artwork;
    const ZVArtTreeTable* artGroup;
    const ZVArtTreeTable* artCompound;
    const ZVArtTreeTable* artPath;
    const ZVArtTextTable* artText;
    const ZVRasterTable* raster;
    const void* segments[3] = {};
    const ZVObject3DTable* object3D;
    const ZVSceneTable* scene;
    const ZVGroupTable* group;
    const ZVGObjectTable* gObject;
    const ZVArtObjectTable* artObject;
    const ZVSurfaceTable* surface;
    const ZVPatchMeshTable* patchMesh;
    const void* type402 = nullptr;
    const ZVPolygonTable* polygon;
    const ZVRegionTable* region;
    const void* type405 = nullptr;
};
