#pragma once

#include "App/PlugIn/Suites/Slot.h"
#include "App/PlugIn/Views/ViewTypeHandler.h"

// The Create procedure of a view type whose windows each get a handler of that class.
template<class Handler>
constexpr ZVViewProc kCreateHandler = Slot([](ViewHandlerAdapter& view) {
    ViewHandlerAdapter::Entry* const entry = view.CurrentEntry();
    if (entry)
        entry->handler.reset(new Handler(view));
    return entry && entry->handler;
});

template<class Body, class Answer, class... Parameters>
constexpr auto HandlerSlotFor(Answer (Body::*)(ViewTypeHandler&, Parameters...) const)
{
    return Slot([](ViewHandlerAdapter& view, Parameters... arguments) -> int32_t {
        ViewTypeHandler* const handler = view.CurrentHandler();
        if (!handler)
            return 0;
        if constexpr (std::is_void_v<Answer>)
            return Body()(*handler, arguments...), 1;
        else
            return Body()(*handler, arguments...);
    });
}

// A Slot whose lambda takes the handler of the view's current entry first. Without one the answer is 0; a lambda that
// answers nothing has succeeded, which is 1.
template<class Body>
constexpr auto HandlerSlot(Body)
{
    return HandlerSlotFor(&Body::operator());
}
