/*
 * Checks how ShareTexture deals out the texture's extent from 0 to 1 among pieces by their
 * lengths, joining neighbours into one run where they are alike or tiny. One table gives the runs
 * for small cases, and a second test limits their number for many unlike pieces.
 */
#include "PlugIns/Common/Facets/MeshTexture.h"

#include <gtest/gtest.h>

TEST(MeshTexture, IsSharedByLengthInFewRuns)
{
    // A run goes from its first piece to before its end. Lengths of 10, 60 and 30 add up to 100,
    // so the borders lie at 0.1 and 0.7. Lengths that are all zero or not finite can't be divided
    // by, and give one run for everything.
    const struct {
        const char* what;
        std::vector<float> lengths;
        std::vector<TextureRun> runs;
    } cases[] = {
        {"alike", {10, 10, 9.5f, 10}, {{0, 4, 0, 1}}},
        {"a body between its foot and its neck", {10, 60, 30}, {{0, 1, 0, 0.1f}, {1, 2, 0.1f, 0.7f}, {2, 3, 0.7f, 1}}},
        {"tiny ones together", {96, 1, 2, 1}, {{0, 1, 0, 0.96f}, {1, 4, 0.96f, 1}}},
        {"a wall below its rounded lip", {94, 1, 1, 4}, {{0, 1, 0, 0.94f}, {1, 3, 0.94f, 0.96f}, {3, 4, 0.96f, 1}}},
        {"without extent", {0, 0}, {{0, 2, 0, 1}}},
        {"damaged", {1, INFINITY, NAN}, {{0, 3, 0, 1}}},
    };
    for (const auto& c : cases) {
        const std::vector<TextureRun> runs = ShareTexture(c.lengths);
        ASSERT_EQ(runs.size(), c.runs.size()) << c.what;
        for (std::size_t i = 0; i < runs.size(); ++i) {
            EXPECT_EQ(runs[i].first, c.runs[i].first) << c.what;
            EXPECT_EQ(runs[i].end, c.runs[i].end) << c.what;
            EXPECT_NEAR(runs[i].from, c.runs[i].from, 1e-5) << c.what;
            EXPECT_NEAR(runs[i].to, c.runs[i].to, 1e-5) << c.what;
        }
    }
}

TEST(MeshTexture, HasFewRunsHoweverUnlikeItsPiecesAre)
{
    std::vector<float> lengths(400, 1);
    // Threes and ones alternate, so no two neighbours are alike.
    for (std::size_t i = 0; i < lengths.size(); i += 2)
        lengths[i] = 3;
    const std::vector<TextureRun> runs = ShareTexture(lengths);
    EXPECT_LE(runs.size(), 32u);
    EXPECT_EQ(runs.back().end, 400);
}
