/*
 * Damages sample texts and hands them to a reader one by one. Each text depends only on its seed
 * and the samples, so a failure can be repeated from the seed in the trace. The run ends at the
 * first fatal failure.
 */
#include "Tests/App/IO/MutatedText.h"

#include "Tests/Setting.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>
#include <fstream>
#include <random>

namespace {

// Must change with the list: a number added at the front needs a higher count.
constexpr std::size_t kNumbers = 14; // the first of these words
// clang-format off
constexpr const char* kWords[] = {
    "0", "-1", "1", "7", "2147483647", "-2147483648", "99999", "32768", "1e38", "-1e38", "1e9", "1e-38",
    "nan", "0x7FFF", "(", ")", "[", "]", "%_", "u", "U", "q", "Q", "*u", "*U", "W", "n", "b", "S", "(s)*", "Bb", "BB", "Bg",
    "XI", "%LM5_BeginRaster", "%LM5_EndRaster", "To", "TO", "Tx", "lm", "w", "end", "artwork",
    "ggroup", "capobject", "patchmesh", "region3D", "version 3", "version 16", "%%BeginSetup", "textOutline",
};
// clang-format on

class Mutator {
public:
    explicit Mutator(unsigned seed) : random(seed) {}

    std::string Mutate(const std::vector<std::string>& samples)
    {
        std::string text = samples[Below(samples.size())];
        // One to six changes. An emptied text ends them, since Below must not get 0.
        for (std::size_t count = 1 + Below(6); count > 0 && !text.empty(); --count)
            MutateOnce(text, samples[Below(samples.size())]);
        return text;
    }

private:
    std::size_t Below(std::size_t count) { return random() % count; }

    void MutateOnce(std::string& text, const std::string& other)
    {
        const std::size_t place = Below(text.size());
        // Without a separator before the place, npos + 1 wraps to 0, the start of the text.
        const std::size_t start = text.find_last_of(" \n", place) + 1;
        const std::size_t end = std::min(text.find_first_of(" \n", start), text.size());
        // Of twenty, six put in a number, three any word, three insert a word, two change a byte,
        // two erase up to 79, three splice in up to 399 from a sample, and one cuts the text off.
        const std::size_t way = Below(20);
        if (way < 9)
            text.replace(start, end - start, kWords[Below(way < 6 ? kNumbers : std::size(kWords))]);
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

} // namespace

void ReadMutations(const std::vector<std::string>& samples, unsigned count,
                   const std::function<void(const std::string& text)>& read)
{
    constexpr std::clock_t kPatience = 20 * CLOCKS_PER_SEC;
    const unsigned first = Setting("MUTATION_SEED", 0), end = first + Setting("MUTATED_FILES", count);
    for (unsigned seed = first; seed < end && !testing::Test::HasFatalFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        const std::string text = Mutator(seed).Mutate(samples);
        // Written before the reading, so that the text survives a crash.
        if (const char* const copy = std::getenv("MUTATION_COPY"))
            std::ofstream(copy) << text << "\n%" << seed << '\n';
        // Processor time, so a busy computer does not count against the reader.
        const std::clock_t start = std::clock();
        read(text);
        ASSERT_LT(std::clock() - start, kPatience);
    }
}
