#pragma once

#include "Graphics/Raster/LineStepper.h"

#ifdef __SSE2__
#include <emmintrin.h>
#endif

// What a sweep does with every edge in every row, eight edges at a time where the processor can. Arrays have room for
// this many values behind their last.
constexpr int32_t kStepPadding = 8;

// How each column lies to the one before.
enum class ColumnOrder {
    apart, // all greater
    meeting,
    mixed, // some smaller
};

// Writes the columns of the edges, cut to [left, right], and moves the edges to the next row.
inline ColumnOrder StepColumns(int64_t* x, const int64_t* step, int32_t count, int16_t left, int16_t right,
                               int16_t* columns);

#ifdef __SSE2__

inline __m128i LoadVector(const void* from)
{
    return _mm_loadu_si128(static_cast<const __m128i*>(from));
}

inline void StoreVector(void* to, __m128i value)
{
    _mm_storeu_si128(static_cast<__m128i*>(to), value);
}

inline __m128i StepFourColumns(int64_t* x, const int64_t* step)
{
    const __m128i a = LoadVector(x), b = LoadVector(x + 2);
    StoreVector(x, _mm_add_epi64(a, LoadVector(step)));
    StoreVector(x + 2, _mm_add_epi64(b, LoadVector(step + 2)));
    const __m128 upper = _mm_shuffle_ps(_mm_castsi128_ps(a), _mm_castsi128_ps(b), _MM_SHUFFLE(3, 1, 3, 1));
    return _mm_srai_epi32(_mm_castps_si128(upper), kColumnBits - 32);
}

inline ColumnOrder StepColumns(int64_t* x, const int64_t* step, int32_t count, int16_t left, int16_t right,
                               int16_t* columns)
{
    const __m128i lowest = _mm_set1_epi16(left), highest = _mm_set1_epi16(right);
    int before = INT16_MIN; // the column before these eight
    int smaller = 0, notGreater = 0;
    for (int32_t i = 0; i < count; i += 8) {
        const __m128i wide =
            _mm_packs_epi32(StepFourColumns(x + i, step + i), StepFourColumns(x + i + 4, step + i + 4));
        const __m128i eight = _mm_min_epi16(_mm_max_epi16(wide, lowest), highest);
        StoreVector(columns + i, eight);
        const __m128i neighbours = _mm_insert_epi16(_mm_slli_si128(eight, sizeof(int16_t)), before, 0);
        const int counted = count - i < 8 ? (1 << 2 * (count - i)) - 1 : 0xFFFF;
        smaller |= _mm_movemask_epi8(_mm_cmpgt_epi16(neighbours, eight)) & counted;
        notGreater |= ~_mm_movemask_epi8(_mm_cmpgt_epi16(eight, neighbours)) & counted;
        before = _mm_extract_epi16(eight, 7);
    }
    return notGreater == 0 ? ColumnOrder::apart : smaller == 0 ? ColumnOrder::meeting : ColumnOrder::mixed;
}

#else

inline ColumnOrder StepColumns(int64_t* x, const int64_t* step, int32_t count, int16_t left, int16_t right,
                               int16_t* columns)
{
    ColumnOrder order = ColumnOrder::apart;
    for (int32_t i = 0; i < count; ++i) {
        columns[i] = int16_t(std::clamp<int32_t>(WholeColumn(x[i]), left, right));
        x[i] = Stepped(x[i], step[i]);
        if (i > 0 && columns[i] <= columns[i - 1])
            order = std::max(order, columns[i] < columns[i - 1] ? ColumnOrder::mixed : ColumnOrder::meeting);
    }
    return order;
}

#endif
