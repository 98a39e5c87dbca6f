/*
 * Makes the calibration records of the color models and keeps a default for each. A record is a
 * head of parameters, whatever tables are computed from it, and a stamp that tells conversion code
 * whether its own tables still fit. Passing no head copies the current default, which the
 * SetDefault functions can replace. The defaults share one block, so InitColorDefaults has to
 * succeed before records are made and FreeColorDefaults comes after their last use.
 */
#include "Graphics/Color/CalibrationDefaults.h"
#include "Graphics/LibraryMemory.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr PVXGrayCalibrationHead kGrayDefault = {
    {kDefaultWhite[0], kDefaultWhite[1], kDefaultWhite[2]}, {0, 0, 0}, 117965 /* 1.8 */};

// The matrix holds X, Y and Z of red, then of green, then of blue. The three X values add up to
// that of the white point: 29472 + 20729 + 12091 = 62292.
constexpr PVXRGBCalibrationHead kRGBDefault = {{kDefaultWhite[0], kDefaultWhite[1], kDefaultWhite[2]},
                                               {0, 0, 0},
                                               {117965, 117965, 117965},
                                               {29472, 16030, 1650, 20729, 44040, 9254, 12091, 5462, 60470}};

// A corner's index is the sum of its inks: 8 for C, 4 for M, 2 for Y and 1 for K. CY is therefore
// corner 10, and the odd corners, which contain black, are zero.
constexpr PVXCMYKCalibrationHead kCMYKDefault = {{kDefaultWhite[0], kDefaultWhite[1], kDefaultWhite[2]},
                                                 {0, 0, 0},
                                                 {{62292, 65529, 71375},
                                                  {0, 0, 0},
                                                  {50501, 60070, 10905}, // Y
                                                  {0, 0, 0},
                                                  {33966, 16769, 31706}, // M
                                                  {0, 0, 0},
                                                  {29472, 16031, 1653}, // MY
                                                  {0, 0, 0},
                                                  {22580, 31938, 52703}, // C
                                                  {0, 0, 0},
                                                  {13696, 24614, 18050}, // CY
                                                  {0, 0, 0},
                                                  {8243, 4130, 29704}, // CM
                                                  {0, 0, 0},
                                                  {0, 0, 0}, // CMY
                                                  {0, 0, 0}}};

// The range is the lowest and highest a, then the lowest and highest b.
constexpr PVXLabCalibrationHead kLabDefault = {{kDefaultWhite[0], kDefaultWhite[1], kDefaultWhite[2]},
                                               {0, 0, 0},
                                               {-100 * kFixedOne, 100 * kFixedOne, -100 * kFixedOne, 100 * kFixedOne}};

struct ColorDefaults {
    PVXGrayCalibration gray;
    PVXRGBCalibration rgb;
    PVXCMYKCalibration cmyk;
    PVXLabCalibration lab;
    Fixed lightnessTable[257];
};

ColorDefaults* defaults = nullptr;

uint32_t NewStamp()
{
    static uint32_t last = 0;
    // When the counter wraps around, 0 is skipped, so no record gets 0 as its stamp.
    if (++last == 0)
        ++last;
    return last;
}

void BuildGammaTable(Fixed gamma, Fixed (&table)[257])
{
    // The index counts 256ths: entry 128 is 0.5 raised to gamma.
    for (int i = 0; i < 255; ++i)
        table[i] = FixedPower(i * 256, gamma);
    // A full sample of 255 must give exactly 1.0, not the power of 255/256. Entry 256 serves
    // values of 1.0 that are looked up as fractions.
    table[255] = table[256] = kFixedOne;
}

// The luminance of a lightness: the inverse of the CIE function f.
void BuildLightnessTable(Fixed (&table)[257])
{
    for (int i = 0; i <= 256; ++i) {
        const double t = i / 256.0;
        // The cube applies from 6/29 upwards and a straight line below. The line turns negative
        // under 4/29, so entries 0 to 35 are raised to zero; entry 256 is exactly 1.0.
        const double value = t >= 0.20689655172413793 ? t * t * t : (t - 0.13793103448275862) * 0.12841854934601665;
        table[i] = Fixed(65536.0 * std::max(value, 0.0) + 0.5);
    }
}

template<class Record>
void StampNew(Record* record)
{
    // No device has tables made from this record yet, and the new stamp differs from those handed
    // out before, short of a wrap.
    record->cacheKey = nullptr;
    record->stamp = NewStamp();
}

template<class Head>
bool SameHead(const Head* a, const Head* b)
{
    return std::memcmp(a, b, sizeof(Head)) == 0;
}

