/*
 * Gives the host shell one constant table with the TIFF format's name, file type, suites, and
 * check, read and write functions.
 */
#include "PlugIns/Tiff/TiffPlugIn.h"

constinit const FormatPlugIn kTiffPlugIn = {
    .suites = kSuiteTable<LMArtSuite, KVBlocksSuite, LMFileFormatSuite, LMFixedMathSuite, LMRasterSuite, KVSuitesSuite>,
    .holdsSuitesWhileLoaded = true,
    .globalsName = "TIFF File Format Globals",
    .name = kTiffName,
    .description = {.type = FourCC("TIFF"), .extension = "tif"},
    .check = TiffCheckHeader,
    .read = TiffImport,
    .write = TiffWriteImage,
};
