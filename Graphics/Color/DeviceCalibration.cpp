/*
 * Builds the calibration records of gray and RGB devices and attaches them. A request passes the
 * model check in CalibrateDev, which finds or allocates the device's record, and
 * MakeDevCalibration then fills it from the head, the cache or the defaults. The last record built
 * for each model is cached for all devices, so equal parameters cost a copy instead of new tables.
 */
#include "Graphics/Color/CalibrationDefaults.h"
#include "Graphics/LibraryMemory.h"
#include "Graphics/PVX.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr PVXGrayDevCalibrationHead kGrayDevDefault = {
    {kDefaultWhite[0], kDefaultWhite[1], kDefaultWhite[2]}, {0, 0, 0}, 36409 /* 1 / 1.8 */};

// The matrix is 16.16 and goes by X, Y, Z: the first three entries say that X adds about 2.95 to R
// and takes 1.09 from G.
constexpr PVXRGBDevCalibrationHead kRGBDevDefault = {
    {kDefaultWhite[0], kDefaultWhite[1], kDefaultWhite[2]},
    {0, 0, 0},
    {36409, 36409, 36409},
    {193462, -71107, 5601, -84541, 130482, -17655, -31058, 2438, 71500}};

PVXGrayDevCalibration* grayCache = nullptr;
PVXRGBDevCalibration* rgbCache = nullptr;

// Entry 256 stands for exactly 1.0. There the power is 65536, and 65536 >> 8 = 256 would wrap to 0
// in a byte without the limit of 255.
void BuildOutputTable(Fixed gamma, uint8_t (&table)[257])
{
    for (int i = 0; i <= 256; ++i)
        table[i] = uint8_t(std::min(FixedPower(i * 256, gamma) >> 8, 255));
}

void BuildOutputTables(PVXGrayDevCalibration& record)
{
    BuildOutputTable(record.gamma, record.outputTable);
}

void BuildOutputTables(PVXRGBDevCalibration& record)
{
    for (int channel = 0; channel < 3; ++channel)
        BuildOutputTable(record.gamma[channel], record.outputTable[channel]);
}

// Every check that can fail comes before the first write to `out`. CalibrateDev relies on this
// when it passes the record that a device is using.
template<class Head, class Record>
bool MakeDevCalibration(const Head* head, const Head& byDefault, Record*& cache, Record* out)
{
    const Head parameters = head ? *head : cache ? *cache : byDefault;
    if (parameters.white[1] != kFixedOne)
        return false;
    // The comparison covers the head alone, which lies at the start of the record as its base. A
    // match saves up to 3 * 257 powers.
    if (cache && std::memcmp(cache, &parameters, sizeof(Head)) == 0) {
        *out = *cache;
        return true;
    }
    if (!cache)
        cache = static_cast<Record*>(LibAlloc(sizeof(Record)));
    if (!cache)
        return false;
    // The head goes in first, because BuildOutputTables reads gamma from the record.
    static_cast<Head&>(*out) = parameters;
    BuildOutputTables(*out);
    // Stamp 0 marks the device's conversion tables as built from no source record. It is cleared
    // before the copy, so the cache hands out zeros too.
    std::memset(out->stamp, 0, sizeof out->stamp);
    *cache = *out;
    return true;
}

// Gives the device another calibration, or its first; the old one stays when that fails.
template<class Record, class Head>
bool CalibrateDev(PVXRasterDevice* device, uint32_t model, const Head* head, bool (*make)(const Head*, Record*))
{
    // Other code casts device->calibration by the device's model, so a record of another kind must
    // not get in.
    if ((device->image->colorSpace & kPVXModelMask) != model)
        return false;
    if (device->calibration)
        return make(head, static_cast<Record*>(device->calibration));

    // The record comes from the device's own allocator and must go back to it with the same
    // clientData.
    auto* record = static_cast<Record*>(device->memory.alloc(sizeof(Record), device->memory.clientData));
    if (!record)
        return false;
    if (!make(head, record)) {
        device->memory.free(record, device->memory.clientData);
        return false;
    }
    device->calibration = record;
    return true;
}

} // namespace

// With the pointers null again, the next call without a head starts from the built-in defaults.
void FreeDevCalibrationCaches()
{
    LibFree(grayCache);
    LibFree(rgbCache);
    grayCache = nullptr;
    rgbCache = nullptr;
}

bool MakeGrayDevCalibration(const PVXGrayDevCalibrationHead* head, PVXGrayDevCalibration* out)
{
    return MakeDevCalibration(head, kGrayDevDefault, grayCache, out);
}

bool MakeRGBDevCalibration(const PVXRGBDevCalibrationHead* head, PVXRGBDevCalibration* out)
{
    return MakeDevCalibration(head, kRGBDevDefault, rgbCache, out);
}

bool PVXCalibrateGrayDev(PVXRasterDevice* device, const PVXGrayDevCalibrationHead* head)
{
    return CalibrateDev(device, kPVXGray, head, MakeGrayDevCalibration);
}

bool PVXCalibrateRGBDev(PVXRasterDevice* device, const PVXRGBDevCalibrationHead* head)
{
    return CalibrateDev(device, kPVXRGB, head, MakeRGBDevCalibration);
}

// Ink and Lab devices take their components as they come.
bool PVXCalibrateCMYKDev(PVXRasterDevice*, const void*)
{
    return false;
}

bool PVXCalibrateLabDev(PVXRasterDevice*, const void*)
{
    return false;
}
