#include "PlugIns/RN3/RN3PlugIn.h"

#include "PlugIns/RN3/RN3Format.h"

static FormatSuiteEntry* const kSuites[] = {&formatHost.art, &formatHost.blocks, &formatHost.fileFormat,
                                            &formatHost.fixedMath, &formatHost.raster};

constinit const FormatPlugIn kRN3PlugIn = {
    .suites = kSuites,
    .holdsSuitesWhileLoaded = false,
    .globalsName = "Rasterine Import Globals",
    .name = kRN3Name,
    .description = {.type = kRN3Signature, .extension = "rnd"},
    .temporaryName = "RN3 TempFile",
    .check = RN3Check,
    .read = RN3Read,
    .write = RN3WriteImage,
};
