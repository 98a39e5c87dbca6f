/*
 * Turns an image's decode array into lookup tables of 256 bytes and sends rows of unpacked samples
 * through them. Build comes first: it copies the array, works the inversion into the copy and
 * makes a table for each component in the order of the sample's bytes. It also notes whether the
 * colours and the alpha change at all. Apply relies on these notes and skips what would stay the
 * same.
 */
#include "Graphics/Images/ImageDecode.h"

#include <algorithm>

namespace {

struct Pair {
    Fixed from, to;

    bool operator==(const Pair&) const = default;
};
constexpr Pair kWholeRange = {0, kFixedOne};

void BuildTable(const Pair& pair, uint8_t (&table)[256])
{
    // The steps are taken at 256ths of the range, and the start is moved so that both ends are
    // met. From 0 to 1 the values are 128, 384 and so on, which gives entry i the byte i. From 1
    // to 0 they begin at 65408, byte 255, and end at 128, byte 0.
    const int64_t step = (int64_t(pair.to) - pair.from) >> 8;
    int64_t value = int64_t(pair.from) - (pair.from >> 8) + 128;
    for (uint8_t& entry : table) {
        entry = uint8_t(std::clamp<int64_t>(value, 0, kFixedOne - 1) >> 8);
        value += step;
    }
}

// Values between the ends of a range become the bytes that stand for them.
void BuildLabDecodeTable(const Pair& pair, const Pair& range, uint8_t (&table)[256])
{
    // For a range of 0 to 100 and a pair of 0 to 50, entry 128 has the value 25, a quarter of the
    // range, and becomes 64. A pair equal to the range keeps its bytes exactly, without rounding.
    const int64_t step = (int64_t(pair.to) - pair.from) >> 8;
    for (int i = 0; i < 256; ++i) {
        const int64_t value = pair.from + i * step;
        if (pair == range)
            table[i] = uint8_t(i);
        else if (value <= range.from)
            table[i] = 0;
        else if (value < range.to)
            table[i] = uint8_t((value - range.from) * kFixedOne / (int64_t(range.to) - range.from) >> 8);
        else
            table[i] = 255;
    }
}

} // namespace

void PVXImageDecode::Build(const PVXImageRecord& image, bool invert, const PVXLabCalibration* calibration)
{
    const uint32_t model = image.colorSpace & kPVXModelMask;
    const int components = ComponentsOf(model);
    const bool hasAlpha = image.colorSpace & kPVXHasAlpha;
    // Says where the alpha's pair stands in the array: before the colours or behind them.
    const bool alphaFirst = hasAlpha && !(image.colorSpace & (kPVXLittleEndian | kPVXAlphaLast));
    const int pairs = components + hasAlpha;
    hasValues = image.decode || invert;
    if (!hasValues)
        return;
    // An inversion without an array starts from pairs of 0 and 1.
    for (int i = 0; i < 2 * pairs; ++i)
        values[i] = image.decode ? image.decode[i] : i % 2 * kFixedOne;

    const auto pairAt = [&](int i) { return Pair{values[2 * i], values[2 * i + 1]}; };
    const int firstColor = alphaFirst ? 1 : 0;
    if (hasAlpha) {
        const Pair alpha = pairAt(alphaFirst ? 0 : components);
        changesAlpha = alpha != kWholeRange;
        BuildTable(alpha, alphaTable);
    }
    // Gray samples are single bytes, others take four. Three components stand in bytes 1 to 3,
    // four begin at byte 0.
    sampleBytes = model == kPVXGray ? 1 : 4;
    firstByte = components == 3 ? 1 : 0;
    if (model == kPVXLab) {
        // `changed` is still 0 here, so Apply leaves the colours alone; the table of the alpha is
        // already made.
        if (!calibration)
            return;
        const Fixed* const range = calibration->range;
        const Pair ranges[] = {{0, 100 * kFixedOne}, {range[0], range[1]}, {range[2], range[3]}};
        for (int i = 0; i < 3; ++i) {
            BuildLabDecodeTable(pairAt(firstColor + i), ranges[i], table[i]);
            // One pair that differs sends all three components through their tables.
            changed = pairAt(firstColor + i) != ranges[i] ? 3 : changed;
        }
        return;
    }
    // The alpha's pair is left out. Changing the values themselves puts the inversion into Array()
    // as well as into the tables.
    if (invert)
        for (int i = 2 * firstColor; i < 2 * (firstColor + components); ++i)
            values[i] = SaturateToFixed(int64_t(kFixedOne) - values[i]);
    // With the low byte first, the first table belongs to the last pair.
    const bool reversed = components > 1 && (image.colorSpace & kPVXLittleEndian);
    for (int i = 0; i < components; ++i) {
        const Pair pair = pairAt(firstColor + (reversed ? components - 1 - i : i));
        BuildTable(pair, table[i]);
        changed = pair != kWholeRange ? components : changed;
    }
}

void PVXImageDecode::Apply(uint8_t* samples, uint8_t* alpha, int32_t count) const
{
    // Does nothing when `changed` is 0, in which case the tables may not have been filled.
    for (int component = 0; component < changed; ++component) {
        uint8_t* sample = samples + firstByte + component;
        for (int32_t i = 0; i < count; ++i, sample += sampleBytes)
            *sample = table[component][*sample];
    }
    if (alpha && changesAlpha)
        for (int32_t i = 0; i < count; ++i)
            alpha[i] = alphaTable[alpha[i]];
}

bool PVXImageDecode::IsBlackAndWhite(const Fixed* decode)
{
    // No array means the plain range from 0 to 1.
    return !decode || (decode[0] == 0 && decode[1] == kFixedOne) || (decode[0] == kFixedOne && decode[1] == 0);
}
