/*
 * Writes art as a complete document through PsOutput, either to a given stream or into a block of
 * memory. WriteArtworkFile takes the bounds of what is shown, writes the document between its
 * beginning and its end, and sets it between the DOS header and the preview if a TIFF preview is
 * wanted. WriteArtListAsEps gets there by way of WriteToMemory, which turns failures into a code.
 */
#include "App/IO/Export/WriteArtwork.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Groups/ShownBounds.h"
#include "App/Art/UserInterface.h"
#include "App/IO/Export/EpsPreview.h"
#include "App/IO/Streams/FileSpec.h"
#include "App/System/Failure.h"

void WriteArtworkFile(std::ostream& stream, PsOutput& output, ArtList& art, PaintAttributeTable& attributes)
{
    const Rect2D bounds = ShownBoundsOf(art, attributes);
    const bool hasPreview = HasTiffPreview(output.previewKind);
    // The header has to be in the stream before any PostScript, since the preview later counts the
    // PostScript from behind it.
    if (hasPreview)
        BeginDosEpsFile(stream);
    const PsOutput::Attachment attachment(output, stream);
    output.BeginDocument(&art, &attributes, bounds.MinCorner(), bounds.MaxCorner());
    output.ResetPaintState();
    art.WriteLM(output, &attributes);
    output.EndDocument();
    if (hasPreview)
        WriteEpsPreview(stream, output.previewKind, art, attributes, bounds);
}

static int WriteToMemory(ArtList& art, PaintAttributeTable& attributes, bool selectedOnly, const PagePlace& page,
                         GlobalHandle block)
{
    const std::unique_ptr<std::ostream> stream = FileSpec::OpenOutputStream(block);
    if (!stream)
        return kFailOutOfMemory;
    const BusyCursorGuard busy;
    return FailureTrap::Run([&] {
        ArtList selected;
        if (selectedOnly)
            art.CopySelectedInto(selected, false);
        PsOutput output;
        output.keepsNames = true;
        // This moves the middle of the page to 0, corrected by its offset, which counts the other
        // way in y: a page of 612 by 792 with an offset of 10, 10 gives -316 and -386.
        output.origin = {-static_cast<float>((page.width >> 1) + page.offset.x),
                         -static_cast<float>((page.height >> 1) - page.offset.y)};
        WriteArtworkFile(*stream, output, selectedOnly ? selected : art, attributes);
    });
}

bool WriteArtListAsEps(ArtList& art, PaintAttributeTable& attributes, bool selectedOnly, const PagePlace& page,
                       GlobalHandle block)
{
    const int failure = WriteToMemory(art, attributes, selectedOnly, page, block);
    if (failure)
        userInterface->NoMemoryAlert();
    return !failure;
}
