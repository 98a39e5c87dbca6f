/*
 * Declares the suite tables that the host offers to plug-ins, each defined in a source file that
 * deals with its subject, together with a few helpers for finding the active document. Publishing
 * code needs only this header and not the classes behind the tables. The source files that define
 * the tables must include it too: a const object at namespace scope is local to its file unless it
 * was declared extern before.
 */
#pragma once

#include "PlugIns/Interface/LMSuites.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"
#include "PlugIns/Interface/ZVObjectSuite.h"
#include "PlugIns/Interface/ZVPaintSuites.h"
#include "PlugIns/Interface/ZVPathSuites.h"
#include "PlugIns/Interface/ZVSceneSuites.h"
#include "PlugIns/Interface/ZVServiceSuites.h"
#include "PlugIns/Interface/ZVViewSuites.h"

class PaintAttributeTable;
class Scene3D;
class ViewWindow;

// The tables that the bootstrap plug-in publishes.

extern const ZVBBox2DSuite kZVBBox2D;
extern const ZVBBox3DSuite kZVBBox3D;
extern const ZVMatrix4Suite kZVMatrix4;
extern const ZVPatchSuite kZVPatch;

extern const ZVPath2DSuite kZVPath2D;
extern const ZVPath3DSuite kZVPath3D;

extern const ZVLnmColorSuite kZVLnmColor;
extern const ZVAttrDictEntrySuite kZVAttrDictEntry;
extern const ZVAttrDictSuite kZVAttrDict;

extern const ZVCameraSuite kZVCamera;
extern const ZVLightSuite kZVLight;
extern const ZVLightListSuite kZVLightList;
extern const ZVCommandSuite kZVCommand;
extern const ZVSelectionSuite kZVSelection;
extern const ZVSelectionStateSuite kZVSelectionState;

extern const ZVMemorySuite kZVMemory;
extern const ZVPreferenceSuite kZVPreference;
extern const ZVDebugSuite kZVDebug;
extern const ZVProgressSuite kZVProgress;
extern const ZVVDIUtilSuite kZVVDIUtil;
extern const ZVStreamSuite kZVStream;

extern const ZVBaseObjectSuite kZVBaseObject;

extern const ZVPixelWorldSuite kZVPixelWorld;

extern const LMFileFormatSuite kLMFileFormat;
extern const LMArtSuite kLMArt;
// The host calls this one itself: the raster suite converts its matrices through it.
extern const LMFixedMathSuite kLMFixedMath;
extern const LMRasterSuite kLMRaster;

// The parts of the object suite that have files of their own.
extern const ZVRasterTable kZVRasterTable;
// These are tables of their own type, not suites to be published by themselves.
extern const ZVSurfaceTable kZVSurfaceTable;
extern const ZVPatchMeshTable kZVPatchMeshTable;
extern const ZVPolygonTable kZVPolygonTable;
extern const ZVRegionTable kZVRegionTable;

// Null unless the current window is a document's.
ViewWindow* ActiveDocumentWindow();
Scene3D* ActiveScene();

// As null is accepted, the result of ActiveScene can be passed on directly.
PaintAttributeTable* AttributesOf(const Scene3D* scene); // null without a scene
