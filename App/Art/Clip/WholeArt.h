#pragma once

#include "App/System/Failure.h"

class Art;

// Runs `make`, which answers new art or null, and answers that. Where memory runs out anywhere in it, the
// answer is null and nothing is left: art that is made of parts must not take a part that failed for one of
// which nothing came.
template<class Make>
Art* MakeWhole(Make make)
{
    Art* made = nullptr;
    const int failure = FailureTrap::Run([&] { made = make(); });
    return failure ? nullptr : made;
}
