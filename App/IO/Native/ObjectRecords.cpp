/*
 * Stores the objects of a scene as nested records and builds them again from such records. Writing
 * goes from Object3D to the kind at hand, and a group writes its children the same way. Reading
 * starts after an object's opening token: ReadChild picks the kind by that token, and a group
 * calls it for each child record. The fields have no tags of their own, so both sides must keep
 * one order, and the version decides which fields are there. An object that comes out empty is
 * kept only if nothing shows that its contents were lost.
 */
#include "App/IO/Native/ObjectRecords.h"

#include "App/Art/Lists/PreparedArt.h"
#include "App/Art/UserInterface.h"
#include "App/IO/Native/MappedArt.h"
#include "App/IO/Native/NativeReader.h"
#include "App/IO/Native/OStrm3D.h"
#include "App/IO/Native/StoredArt.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GGroup.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

// --- What all objects have

constexpr int kCorners = 8;

void BBox3D::WriteNative(OStrm3D& stream) const
{
    stream.BeginRecord(kTagBBox);
    stream.WritePoint3(min);
    stream.WritePoint3(max);
    for (const Vector3& corner : std::span(GetCorners(), kCorners))
        stream.WritePoint3(corner);
    stream.EndRecord(kTagBBox);
}

// Takes the first token unchecked as the start of the record. The corners come from the record and
// are not worked out from min and max, hence the mark at the end.
void BBox3D::ReadNative(NativeReader& reader)
{
    reader.ReadToken();
    min = reader.ReadPoint3();
    max = reader.ReadPoint3();
    for (Vector3& corner : corners)
        corner = reader.ReadPoint3();
    cornersValid = true;
}

static void WriteXformRecord(const Matrix4& matrix, OStrm3D& stream)
{
    stream.BeginRecord(kTagXform);
    stream.WriteMatrix4(matrix);
    stream.EndRecord(kTagXform);
}

static Matrix4 ReadXformRecord(NativeReader& reader)
{
    reader.ReadToken();
    return reader.ReadMatrix4();
}

static void WriteCommonFields(OStrm3D& stream, const Object3D& object, const PaintAttributeTable& attributes)
{
    // The box is the first field, so it must be brought up to date before anything is written.
    object.UpdateBounds();
    object.bounds.WriteNative(stream);
    stream.WriteFlags(object.flags, "flags");
    // The older form has neither name nor extension. It repeats the corners and adds one number: 3
    // * 8 + 1 = 25 tokens, which is what ReadCommonFields skips.
    if (stream.Version() < kSinceObjectNames) {
        for (const Vector3& corner : std::span(object.bounds.GetCorners(), kCorners))
            stream.WritePoint3(corner);
        return stream.WriteInt(object.state & kObjectBoundsValid);
    }
    stream.WriteObjectRef(object.GetName());
    // The field is there even without an extension; a zero then takes its place.
    if (object.extension)
        object.extension->Write(stream, attributes);
    else
        stream.WriteInt(0);
}

// The box is not relied on: it is measured again, lest one that is too small leave parts of the object on the screen.
static void ReadCommonFields(NativeReader& reader, Object3D& object, PaintAttributeTable& attributes)
{
    object.bounds.ReadNative(reader);
    if (reader.version >= kSinceObjectFlags)
        object.flags = reader.ReadUnsigned();
    if (reader.version >= kSinceObjectNames) {
        object.SetName(reader.ReadString().c_str());
        object.extension.reset(ObjectExtension::ReadNew(reader, attributes));
    } else if (reader.version >= kSinceObjectCorners)
        reader.SkipTokens(3 * kCorners + 1);
}

void Object3D::WriteNative(OStrm3D& stream, PaintAttributeTable& attributes) const
{
    // Whatever is neither of the first two is cast to a group unchecked, so a new kind of object
    // needs a branch of its own here.
    if (GetType() == kTypeGObject)
        static_cast<const GObject*>(this)->WriteNative(stream, attributes);
    else if (GetType() == kTypeArtGObject)
        static_cast<const ArtGObject*>(this)->WriteNative(stream, attributes);
    else
        static_cast<const GGroup*>(this)->WriteNative(stream, attributes);
}

// --- Groups

void GGroup::WriteNative(OStrm3D& stream, PaintAttributeTable& attributes) const
{
    stream.BeginRecord(kTagGGroup);
    WriteCommonFields(stream, *this, attributes);
    stream.WriteInt(children.Count(), "gobject count");
    for (const Object3D* child : children)
        child->WriteNative(stream, attributes);
    stream.EndRecord(kTagGGroup);
}

// Answers the number of its children.
static int32_t ReadGroupFields(NativeReader& reader, GGroup& group, PaintAttributeTable& attributes)
{
    ReadCommonFields(reader, group, attributes);
    // Versions in this range hold a second box and a number before the count. Both are read only
    // to get past them.
    if (reader.version >= kSinceSecondGroupBounds && reader.version < kSinceObjectCorners) {
        BBox3D().ReadNative(reader);
        reader.ReadInt();
    }
    return reader.ReadInt();
}

