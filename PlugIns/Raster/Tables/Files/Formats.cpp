/*
 * Fills a context with tables indexed by data type or by file format. The context gets pointers to
 * constant arrays, so contexts share them and must not free them.
 */
#include "PlugIns/Raster/Tables/Files/Formats.h"

#include "PlugIns/Raster/Tables/Files/Qarm.h"

namespace {

using enum NiOrganisation;

// In the order of the NiDataType codes: Byte is 3 and has size 1, RGB8 is 11 and has size 3.
constexpr int32_t kDataTypeSizes[kNiDataTypeCount] = {4, 8, 6, 1, 2, 4, 4, 8, 8, 4, 8, 3};
constexpr int32_t kFormatDims[kNiFormatCount] = {1, 1, 1, 1, 1, 0, 0, 1, 1, 1, 1, 1, 1};

constexpr NiFormatSetup kNoSetup = NiAnswer<TABLE_ERROR | NOT_SUPPORTED>;

bool IsNever(const char*, const char*)
{
    return false;
}

template<NiOrganisation format>
bool IsOwn(const char* path, const char* fileName)
{
    return QarmFileType(path, fileName) == QarmFormatToType(format);
}

// In the same order as kFormatDims and the tests; an entry moved in one must move in all three.
constexpr NiFormatSetup NiFormatSetupTable[kNiFormatCount] = {
    QarmSetup, QarmSetup, QarmSetup, QarmSetup, QarmSetup, QarmSetup, QarmSetup,
    QarmSetup, BMPSetup,  TGASetup,  kNoSetup,  kNoSetup,  PIXSetup,
};

// The last format, PIX, has a setup but never passes a test, as its files hold nothing but pixels
// to know them by.
constexpr NiFormatTest NiFormatTestTable[kNiFormatCount] = {
    IsOwn<RunFile>,
    IsOwn<ImageFile>,
    IsOwn<MipFile>,
    IsOwn<WordMipFile>,
    IsOwn<BumpMipFile>,
    IsOwn<ByteRowFile>,
    IsOwn<WordRowFile>,
    IsOwn<DepthFile>,
    BMPTest,
    TGATest,
    IsNever,
    IsNever,
    IsNever,
};

} // namespace

void NiInstallFormats(NiContext& context)
{
    context.dataTypeCount = kNiDataTypeCount;
    context.formatCount = kNiFormatCount;
    context.dataTypeSizes = kDataTypeSizes;
    context.formatDims = kFormatDims;
    context.formatSetup = NiFormatSetupTable;
    context.formatTest = NiFormatTestTable;
}
