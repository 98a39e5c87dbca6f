/*
 * Exports a small scene as pictures through the menus, places the files again and compares the
 * pixels; other tests use files built by hand, a link as the target, a cancelled export and a full
 * disk. Exported and Placed are the two halves of the trip: one returns the bytes of the written
 * file, the other writes bytes to a file and imports it. Answers to dialogs are laid down before
 * the command that asks for them.
 */
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/UserInterface.h"
#include "App/Document/Export/ExportDocument.h"
#include "App/Document/Export/ExportQuestions.h"
#include "App/Framework/Services/Alerts.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/System/ScopedValue.h"
#include "Tests/App/Document/DocumentFixture.h"

#include <filesystem>

using namespace std::string_literals;

namespace {

constexpr FourCharCode kPlugInTypes[] = {FourCC("TIFF"), FourCC("8BRN")};
// In memory a row takes 4200 * 4 = 16800 bytes, just over 16384.
constexpr PictureSize kSize = {4200, 90, 144}; // its rows have more than 16 KB

bool AnswerSize(int32_t, PictureSize& size)
{
    size = kSize;
    return true;
}

// Leaves out the first byte of each pixel and the padding after a row, so that rasters with
// different rowBytes can be compared: pixel 2 of row 1 is read from rowBytes + 9 on.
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

    // Gives null if the import added no object. The casts are not checked, so the content has to
    // be one that arrives as a picture.
    RasterArt* Placed(const std::string& content)
    {
        // A new object goes to the end, so the count before the import is its index: with just the
        // box and the sphere there, it is 2.
        const int index = ObjectCount();
        folder.Write("picture", content);
        AnswerFileDialog("picture", app->fileFormatRegistry->Formats(FileFormatRegistry::kImportable).size() + 1);
        Choose(kMenuImport);
        if (index == ObjectCount())
            return nullptr;
        return static_cast<RasterArt*>((*static_cast<ArtGObject&>(Object(index)).GetEffectiveArt())[0]);
    }

    bool expectsFailure = false;

private:
    // Made before SetUp runs, it remembers the original function and puts it back when the fixture
    // is destroyed.
    ScopedValue<decltype(AskPictureSize)> sizeQuestion{AskPictureSize, AskPictureSize};
};

TEST_F(PictureFormats, AnExportIsPlacedAgainWithThePixelsOfABitmap)
{
    const std::string bitmap = Exported(kFileTypeBitmap);
    // The exports come before the first Placed, as a placed picture joins the scene and could show
    // in later exports.
    const std::string files[] = {Exported(kPlugInTypes[0]), Exported(kPlugInTypes[1])};
    const RasterArt* const reference = Placed(bitmap);
    ASSERT_TRUE(reference);
    const std::string colors = ColorsOf(*reference->raster);
    // Something other than white must be there, or blank pictures would pass as equal.
    EXPECT_NE(colors.find_first_not_of('\xFF'), std::string::npos);

    for (const std::string& file : files) {
        const RasterArt* const picture = Placed(file);
        ASSERT_TRUE(picture) << file.substr(0, 4);
        // Compared outside of EXPECT_EQ, which would print the 4200 * 90 * 3 = 1134000 bytes on
        // failure.
        EXPECT_TRUE(ColorsOf(*picture->raster) == colors) << file.substr(0, 4);
        EXPECT_EQ(picture->raster->Width(), kSize.width);
        EXPECT_EQ(picture->resolution, kSize.resolution);
    }
}

