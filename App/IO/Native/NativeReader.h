#pragma once

#include "App/IO/Native/NativeFormat.h"
#include "App/IO/Scanning/Scanner.h"
#include "App/IO/Streams/FileSpec.h"

#include <array>
#include <optional>
#include <string>

class Art;
class ArtList;
class BezierPatch;
class ColorValue;
class IntRect;
class Matrix4;
class PaintAttributeTable;
class Point2D;
class Vector3;
struct NativeDocument;

// What of a document did not come back.
enum NativeLoss : uint32_t {
    kLostEnd = 0x1,      // the file ends inside a record, or could not be read
    kLostSurfaces = 0x2, // they made no sense
};

// Reads a document of any version of the format. Its fields are taken from whatever tokens come: no input is an error,
// and behind the end of the input every number is 0.
//
// It reads inside a FailureTrap, and fails only for want of memory.
class NativeReader : public Scanner {
public:
    explicit NativeReader(const FileSpec& file);
    explicit NativeReader(std::unique_ptr<std::istream> stream); // not null

    // Adds all records to the document, whose table of attributes is empty. Answers bits of NativeLoss.
    // (NativeDocument.cpp)
    uint32_t ReadObject(const NativeDocument& document);

    int NextToken(); // a TokenKind or a NativeKeyword
    int ReadToken(); // the same where one has to come

    int32_t ReadInt();
    uint32_t ReadUnsigned() { return static_cast<uint32_t>(ReadInt()); }
    float ReadFloat();
    Point2D ReadPoint2();
    Vector3 ReadPoint3();
    Vector3 ReadVector3();
    Matrix4 ReadMatrix4();
    bool FindNote(std::string_view note); // among the comments before the next token; its numbers are then next
    std::optional<Matrix4> ReadDrawnAt();
    IntRect ReadRect();
    void SkipTokens(int count);
    std::string ReadString(); // a name, cut to kLongestNativeName
    // Any other word leaves the value as it is.
    int32_t ReadShader(int32_t model) { return ReadWord(kShaderWords, model); }
    int32_t ReadLightKind(int32_t kind) { return ReadWord(kLightKindWords, kind); }
    void ReadColor(ColorValue& color);
    // Answers the places of its neighbours among the patches of the record, by their edges.
    std::array<int32_t, kPatchEdgeCount> ReadPatch(BezierPatch& patch);

    // Art up to the word that ends it; null when there is none.
    std::unique_ptr<ArtList> ReadArtList(PaintAttributeTable& attributes);
    std::unique_ptr<Art> ReadArtwork(PaintAttributeTable& attributes); // its first object

    int32_t version = 0; // until the file has said its own
    uint32_t losses = 0; // of NativeLoss

private:
    int ReadNameInParentheses();
    int32_t ReadWord(std::span<const NativeKeyword> words, int32_t otherwise);

    const std::unique_ptr<std::istream> ownStream;
};
