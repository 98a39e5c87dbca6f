/*
 * Writes a document as head, camera, lights, attributes and objects, and reads it back record by
 * record. The attribute table precedes the objects whose art refers to it, so art that adds
 * attributes while it is written goes through a rehearsal first. Reading is one loop in
 * NativeReader::ReadObject that hands each tag to ReadRecord, which fills the owner's parts
 * through the references in NativeDocument.
 */
#include "App/IO/Native/NativeDocument.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/CCDict.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/View/Camera.h"
#include "App/IO/Native/NativeReader.h"
#include "App/IO/Native/OStrm3D.h"
#include "App/IO/Native/ObjectRecords.h"
#include "App/IO/Native/StoredArt.h"
#include "App/Scene/Light.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GGroup.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <algorithm>

// --- Writing

namespace {

// Takes everything and keeps nothing.
class NowhereStream : private std::streambuf, public std::ostream {
public:
    // The buffer is the first base, so it is constructed before the ostream that is given a
    // pointer to it.
    NowhereStream() : std::ostream(this) {}

private:
    // Any value but end-of-file means success; with the full count from xsputn, the stream does
    // not go into a failed state.
    int overflow(int) override { return 0; }
    std::streamsize xsputn(const char*, std::streamsize count) override { return count; }
};

// The line begins with a percent sign, so NextToken passes over it like a comment.
void WriteMagic(OStrm3D& stream)
{
    stream.WriteString((std::string(kNativeMagic) + ' ').c_str());
}

void WriteHead(OStrm3D& stream, const NativeDocument& document)
{
    if (stream.Version() >= kVersionZV3F)
        WriteMagic(stream);
    stream.WriteString("version ");
    stream.WriteInt(stream.Version());
    // Version 9 ends its head here, and WriteNativeDocument gives it a camera on the standard page
    // instead.
    if (stream.Version() < kSincePageRects)
        return;
    stream.BeginRecord(kTagPageRect);
    stream.WriteRect(document.pageRect);
    stream.BeginRecord(kTagPrintRect);
    stream.WriteRect(document.printRect);
}

// Documents without a page of their own have this one.
Camera OnStandardPage(Camera camera)
{
    // The camera came by value, so the document's own keeps its sizes.
    constexpr float kWidth = 612;
    constexpr float kHeight = 792;
    camera.SetViewSize(kWidth);
    camera.SetViewportSize(kWidth, kHeight);
    return camera;
}

void WriteObjects(OStrm3D& stream, GGroup& scene, PaintAttributeTable& attributes)
{
    for (Object3D* object : scene.children) {
        object->WriteNative(stream, attributes);
        userInterface->SpinBusyCursor();
    }
}

// Only the two types that are tested here are searched for art; other objects just lead the visit
// on to their parts. The first find ends it.
bool HasArtStoredAsAreas(GGroup& scene, const PaintAttributeTable& attributes)
{
    const auto isAny = [&attributes](const ArtList* list) {
        return list && std::ranges::any_of(*list, [&](Art* art) { return IsStoredAsAreas(*art, attributes); });
    };
    const auto visit = [&isAny](Object3D& object) {
        bool found = false;
        if (object.GetType() == kTypeArtGObject)
            found = isAny(static_cast<ArtGObject&>(object).GetEffectiveArt());
        else if (object.GetType() == kTypeGObject)
            found = std::ranges::any_of(static_cast<GObject&>(object).surfaces, [&isAny](const Surface3D* surface) {
                return isAny(surface->GetEffectiveArt(0));
            });
        return found ? kVisitStop : kVisitParts;
    };
    return scene.Visit(visit) == kVisitStop;
}

// Areas that are made while art is written have attributes of their own, and the table is written first.
void WriteAttributes(OStrm3D& stream, GGroup& scene, PaintAttributeTable& attributes)
{
    // The rehearsal has the version of the real stream, on which the form of the art depends. What
    // it leaves behind is the attributes it adds to the table. Version 9 is below
    // kSinceIndexedArtPaint and goes without.
    if (stream.Version() >= kSinceIndexedArtPaint && HasArtStoredAsAreas(scene, attributes)) {
        OStrm3D rehearsal(std::make_unique<NowhereStream>(), stream.Version());
        WriteObjects(rehearsal, scene, attributes);
    }
    attributes.WriteNative(stream);
}

} // namespace

