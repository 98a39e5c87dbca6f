#pragma once

#include "App/IO/Export/PsOutput.h"
#include "App/IO/Native/NativeFormat.h"
#include "App/IO/Streams/TextOutput.h"

class Art;
class ArtList;
class BezierPatch;
class Matrix4;
class PaintAttributeTable;
class Vector3;

// Writes the records of a document in one version of the format, field by field. A label, where there is one, ends
// the field's line as a comment.
//
// It works inside a FailureTrap: every operation raises kFailDiskFull when the stream has failed. Only after Flush is
// everything known to be written.
class OStrm3D {
public:
    // Writes art to the stream, in the form of its version, while it exists.
    class ArtOutput {
    public:
        explicit ArtOutput(OStrm3D& stream);

        PsOutput output;

    private:
        const PsOutput::Attachment attachment;
    };

    OStrm3D(std::unique_ptr<std::ostream> stream, int32_t version); // not null

    int32_t Version() const { return version; }
    void Flush() { Text().Flush(); }

    void BeginRecord(NativeKeyword tag);
    void EndRecord(NativeKeyword tag);

    void WriteInt(int32_t number, const char* label = nullptr);
    void WriteFlags(uint32_t word, const char* label = nullptr);
    void WriteFloat(float number, const char* label = nullptr) { WriteFloats({number}, label); }
    void WriteFloat3(float a, float b, float c, const char* label = nullptr) { WriteFloats({a, b, c}, label); }
    void WritePoint2(const Point2D& point, const char* label = nullptr);
    void WritePoint3(const Vector3& point, const char* label = nullptr);
    void WriteVector3(const Vector3& vector, const char* label = nullptr) { WritePoint3(vector, label); }
    void WriteScale(const Point2D& scale) { WriteFactors({scale.x, scale.y}); }
    void WriteMatrix4(const Matrix4& matrix);
    void WriteNote(std::string_view note, std::initializer_list<float> factors);
    void WriteDrawnAt(const Matrix4& matrix);
    void WriteRect(const IntRect& rect);
    void WriteString(const char* text, const char* label = nullptr); // as it is; may be null
    void WriteShader(int32_t model, const char* label = nullptr) { WriteWord(kShaderWords, model, label); }
    void WriteLightKind(int32_t kind, const char* label = nullptr) { WriteWord(kLightKindWords, kind, label); }
    void WriteColor(const ColorValue& color, const char* label = nullptr);
    void WriteObjectRef(const char* name, const char* label = nullptr); // a name, which may be null
    void WritePatch(const BezierPatch& patch);

    // Art as it is, which may be null, and the word that ends it.
    void WriteArtwork(const PaintAttributeTable& attributes, const Art* art);
    void WriteArtList(const PaintAttributeTable& attributes, const ArtList* list);

private:
    TextOutput Text() const { return TextOutput(*stream); }
    void EndField(const char* label);
    void WriteFloats(std::initializer_list<float> numbers, const char* label);
    void WriteFactors(std::initializer_list<float> factors);
    void WriteWord(std::span<const NativeKeyword> words, int32_t index, const char* label);
    void WriteName(const char* name);

    const int32_t version;
    const std::unique_ptr<std::ostream> stream;
};
