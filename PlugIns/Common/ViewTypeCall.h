#pragma once

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Interface/ZVViewSuites.h"

#include <new>

inline const ZVWindowQueries& Window()
{
    return *Host<ZVViewTypeSuite>().window;
}

template<class View, class Member>
View* TypeDataFor(Member View::*, ZVView* view)
{
    return static_cast<View*>(Window().GetTypeData(view));
}

// The host's call for a window, passed on to the object that the view type keeps for it. `kFailed` is the answer
// without one, and without memory.
template<auto method, int32_t kFailed = 0, class... Arguments>
int32_t CallViewType(ZVView* view, Arguments... arguments)
try {
    auto* const own = TypeDataFor(method, view);
    return own ? (own->*method)(arguments...) : kFailed;
} catch (const std::bad_alloc&) {
    return kFailed;
}
