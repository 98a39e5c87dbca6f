/*
 * Supplies what objects share: an owned copy of their name, the family of their type, and defaults
 * for kinds without tags or a drawing of their own.
 */
#include "App/Geometry/BaseObject.h"

#include "App/System/Strings.h"

constexpr int kLastSurfaceType = 405; // reserved, like 402

BaseObject::~BaseObject()
{
    ReleaseBlock(name);
}

void BaseObject::SetTagValue(uintptr_t, const char*)
{
}

uintptr_t BaseObject::GetTagValue(const char*) const
{
    return 0;
}

void BaseObject::ClearTagValues()
{
}

int BaseObject::Draw(ViewMapping&, int)
{
    return 0;
}

int BaseObject::GetTypeCategory() const
{
    const int type = GetType();
    const auto among = [type](int first, int last) { return first <= type && type <= last; };
    const bool known = among(kTypeArtwork, kTypeRasterArt) || among(kTypeLineSegment2D, kTypeBezierSegment2D) ||
                       among(kTypeScene3D, kTypeArtGObject) || among(kTypePatMesh, kLastSurfaceType) ||
                       among(kTypePathPoint3D, kTypePathCurve3D);
    // The integer division drops the last two digits: 304 gives 300. A code outside the ranges,
    // such as 305, has no family.
    return known ? type / 100 * 100 : kCategoryNone;
}

void BaseObject::SetName(const char* text)
{
    char* copy = nullptr;
    if (text && *text) {
        // Copied before the old name is released, so that `text` may be that very name.
        copy = DupString(text);
        if (!copy)
            return;
    }
    ReleaseBlock(name);
    name = copy;
}
