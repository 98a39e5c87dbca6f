/*
 * Decides which functions sample a table and stores them in it. NfTableSetSample settles the
 * sample type, looks it up in kChoices together with the data type and the number of axes, and
 * Install writes the type, the samplers and the matching flag. Where sampling is impossible, a
 * function that returns an error can be stored, so that the failure shows when the table is
 * sampled.
 */
#include "PlugIns/Raster/Tables/Samplers/CubeSamplers.h"
#include "PlugIns/Raster/Tables/Samplers/Samplers.h"

namespace {

// The status is a template argument because a sampler is a bare function pointer and has nowhere
// else to keep it.
template<NiStatus code>
NiStatus Refuse(const NiTable*, const float*, const void*, void*)
{
    return TABLE_ERROR | code;
}

// Fits a face sampler to the common signature. The third argument is then a pointer to the face
// number, not a footprint, and it must not be null.
template<auto sampleFace>
NiStatus SampleCube(const NiTable* table, const float* st, const void* face, void* out)
{
    return sampleFace(table, st, *static_cast<const int32_t*>(face), static_cast<float*>(out));
}

struct Choice {
    NiSampleType sampleType;
    int32_t axes;
    NiDataType dataType;
    NiSampler sampler;
    NiVectorSampler vectorSampler = nullptr;
    NiSampler cubeSampler = nullptr;
};

// Can't be mistaken for a real number of axes, as a table of one axis has dimsMinus1 = 0 and is
// looked up as 1.
constexpr int32_t kAnyAxes = 0;
using enum NiSampleType;
using enum NiDataType;

// A combination with no entry, such as Point with Byte, is refused when it is set. Table with
// Depth can be set, but sampling it returns the error.
constexpr Choice kChoices[] = {
    {Point, kAnyAxes, RGBA8, NiSamplePointRGBA8},
    {Point, kAnyAxes, Bump, NiSamplePointBump},
    {Point, kAnyAxes, RGB8, NiSamplePointRGB8},
    {Table, 1, RGBA8, NiSample1DRGBA8},
    {Table, 1, Byte, NiSample1DByte, NiVSample1DByte},
    {Table, 1, RGB8, NiSample1DRGB8},
    {Table, 2, RGBA8, NiSample2DRGBA8, nullptr, SampleCube<NiSampleCubeEnvRGBA8>},
    {Table, 2, Bump, NiSample2DBump},
    {Table, 2, Depth, Refuse<SAMPLETYPE_NOT_SUPPORTED>}, // the lights read the texels themselves
    {Table, 2, RGB8, NiSample2DRGB8, nullptr, SampleCube<NiSampleCubeEnvRGB8>},
    {Mip, kAnyAxes, RGBA8, NiSampleMipRGBA8, NiVSampleMipRGBA8, SampleCube<NiSampleCubeEnvRGBA8>},
    {Mip, kAnyAxes, Bump, NiSampleMipBump, NiVSampleMipBump},
    {Mip, kAnyAxes, RGB8, NiSampleMipRGB8, NiVSampleMipRGBA8, SampleCube<NiSampleCubeEnvRGB8>},
};

void Install(NiTable* table, NiSampleType sampleType, NiSampler sampler, NiVectorSampler vectorSampler = nullptr)
{
    table->sampleType = sampleType;
    table->sampler = sampler;
    table->vectorSampler = vectorSampler;
    // Keeps the flag in step with the pointer, also when an earlier vector sampler is dropped.
    table->Set(NiTable::hasVectorSampler, vectorSampler != nullptr);
}

void Install(NiTable* table, const Choice& choice)
{
    // Emptiness comes before the cube test, so an empty cube table gets no face sampler either.
    // Cube tables are left without a vector sampler.
    if (table->IsEmpty())
        Install(table, choice.sampleType, NiNoSampler);
    else if (choice.cubeSampler && table->Has(NiTable::cubeEnv))
        Install(table, choice.sampleType, choice.cubeSampler);
    else
        Install(table, choice.sampleType, choice.sampler, choice.vectorSampler);
}

} // namespace

NiStatus NiNoSampler(const NiTable*, const float*, const void*, void*)
{
    return TABLE_ERROR | NOT_SUPPORTED;
}

NiStatus NfTableSetSample(NiTable* table, NiSampleType sampleType, int32_t, NiSampler userSampler)
{
    if (table->IsFile()) {
        // Replaces the old sampler, so that later samples report the same error as this call.
        table->sampler = Refuse<NEEDS_MEM_RESIDENT>;
        return TABLE_ERROR | NEEDS_MEM_RESIDENT;
    }
    // A user sampler has to come with User and with no other type.
    if ((sampleType == User) != (userSampler != nullptr))
        return TABLE_ERROR | INVALID_ARGUMENT;
    if (sampleType == User) {
        Install(table, User, userSampler);
        return NI_OK;
    }
    // Must be resolved before the lookup, as kChoices has no entry for Automatic.
    if (sampleType == Automatic)
        sampleType = table->Has(NiTable::mipMapped) ? Mip : Table;
    if (sampleType == Mip && !table->Has(NiTable::mipMapped))
        return TABLE_ERROR | TABLE_NOT_MIPPED;

    for (const Choice& choice : kChoices) {
        if (choice.sampleType == sampleType && choice.dataType == table->dataType &&
            (choice.axes == kAnyAxes || choice.axes == table->dimsMinus1 + 1)) {
            Install(table, choice);
            return NI_OK;
        }
    }
    // Reached with the table unchanged, so its former sampler stays in place.
    return TABLE_ERROR | SAMPLETYPE_NOT_SUPPORTED;
}
