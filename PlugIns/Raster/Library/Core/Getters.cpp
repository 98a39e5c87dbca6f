/*
 * Turns text into typed values. Numbers walks through the fields between commas, the NiGet
 * functions build single values from it, and a table indexed by type lets NiGetValue store the
 * right one as plain bytes. Strings and matrices are handled before the table is asked, and types
 * for a whole batch share the entry of their single type.
 */
#include "PlugIns/Raster/Library/Core/Getters.h"

#include <charconv>
#include <cstring>
#include <string_view>

namespace {

// PT_FLOAT_ARRAY is 26, and 26 - 20 gives 6, PT_FLOAT. The two runs of types have to keep the same
// order for this.
constexpr int kPerSampleOffset = PT_BYTE_ARRAY - PT_BYTE;
constexpr float kFullByte = 255;
constexpr float kFullFixedColor = 1024;

class Numbers {
public:
    explicit Numbers(std::string_view text) : rest(text) {}

    bool AtEnd() const { return rest.empty(); }

    template<class Number>
    Number Next(Number missing)
    {
        std::string_view field = rest.substr(0, rest.find(','));
        // Takes the comma as well; the last field has none, hence the limit.
        rest.remove_prefix(std::min(field.size() + 1, rest.size()));
        // std::from_chars accepts neither leading blanks nor a plus sign.
        field.remove_prefix(std::min(field.find_first_not_of(" \t\r\n+"), field.size()));
        // On failure `missing` keeps its value, so "1,,3" read with 0 gives 1, 0, 3. Text after a
        // number is ignored.
        std::from_chars(field.data(), field.data() + field.size(), missing);
        return missing;
    }

    float NextFloat(float missing = 0) { return Next(missing); }
    // Read in 64 bits so that unsigned values keep their bit pattern: "4294967295" becomes -1
    // instead of being out of range.
    int32_t NextInt() { return int32_t(Next<int64_t>(0)); }
    // Braces evaluate from left to right, which the order of the fields depends on.
    NiColor NextColor(float missing) { return {Next(missing), Next(missing), Next(missing), Next(missing)}; }

private:
    std::string_view rest;
};

template<class Word>
std::array<Word, 4> Scaled(const NiColor& color, float full)
{
    const auto word = [&](float level) { return Word(NiTruncate<int32_t>(double(level) * full)); };
    return {word(color.r), word(color.g), word(color.b), word(color.a)};
}

char FirstCharacter(const char* text)
{
    return *text;
}

struct Getter {
    size_t size = 0;
    void (*store)(const char* text, void* storage) = nullptr;
};

template<auto get>
constexpr Getter kGetter = {sizeof get(""), [](const char* text, void* storage) {
                                const auto value = get(text);
                                // Copying bytes asks no alignment of the storage.
                                std::memcpy(storage, &value, sizeof value);
                            }};

// By type.
constexpr Getter kGetters[] = {
    {},
    kGetter<NiGetByte>,
    kGetter<NiGetShort>,
    kGetter<NiGetInt>,
    kGetter<NiGetInt>,
    kGetter<FirstCharacter>,
    kGetter<NiGetFloat>,
    kGetter<NiGetFixed>,
    kGetter<NiGetFixed3>,
    kGetter<NiGetFloat3>,
    kGetter<NiGetFloat2>,
    kGetter<NiGetColorBytes>,
    kGetter<NiGetColorFixed>,
    kGetter<NiGetColor>,
    kGetter<NiGetColorPair>,
    kGetter<NiGetInt2>,
};

Getter GetterOf(NiParamType type)
{
    const size_t single = NiIsPerSample(type) ? type - kPerSampleOffset : type;
    // Types beyond the table, such as the matrices, get an empty getter with size 0.
    return single < std::size(kGetters) ? kGetters[single] : Getter{};
}

} // namespace

size_t NiParamTypeSize(NiParamType type)
{
    return GetterOf(type).size;
}

void NiGetValue(NiParamType type, const char* text, void* storage, size_t capacity)
{
    // Has to come before the table: PT_STRING lies among the types for a batch, and 25 - 20 would
    // make it PT_CHAR.
    if (type == PT_STRING)
        return NiGetString(text, {static_cast<char*>(storage), capacity});
    if (type == PT_MATRIX3 || type == PT_MATRIX3_ALIAS)
        return NiGetMatrix(text, static_cast<float*>(storage), 3, 3);
    const Getter getter = GetterOf(type);
    if (!getter.store)
        return;
    getter.store(text, storage);
    // The text is parsed once; the other samples copy the first.
    for (int sample = 1; NiIsPerSample(type) && sample < kNiBatch; ++sample)
        std::memcpy(static_cast<char*>(storage) + sample * getter.size, storage, getter.size);
}

uint8_t NiGetByte(const char* text)
{
    return uint8_t(NiGetInt(text));
}

int16_t NiGetShort(const char* text)
{
    return int16_t(NiGetInt(text));
}

int32_t NiGetInt(const char* text)
{
    return Numbers(text).NextInt();
}

std::array<int32_t, 2> NiGetInt2(const char* text)
{
    Numbers numbers(text);
    return {numbers.NextInt(), numbers.NextInt()};
}

float NiGetFloat(const char* text)
{
    return Numbers(text).NextFloat();
}

NiVector2 NiGetFloat2(const char* text)
{
    Numbers numbers(text);
    return {numbers.NextFloat(), numbers.NextFloat()};
}

NiVector NiGetFloat3(const char* text)
{
    Numbers numbers(text);
    return {numbers.NextFloat(), numbers.NextFloat(), numbers.NextFloat()};
}

NiFixed NiGetFixed(const char* text)
{
    return NiToFixed(NiGetFloat(text));
}

std::array<NiFixed, 3> NiGetFixed3(const char* text)
{
    const NiVector numbers = NiGetFloat3(text);
    return {NiToFixed(numbers.x), NiToFixed(numbers.y), NiToFixed(numbers.z)};
}

std::array<uint8_t, 4> NiGetColorBytes(const char* text)
{
    return Scaled<uint8_t>(Numbers(text).NextColor(0), kFullByte);
}

std::array<int16_t, 4> NiGetColorFixed(const char* text)
{
    return Scaled<int16_t>(NiGetColor(text), kFullFixedColor);
}

NiColor NiGetColor(const char* text)
{
    return Numbers(text).NextColor(1);
}

NiColorSample NiGetColorPair(const char* text)
{
    Numbers numbers(text);
    const NiColor first = numbers.NextColor(1);
    // Four numbers fill both colours alike. A fifth starts a second colour, whose other parts are
    // then 1.
    return {first, numbers.AtEnd() ? first : numbers.NextColor(1)};
}

void NiGetString(const char* text, std::span<char> out)
{
    std::string_view value = text;
    if (value.starts_with('"')) {
        value.remove_prefix(1);
        // Drops the last character, taken to be the closing quote; a lone quote gives an empty
        // string.
        value.remove_suffix(!value.empty());
    }
    if (!out.empty())
        out[value.copy(out.data(), out.size() - 1)] = '\0';
}

void NiGetMatrix(const char* text, float* out, int n, int m)
{
    Numbers numbers(text);
    // For 3 x 3, the numbers go to places 0, 3, 6, 1, 4, 7, 2, 5, 8.
    for (int k = 0; k < n * m; ++k)
        out[k / m + k % m * n] = numbers.NextFloat(k / m == k % m ? 1 : 0);
}
