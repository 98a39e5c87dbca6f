/*
 * Joins the tests to the program's metafile format, either through the export command with its
 * file dialog or by a message with a stream, and handles the paints of the current scene. A
 * surface holds only an index into the scene's attribute table, which Paint sets and FillOf looks
 * up.
 */
#include "Tests/App/Shell/Metafile/MetafileFixture.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/IO/Streams/FileTypes.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <sstream>

uint32_t MetafileFixture::FormatInDialog()
{
    // The dialog counts its formats from 1, hence the added 1.
    const auto& formats = app->fileFormatRegistry->Formats(FileFormatRegistry::kExportable);
    const auto format = std::ranges::find(formats, "3DMF (*.3dmf)|", &FileFormat::GetName);
    return static_cast<uint32_t>(format - formats.begin() + 1);
}

std::string MetafileFixture::Exported()
{
    // The answer has to be set before the command, which opens the dialog.
    AnswerFileDialog("a.3dmf", FormatInDialog());
    Choose(kMenuExport);
    return folder.Read("a.3dmf");
}

KVErr MetafileFixture::Import(const std::string& content)
{
    std::istringstream stream(content);
    return Send(kLMReadDocument, stream);
}

KVErr MetafileFixture::Send(uint32_t option, std::ios& stream)
{
    return app->fileFormatRegistry->FindFormat(FileFormatRegistry::kExportable, kFileType3DMF)
        ->Send(kLMGoSelector, "", option, nullptr, &stream);
}

void MetafileFixture::Paint(Surface3D& surface, const ColorValue& fill)
{
    surface.attrIndex = Doc().scene->attributeTable->AddForColor(fill);
}

const ColorValue& MetafileFixture::FillOf(const Surface3D& surface)
{
    return (*Doc().scene->attributeTable)[surface.attrIndex].fillColor;
}

Vector3 MetafileFixture::AsShown(const ColorValue& color)
{
    Vector3 levels;
    // Levels mean something only if the color can be converted, so a failure is reported here.
    EXPECT_TRUE(color.GetRenderedRGB(levels.x, levels.y, levels.z));
    return levels;
}
