#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Document/Export/ExportQuestions.h"
#include "App/Framework/Services/Alerts.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/System/ScopedValue.h"
#include "Tests/App/Document/DocumentFixture.h"

namespace {

constexpr FourCharCode kPlugInTypes[] = {FourCC("TIFF"), FourCC("8BRN")};
constexpr PictureSize kSize = {4200, 90, 144}; // its rows have more than 16 KB

bool AnswerSize(int32_t, PictureSize& size)
{
    size = kSize;
    return true;
}

std::string ColorsOf(const RasterData& raster)
{
    std::string rgb;
    for (int32_t y = 0; y < raster.Height(); ++y) {
        for (int32_t x = 0; x < raster.Width(); ++x)
            rgb.append(reinterpret_cast<const char*>(raster.pixels) + y * raster.rowBytes + x * 4 + 1, 3);
    }
    return rgb;
}

class PictureFormats : public DocumentFixture {
public:
    void SetUp() override
    {
        DocumentFixture::SetUp();
        AskPictureSize = AnswerSize;
        AddBox({-100, 100, 0});
        AddSphere({100, -50, 0});
        ChooseViewType(kViewNameVector);
    }

    std::string Exported(FourCharCode type) // the file's content
    {
        const auto& formats = app->fileFormatRegistry->Formats(FileFormatRegistry::kExportable);
        const auto format = std::ranges::find(formats, type, &FileFormat::GetType);
        if (format == formats.end())
            return "no such format";
        const std::string name = "a." + format->PlainExtension();
        AnswerFileDialog(name, static_cast<uint32_t>(format - formats.begin() + 1));
        if (expectsFailure)
            AnswerAlert(kAlertYes);
        Choose(kMenuExport);
        return folder.Read(name);
    }

    const RasterArt* Placed(const std::string& content)
    {
        const int index = ObjectCount();
        folder.Write("picture", content);
        AnswerFileDialog("picture", app->fileFormatRegistry->Formats(FileFormatRegistry::kImportable).size() + 1);
        Choose(kMenuImport);
        if (index == ObjectCount())
            return nullptr;
        return static_cast<const RasterArt*>((*static_cast<ArtGObject&>(Object(index)).GetEffectiveArt())[0]);
    }

    bool expectsFailure = false;

private:
    ScopedValue<decltype(AskPictureSize)> sizeQuestion{AskPictureSize, AskPictureSize};
};

TEST_F(PictureFormats, AnExportIsPlacedAgainWithThePixelsOfABitmap)
{
    const std::string bitmap = Exported(kFileTypeBitmap);
    const std::string files[] = {Exported(kPlugInTypes[0]), Exported(kPlugInTypes[1])};
    const RasterArt* const reference = Placed(bitmap);
    ASSERT_TRUE(reference);
    const std::string colors = ColorsOf(*reference->raster);
    EXPECT_NE(colors.find_first_not_of('\xFF'), std::string::npos);

    for (const std::string& file : files) {
        const RasterArt* const picture = Placed(file);
        ASSERT_TRUE(picture) << file.substr(0, 4);
        EXPECT_TRUE(ColorsOf(*picture->raster) == colors) << file.substr(0, 4);
        EXPECT_EQ(picture->raster->Width(), kSize.width);
        EXPECT_EQ(picture->resolution, kSize.resolution);
    }
}

TEST_F(PictureFormats, AFullDiskIsToldAndLeavesNoFile)
{
    const std::string before = Files();
    expectsFailure = true;
    for (const FourCharCode type : kPlugInTypes) {
        const FullDisk disk(1000);
        EXPECT_EQ(Exported(type), "(none)");
    }
    EXPECT_EQ(Alerts().size(), 2u);
    EXPECT_EQ(Files(), before);
}

} // namespace
