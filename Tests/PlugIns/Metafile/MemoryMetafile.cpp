/*
 * Keeps 3DMF streams in strings, so that tests read and write them without touching a disk. The
 * stream procs get a Memory as their user pointer and hand the same pointer back as the stream's
 * handle; reading, writing, telling and seeking share its one position. VisitMetafile opens such a
 * stream and passes on its objects one by one, and ReadMetafile collects them from there.
 * WrittenMetafile goes the other way, from objects to bytes, and Transcoded joins the two. When a
 * Memory is destroyed, its opens and closes must balance, or the running test fails.
 */
#include "Tests/PlugIns/Metafile/MemoryMetafile.h"

#include "PlugIns/Metafile/Library/Types/MetafileTypeTable.h"
#include "Tests/PlugIns/Common/Mutations.h"

#include <gtest/gtest.h>

namespace {

struct Memory {
    ~Memory() { EXPECT_EQ(timesOpen, 0); }

    std::string bytes;
    // `room` is the furthest end a write may have, which lets a test make writing fail at a chosen
    // byte. By default nothing is refused.
    std::size_t room = SIZE_MAX, position = 0;
    int timesOpen = 0;
};

Memory& At(void* handle)
{
    return *static_cast<Memory*>(handle);
}

constexpr MetafileStreamProcs kProcs = {
    .Open =
        [](MetafileEncoding, void* user, void** handle) {
            // The assignment comes first, as At() then takes the new handle. Opening rewinds, but
            // it keeps the bytes that are there.
            At(*handle = user).position = 0;
            ++At(user).timesOpen;
            return 0;
        },
    .Read = [](void* handle, uint32_t length, void* buffer) -> int32_t {
        Memory& memory = At(handle);
        // A read is all or nothing: one that would pass the end copies no byte and leaves the
        // position alone. With 10 bytes and the position at 8, a length of 2 succeeds and 3 fails.
        if (memory.position + length > memory.bytes.size())
            return kMetafileStreamFailed;
        memory.position += memory.bytes.copy(static_cast<char*>(buffer), length, memory.position);
        return 0;
    },
    .Write = [](void* handle, uint32_t length, const void* buffer) -> int32_t {
        Memory& memory = At(handle);
        if (memory.position + length > memory.room)
            return kMetafileStreamFailed;
        // Overwrites what lies at the position and grows the string by what goes past its end: 4
        // bytes written at 4 into 6 replace the last two and leave 8. The position must not be
        // beyond the end, where std::string::replace throws.
        memory.bytes.replace(memory.position, length, static_cast<const char*>(buffer), length);
        memory.position += length;
        return 0;
    },
    .Tell = [](void* handle, MetafileUns64* position) { return *position = MetafileUns64::Of(At(handle).position), 0; },
    .Seek = [](void* handle, uint32_t, uint32_t low) { return At(handle).position = low, 0; },
    .Close = [](void* handle) { return --At(handle).timesOpen, 0; },
};

} // namespace

// An error of opening skips the loop, yet the handle still goes through MetafileClose. The visitor
// may move the object's contents away, since the next read fills the same variable again.
int32_t VisitMetafile(const std::string& content, const std::function<bool(MetafileObject& object)>& visit)
{
    Memory memory{content};
    MetafileHandle file;
    int32_t error = MetafileOpenRead(&memory, kProcs, file);
    for (MetafileObject object; !error;) {
        // The end of the file also arrives as an error, so it ends the loop before the visitor
        // sees an object. A visitor that answers false leaves `error` at 0.
        if ((error = MetafileReadNext(file.get(), object)) || !visit(object))
            break;
    }
    const int32_t closing = MetafileClose(std::move(file));
    // Reaching the end is success, so then the answer of closing counts. Any other error wins over
    // that of closing.
    return error && error != kMetafileEndOfFile ? error : closing;
}

ReadMetafile::ReadMetafile(const std::string& content, std::size_t mostObjects)
{
    error = VisitMetafile(content, [&](MetafileObject& object) {
        // The object is stored before the limit is tested, so a limit of 2 stops after the second
        // object, and a limit of 0 still yields one.
        objects.push_back(std::move(object));
        return objects.size() < mostObjects;
    });
}