// An unchanged default keeps its tables and takes over whose conversion tables were built from it.
template<class Head, class Record>
void SetDefault(Record& byDefault, const Record& record)
{
    // Naming Head confines the comparison to the parameters; tables, key and stamp would differ
    // between records that mean the same.
    if (SameHead<Head>(&byDefault, &record)) {
        byDefault.cacheKey = record.cacheKey;
        byDefault.stamp = record.stamp;
    } else {
        byDefault = record;
    }
}

} // namespace

bool InitColorDefaults()
{
    defaults = static_cast<ColorDefaults*>(LibAlloc(sizeof(ColorDefaults)));
    if (!defaults)
        return false;
    BuildLightnessTable(defaults->lightnessTable);
    // The heads are passed explicitly here, because a null head would copy defaults that are not
    // filled in yet.
    MakeGrayCalibration(&kGrayDefault, &defaults->gray);
    MakeRGBCalibration(&kRGBDefault, &defaults->rgb);
    MakeCMYKCalibration(&kCMYKDefault, &defaults->cmyk);
    MakeLabCalibration(&kLabDefault, &defaults->lab);
    return true;
}

void FreeColorDefaults()
{
    // Lab records point into this block for their lightness table, so they must not be used once
    // it is freed.
    FreeDevCalibrationCaches();
    LibFree(defaults);
    defaults = nullptr;
}

void MakeGrayCalibration(const PVXGrayCalibrationHead* head, PVXGrayCalibration* out)
{
    // The copy includes key and stamp, so device tables that were built from the default also
    // count as current for the copy.
    if (!head) {
        *out = defaults->gray;
        return;
    }
    static_cast<PVXGrayCalibrationHead&>(*out) = *head;
    BuildGammaTable(out->gamma, out->gammaTable);
    StampNew(out);
}

void MakeRGBCalibration(const PVXRGBCalibrationHead* head, PVXRGBCalibration* out)
{
    if (!head) {
        *out = defaults->rgb;
        return;
    }
    static_cast<PVXRGBCalibrationHead&>(*out) = *head;
    BuildGammaTable(out->gamma[0], out->gammaTable[0]);
    for (int channel = 1; channel < 3; ++channel) {
        // Channels often share one gamma, and copying a table is cheaper than computing 255 powers
        // again.
        if (out->gamma[channel] == out->gamma[0])
            std::memcpy(out->gammaTable[channel], out->gammaTable[0], sizeof out->gammaTable[0]);
        else
            BuildGammaTable(out->gamma[channel], out->gammaTable[channel]);
    }
    StampNew(out);
}

void MakeCMYKCalibration(const PVXCMYKCalibrationHead* head, PVXCMYKCalibration* out)
{
    if (!head) {
        *out = defaults->cmyk;
        return;
    }
    static_cast<PVXCMYKCalibrationHead&>(*out) = *head;
    // There are no tables to compute, since conversions work from the corners themselves.
    StampNew(out);
}

void MakeLabCalibration(const PVXLabCalibrationHead* head, PVXLabCalibration* out)
{
    if (!head) {
        *out = defaults->lab;
        return;
    }
    static_cast<PVXLabCalibrationHead&>(*out) = *head;
    // This is a pointer to the shared table, not a copy: the curve does not depend on the
    // parameters.
    out->lightnessTable = defaults->lightnessTable;
    StampNew(out);
}

bool SameGrayCalibration(const PVXGrayCalibrationHead* a, const PVXGrayCalibrationHead* b)
{
    return SameHead(a, b);
}

bool SameRGBCalibration(const PVXRGBCalibrationHead* a, const PVXRGBCalibrationHead* b)
{
    return SameHead(a, b);
}

bool SameCMYKCalibration(const PVXCMYKCalibrationHead* a, const PVXCMYKCalibrationHead* b)
{
    return SameHead(a, b);
}

bool SameLabCalibration(const PVXLabCalibrationHead* a, const PVXLabCalibrationHead* b)
{
    return SameHead(a, b);
}

void SetDefaultGrayCalibration(const PVXGrayCalibration* record)
{
    // The record is copied or compared at once, so the caller keeps ownership; it must not be
    // null.
    SetDefault<PVXGrayCalibrationHead>(defaults->gray, *record);
}

void SetDefaultRGBCalibration(const PVXRGBCalibration* record)
{
    SetDefault<PVXRGBCalibrationHead>(defaults->rgb, *record);
}

void SetDefaultCMYKCalibration(const PVXCMYKCalibration* record)
{
    SetDefault<PVXCMYKCalibrationHead>(defaults->cmyk, *record);
}

void SetDefaultLabCalibration(const PVXLabCalibration* record)
{
    SetDefault<PVXLabCalibrationHead>(defaults->lab, *record);
}
