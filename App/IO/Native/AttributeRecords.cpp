/*
 * Writes paint attributes as records and reads them back, with fields that depend on the version
 * of the file. Fields are told apart by their position alone, so writer and reader must keep the
 * same order and the same version tests. The reader also knows older layouts, and a field that a
 * version lacks keeps the value the attribute had before.
 */
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Geometry/Vector3.h"
#include "App/IO/Native/NativeReader.h"
#include "App/IO/Native/OStrm3D.h"

void PaintAttributeTable::WriteNative(OStrm3D& stream) const
{
    // Entry 0 is not written, so the first record in a file belongs to entry 1.
    for (int32_t i = 1; i < Count(); ++i)
        entries[i]->WriteNative(stream);
}

static void WriteStrokeStyle(OStrm3D& stream, const PaintAttribute& paint)
{
    stream.WriteInt(paint.lineCap);
    stream.WriteInt(paint.lineJoin);
    if (stream.Version() >= kSinceMiterLimit)
        stream.WriteFloat(paint.miterLimit);
    stream.WriteFloat(paint.lineWidth);
    stream.WriteFloat(paint.flatness);
    stream.WriteFloat(paint.DashPhase());
    stream.WriteInt(paint.DashCount());
    // All kMostDashes places are written, however many are in use, because the reader takes that
    // many whatever the count says.
    for (int32_t i = 0; i < PaintAttribute::kMostDashes; ++i)
        stream.WriteFloat(paint.DashLengths()[i]);
}

void PaintAttribute::WriteNative(OStrm3D& stream) const
{
    stream.BeginRecord(kTagAttribute);
    stream.WriteColor(fillColor, "fill color");
    stream.WriteColor(strokeColor, "stroke color");
    if (stream.Version() >= kSinceShadeColor)
        stream.WriteColor(shadeColor, "shade color");
    stream.WriteFloat3(ka, kd, ks, "ka, kd, ks");
    stream.WriteInt(Sp, "Sp");
    stream.WriteShader(shader, "shader");
    stream.WriteInt(nBlends, "nBlends");
    if (stream.Version() >= kSinceStrokeStyles)
        WriteStrokeStyle(stream, *this);
    stream.EndRecord(kTagAttribute);
}

static void ReadColors(NativeReader& reader, PaintAttribute& paint)
{
    // The oldest layout has three color components and a factor for the fill, and nothing for the
    // stroke, whose color stays as it was.
    if (reader.version < kSinceColorKinds) {
        const Vector3 rgb = reader.ReadPoint3();
        paint.fillColor.SetRGB(rgb.x, rgb.y, rgb.z);
        paint.rgbFactor = reader.ReadFloat();
        return;
    }
    reader.ReadColor(paint.fillColor);
    reader.ReadColor(paint.strokeColor);
    if (reader.version >= kSinceShadeColor)
        reader.ReadColor(paint.shadeColor);
}

static void ReadStrokeStyle(NativeReader& reader, PaintAttribute& paint)
{
    paint.lineCap = reader.ReadInt();
    paint.lineJoin = reader.ReadInt();
    if (reader.version >= kSinceMiterLimit)
        paint.miterLimit = reader.ReadFloat();
    paint.lineWidth = reader.ReadFloat();
    paint.flatness = reader.ReadFloat();
    // Phase and count come before the lengths in the file, but SetDash wants all of them at once,
    // so they wait in locals.
    const float phase = reader.ReadFloat();
    const int32_t count = reader.ReadInt();
    float lengths[PaintAttribute::kMostDashes];
    for (float& length : lengths)
        length = reader.ReadFloat();
    paint.SetDash(phase, lengths, count);
}

void PaintAttribute::ReadNative(NativeReader& reader)
{
    constexpr int kFieldsOfObsoleteGroup = 6;
    ReadColors(reader, *this);
    ka = reader.ReadFloat();
    kd = reader.ReadFloat();
    ks = reader.ReadFloat();
    Sp = reader.ReadInt();
    SetShader(reader.ReadShader(shader));
    // Older files have no number here; reading one would take the token of the next field.
    if (reader.version >= kSinceBlendSteps)
        SetBlends(reader.ReadInt());
    // These attributes carry 2 * 6 = 12 further tokens, which must be passed over for the stroke
    // style or the next record to be read from its right place.
    if (reader.version < kSinceShortAttributes)
        reader.SkipTokens(2 * kFieldsOfObsoleteGroup);
    if (reader.version >= kSinceStrokeStyles)
        ReadStrokeStyle(reader, *this);
}
