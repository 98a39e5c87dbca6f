#include "App/IO/Import/ArtFileReader.h"
#include "App/IO/Native/NativeFormat.h"
#include "Tests/App/IO/ForeignArtwork.h"
#include "Tests/App/IO/RandomContent.h"
#include "Tests/App/Scene/SmallScenes.h"
#include "Tests/Setting.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>
#include <fstream>

// For a long run, best under the sanitizers:
//     MUTATED_FILES=200000 App.IO.Tests --gtest_filter='MutatedFiles.*'
// MUTATION_SEED is the number of the first file, and MUTATION_COPY names a file that gets each before it is read.

namespace {

class Mutator {
public:
    explicit Mutator(unsigned seed) : random(seed) {}

    std::string Mutate(const std::vector<std::string>& samples)
    {
        std::string text = samples[Below(samples.size())];
        for (std::size_t count = 1 + Below(6); count > 0 && !text.empty(); --count)
            MutateOnce(text, samples[Below(samples.size())]);
        return text;
    }

private:
    std::size_t Below(std::size_t count) { return random() % count; }

    void MutateOnce(std::string& text, const std::string& other)
    {
        static const char* const kWords[] = {"0",
                                             "-1",
                                             "1",
                                             "7",
                                             "2147483647",
                                             "-2147483648",
                                             "99999",
                                             "32768",
                                             "1e38",
                                             "-1e38",
                                             "1e9",
                                             "1e-38",
                                             "nan",
                                             "0x7FFF",
                                             "(",
                                             ")",
                                             "[",
                                             "]",
                                             "%_",
                                             "u",
                                             "U",
                                             "q",
                                             "Q",
                                             "*u",
                                             "*U",
                                             "W",
                                             "n",
                                             "b",
                                             "S",
                                             "(s)*",
                                             "Bb",
                                             "BB",
                                             "Bg",
                                             "XI",
                                             "%LM5_BeginRaster",
                                             "%LM5_EndRaster",
                                             "To",
                                             "TO",
                                             "Tx",
                                             "lm",
                                             "w",
                                             "end",
                                             "artwork",
                                             "ggroup",
                                             "capobject",
                                             "patchmesh",
                                             "region3D",
                                             "version 3",
                                             "version 16",
                                             "%%BeginSetup",
                                             "textOutline"};
        const std::size_t place = Below(text.size());
        const std::size_t start = text.find_last_of(" \n", place) + 1;
        const std::size_t end = std::min(text.find_first_of(" \n", start), text.size());
        const std::size_t way = Below(20);
        if (way < 9)
            text.replace(start, end - start, kWords[Below(way < 6 ? 14 : std::size(kWords))]);
        else if (way < 12)
            text.insert(start, kWords[Below(std::size(kWords))] + std::string(" "));
        else if (way < 14)
            text[place] = static_cast<char>(Below(256));
        else if (way < 16)
            text.erase(place, Below(80));
        else if (way < 19)
            text.insert(start, other.substr(Below(other.size()), Below(400)));
        else
            text.resize(place);
    }

    std::mt19937 random;
};

class MutatedFiles : public testing::Test {
protected:
    template<class Read>
    void ReadMutations(const std::vector<std::string>& samples, Read read)
    {
        constexpr std::clock_t kPatience = 5 * CLOCKS_PER_SEC;
        const unsigned objects = CountSceneObjects();
        const unsigned first = Setting("MUTATION_SEED", 0);
        for (unsigned seed = first; seed < first + Setting("MUTATED_FILES", 2000); ++seed) {
            const std::string text = Mutator(seed).Mutate(samples);
            if (const char* const copy = std::getenv("MUTATION_COPY"))
                std::ofstream(copy) << text << "\n%" << seed << '\n';
            const std::clock_t start = std::clock();
            read(text);
            ASSERT_LT(std::clock() - start, kPatience) << "seed " << seed;
            ASSERT_EQ(CountSceneObjects(), objects) << "seed " << seed;
        }
    }

    FileSurroundings surroundings;
};

TEST_F(MutatedFiles, ArtworkIsReadAndCanBeWrittenAgain)
{
    std::vector<std::string> samples(8, kForeignArtwork);
    for (unsigned seed = 0; seed < 12; ++seed) {
        Drawing2D drawing;
        RandomContent content(seed, drawing.attributes);
        content.AddAttributes();
        content.Fill(*drawing.art, 3);
        samples.push_back(drawing.Write(kWriteLM5));
    }
    ReadMutations(samples, [](const std::string& text) {
        Drawing2D drawing;
        drawing.Read(text, kImportCheckHeader);
        drawing.Write(kWriteLM5);
    });
}

TEST_F(MutatedFiles, DocumentsAreReadAndCanBeWrittenAgain)
{
    constexpr int32_t kVersions[] = {kVersionZV3F, kVersionZV3E, kVersionZV3F, kVersionZV3D};
    std::vector<std::string> samples;
    for (unsigned seed = 0; seed < 32; ++seed) {
        Document3D document;
        RandomContent(seed, document.attributes).Fill(document, 1);
        samples.push_back(document.Write(kVersions[seed % std::size(kVersions)]));
    }
    ReadMutations(samples, [](const std::string& text) {
        Document3D document;
        document.Read(text);
        document.Write(kVersionZV3F);
    });
}

} // namespace