void WriteNativeObjects(OStrm3D& stream, GGroup& scene, PaintAttributeTable& attributes)
{
    // No version record follows, so a reader of this keeps the version it was given, or 0.
    WriteMagic(stream);
    WriteAttributes(stream, scene, attributes);
    WriteObjects(stream, scene, attributes);
    stream.Flush();
}

void WriteNativeDocument(OStrm3D& stream, const NativeDocument& document)
{
    WriteHead(stream, document);
    if (stream.Version() >= kSincePageRects)
        document.camera.WriteNative(stream);
    else
        OnStandardPage(document.camera).WriteNative(stream);
    for (const Light* light : document.lights)
        light->WriteNative(stream);
    WriteAttributes(stream, document.scene, document.attributes);

    // Has to come before WriteObjects, so that the records hold the changed geometry.
    if (stream.Version() == kVersionZV3D)
        for (Object3D* object : document.scene.children)
            object->FreezeTransform(Matrix4());
    WriteObjects(stream, document.scene, document.attributes);
    stream.Flush();
}

// --- Reading

template<class Record>
static Record* ReadNew(NativeReader& reader)
{
    // The pointer owns the record while it is read, so an exception frees it. Afterwards the list
    // or table that receives it takes over.
    auto record = std::make_unique<Record>();
    record->ReadNative(reader);
    return record.release();
}

static void ReadRecord(NativeReader& reader, int tag, const NativeDocument& document)
{
    switch (tag) {
    case kTagVersion:
        reader.version = reader.ReadInt();
        break;
    case kTagPageRect:
        document.pageRect = reader.ReadRect();
        break;
    case kTagPrintRect:
        document.printRect = reader.ReadRect();
        break;
    case kTagCamera:
        document.camera.ReadNative(reader);
        break;
    case kTagCamera2:
        document.camera.ReadViews(reader);
        break;
    case kTagLight:
        document.lights.Append(ReadNew<Light>(reader));
        break;
    case kTagAttribute:
        document.attributes.AppendNew(ReadNew<PaintAttribute>(reader));
        break;
    // Object records come here, and so does any stray token between records.
    default:
        ReadChild(reader, tag, document.scene, document.attributes, 0);
    }
}

uint32_t NativeReader::ReadObject(const NativeDocument& document)
{
    // Without this entry the indices in the art would be off by one: the first attribute record of
    // a file becomes number 1, not 0.
    auto first = std::make_unique<PaintAttribute>(); // files count it, but do not hold it
    first->SetDefaultColors();
    document.attributes.AppendNew(first.release());
    for (int tag = NextToken(); tag != kTokenEnd; tag = NextToken())
        ReadRecord(*this, tag, document);
    // Readers collect their losses in the member; a cut-off end is known only once the input is
    // used up.
    return losses | (input.IsCutShort() ? kLostEnd : 0u);
}

void AddCustomColorsOf(const PaintAttributeTable& attributes, CCDict& colors)
{
    // Goes up the table, so that a later attribute's colour is added after an earlier one's. The
    // dictionary gets clones, and the attributes keep their own.
    for (int32_t index = 0; index < attributes.Count(); ++index) {
        const PaintAttribute& paint = attributes[index];
        for (const ColorValue* color : {&paint.fillColor, &paint.strokeColor, &paint.shadeColor})
            if (color->kind == kColorCustom)
                colors.Add(color->Clone(), true);
    }
}