std::string ReadMetafile::Types() const
{
    std::string names;
    for (const MetafileObject& object : objects) {
        const MetafileTypeEntry* const entry = MetafileFindTypeByCode(object.type);
        // The blank goes in front of all names but the first, so none trails. A type missing from
        // the table gives "?", and an entry with an empty name stands for the end of a container:
        // a container with a box in it reads "Container Box )".
        names.append(names.empty() ? "" : " ").append(!entry ? "?" : entry->name.empty() ? ")" : entry->name);
    }
    return names;
}

MetafileObjects ReadMetafile::All(MetafileType type) const
{
    MetafileObjects found;
    std::ranges::copy_if(objects, std::back_inserter(found), [&](const auto& each) { return each.type == type; });
    return found;
}

// Goes on after an error, so the remaining objects are still offered to the writer and the handle
// is closed in any case. `content` then holds whatever reached the memory.
WrittenMetafile::WrittenMetafile(MetafileEncoding encoding, const MetafileObjects& objects, std::size_t room)
{
    // Keeps the first answer that is not 0; later ones cannot replace it.
    const auto note = [&](int32_t answer) { error = error ? error : answer; };
    Memory memory{"", room};
    MetafileHandle file;
    note(MetafileOpenWrite(encoding, &memory, kProcs, file));
    for (const MetafileObject& object : objects)
        note(MetafileWriteObject(file.get(), object));
    note(MetafileClose(std::move(file)));
    content = std::move(memory.bytes);
}

std::string Transcoded(const std::string& content, MetafileEncoding encoding)
{
    const ReadMetafile read(content);
    // Does not end the test: the objects read before the error are still written, and their names
    // in the message show how far reading came.
    EXPECT_EQ(read.error, 0) << read.Types();
    return WrittenMetafile(encoding, read.objects).content;
}

// The table at the end ties numbers to labels: `Reference ( 7 )` means the entry `7 first>`, hence
// the container labelled `first:`. The attribute set lists count 6, 300 and 70000 elements, of
// which the last two exceed what one and two bytes can hold. `Type` names the number -5, which the
// next object uses as its type, with nested brackets as its data.
const std::string kEveryMetafileType = R"(3DMetafile ( 1 0 Stream | Database toc> )
BeginGroup ( DisplayGroup ( ) DisplayGroupState ( Inline | DoNotPick ) )
first: Container ( Box ( 1 2 3 4 5 6 7 8 9 10 11 12 )
  Container ( FaceAttributeSetList ( 6 Exclude 2 1 5 ) inner: AttributeSet ( ) ) Caps ( Bottom | Top ) )
