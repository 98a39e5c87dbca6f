/*
 * Writes and reads what a generated object was made from: the values of a primitive, or the
 * profile and settings of a revolved or extruded one. The kind comes first and decides which
 * fields follow, in one fixed order for both directions. A profile is stored once, as drawn, and
 * its outlined form is worked out again on reading. Optional facts travel as notes, which the
 * reader looks for at the same point where the writer puts them.
 */
#include "App/Art/Lists/PreparedArt.h"
#include "App/Art/RefExtension.h"
#include "App/IO/Native/NativeReader.h"
#include "App/IO/Native/OStrm3D.h"
#include "App/Scene/ArtExtension.h"
#include "App/Scene/ParamExtension.h"

namespace {

// --- Profiles, which generators keep as areas and, where that differs, as they were drawn. Files have the drawing.

const ArtList* StoredProfile(const std::unique_ptr<ArtList>& outlined, const std::unique_ptr<ArtList>& drawn)
{
    // There is a separate drawing only where it differs from the areas; without one the areas are
    // the drawing. The result is null when there is neither, and stays owned by the extension.
    return (drawn ? drawn : outlined).get();
}

// A solid that was one of several knows only its own path, which lies behind the axis of a revolved one.
void NoteStroke(OStrm3D& stream, const ArtList* profile)
{
    // The flag of the last item speaks for the whole profile, and ReadProfile sets it on the last
    // item again.
    if (profile && !profile->IsEmpty() && ((*profile)[profile->Count() - 1]->flags & kArtStrokeOutline))
        stream.WriteNote(kOfStrokeNote, {});
}

void ReadProfile(NativeReader& reader, PaintAttributeTable& attributes, bool isOfStroke,
                 std::unique_ptr<ArtList>& outlined, std::unique_ptr<ArtList>& drawn)
{
    outlined = reader.ReadArtList(attributes);
    // Marked before the list is cloned, so that both forms carry the flag.
    if (isOfStroke && outlined && !outlined->IsEmpty())
        (*outlined)[outlined->Count() - 1]->SetFlagsDeep(kArtStrokeOutline);
    // With nothing stroked the areas and the drawing are the same, and drawn stays empty.
    if (!outlined || outlined->TestFlagsAll(kArtStroked) == kFlagsNowhere)
        return;
    // The clone keeps the strokes, while the list that was read is outlined in place. If that
    // fails, the clone moves back and drawn is empty again, so the profile is used as it was
    // drawn.
    drawn.reset(outlined->Clone());
    if (!OutlineStrokes(*outlined, attributes, OutlinedItem::kGoesUnlessFilled))
        outlined = std::move(drawn);
}

// --- Primitives

void WriteFields(OStrm3D& stream, const ParamExtension& primitive)
{
    stream.WriteInt(primitive.value);
    stream.WritePoint3(primitive.a);
    stream.WritePoint3(primitive.b);
}

ObjectExtension* ReadPrimitive(NativeReader& reader, GeneratorKind kind)
{
    // Held by a unique_ptr until the last field is read, so an exception on the way frees it;
    // release then hands it to the caller.
    auto primitive = std::make_unique<ParamExtension>(kind);
    primitive->value = reader.ReadInt();
    primitive->a = reader.ReadPoint3();
    primitive->b = reader.ReadPoint3();
    return primitive.release();
}

// --- Revolved objects

void WriteFields(OStrm3D& stream, const ArtExtension& revolution, const PaintAttributeTable& attributes)
{
    // Written only when it is not 0, which is what ReadRevolution assumes when the note is absent.
    if (revolution.seamTurn != 0)
        stream.WriteNote(kSeamTurnNote, {revolution.seamTurn});
    stream.WriteInt(revolution.caps);
    // The note stands between caps and angle, just where ReadRevolution looks for it.
    NoteStroke(stream, StoredProfile(revolution.profile, revolution.replacementProfile));
    stream.WriteFloat(revolution.angle);
    stream.WritePoint2(revolution.axisStart);
    stream.WritePoint2(revolution.axisEnd);
    stream.WriteFloat(revolution.axisX);
    stream.WriteArtList(attributes, StoredProfile(revolution.profile, revolution.replacementProfile));
}

ObjectExtension* ReadRevolution(NativeReader& reader, PaintAttributeTable& attributes)
{
    auto revolution = std::make_unique<ArtExtension>();
    revolution->seamTurn = reader.FindNote(kSeamTurnNote) ? reader.ReadFloat() : 0;
    revolution->caps = reader.ReadInt();
    const bool isOfStroke = reader.FindNote(kOfStrokeNote);
    revolution->angle = reader.ReadFloat();
    revolution->axisStart = reader.ReadPoint2();
    revolution->axisEnd = reader.ReadPoint2();
    revolution->axisX = reader.ReadFloat();
    ReadProfile(reader, attributes, isOfStroke, revolution->profile, revolution->replacementProfile);
    return revolution.release();
}

// --- Extruded objects

void WriteFields(OStrm3D& stream, const RefExtension& extrusion, const PaintAttributeTable& attributes)
{
    stream.WriteInt(extrusion.setting1);
    // Here the note comes between the two settings, and ReadExtrusion asks for it at that point.
    NoteStroke(stream, StoredProfile(extrusion.artList, extrusion.memoryList));
    stream.WriteInt(extrusion.setting2);
    stream.WriteFloat(extrusion.depth);
    stream.WriteArtList(attributes, StoredProfile(extrusion.artList, extrusion.memoryList));
    stream.WriteArtwork(attributes, extrusion.art.get());
}

ObjectExtension* ReadExtrusion(NativeReader& reader, PaintAttributeTable& attributes)
{
    auto extrusion = std::make_unique<RefExtension>();
    extrusion->setting1 = reader.ReadInt();
    const bool isOfStroke = reader.FindNote(kOfStrokeNote);
    extrusion->setting2 = reader.ReadInt();
    extrusion->depth = reader.ReadFloat();
    ReadProfile(reader, attributes, isOfStroke, extrusion->artList, extrusion->memoryList);
    // Read after the profile and with the same attribute table, in the order of WriteFields.
    extrusion->art = reader.ReadArtwork(attributes);
    return extrusion.release();
}

} // namespace

