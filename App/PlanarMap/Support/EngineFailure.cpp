/*
 * Raises engine failures as C++ exceptions while a frame is open; without one, it prints the
 * failure and ends the process.
 */
#include "App/PlanarMap/Support/EngineFailure.h"

#include <cstdio>
#include <cstdlib>

EngineFrame* topexcept1 = nullptr;

void raise1(int32_t code, const char* message)
{
    if (!topexcept1)
        abort1(code, message);
    throw EngineFailure{code, message};
}

void abort1(int32_t code, const char* message)
{
    std::fprintf(stderr, "abort1(%d, %s)\n", code, message ? message : "(null)");
    std::exit(1);
}

void except1reset()
{
    topexcept1 = nullptr;
}