// Recursion ends at kDeepestNesting: a group met there is dissolved, and its children go to this
// one. Its fields are read at once but its count waits in the list. Take three children A, G and
// D, where G holds B and C: the first round reads A, G's fields and B, and the second round, with
// G's count of 2, reads C and D. The counts add up and the order stays, though the rounds don't
// match the groups.
void GGroup::ReadNative(NativeReader& reader, PaintAttributeTable& attributes, std::size_t depth)
{
    std::vector<int32_t> counts = {ReadGroupFields(reader, *this, attributes)}; // and those of groups too deep
    while (!counts.empty()) {
        const int32_t count = counts.back();
        counts.pop_back();
        reader.input.Repeat(count, [&](int32_t) {
            const int tag = reader.ReadToken();
            if (tag != kTagGGroup || depth < kDeepestNesting)
                return ReadChild(reader, tag, *this, attributes, depth);
            GGroup dissolved;
            counts.push_back(ReadGroupFields(reader, dissolved, attributes));
        });
    }
}

// The group takes ownership of a leaf that was read well; any other is freed here.
template<class Leaf>
static void ReadLeaf(NativeReader& reader, GGroup& group, PaintAttributeTable& attributes)
{
    auto leaf = std::make_unique<Leaf>();
    if (leaf->ReadNative(reader, attributes))
        group.AddNewChild(leaf.release());
}

void ReadChild(NativeReader& reader, int tag, GGroup& group, PaintAttributeTable& attributes, std::size_t depth)
{
    if (tag == kTagGObject || tag == kTagCapObject) {
        ReadLeaf<GObject>(reader, group, attributes);
        // This record has one more number after the fields of a solid. It must be taken even when
        // the solid was dropped, or the next token would be misread.
        if (tag == kTagCapObject)
            reader.ReadInt();
    } else if (tag == kTagArtGObject)
        ReadLeaf<ArtGObject>(reader, group, attributes);
    else if (tag == kTagGGroup) {
        auto inner = std::make_unique<GGroup>();
        inner->ReadNative(reader, attributes, depth + 1);
        // A group may be empty in the document, so an empty one is dropped only when the input was
        // cut short.
        if (!inner->children.IsEmpty() || !reader.input.IsCutShort())
            group.AddNewChild(inner.release());
    }
}

// --- Solids

static bool SurfacesShareArt(const GObject& object)
{
    // Both flags are needed; a test for a nonzero result would accept either one alone.
    constexpr uint32_t kBoth = kObjectMappedAsOne | kObjectSharesArt;
    return (object.flags & kBoth) == kBoth;
}

static void WriteWithArt(OStrm3D& stream, const Surface3D& surface, const Matrix4& matrix,
                         PaintAttributeTable& attributes)
{
    // Without art of its own the surface is written with its effective art, and no matrix goes
    // before it.
    if (!surface.GetArtB(0))
        return surface.WriteNative(stream, surface.GetEffectiveArt(0), attributes);
    const StoredMappedArt stored = StoredArtOf(surface, matrix, stream.Version(), attributes);
    // This stands before the surface's record because ReadSurface looks for it before it reads the
    // tag.
    if (stored.drawnAt)
        stream.WriteDrawnAt(*stored.drawnAt);
    surface.WriteNative(stream, stored.art.get(), attributes);
}

void GObject::WriteNative(OStrm3D& stream, PaintAttributeTable& attributes) const
{
    stream.BeginRecord(kTagGObject);
    WriteXformRecord(matrix, stream);
    WriteCommonFields(stream, *this, attributes);
    // The note goes before the count, where ReadNative looks for it, and only if at least one
    // surface has such art.
    if (stream.Version() >= kSinceMeasuredMeshArt &&
        std::ranges::any_of(surfaces, [this](const Surface3D* surface) { return HasPacedArt(*surface, matrix); }))
        stream.WriteNote(kPacesNote, {});
    stream.WriteInt(surfaces.Count(), "gprim count");
    // When the art is shared it is written with the first surface alone. The others get null, and
    // ShareArtOfFirst fills them in again on reading.
    for (const Surface3D* surface : surfaces)
        if (SurfacesShareArt(*this) && surface != surfaces[0])
            surface->WriteNative(stream, nullptr, attributes);
        else
            WriteWithArt(stream, *surface, matrix, attributes);
    stream.EndRecord(kTagGObject);
}

static std::unique_ptr<Surface3D> NewSurface(int tag)
{
    if (tag == kTagPatchMesh)
        return std::make_unique<PatMesh>();
    if (tag == kTagPolygon3D)
        return std::make_unique<Polygon3D>();
    if (tag == kTagRegion3D)
        return std::make_unique<Region3D>();
    return nullptr;
}

