#pragma once

#include "App/System/Allocation.h"

#include <cstdint>

class ViewMapping;

// What kind an object is. The hundreds are the families.
enum ObjectTypeCode {
    kTypeArtwork = 101,
    kTypeArtGroup = 102,
    kTypeArtCompound = 103,
    kTypeArtPath = 104,
    kTypeArtText = 105,
    kTypeRasterArt = 106,
    kTypeLineSegment2D = 201,
    kTypeBezierSegment2D = 202,
    kTypeScene3D = 301,
    kTypeGGroup = 302,
    kTypeGObject = 303,
    kTypeArtGObject = 304,
    kTypePatMesh = 401,
    kTypePolygon3D = 403,
    kTypeRegion3D = 404,
    kTypePathPoint3D = 501,
    kTypePathCurve3D = 502,
};

enum TypeCategory {
    kCategoryNone = 0,
    kCategoryArt = 100,
    kCategorySegment2D = 200,
    kCategoryObject3D = 300,
    kCategorySurface3D = 400,
    kCategoryPath3D = 500,
};

// The codes of Changed that drop cached bounds on the way up to the document.
constexpr int kBoundsChanged = 1;
constexpr int kBoundsChangedBack = -1;

// The root of every object of a document. Whoever holds one asks its type and casts.
class BaseObject : public Allocated {
public:
    BaseObject() = default;
    BaseObject(const BaseObject&) = delete;
    BaseObject& operator=(const BaseObject&) = delete;
    virtual ~BaseObject();

    virtual int GetType() const = 0;

    // Small named values that any code may attach; kinds of object without them answer 0.
    virtual void SetTagValue(uintptr_t value, const char* key);
    virtual uintptr_t GetTagValue(const char* key) const;
    virtual void ClearTagValues();

    // Notices that travel up to the owner: geometry or content changed; a part's selection changed.
    virtual void Changed(int code) = 0;
    virtual int ChildSelectionChanged(int mode, BaseObject* child) = 0;

    virtual bool IsLocked() const { return false; }
    virtual bool IsHidden() const { return false; }
    virtual void Select(int mode, int toggle) = 0;
    virtual bool IsSelected() const = 0;      // the object or one of its parts
    virtual bool IsFullySelected() const = 0; // the object and all its parts
    // Answers 0, or what ended the drawing.
    virtual int Draw(ViewMapping& mapping, int mode);

    int GetTypeCategory() const;

    // Keeps a copy; null and "" take the name away. Without memory the old name stays.
    void SetName(const char* text);
    bool CopyNameFrom(const BaseObject& other) // into an object without one; false without memory
    {
        SetName(other.name);
        return name || !other.name;
    }
    const char* GetName() const { return name; } // null without a name
    const char* NameOrEmpty() const { return name ? name : ""; }

private:
    char* name = nullptr;
};
