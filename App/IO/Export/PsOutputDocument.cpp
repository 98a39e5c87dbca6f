/*
 * Writes what stands before and after the artwork: header comments, prolog, setup and defaults in
 * BeginDocument, the trailer in EndDocument. FormatLevel supplies the level's texts, and
 * fontNames, gathered before the header, feeds the font comments there and the includes and
 * encodings of the setup. The two ends mirror each other (layer, saved state, started procsets,
 * document comment), so the mode must stay the same from one to the other.
 */
#include "App/Art/Paint/CCDict.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Text/ArtText.h"
#include "App/Art/Text/FontList.h"
#include "App/Geometry/Saturate.h"
#include "App/IO/Export/CustomColorComment.h"
#include "App/IO/Export/FormatLevel.h"
#include "App/IO/Export/PsOutput.h"
#include "Platform/Kernel/Modules/Resources.h"

#include <algorithm>
#include <cmath>

void PsOutput::BeginDocument(const ArtList* art, const PaintAttributeTable* attributes, const Point2D& minCorner,
                             const Point2D& maxCorner)
{
    // A print job is embedded as a document: the scale comes first, and %%EndDocument later closes
    // what is opened here. Fonts aren't collected for it. At 300 dots per inch the scale is 300 /
    // 72, about 4.17 dots to the point.
    if (mode == kWritePrint) {
        WriteResolutionScale();
        WriteLine("%%BeginDocument: Zentu Vertiscape");
    } else if (art)
        CollectTextFonts(*art);
    WriteHeader(art, attributes, {minCorner + origin, maxCorner + origin});
    WriteProlog();
    WriteSetup();
    WriteDefaults();
    Text().Flush();
}

void PsOutput::EndDocument()
{
    const FormatLevel& level = FormatLevel::Of(mode);
    if (level.hasLayers)
        WriteLine("LB\n%LM5_EndLayer--");
    WriteLine("%%PageTrailer");
    // The restore goes back to the save at the end of WriteSetup, made after the procsets were
    // initialized, so the termination below still finds them started.
    if (mode == kWritePrint)
        WriteLine("_LM3_savepage restore\ngsave annotatepage grestore");
    else
        WriteLine("gsave annotatepage grestore showpage");
    WriteLine("%%Trailer");
    Text() << level.termination;
    WriteLine(mode == kWritePrint ? "%%EndDocument" : "%%EOF");
    Text().Flush();
}

void PsOutput::CollectTextFonts(const ArtList& art)
{
    const auto collect = [this](Art& text) {
        std::string name = FontNameOf(static_cast<ArtText&>(text).textFont);
        if (std::ranges::find(fontNames, name) == fontNames.end())
            fontNames.push_back(std::move(name));
        return 0;
    };
    for (Art* object : art)
        object->ForEachOfType(collect, kTypeArtText);
}

void PsOutput::WriteResolutionScale()
{
    (Text() << resolutionX << " 72 div " << resolutionY << " 72 div scale").EndLine();
}

// --- The header

void PsOutput::WriteHeader(const ArtList* art, const PaintAttributeTable* attributes, const Rect2D& box)
{
    const FormatLevel& level = FormatLevel::Of(mode);
    // A print job is neither marked as EPSF nor said to have a preview, whatever previewKind
    // holds.
    const PreviewKind preview = mode == kWritePrint ? kPlainFile : previewKind;
    TextOutput text = Text();
    WriteLine(preview == kPlainFile ? "%!PS-Zentu-3.0" : "%!PS-Zentu-3.0 EPSF-3.0");
    WriteLine("%%Creator: Zentu Vertiscape 3.0");
    WriteLine("%%Title:   Zentu Vertiscape Rendering");
    WriteIntegerBox("%%BoundingBox: ", box);
    if (level.hasLayers)
        (text << "%%HiResBoundingBox: " << box.x0 << ' ' << box.y0 << ' ' << box.x1 << ' ' << box.y1).EndLine();
    WriteLine("%%DocumentProcessColors: Cyan Magenta Yellow Black");
    text << level.suppliedProcsets;
    if (level.hasLayers)
        WriteLine("%LM5_FileFormat 3.0");
    const char* comment = "%%DocumentFonts: ";
    for (const std::string& font : fontNames)
        (text << std::exchange(comment, "%%+ ") << font).EndLine();
    WriteLine("%LM3_ColorUsage: Color");
    if (art && attributes)
        WriteCustomColors(*art, *attributes);
    WriteIntegerBox("%%TemplateBox: ", box);
    text << "%LM3_TileBox: " << printRect.left << ' ' << printRect.bottom << ' ' << printRect.right << ' ';
    (text << printRect.top).EndLine();
    WriteLine(HasTiffPreview(preview) ? "%LM3_DocumentPreview: PC_TIFF" : "%LM3_DocumentPreview: None");
    WriteLine("%%EndComments");
}

void PsOutput::WriteIntegerBox(const char* comment, const Rect2D& box)
{
    // Boxes are rounded outwards to cover the art, but a tiny excess is forgiven: an upper edge of
    // 10.0004 stays 10 while 10.3 becomes 11, and a lower edge of 9.9996 becomes 10 while 9.7
    // becomes 9.
    constexpr double kRounding = 0.001; // of the numbers, which nobody sees
    const auto below = [](double value) { return SaturatingInt(std::floor(value + kRounding)); };
    const auto above = [](double value) { return SaturatingInt(std::ceil(value - kRounding)); };
    TextOutput text = Text();
    text << comment << below(box.x0) << ' ' << below(box.y0) << ' ';
    (text << above(box.x1) << ' ' << above(box.y1)).EndLine();
}

