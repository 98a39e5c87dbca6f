#pragma once

#include <cstdint>

struct SumsSuite {
    static constexpr char kName[] = "Sums";
    static constexpr int32_t kVersion = 7;

    int (*Add)(int a, int b);
};

// The test's, to which the plug-ins tell what they are sent.
struct DiarySuite {
    static constexpr char kName[] = "Diary";
    static constexpr int32_t kVersion = 1;

    void (*Note)(const char* who, const char* what);
};
