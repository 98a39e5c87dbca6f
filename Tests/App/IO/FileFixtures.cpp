/*
 * Supplies the export and import tests with global surroundings, small drawings and documents that
 * are written to and read from strings, and a stream that runs full. FileSurroundings has to exist
 * first, because text needs programFonts and alerts go to userInterface, both globals that it sets
 * and withdraws. Drawing2D and Document3D wrap the real writers and readers; where they use
 * MustSucceed, an unexpected failure becomes an exception that ends the test.
 */
#include "Tests/App/IO/FileFixtures.h"

#include "App/Art/Text/TextToOutlines.h"
#include "App/IO/Export/WriteArtwork.h"
#include "App/IO/Import/LineamIO.h"
#include "App/IO/Import/ReadingWarnings.h"
#include "App/IO/Native/NativeReader.h"
#include "App/IO/Native/OStrm3D.h"
#include "Resources/StringIds.h"

#include <sstream>

// A failure that the test did not ask for ends it.
template<class Work>
static void MustSucceed(Work work)
{
    // Run gives back the failure's code, zero if there was none.
    if (FailureTrap::Run(work))
        throw std::runtime_error("a failure was raised");
}

FileSurroundings::FileSurroundings()
{
    userInterface = this;
    for (const char* font : {"Courier", "Kestrel", "#44", "1942", "end"})
        library.Add(font);
    // The number marks Mincho as Japanese, so that NewTextArt joins pairs of bytes for it. All
    // fonts must be in the library before Build makes the list.
    library.SetNumber(library.Add("Mincho"), "writingscript", 1);
    fonts.reset(FontList::Build());
    programFonts = fonts.get();
    ClearReadingWarnings();
}

FileSurroundings::~FileSurroundings()
{
    // The body runs before the members are destroyed, so no global points at the font list once it
    // is gone.
    programFonts = nullptr;
    userInterface = &nobody;
}

std::string FileSurroundings::LoadUIString(int group, int index)
{
    // The entries are read in threes: index 1 is a font's name and index 2 its size. Other groups
    // mostly answer with the index itself, so a test can tell which string was asked for.
    if (group == kStringsFonts)
        return index % 3 == 1 ? "Kestrel" : index % 3 == 2 ? "12" : "0";
    if (group == kStringsText)
        return index == kFontTextMissing ? "no %s" : index == kFontTextSubstitute ? "but %s" : std::to_string(index);
    return group == kStringsObjectNames ? "kind" + std::to_string(index) : "";
}

// --- Artwork

Drawing2D::Drawing2D()
{
    // Attribute 0 is the default paint, which the tests use by its bare index.
    attributes.AppendNew(new PaintAttribute);
    attributes.dictionary = new CCDict;
}

std::string Drawing2D::Write(WriteMode mode, PreviewKind preview)
{
    std::ostringstream stream;
    PsOutput output;
    output.SetMode(mode);
    output.previewKind = preview;
    output.printRect = {0, 0, 200, 200};
    output.resolutionX = output.resolutionY = 72;
    MustSucceed([&] { WriteArtworkFile(stream, output, *art, attributes); });
    return stream.str();
}

// There is no MustSucceed here: a failure such as cancelling passes through to the FailureTrap of
// the test that provokes it. The attachment ties the output to the stream only until the function
// returns.
std::string Drawing2D::WriteBody(WriteMode mode)
{
    std::ostringstream stream;
    PsOutput output;
    output.SetMode(mode);
    const PsOutput::Attachment attachment(output, stream);
    art->WriteLM(output, &attributes);
    return stream.str();
}

uint32_t Drawing2D::Read(const std::string& text, uint32_t options)
{
    std::istringstream stream(text);
    return LineamIO().Import(attributes, art, stream, options);
}

// The drawing owns the object from here on, so the reference is good only until the art is deleted
// or read anew.
Art& Drawing2D::Add(Art* object, int32_t attrIndex)
{
    object->SetAttrIndex(&attributes, attrIndex, false);
    art->AppendNew(object);
    return *object;
}

ColorValue CustomColor(const char* name, float c, float m, float y, float k, float tint)
{
    ColorValue color = ColorValue::Process(c, m, y, k);
    color.kind = kColorCustom;
    color.tint = tint;
    color.SetName(name);
    return color;
}

Art* NewTextArt(const std::string& bytes, const char* font, int16_t size, bool horizontal)
{
    ArtText* const text = new ArtText;
    programFonts->FindByName(font, text->textFont, kNamesOfFont);
    text->textFont.SetSize(size);
    text->buffer.SetHorizontal(horizontal);
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        const uint8_t byte = bytes[i];
        // In a Japanese font 0x82 and 0xA0 become the one character 0x82A0, while in Courier 0xE9
        // stands by itself. A lead byte at the very end is paired with the string's closing zero.
        const bool isLead = byte >= 0x80 && text->textFont.IsJapanese();
        text->buffer.InsertChar(isLead ? byte << 8 | static_cast<uint8_t>(bytes[++i]) : byte);
    }
    const std::unique_ptr<ArtList> outlines(TextToOutlines(text->textFont, PaintAttribute(), text->buffer));
    text->MoveAllFrom(*outlines);
    return text;
}

// --- Documents

std::string Document3D::Write(int32_t version)
{
    auto owned = std::make_unique<std::ostringstream>();
    // The stream is about to be moved into OStrm3D, so a reference is kept for reading the text.
    // It holds as long as that object lives.
    const std::ostringstream& text = *owned;
    OStrm3D stream(std::move(owned), version);
    MustSucceed([&] { WriteNativeDocument(stream, Parts()); });
    return text.str();
}

uint32_t Document3D::Read(const std::string& text)
{
    NativeReader reader(std::make_unique<std::istringstream>(text));
    uint32_t losses = 0;
    MustSucceed([&] { losses = reader.ReadObject(Parts()); });
    return losses;
}

// --- Streams

namespace {

// Acts like a disk with limited room and discards what it takes. With room for 10, a write of 8
// fits, but of the next 4 only 2 are taken; the short count makes the ostream set its bad bit.
class FillingBuffer : public std::streambuf {
public:
    explicit FillingBuffer(std::size_t room) : room(room) {}

private:
    int_type overflow(int_type) override { return xsputn(nullptr, 1) ? 0 : traits_type::eof(); }
    std::streamsize xsputn(const char*, std::streamsize count) override
    {
        const std::size_t taken = std::min<std::size_t>(count, room);
        room -= taken;
        position += taken;
        return taken;
    }
    // Answers tellp, which asks for an offset of zero from the current place; other offsets are
    // ignored. Going back through seekpos does not free any room.
    pos_type seekoff(off_type, std::ios_base::seekdir, std::ios_base::openmode) override { return position; }
    pos_type seekpos(pos_type place, std::ios_base::openmode) override { return position = place; }

    std::size_t room;
    off_type position = 0;
};

} // namespace

FillingStream::FillingStream(std::size_t room) : std::ostream(nullptr), buffer(std::make_unique<FillingBuffer>(room))
{
    // The base class is built before the buffer exists and so starts with none, which sets the bad
    // bit. Setting the buffer here also clears that state.
    rdbuf(buffer.get());
}
