#pragma once

#include "PlugIns/Interface/ZVTypes.h"

// What a renderer needs beside the objects: the camera, the lights, and what a command has changed.

constexpr int32_t kZVPerspective = 1; // any other projection is parallel

struct ZVCameraSuite {
    static constexpr char kName[] = "ZV Camera Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    void (*GetPosition)(const ZVCamera* camera, ZVPoint3D* eye);
    void (*GetDirection)(const ZVCamera* camera, ZVPoint3D* target); // the point looked at
    void (*GetUp)(const ZVCamera* camera, ZVPoint3D* up);
    void (*GetViewAngle)(const ZVCamera* camera, float* degrees);
    void (*GetEyeDistance)(const ZVCamera* camera, float* viewSize);        // the width seen in parallel projection
    void (*GetFocalLength)(const ZVCamera* camera, float* pictureDistance); // from the eye to the page
    void (*GetProjection)(const ZVCamera* camera, int32_t* projection);
    void (*GetHither)(const ZVCamera* camera, float* near);
    void (*GetYon)(const ZVCamera* camera, float* far);
    void (*SetPosition)(ZVCamera* camera, const ZVPoint3D* eye);
    void (*SetDirection)(ZVCamera* camera, const ZVPoint3D* target);
    void (*SetUp)(ZVCamera* camera, const ZVPoint3D* up);
    void (*SetViewAngle)(ZVCamera* camera, float degrees);
    void (*SetEyeDistance)(ZVCamera* camera, float viewSize);
    void (*SetProjection)(ZVCamera* camera, int32_t projection);
    void (*SetHither)(ZVCamera* camera, float near);
    void (*SetYon)(ZVCamera* camera, float far);
    // From view space onto the page, whose origin is the pasteboard's lower left corner, and whose y grows upwards. The
    // z tells how far away the point is: 1 at the near distance, 32767 at the far one. Through a lens it follows the
    // reciprocal of the distance, so that it grows evenly along the picture of a straight line. -1 when the point lies
    // no farther than the near distance, else 0.
    int32_t (*ProjectPoint)(const ZVCamera* camera, const ZVPoint3D* point, ZVPoint3D* onPage);
    void (*WorldToCamera)(const ZVCamera* camera, const ZVPoint3D* point, ZVPoint3D* inView); // z is the distance
    ZVCamera* (*GetDocumentCamera)(); // null unless the current window is a document's
};

struct ZVLightSuite {
    static constexpr char kName[] = "ZV Light Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    void (*GetDirection)(const ZVLight* light, ZVPoint3D* direction);
    void (*GetIntensity)(const ZVLight* light, float* intensity);
};

struct ZVLightListSuite {
    static constexpr char kName[] = "ZV Light List Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    int32_t (*AddLight)(ZVLightList* list, ZVLight* light); // 0, or 1 without memory
    ZVLightList* (*GetDocumentLights)();                    // null unless the current window is a document's
};

struct ZVCommandSuite {
    static constexpr char kName[] = "ZV Command Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    int32_t (*HasFlag8)(const ZVCommand* command);    // only the view has changed
    int32_t (*HasFlag16)(const ZVCommand* command);   // objects were added, removed or replaced
    int32_t (*HasFlag32)(const ZVCommand* command);   // moved
    int32_t (*HasFlag64)(const ZVCommand* command);   // painted
    int32_t (*HasFlag128)(const ZVCommand* command);  // mapped artwork has changed
    int32_t (*HasFlag256)(const ZVCommand* command);  // the lights
    int32_t (*HasFlag512)(const ZVCommand* command);  // names
    int32_t (*HasFlag1024)(const ZVCommand* command); // the page
    int32_t (*HasFlag2048)(const ZVCommand* command); // something was copied
    int32_t (*SelectionChanged)(const ZVCommand* command);
    int32_t (*ChangesObjects)(const ZVCommand* command); // any of 16 to 1024, or 4096
    ZVSelection* (*GetSelectionBefore)(const ZVCommand* command);
    ZVSelection* (*GetSelectionAfter)(const ZVCommand* command);
    int32_t (*HasFlag4096)(const ZVCommand* command); // anything may have changed
    int32_t (*HasFlag8192)(const ZVCommand* command); // objects changed containers
    int16_t (*GetCommandID)(const ZVCommand* command);
};

struct ZVSelectionSuite {
    static constexpr char kName[] = "ZV Selection Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    // The entries and their parts; the visitor answers a ZVVisit. 1 for null.
    int32_t (*ForEach)(const ZVSelection* selection, ZVVisitor<const ZVSelectionState> visit, void* reference);
};

struct ZVSelectionStateSuite {
    static constexpr char kName[] = "ZV SelectionState Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    int32_t (*HasNoChildren)(const ZVSelectionState* entry);
    ZVObject* (*GetObject)(const ZVSelectionState* entry);
    void (*GetBounds2D)(const ZVSelectionState* entry, ZVBox2D* box);
    void (*GetBounds3D)(const ZVSelectionState* entry, ZVBox3D* box);
};
