/*
 * Reads thousands of damaged files and writes the result again, to show that no input brings the
 * reader or writer down or leaves objects behind. The undamaged samples are the foreign artwork
 * and files written from random content. Each text gets a fresh drawing or document, which must be
 * gone when the count is compared.
 */
#include "App/IO/Import/ArtFileReader.h"
#include "App/IO/Native/NativeFormat.h"
#include "Tests/App/IO/ForeignArtwork.h"
#include "Tests/App/IO/MutatedText.h"
#include "Tests/App/IO/RandomContent.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

namespace {

class MutatedFiles : public testing::Test {
protected:
    template<class Read>
    void ReadWithoutLeaks(const std::vector<std::string>& samples, Read read)
    {
        const unsigned objects = CountSceneObjects();
        // The assertion leaves only the lambda; ReadMutations then sees the fatal failure and
        // stops.
        ReadMutations(samples, 2000, [&](const std::string& text) {
            read(text);
            ASSERT_EQ(CountSceneObjects(), objects);
        });
    }

    FileSurroundings surroundings;
};

TEST_F(MutatedFiles, ArtworkIsReadAndCanBeWrittenAgain)
{
    // Eight copies among twenty samples let it be picked in two of five cases.
    std::vector<std::string> samples(8, kForeignArtwork);
    for (unsigned seed = 0; seed < 12; ++seed) {
        Drawing2D drawing;
        RandomContent content(seed, drawing.attributes);
        content.AddAttributes();
        content.Fill(*drawing.art, 3);
        samples.push_back(drawing.Write(kWriteLM5));
    }
    ReadWithoutLeaks(samples, [](const std::string& text) {
        Drawing2D drawing;
        drawing.Read(text, kImportCheckHeader);
        drawing.Write(kWriteLM5);
    });
}

TEST_F(MutatedFiles, DocumentsAreReadAndCanBeWrittenAgain)
{
    // Listed twice, so half of the 32 documents have this version.
    constexpr int32_t kVersions[] = {kVersionZV3F, kVersionZV3E, kVersionZV3F, kVersionZV3D};
    std::vector<std::string> samples;
    for (unsigned seed = 0; seed < 32; ++seed) {
        Document3D document;
        RandomContent(seed, document.attributes).Fill(document, 1);
        samples.push_back(document.Write(kVersions[seed % std::size(kVersions)]));
    }
    ReadWithoutLeaks(samples, [](const std::string& text) {
        Document3D document;
        document.Read(text);
        document.Write(kVersionZV3F);
    });
}

} // namespace
