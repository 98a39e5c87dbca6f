/*
 * Describes the format to the shared shell: its suites, texts and functions.
 */
#include "PlugIns/RN3/RN3PlugIn.h"

#include "PlugIns/RN3/RN3Format.h"

// constinit has the table ready before any constructor of a global runs.
constinit const FormatPlugIn kRN3PlugIn = {
    .suites = kSuiteTable<LMArtSuite, KVBlocksSuite, LMFileFormatSuite, LMFixedMathSuite, LMRasterSuite>,
    .holdsSuitesWhileLoaded = false,
    .globalsName = "Rasterine Import Globals",
    .name = kRN3Name,
    .description = {.type = kRN3Signature, .extension = "rnd"},
    .check = RN3Check,
    .read = RN3Read,
    .write = RN3WriteImage,
};
