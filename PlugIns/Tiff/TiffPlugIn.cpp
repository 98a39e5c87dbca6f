#include "PlugIns/Tiff/TiffPlugIn.h"

static FormatSuiteEntry* const kSuites[] = {&formatHost.art,       &formatHost.blocks, &formatHost.fileFormat,
                                            &formatHost.fixedMath, &formatHost.raster, &formatHost.suites};

constinit const FormatPlugIn kTiffPlugIn = {
    .suites = kSuites,
    .holdsSuitesWhileLoaded = true,
    .globalsName = "TIFF File Format Globals",
    .name = kTiffName,
    .description = {.type = FourCC("TIFF"), .extension = "tif"},
    .temporaryName = "TIF TempFile",
    .check = TiffCheckHeader,
    .read = TiffImport,
    .write = TiffWriteImage,
};