void ObjectExtension::Write(OStrm3D& stream, const PaintAttributeTable& attributes) const
{
    stream.WriteInt(kind);
    // The casts rely on kind matching the real class of the object. Whatever is neither extruded
    // nor revolved is written as a ParamExtension.
    if (kind == kGeneratorExtrude)
        WriteFields(stream, static_cast<const RefExtension&>(*this), attributes);
    else if (kind == kGeneratorRevolve)
        WriteFields(stream, static_cast<const ArtExtension&>(*this), attributes);
    else
        WriteFields(stream, static_cast<const ParamExtension&>(*this));
}

ObjectExtension* ObjectExtension::ReadNew(NativeReader& reader, PaintAttributeTable& attributes)
{
    const auto kind = static_cast<GeneratorKind>(reader.ReadInt());
    // An unknown kind gives null, and nothing behind the number is read, since the layout of its
    // fields is not known.
    if (kind < kGeneratorBox || kind > kGeneratorExtrude)
        return nullptr;
    ObjectExtension* const extension = kind == kGeneratorExtrude   ? ReadExtrusion(reader, attributes)
                                       : kind == kGeneratorRevolve ? ReadRevolution(reader, attributes)
                                                                   : ReadPrimitive(reader, kind);
    // The callback is not in the file but is looked up by kind, and stays null where no
    // EditorOfGenerator is set.
    extension->editCallback = EditorOfGenerator ? EditorOfGenerator(kind) : nullptr;
    return extension;
}
