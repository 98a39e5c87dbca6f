/*
 * Reads the color file from the path the program itself sets up and expects all 36 entries,
 * stopping early when reading fails.
 */
#include "App/Art/Paint/CCDict.h"
#include "App/Framework/Application/DataFiles.h"
#include "Tests/App/Framework/FrameworkFixture.h"

namespace {

class ResourceColors : public FrameworkFixture {};

TEST_F(ResourceColors, LieWhereTheProgramLooksAndCanBeRead)
{
    PreferenceFilePath();
    CCDict colors;
    ASSERT_EQ(colors.ReadFromDocument(dataFiles.programColors, 0), kColorsRead);
    EXPECT_EQ(colors.entries.Count(), 36);
}

} // namespace
