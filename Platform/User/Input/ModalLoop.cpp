#include "Platform/User/Input/ModalLoop.h"

bool RunModalLoop(const std::function<bool()>& isDone, const MessageTest& take, const MessageTest& isForOthers)
{
    while (!isDone()) {
        WindowMessage message;
        if (isForOthers) {
            if (!AwaitMessage(&message))
                return false;
            if (isForOthers(message))
                return true;
            if (!PeekMessageA(&message, message.window, message.message, message.message, PM_REMOVE))
                continue; // it has settled itself
        } else if (!GetMessageA(&message, nullptr, 0, 0)) {
            PostQuitMessage(static_cast<int32_t>(message.wParam));
            return false;
        }
        if (take(message))
            continue;
        TranslateMessage(&message);
        DispatchMessageA(&message);
    }
    return true;
}