TEST_F(PictureFormats, EveryKindOfPixelArrivesInTheDocument)
{
    // A raw RN3 file of three pixels in a row.
    const auto file = [](char channels, char depth, char mode, const std::string& planes) {
        return "8BRN\0\1\0\0\0\0\0\0\0"s + channels + "\0\0\0\1\0\0\0\3\0"s + depth + '\0' + mode +
               std::string(14, '\0') + planes;
    };
    // The file holds one plane after the other, the raster four bytes for each pixel. The bits of
    // A0 begin with 1 0 1, and a set bit arrives as black. A gray is repeated in the three colour
    // bytes after a zero. Inks are inverted: the first pixel takes 0, FE, FD and FF from the four
    // planes and becomes FF, 1, 2 and 0.
    const struct {
        const char* what;
        std::string file;
        RasterColourMode mode;
        std::string pixels;
    } cases[] = {
        {"bits", file(1, 1, 0, "\xA0"), kRasterRGB, "\0\0\0\0\0\xFF\xFF\xFF\0\0\0\0"s},
        {"grays", file(1, 8, 1, "xyz"), kRasterRGB, "\0xxx\0yyy\0zzz"s},
        {"inks", file(4, 8, 4, "\0\xFF\xFF\xFE\xFE\xFE\xFD\xFD\xFD\xFF\xFF\0"s), kRasterCMYK,
         "\xFF\1\2\0\0\1\2\0\0\1\2\xFF"s},
    };
    for (const auto& c : cases) {
        const RasterArt* const picture = Placed(c.file);
        ASSERT_TRUE(picture) << c.what;
        const RasterData& raster = *picture->raster;
        EXPECT_EQ(raster.colourMode, c.mode) << c.what;
        EXPECT_EQ(std::string(raster.pixels, raster.pixels + raster.rowBytes), c.pixels) << c.what;
    }
}

TEST_F(PictureFormats, ATiffFileOfAnotherKindIsRefusedWithTheKindThatIsRead)
{
    AnswerAlert(kAlertYes);
    EXPECT_FALSE(Placed("II*\0\10\0\0\0\1\0\0\1\3\0\1\0\0\0\1\0\0\0\0\0\0\0"s)); // only a width
    EXPECT_TRUE(WasTold(kStringsErrors, kErrorTiffKind));
}

TEST_F(PictureFormats, AnExportOverALinkGoesToItsFileWhichStaysPrivate)
{
    namespace fs = std::filesystem;
    constexpr fs::perms kPrivate = fs::perms::owner_read | fs::perms::owner_write;
    fs::create_directory(folder.Real("elsewhere"));
    folder.Write("elsewhere/real", "old");
    fs::permissions(folder.Real("elsewhere/real"), kPrivate);
    fs::create_symlink("elsewhere/real", folder.Real("a.tif"));

    RasterArt& picture = *Placed(Exported(kFileTypeBitmap));
    EXPECT_TRUE(ExportPicture(picture, FileSpec(folder.Program("a.tif").c_str()), FourCC("TIFF")));
    EXPECT_EQ(folder.Read("elsewhere/real").substr(0, 2), "MM");
    EXPECT_TRUE(fs::is_symlink(folder.Real("a.tif")));
    // status follows the link, so these are the permissions of the real file; is_symlink looked at
    // the link itself.
    EXPECT_EQ(fs::status(folder.Real("a.tif")).permissions(), kPrivate);
}

TEST_F(PictureFormats, ACancelledExportLeavesTheOldFileAndSaysNothing)
{
    RasterArt& picture = *Placed(Exported(kFileTypeBitmap));
    folder.Write("old", "old");
    // Cancels in two ways: when isHeard is true the poll itself answers yes, otherwise it answers
    // no and puts an Esc into the input, which the export has to notice later.
    struct : UserInterface {
        bool ProgressPollCancel() override
        {
            if (!isHeard)
                screen->After(0).Key("Esc");
            return isHeard;
        }
        ScriptedScreen* screen;
        bool isHeard;
    } impatient;
    impatient.screen = &*screen;
    // Declared after impatient and so destroyed before it, which keeps the global from pointing to
    // a dead object.
    const ScopedValue<UserInterface*> playing(userInterface, &impatient);
    for (const bool isHeard : {true, false}) { // between two looks at the keys, the end of the file may come
        impatient.isHeard = isHeard;
        for (const FourCharCode type : {kFileTypeBitmap, kPlugInTypes[0], kPlugInTypes[1]}) {
            EXPECT_FALSE(ExportPicture(picture, FileSpec(folder.Program("old").c_str()), type)) << type << isHeard;
            EXPECT_TRUE(folder.Read("old") == "old") << type;
        }
    }
    EXPECT_TRUE(Alerts().empty());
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