// Which entries of the dictionary the art is painted with.
static std::vector<bool> FindUsedColors(const ArtList& art, const PaintAttributeTable& attributes)
{
    const CCDict& dictionary = *attributes.dictionary;
    // Several attributes may share an entry, so a flag per entry keeps each to one declaration.
    // Colours that Find answers with a negative number are passed over.
    std::vector<bool> isUsed(dictionary.entries.Count());
    IntList indexes;
    art.CollectAttrIndexes(indexes, false);
    for (const int32_t index : indexes) {
        const PaintAttribute& paint = attributes[index];
        for (const ColorValue* color : {&paint.fillColor, &paint.strokeColor, &paint.shadeColor})
            if (const int32_t entry = dictionary.Find(*color); entry >= 0)
                isUsed[entry] = true;
    }
    return isUsed;
}

void PsOutput::WriteCustomColors(const ArtList& art, const PaintAttributeTable& attributes)
{
    if (!attributes.dictionary || attributes.dictionary->entries.IsEmpty())
        return;
    const std::vector<bool> isUsed = FindUsedColors(art, attributes);
    bool isFirst = true;
    // The entry is counted up for unused colours too, or the flags would no longer match.
    for (int32_t entry = 0; const ColorValue* color : attributes.dictionary->entries)
        if (isUsed[entry++])
            DeclareCustomColor(Text(), *color, std::exchange(isFirst, false));
}

// --- Prolog and setup

void PsOutput::WriteProlog()
{
    const FormatLevel& level = FormatLevel::Of(mode);
    WriteLine("%%BeginProlog");
    // Only a plain file of a level with includedProcsets merely names its procsets. EPS files, and
    // every mode that counts as kLevelLM6, take the prolog resource.
    if (previewKind == kPlainFile && !level.includedProcsets.empty())
        Text() << level.includedProcsets;
    else
        WritePrologResource(level.prologResource);
    if (mode == kWritePrint) {
        WriteLine("/copypage{}def");
        // neg applies to the 0 before it, so the height is the vertical offset: with 792, y = 0
        // goes to 792 and y = 792 to 0.
        const int32_t height = SaturatingInt(static_cast<double>(printRect.bottom) - printRect.top);
        (Text() << "[1 0 0 -1 0 neg " << height << "] concat").EndLine();
    }
    WriteLine("%%EndProlog");
}

void PsOutput::WritePrologResource(int id)
{
    // The bytes belong to the library, which is freed on return, so they must be written before
    // that. Without the library or the resource nothing is written.
    const std::unique_ptr<ModuleRecord, bool (*)(ModuleHandle)> library(LoadLibraryA("ZVRes.dll"), FreeLibrary);
    const ResourceHandle resource = library ? FindResourceA(library.get(), id, "TEXT") : nullptr;
    if (!resource)
        return;
    const auto* const bytes = static_cast<const char*>(LockResource(LoadResource(library.get(), resource)));
    (Text() << std::string_view(bytes, SizeofResource(library.get(), resource))).Check();
}

void PsOutput::WriteSetup()
{
    WriteLine("%%BeginSetup");
    for (const std::string& font : fontNames)
        (Text() << "%%IncludeFont: " << font).EndLine();
    Text() << FormatLevel::Of(mode).initialization;
    WriteEncodings();
    if (mode == kWritePrint)
        WriteLine("/_LM3_savepage save def");
    WriteLine("%%EndSetup");
}

static bool IsTrueType(const std::string& name)
{
    TextFont font;
    // Without a font list, or for a font it doesn't find, the answer is no, and WriteEncodings
    // writes ZentuType.
    return programFonts && programFonts->FindByName(name.c_str(), font, kNamesOfFont) && font.GetTechnology() != 0;
}

void PsOutput::WriteEncodings()
{
    if (fontNames.empty())
        return;
    (Text() << "[\n" << kReencodingVector << "TE").EndLine();
    // The vector is given once, then each font gets a second name with an underscore: Courier is
    // paired with _Courier.
    for (const std::string& font : fontNames) {
        (Text() << "%LM3_BeginEncoding: _" << font << ' ' << font).EndLine();
        (Text() << "[/_" << font << '/' << font << " 0 0 1 TZ").EndLine();
        (Text() << "%LM3_EndEncoding " << (IsTrueType(font) ? "TrueType" : "ZentuType")).EndLine();
    }
}

void PsOutput::WriteDefaults()
{
    if (FormatLevel::Of(mode).hasLayers)
        WriteLine("%LM5_BeginLayer\n1 1 1 1 0 0 0 79 128 255 Lb\n(Layer 1) Ln");
    // These go straight to the file, so paintState doesn't know of them. A writer used for a
    // second document therefore needs ResetPaintState before its first style.
    WriteLine("0 A\n0 O\n0 R\n1 i 1 J 1 j 1 w 4 M []0 d\n0 G\n1 g");
    if (mode != kWritePrint)
        WriteLine("%LM3_Note:\n0 D");
}
