#pragma once

#include "PlugIns/Interface/ZVTypes.h"

// The host's arithmetic, so that a plug-in computes exactly as it does. Angles are in degrees.

struct ZVBBox2DSuite {
    static constexpr char kName[] = "ZV BBox2D Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    void (*GetCenter)(const ZVBox2D* box, ZVPoint2D* center);
    void (*AddPoint)(ZVBox2D* box, const ZVPoint2D* point);
    void (*SetToPoint)(ZVBox2D* box, const ZVPoint2D* point);
    void (*AddBox)(ZVBox2D* box, const ZVBox2D* other);
    void (*Copy)(ZVBox2D* box, const ZVBox2D* source);
    void (*Transform)(ZVBox2D* box, const ZVMatrix* matrix);
    void (*Offset)(ZVBox2D* box, const ZVPoint2D* vector);
    void (*Expand)(ZVBox2D* box, const ZVPoint2D* fractions);        // of its width and height, on each side
    int32_t (*Intersects)(const ZVBox2D* box, const ZVBox2D* other); // touching counts
    int32_t (*ContainsPoint)(const ZVBox2D* box, const ZVPoint2D* point);
    int32_t (*IntersectsSegment)(const ZVBox2D* box, const ZVPoint2D* a, const ZVPoint2D* b);
    int32_t (*IntersectsCurve)(const ZVBox2D* box, const ZVPoint2D* fourPoints);
    int32_t (*OverlapsInterior)(const ZVBox2D* box, const ZVBox2D* other); // by more than 0.001
    int32_t (*ClipSegment)(const ZVBox2D* box, const ZVPoint2D* a, const ZVPoint2D* b, ZVPoint2D* outA,
                           ZVPoint2D* outB);
    void (*Split)(const ZVBox2D* box, int32_t axis, float value, ZVBox2D* first, ZVBox2D* second);
};

struct ZVBBox3DSuite {
    static constexpr char kName[] = "ZV BBox3D Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    void (*MakeEmpty)(ZVBox3D* box);
    void (*FromCorners)(ZVBox3D* box, const ZVBox3D* source); // copies all of it
    void (*FromPoint)(ZVBox3D* box, const ZVPoint3D* point);
    void (*FromPoint2D)(ZVBox3D* box, const ZVPoint2D* point);
    void (*FromTwoPoints)(ZVBox3D* box, const ZVPoint3D* a, const ZVPoint3D* b);
    void (*GetCorner)(const ZVBox3D* box, int32_t index, ZVPoint3D* point); // 0 to 7; 8 is the minimum
    void (*SetCorner)(ZVBox3D* box, int32_t index, const ZVPoint3D* point);
    void (*UpdateBounds)(ZVBox3D* box); // from the corners
    int32_t (*IsPoint)(const ZVBox3D* box);
    void (*AddPoint)(ZVBox3D* box, const ZVPoint3D* point);
    void (*SetToPoint)(ZVBox3D* box, const ZVPoint3D* point);
    void (*AddBox)(ZVBox3D* box, const ZVBox3D* other);
    void (*Copy)(ZVBox3D* box, const ZVBox3D* source);
    void (*Transform)(ZVBox3D* box, const ZVMatrix* matrix);
    void (*TransformTransposed)(ZVBox3D* box, const ZVMatrix* matrix);
    void (*Offset)(ZVBox3D* box, const ZVPoint3D* vector);
    int32_t (*OverlapsInterior)(const ZVBox3D* box, const ZVBox3D* other);
    void (*GetCenter)(const ZVBox3D* box, ZVPoint3D* center);
    int32_t (*Equal)(const ZVBox3D* box, const ZVBox3D* other);
    int32_t (*NearlyEqual)(const ZVBox3D* box, const ZVBox3D* other);
    int32_t (*EqualWithin)(const ZVBox3D* box, const ZVBox3D* other, float tolerance);
};

// What changes a matrix multiplies it from the right.
struct ZVMatrix4Suite {
    static constexpr char kName[] = "ZV Matrix4 Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    void (*Add)(ZVMatrix* out, const ZVMatrix* a, const ZVMatrix* b);
    void (*Subtract)(ZVMatrix* out, const ZVMatrix* a, const ZVMatrix* b);
    void (*Multiply)(ZVMatrix* out, const ZVMatrix* a, const ZVMatrix* b);
    void (*TransformPoint)(ZVPoint3D* out, const ZVPoint3D* point, const ZVMatrix* matrix);
    void (*TransformPointTransposed)(ZVPoint3D* out, const ZVPoint3D* point, const ZVMatrix* matrix);
    void (*TransformPoint2D)(ZVPoint2D* out, const ZVPoint2D* point, const ZVMatrix* matrix);
    void (*AddInPlace)(ZVMatrix* matrix, const ZVMatrix* other);
    void (*SubtractInPlace)(ZVMatrix* matrix, const ZVMatrix* other);
    void (*MultiplyInPlace)(ZVMatrix* matrix, const ZVMatrix* other);
    void (*SetIdentity)(ZVMatrix* matrix);
    void (*Transpose)(ZVMatrix* matrix);
    void (*Invert)(ZVMatrix* matrix); // one without an inverse stays
    void (*Scale)(ZVMatrix* matrix, float x, float y, float z);
    void (*Translate)(ZVMatrix* matrix, float x, float y, float z);
    void (*RotateX)(ZVMatrix* matrix, float angle);
    void (*RotateY)(ZVMatrix* matrix, float angle);
    void (*RotateZ)(ZVMatrix* matrix, float angle);
    void (*GetAdjoint)(const ZVMatrix* matrix, ZVMatrix* out);
    float (*Determinant)(const ZVMatrix* matrix);
    // 1 when a scale is 0.
    int32_t (*Decompose)(const ZVMatrix* matrix, ZVPoint3D* translation, ZVPoint3D* scale, ZVPoint3D* rotation);
};

// A bicubic patch. Rows of its 4 x 4 control points go with u, columns with v; both run from 0 to 1.
struct ZVPatchSuite {
    static constexpr char kName[] = "ZV Patch Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    void (*GetControlPoint)(ZVPatch* patch, int32_t row, int32_t column, ZVPoint3D* point);
    int32_t (*HasFlag10000)(ZVPatch* patch); // its curves of constant v are straight
    int32_t (*HasFlag2)(ZVPatch* patch);     // and those of constant u
    void (*GetNormal)(ZVPatch* patch, float u, float v, ZVPoint3D* normal);
    // Whether an edge is one point: u = 0, u = 1, v = 0, v = 1.
    int32_t (*HasFlag4)(ZVPatch* patch);
    int32_t (*HasFlag10)(ZVPatch* patch);
    int32_t (*HasFlag20)(ZVPatch* patch);
    int32_t (*HasFlag8)(ZVPatch* patch);
};