// Answers whether the token began a surface that could not be kept.
static bool ReadSurface(NativeReader& reader, GObject& object, int32_t number, MeshArtUnits units,
                        PaintAttributeTable& attributes)
{
    const std::optional<Matrix4> drawnAt = reader.ReadDrawnAt();
    std::unique_ptr<Surface3D> surface = NewSurface(reader.ReadToken());
    if (!surface)
        return false;
    userInterface->SpinBusyCursor();
    if (!surface->ReadNative(reader, attributes))
        return true;
    // Older records have no names, so the surface is called by the number passed in.
    if (reader.version < kSinceSurfaceNames)
        surface->SetName(std::to_string(number).c_str());
    // This uses the object's matrix, which GObject::ReadNative therefore reads before any surface.
    ShowStoredArt(*surface, object.matrix, drawnAt, units, attributes);
    // Ownership is given up only after AddSurface has returned, so the surface is still freed if
    // that throws.
    object.AddSurface(surface.get());
    surface.release();
    return false;
}

// The list must not be empty. A surface with art of its own keeps it; one without gets all three
// values together, since they describe the same art.
static void ShareArtOfFirst(const OwningList<Surface3D>& surfaces)
{
    const Surface3D& first = *surfaces[0];
    for (Surface3D* surface : surfaces)
        if (first.GetArtB(0) && !surface->GetArtB(0)) {
            surface->SetArtB(first.GetArtB(0), 0);
            surface->SetArtC(first.artC[0], 0);
            surface->drawnAt = first.drawnAt;
        }
}

bool GObject::ReadNative(NativeReader& reader, PaintAttributeTable& attributes)
{
    matrix = ReadXformRecord(reader);
    ReadCommonFields(reader, *this, attributes);
    // The note outranks the version: a document new enough for kEven still gets kDrawn if it has
    // the note.
    const MeshArtUnits units = reader.FindNote(kPacesNote)               ? MeshArtUnits::kDrawn
                               : reader.version >= kSinceMeasuredMeshArt ? MeshArtUnits::kEven
                                                                         : MeshArtUnits::kParameters;
    bool hasLostSurfaces = false;
    reader.input.Repeat(reader.ReadInt(), [&](int32_t step) {
        hasLostSurfaces |= ReadSurface(reader, *this, step + 1, units, attributes);
    });
    if (SurfacesShareArt(*this) && !surfaces.IsEmpty())
        ShareArtOfFirst(surfaces);
    if (hasLostSurfaces)
        reader.losses |= kLostSurfaces;
    // With two of three surfaces lost the solid is kept and the loss recorded. With all lost it is
    // refused, while one that was stored without surfaces is accepted.
    return !surfaces.IsEmpty() || !(hasLostSurfaces || reader.input.IsCutShort());
}

// --- Placed artwork

// The writer of art is there from the start, so all its numbers have that one's four decimals.
void ArtGObject::WriteNative(OStrm3D& stream, PaintAttributeTable& attributes) const
{
    OStrm3D::ArtOutput writer(stream);
    stream.BeginRecord(kTagArtGObject);
    WriteXformRecord(matrix, stream);
    // The older form has the matrix twice; ReadNative passes over the second.
    if (stream.Version() < kSinceObjectNames)
        WriteXformRecord(matrix, stream);
    WriteCommonFields(stream, *this, attributes);
    WriteStoredArt(writer.output, GetEffectiveArt(), attributes);
    stream.EndRecord(kTagArtGObject);
}

bool ArtGObject::ReadNative(NativeReader& reader, PaintAttributeTable& attributes)
{
    userInterface->SpinBusyCursor();
    matrix = ReadXformRecord(reader);
    if (reader.version >= kSinceSecondArtMatrix && reader.version < kSinceObjectNames)
        ReadXformRecord(reader);
    ReadCommonFields(reader, *this, attributes);

    std::unique_ptr<ArtList> art = reader.ReadArtList(attributes);
    if (art && IsHidden())
        ShowAllHidden(*art);
    const bool hasStrokes = art && art->TestFlagsAll(kArtStroked) != kFlagsNowhere;
    // The copy must be made before OutlineStrokes, which works on the list itself. It is kept as
    // replacementArt only if that call answers true.
    std::unique_ptr<ArtList> asDrawn(hasStrokes ? art->Clone() : nullptr);
    if (!art)
        art = std::make_unique<ArtList>();
    if (!OutlineStrokes(*art, attributes, OutlinedItem::kGoesWhenMarked))
        asDrawn.reset();
    // The member holds the new list before the old one is deleted, so it never points to freed
    // art.
    delete std::exchange(sourceArt, art.release());
    delete std::exchange(replacementArt, asDrawn.release());
    return !sourceArt->IsEmpty() || !reader.input.IsCutShort();
}
