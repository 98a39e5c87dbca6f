/*
 * Turns the text of a document into tokens, and tokens into numbers, names, colours, patches and
 * art. NextToken skips comments and classifies what follows; ReadToken adds a note of a cut-off
 * input where something had to come, and the field readers rest on it. Fields have no names that
 * are checked, so the calls must follow the order in which OStrm3D writes.
 */
#include "App/IO/Native/NativeReader.h"

#include "App/IO/Import/LineamIO.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/Scene/Mesh/BezierPatch.h"

// The scanner takes any line end, and is faster where the stream leaves them alone.
NativeReader::NativeReader(const FileSpec& file) : NativeReader(OpenFileStream(file, kBinaryStream))
{
}

// The Scanner base is initialized before ownStream, so the pointer is still whole when it is
// dereferenced.
NativeReader::NativeReader(std::unique_ptr<std::istream> stream) : Scanner(*stream), ownStream(std::move(stream))
{
}

// --- Tokens

int NativeReader::NextToken()
{
    // SkipWhiteSpace leaves the byte it answers in the input, which is why a bracket is taken
    // separately below.
    int byte = SkipWhiteSpace();
    for (; byte == '#' || byte == '%'; byte = SkipWhiteSpace())
        SkipLine();
    if (byte == kEndOfInput)
        return kTokenEnd;
    if (byte == '(')
        return ReadNameInParentheses();
    if (const int bracket = BracketKind(byte)) {
        input.Get();
        return bracket;
    }
    TakeWord();
    return ClassifyWord(NativeKeywords);
}

int NativeReader::ReadNameInParentheses()
{
    SetToken("");
    if (!TakeParentheses([this](int byte) { AppendToToken(static_cast<char>(byte)); }))
        input.NoteCutShort();
    return kTokenString;
}

// At the end of the input the token is emptied, so that no earlier number is read twice. A name
// that touches the end may be a torn keyword, such as "artw" for "artwork".
int NativeReader::ReadToken()
{
    const int token = NextToken();
    if (token == kTokenEnd) {
        input.NoteCutShort();
        SetToken("");
    } else if (token == kTokenName && input.Peek() == kEndOfInput) // the beginning of a keyword
        input.NoteCutShort();
    return token;
}

void NativeReader::SkipTokens(int count)
{
    for (int i = 0; i < count; ++i)
        ReadToken();
}

// --- Fields

int32_t NativeReader::ReadInt()
{
    ReadToken();
    return TokenToInt();
}

float NativeReader::ReadFloat()
{
    ReadToken();
    return TokenToFloat();
}

Point2D NativeReader::ReadPoint2()
{
    // Braces evaluate their elements from left to right, which arguments in parentheses would not
    // promise. ReadPoint3 and ReadRect rely on it too.
    return {ReadFloat(), ReadFloat()};
}

Vector3 NativeReader::ReadPoint3()
{
    return {ReadFloat(), ReadFloat(), ReadFloat()};
}

Vector3 NativeReader::ReadVector3()
{
    return ReadPoint3();
}

Matrix4 NativeReader::ReadMatrix4()
{
    Matrix4 matrix;
    for (float& element : matrix.m)
        element = ReadFloat();
    return matrix;
}

// Comments that do not match are used up, so notes have to be sought in the order they were
// written. The search ends at the first thing that is not a # comment, and leaves it for
// NextToken.
bool NativeReader::FindNote(std::string_view note)
{
    for (std::string comment; SkipWhiteSpace() == '#'; SkipLine()) {
        comment.clear();
        input.TakeWhile([](int byte) { return byte != ':' && !IsLineEnd(byte); }, [&](char byte) { comment += byte; });
        if (comment != note)
            continue;
        input.Get(); // the colon
        return true;
    }
    return false;
}

std::optional<Matrix4> NativeReader::ReadDrawnAt()
{
    if (!FindNote(kDrawnAtNote))
        return std::nullopt;
    // Nine numbers fill three columns of three rows, the sixth going to m[6]. The other elements
    // stay as the constructor set them.
    Matrix4 matrix;
    for (const int row : {0, 4, 8})
        for (const int column : {0, 1, 2})
            matrix.m[row + column] = ReadFloat();
    return matrix;
}

IntRect NativeReader::ReadRect()
{
    constexpr int32_t kFarthest = 1 << 20; // points: beyond any paper, and at any zoom far from overflowing
    const auto readSide = [&] { return std::clamp(ReadInt(), -kFarthest, kFarthest); };
    return {readSide(), readSide(), readSide(), readSide()};
}

std::string NativeReader::ReadString()
{
    ReadToken();
    return std::string(Token().substr(0, kLongestNativeName));
}

// Answers the place in the list: "infinite" is 1 among the light kinds. An unknown word is used up
// all the same.
int32_t NativeReader::ReadWord(std::span<const NativeKeyword> words, int32_t otherwise)
{
    const auto found = std::ranges::find(words, ReadToken());
    return found != words.end() ? static_cast<int32_t>(found - words.begin()) : otherwise;
}

void NativeReader::ReadColor(ColorValue& color)
{
    const int32_t kind = ReadInt();
    // An unknown kind becomes kColorNone, but its four inks are still read to keep in step with
    // the file.
    color.kind = kind >= kColorProcess && kind <= kColorNone ? kind : kColorNone;
    for (float* const ink : {&color.c, &color.m, &color.y, &color.k})
        *ink = ReadFloat();
    if (kind != kColorCustom)
        return;
    color.tint = ReadFloat();
    const std::string name = ReadString();
    color.SetName(name == "@NULL" ? nullptr : name.c_str());
}

std::array<int32_t, kPatchEdgeCount> NativeReader::ReadPatch(BezierPatch& patch)
{
    patch.id = ReadInt();
    // The coefficients belong to other control points than those read below, so their flag is not
    // taken over.
    patch.flags |= ReadUnsigned() & ~kPatchCoeffsValid;
    std::array<int32_t, kPatchEdgeCount> neighbours;
    for (const PatchEdge edge : kNativeEdgeOrder)
        neighbours[edge] = ReadInt();
    patch.paramOrigin = ReadPoint2();
    for (int row = BezierPatch::kOrder - 1; row >= 0; --row)
        for (int column = 0; column < BezierPatch::kOrder; ++column)
            patch.ControlPoint(row, column) = ReadPoint3();
    return neighbours;
}

// --- Art

std::unique_ptr<ArtList> NativeReader::ReadArtList(PaintAttributeTable& attributes)
{
    std::unique_ptr<ArtList> list;
    LineamIO reader;
    reader.Import(attributes, list, input.Stream(), kImportInDocument);
    // LineamIO reads from the same stream and tells by the end word whether the art was complete.
    if (!reader.MetEndWord())
        input.NoteCutShort();
    return list && !list->IsEmpty() ? std::move(list) : nullptr;
}

std::unique_ptr<Art> NativeReader::ReadArtwork(PaintAttributeTable& attributes)
{
    // The first object leaves the list and belongs to the caller; the others go with the list.
    const std::unique_ptr<ArtList> list = ReadArtList(attributes);
    return std::unique_ptr<Art>(list ? list->PopFront() : nullptr);
}
