/*
 * Writes the fields of a document as text that NativeReader takes apart again. Numbers have a
 * blank in front, and labels stand behind a # that makes them comments to the reader. Points,
 * matrices, colours and patches are built from the simpler writers, and art goes through an
 * ArtOutput attached to the same stream. Since the reader goes by position, a changed order here
 * needs the same change there.
 */
#include "App/IO/Native/OStrm3D.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Geometry/Matrix4.h"
#include "App/Scene/Mesh/BezierPatch.h"

#include <string>
#include <vector>

OStrm3D::OStrm3D(std::unique_ptr<std::ostream> stream, int32_t version) : version(version), stream(std::move(stream))
{
}

// --- Records

void OStrm3D::BeginRecord(NativeKeyword tag)
{
    (Text() << WordOf(tag)).EndLine();
}

// A gobject or ggroup ends in a mere comment, which the reader passes over. Artwork and artgobject
// end in a real "end"; other tags leave an empty line.
void OStrm3D::EndRecord(NativeKeyword tag)
{
    if (tag == kTagGObject || tag == kTagGGroup)
        Text() << "# " << WordOf(tag) << " end";
    else if (tag == kTagArtwork)
        Text() << "end";
    else if (tag == kTagArtGObject)
        Text() << "end #art Gobject end";
    Text().EndLine();
}

void OStrm3D::EndField(const char* label)
{
    if (label)
        Text() << " # " << label;
    Text().EndLine();
}

// --- Numbers

void OStrm3D::WriteInt(int32_t number, const char* label)
{
    // The blank also matters to GuessNativeFile, which takes a 9 right behind the line end for
    // ZV3D.
    Text() << ' ' << number;
    EndField(label);
}

// A word with its highest bit set appears as a negative number: 0x80000000 is written as
// -2147483648, and ReadUnsigned turns it back.
void OStrm3D::WriteFlags(uint32_t word, const char* label)
{
    WriteInt(static_cast<int32_t>(word), label);
}

void OStrm3D::WriteFloats(std::initializer_list<float> numbers, const char* label)
{
    TextOutput text = Text();
    for (const float number : numbers)
        text << ' ' << number;
    EndField(label);
}

void OStrm3D::WriteFactors(std::initializer_list<float> factors)
{
    TextOutput text = Text();
    for (const float factor : factors)
        (text << ' ').WriteFactor(factor);
    text.EndLine();
}

void OStrm3D::WritePoint2(const Point2D& point, const char* label)
{
    WriteFloats({point.x, point.y}, label);
}

void OStrm3D::WritePoint3(const Vector3& point, const char* label)
{
    WriteFloats({point.x, point.y, point.z}, label);
}

void OStrm3D::WriteMatrix4(const Matrix4& matrix)
{
    const float* const m = matrix.m;
    // Three rows go out as factors and the last as plain floats. The line breaks are for the eye;
    // ReadMatrix4 just takes sixteen numbers.
    for (const float* row : {m, m + 4, m + 8})
        WriteFactors({row[0], row[1], row[2], row[3]});
    WriteFloats({m[12], m[13], m[14], m[15]}, nullptr);
    Text().EndLine();
}

void OStrm3D::WriteNote(std::string_view note, std::initializer_list<float> factors)
{
    // FindNote compares what stands before the first colon, so a note's text must not contain one.
    Text() << note << ':';
    WriteFactors(factors);
}

void OStrm3D::WriteDrawnAt(const Matrix4& matrix)
{
    const float* const m = matrix.m;
    // Skips every fourth element and the last row; ReadDrawnAt puts the nine back in the same
    // places.
    WriteNote(kDrawnAtNote, {m[0], m[1], m[2], m[4], m[5], m[6], m[8], m[9], m[10]});
}

void OStrm3D::WriteRect(const IntRect& rect)
{
    (Text() << rect.left << ' ' << rect.top << ' ' << rect.right << ' ' << rect.bottom).EndLine();
}