Reference ( 7 ) EndGroup ( )
GeometryAttributeSetList ( 300 Include 1 299 ) VertexAttributeSetList ( 70000 Include 1 69999 )
CameraPlacement ( 1 2 3 4 5 6 7 8 9 ) CameraRange ( 0.1 1e+10 ) CameraViewPort ( -1 1 2 2 )
BottomCapAttributeSet ( ) FaceCapAttributeSet ( ) TopCapAttributeSet ( ) LightData ( True 0.5 1 1 1 )
MeshCorners ( 2  0 1 5  1 2 6 7 ) MeshEdges ( 2  0 1  1 2 ) NURBCurve2D ( 2 2  0 0 1  1 1 1  0 0 1 1 )
ShaderData ( Wrap Clamp ) ShaderTransform ( 1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 )
ShaderUVTransform ( 1 2 3 4 5 6 7 8 9 ) TrimCurves ( ) ImageClearColor ( 1 1 1 ) ImageDimensions ( 640 480 )
ImageMask ( 8 3 1 0xA5FF00 ) AmbientCoefficient ( 0.1234567 ) DiffuseColor ( 1 0 0 ) HighlightState ( False )
Normal ( 0 0 -1 ) ShadingUV ( 0 1 ) SpecularColor ( 1 1 0 ) SpecularControl ( 20 ) SurfaceTangent ( 1 0 0 0 1 0 )
SurfaceUV ( 1 0 ) TransparencyColor ( 1 1 1 ) InteractiveRenderer ( ) GenericRenderer ( ) WireFrame ( ) ZBuffer ( )
OrthographicCamera ( 1 2 3 4 ) ViewAngleAspectCamera ( 1 2 ) ViewPlaneCamera ( 1 2 3 4 5 )
Cone ( 1 2 3 4 5 6 7 8 9 10 11 12 ) Cylinder ( 1 2 3 4 5 6 7 8 9 10 11 12 ) Box ( )
Disk ( 1 2 3 4 5 6 7 8 9 ) Ellipse ( 1 2 3 4 5 6 7 8 9 ) Ellipsoid ( 1 2 3 4 5 6 7 8 9 10 11 12 )
GeneralPolygon ( 2  3 0 0 0 9 0 0 0 9 0  4 1 1 0 2 1 0 2 2 0 1 2 0 ) Line ( 1 2 3 4 5 6 )
Marker ( 1 2 3  8 5 1 -4 -2 0x0102030405 ) Mesh ( 3 0 0 0 1 0 0 0 1 0  1 1  3 0 1 2  4 2 1 0 1 )
NURBCurve ( 3 2  0 0 0 1  1 1 1 1  0 0 0.5 1 1 )
NURBPatch ( 2 3 2 3  0 0 0 1  1 0 0 1  0 1 0 1  1 1 0 1  0 2 0 1  1 2 0 1  0 0 1 1  0 0 0 1 1 1 )
Point ( 1 2 3 ) Polygon ( 3 0 0 0 1 0 0 0 1 0 ) PolyLine ( 3 0 0 0 1 0 0 0 1 0 )
Torus ( 1 2 3 4 5 6 7 8 9 10 11 12 0.5 ) Triangle ( 1 2 3 4 5 6 7 8 9 )
TriGrid ( 2 3  0 0 0 1 0 0 2 0 0  0 1 0 1 1 0 2 1 0 )
Group ( ) DisplayGroup ( ) DisplayGroupState ( None ) IOProxyDisplayGroup ( ) OrderedDisplayGroup ( ) InfoGroup ( )
LightGroup ( ) AmbientLight ( ) DirectionalLight ( 0 0 1 True ) PointLight ( 1 2 3 4 5 6 False )
SpotLight ( 1 2 3 4 5 6 True 1 2 3 4 5 Cosine ) LambertIllumination ( ) PhongIllumination ( ) TextureShader ( )
BackfacingStyle ( Flipped ) FillStyle ( Empty ) HighlightStyle ( ) InterpolationStyle ( Pixel )
OrientationStyle ( Clockwise ) PickIDStyle ( 4294967295 ) PickPartsStyle ( Face | Vertex ) ReceiveShadowsStyle ( True )
SubdivisionStyle ( Constant 4 5 ) SubdivisionStyle ( WorldSpace 0.25 )
Matrix ( 1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 ) Quaternion ( 1 0 0 0 ) Rotate ( Z 3.141593 )
RotateAboutAxis ( 1 2 3 4 5 6 7 ) RotateAboutPoint ( Y 1 2 3 4 ) Scale ( 1 2 3 ) Translate ( -1e-20 2 3 )
MacintoshPath ( "a:b" ) UnixPath ( "/a/b" ) CString ( "(\"#\n\\" ) Unicode ( 2 0x0041 ) Unicode ( 0 )
PixmapTexture ( 1 2 9 32 RGB32 BigEndian LittleEndian 0x000102030405060708090A0B0C0D0E0F 0x1011 )
ViewHints ( ) UnknownBinary ( -7 1 LittleEndian 0xEE )
Type ( -5 "Ours" ) -5 ( a(b)c )
toc: TableOfContents ( next> 9 -6 1 16 2  7 first> Box  8 inner> AttributeSet )
)";

void ReadMutatedMetafiles(const std::vector<std::string>& samples, int count,
                          const std::function<int32_t(const std::string& content)>& read)
{
    constexpr std::string_view kMarks = "()\"#:>| -.e0123456789";
    count = MutationCount(count);
    // The default seed makes each run draw the same numbers, so a failure can be repeated.
    std::mt19937 random;
    int results = 0;
    for (int index = 0; index < count; ++index) {
        std::string content = samples[index % samples.size()];
        // About half of the tries use Mutated, the others put one character of the text syntax in
        // a random place. The samples take turns; there must be at least one, and none may be
        // empty, as both sizes are divisors here.
        if (random() % 2)
            content = Mutated(std::move(content), random);
        else
            content[random() % content.size()] = kMarks[random() % kMarks.size()];
        results += read(content) == 0;
    }
    // More than a tenth of the files must be readable and more than a tenth must not, or the
    // mutations test too little: of 1000, from 101 to 899 may succeed. A count of 1 cannot meet
    // both bounds.
    EXPECT_GT(results, count / 10);
    EXPECT_LT(results, count - count / 10);
}
