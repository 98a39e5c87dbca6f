/*
 * Maps the host's classes to the types that plug-ins see, and converts pointers both ways.
 * Overloads of FaceType pair a class with its face at compile time, and overloads of TypesOf give
 * the range of type codes that a class accepts at run time. ToFace needs only the first; FromFace
 * uses both, so that a face of the wrong class comes back as null instead of as a bad pointer.
 */
#pragma once

#include "App/Geometry/BaseObject.h"
#include "App/System/PtrList.h"
#include "PlugIns/Interface/ZVTypes.h"

#include <iosfwd>
#include <type_traits>

// Plug-ins know the host's classes only by their faces: a record of the same layout, or a type that is never defined.

class Art;
class ArtComplex;
class ArtGObject;
class ArtList;
class BBox3D;
class BezierPatch;
class Camera;
class ColorValue;
class Command;
class GGroup;
class GObject;
class IntRect;
class Light;
class Matrix4;
class Object3D;
class PaintAttribute;
class PaintAttributeTable;
class PatMesh;
class Path2D;
class Path3D;
class PixelMap;
class Point2D;
class Polygon3D;
class RasterArt;
class Rect2D;
class Region3D;
class Scene3D;
class Selection;
class SelectionState;
class Surface3D;
class Vector3;
struct IntPoint;

// Only their types count: the face that belongs to a class, and to what is derived from it.
ZVPoint2D* FaceType(const Point2D*);
ZVPoint3D* FaceType(const Vector3*);
ZVBox2D* FaceType(const Rect2D*);
ZVBox3D* FaceType(const BBox3D*);
ZVMatrix* FaceType(const Matrix4*);
ZVPoint* FaceType(const IntPoint*);
ZVRect* FaceType(const IntRect*);
// Serves the classes derived from BaseObject that have no closer overload. The class must be
// complete where it is converted, as a pointer to an incomplete class does not convert to its
// base.
ZVObject* FaceType(const BaseObject*);
ZVArtList* FaceType(const ArtList*);
ZVAttrDict* FaceType(const PaintAttributeTable*);
ZVAttrDictEntry* FaceType(const PaintAttribute*);
ZVCamera* FaceType(const Camera*);
ZVColor* FaceType(const ColorValue*);
ZVCommand* FaceType(const Command*);
ZVLight* FaceType(const Light*);
ZVLightList* FaceType(const PtrList<Light>*);
ZVPatch* FaceType(const BezierPatch*);
ZVPath2D* FaceType(const Path2D*);
ZVPath3D* FaceType(const Path3D*);
ZVPixelWorld* FaceType(const PixelMap*);
ZVSelection* FaceType(const Selection*);
ZVSelectionState* FaceType(const SelectionState*);
ZVStream* FaceType(const std::ios*);

// Met when exactly one overload fits best; FaceType is looked up here but never called.
template<class Host>
concept HasFace = requires(const Host* host)
{
    FaceType(host);
};

// The type codes of a class of objects and those derived from it.
struct TypeRange {
    // Both ends are included.
    int first, last;
};
// Overload resolution prefers the nearest base, so this range applies only to classes without a
// closer overload. Give a new class its own one: with its base's range, FromFace would cast its
// siblings to it as well.
constexpr TypeRange TypesOf(const BaseObject*)
{
    return {0, 999};
}
// A range works only while the codes of the derived classes lie together between its ends, so the
// order of the type codes matters here.
constexpr TypeRange TypesOf(const Art*)
{
    return {kTypeArtwork, kTypeRasterArt};
}
constexpr TypeRange TypesOf(const ArtComplex*)
{
    return {kTypeArtwork, kTypeArtCompound};
}
constexpr TypeRange TypesOf(const RasterArt*)
{
    return {kTypeRasterArt, kTypeRasterArt};
}
constexpr TypeRange TypesOf(const Object3D*)
{
    return {kTypeScene3D, kTypeArtGObject};
}
constexpr TypeRange TypesOf(const Scene3D*)
{
    return {kTypeScene3D, kTypeScene3D};
}
constexpr TypeRange TypesOf(const GGroup*)
{
    return {kTypeScene3D, kTypeGGroup};
}
constexpr TypeRange TypesOf(const GObject*)
{
    return {kTypeGObject, kTypeGObject};
}
constexpr TypeRange TypesOf(const ArtGObject*)
{
    return {kTypeArtGObject, kTypeArtGObject};
}
constexpr TypeRange TypesOf(const Surface3D*)
{
    return {kTypePatMesh, kTypeRegion3D};
}
constexpr TypeRange TypesOf(const PatMesh*)
{
    return {kTypePatMesh, kTypePatMesh};
}
constexpr TypeRange TypesOf(const Polygon3D*)
{
    return {kTypePolygon3D, kTypePolygon3D};
}
constexpr TypeRange TypesOf(const Region3D*)
{
    return {kTypeRegion3D, kTypeRegion3D};
}

// Objects pass through BaseObject first, so that the face holds the address of that base, which is
// what FromFace expects. The face is never const, even for a const host.
template<HasFace Host>
auto* ToFace(const Host* host)
{
    using Face = decltype(FaceType(host));
    if constexpr (std::is_base_of_v<BaseObject, Host>)
        return reinterpret_cast<Face>(const_cast<BaseObject*>(static_cast<const BaseObject*>(host)));
    else
        return reinterpret_cast<Face>(const_cast<Host*>(host));
}

// Null also for an object of another class.
template<HasFace Host, class Face>
Host* FromFace(Face* face)
{
    // Stops a face that belongs to another class at compile time; its constness is dropped first,
    // since FaceType names the plain faces.
    static_assert(std::is_same_v<std::remove_const_t<Face>*, decltype(FaceType(static_cast<Host*>(nullptr)))>);
    if constexpr (std::is_base_of_v<BaseObject, Host>) {
        constexpr TypeRange types = TypesOf(static_cast<Host*>(nullptr));
        BaseObject* const object = reinterpret_cast<BaseObject*>(face);
        // Null becomes -1, which lies below the ranges above, and so ends as null without a test
        // of its own.
        const int type = object ? object->GetType() : -1;
        return type >= types.first && type <= types.last ? static_cast<Host*>(object) : nullptr;
    } else {
        // Plain records carry no type code, so nothing but the assertion above checks them.
        return reinterpret_cast<Host*>(face);
    }
}