// --- Words and names

void OStrm3D::WriteString(const char* text, const char* label)
{
    Text() << (text ? text : "@NULL ");
    EndField(label);
}

void OStrm3D::WriteWord(std::span<const NativeKeyword> words, int32_t index, const char* label)
{
    if (index >= 0 && index < std::ssize(words))
        Text() << WordOf(words[index]) << ' ';
    EndField(label);
}

// Names have no escapes. A parenthesis without its partner would end the name early, or never.
static std::string WithoutLoneParentheses(std::string name)
{
    // Holds the opening parentheses still without partner, the innermost last. In "((x)" the
    // closing one takes the second from the stack, the first is left over, and the name becomes
    // "(x)". A ")" that finds the stack empty is dropped at once.
    std::vector<char*> opened;
    for (char& character : name)
        if (character == '(')
            opened.push_back(&character);
        else if (character == ')' && opened.empty())
            character = '\0';
        else if (character == ')')
            opened.pop_back();
    for (char* const lone : opened)
        *lone = '\0';
    // Erased only now, because the pointers would no longer fit a name that had moved together.
    // Zero can serve as the mark, as a name from a C string holds none.
    std::erase(name, '\0');
    return name;
}

void OStrm3D::WriteName(const char* name)
{
    Text() << '(' << WithoutLoneParentheses(name ? name : "") << ')';
}

void OStrm3D::WriteObjectRef(const char* name, const char* label)
{
    WriteName(name);
    EndField(label);
}

void OStrm3D::WriteColor(const ColorValue& color, const char* label)
{
    Text() << ' ' << int32_t{color.kind} << ' ' << color.c << ' ' << color.m << ' ' << color.y << ' ' << color.k;
    // ReadColor expects tint and name behind this kind only; written for another, they would be
    // taken for the next fields.
    if (color.kind == kColorCustom) {
        Text() << ' ' << color.tint << ' ';
        WriteName(color.GetName());
    }
    EndField(label);
}

// --- Patches and art

void OStrm3D::WritePatch(const BezierPatch& patch)
{
    Text() << ' ';
    WriteInt(patch.id, "id");
    WriteFlags(patch.flags, "flags");
    // Neighbours are written by id, with -1 for an open edge. ReadPatch answers these numbers as
    // places in the record, so the ids must agree with the places when a mesh is written.
    for (const PatchEdge edge : kNativeEdgeOrder)
        Text() << ' ' << (patch.neighbours[edge] ? patch.neighbours[edge]->id : -1);
    EndField("L R T B");
    WritePoint2(patch.paramOrigin);
    // Rows go from last to first, as ReadPatch expects them.
    for (int row = BezierPatch::kOrder - 1; row >= 0; --row)
        for (int column = 0; column < BezierPatch::kOrder; ++column)
            WritePoint3(patch.ControlPoint(row, column));
    Text().EndLine();
}

OStrm3D::ArtOutput::ArtOutput(OStrm3D& stream) : attachment(output, *stream.stream)
{
    // Versions from 10 on get kWriteNative, and 9 has a mode of its own. It must be set before
    // WriteLM runs.
    output.SetMode(stream.version >= kSinceIndexedArtPaint ? kWriteNative : kWriteNative9);
}

void OStrm3D::WriteArtwork(const PaintAttributeTable& attributes, const Art* art)
{
    // Null writes the end word alone, which reads back as null. The inner scope finishes the
    // ArtOutput before that word goes to the stream.
    if (art) {
        ArtOutput writer(*this);
        art->WriteLM(writer.output, &attributes);
    }
    EndRecord(kTagArtwork);
}

void OStrm3D::WriteArtList(const PaintAttributeTable& attributes, const ArtList* list)
{
    if (list) {
        ArtOutput writer(*this);
        list->WriteLM(writer.output, &attributes);
    }
    EndRecord(kTagArtwork);
}
