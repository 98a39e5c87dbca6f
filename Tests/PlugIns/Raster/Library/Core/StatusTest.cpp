/*
 * Checks how a status is turned into text and how the application's error callback decides whether
 * an error stops the work.
 */
#include "PlugIns/Raster/Tables/Context.h"

#include <gtest/gtest.h>

namespace {

std::string TextOf(NiStatus status, size_t size = 500)
{
    std::vector<char> buffer(size);
    return NfStatusText(status, 0, buffer.data(), size);
}

TEST(NiStatus, ItsTextNamesCategoriesAndCode)
{
    EXPECT_EQ(TextOf(ATTR_ERROR | TERMINATE | STUBBED_OUT),
              "Morvel error: Category: ATTR_ERROR|TERMINATE (16386)  Code: STUBBED_OUT (6)\n");
    EXPECT_EQ(TextOf(0), "Morvel error: Category: UNKNOWN (0)  Code: UNKNOWN (0)\n");
    EXPECT_TRUE(TextOf(0xFFFF002D).ends_with("ERROR_CALLBACK_ABORT|TERMINATE (65535)  Code: UNKNOWN (45)\n"));
    // Seven characters hold six letters and the closing zero.
    EXPECT_EQ(TextOf(NO_MEMORY, 7), "Morvel");
}

TEST(NiStatus, TheApplicationDecidesOnceWhetherToGoOn)
{
    static int calls;
    NiContext context;
    EXPECT_EQ(NiHandleError(FAILURE, context), NI_OK);
    NfSetErrorCallback(context, [](NiStatus status, intptr_t) -> int32_t {
        ++calls;
        return status == NO_MEMORY;
    });
    calls = 0;
    EXPECT_EQ(NiHandleError(FAILURE, context), NI_OK);
    // The inner call asks the callback and returns a status that the outer one no longer asks
    // about, so together with FAILURE there are 2 calls.
    EXPECT_EQ(NiHandleError(NiHandleError(NO_MEMORY, context), context), 0x60000004u);
    EXPECT_EQ(calls, 2);
}

} // namespace
