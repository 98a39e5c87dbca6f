/*
 * Pumps messages for a nested loop, testing the condition before each wait.
 */
#include "Platform/User/ModalLoop.h"

bool RunModalLoop(const std::function<bool()>& isDone, const std::function<bool(const WindowMessage&)>& take)
{
    while (!isDone()) {
        WindowMessage message;
        if (!GetMessageA(&message, nullptr, 0, 0)) {
            // WM_QUIT has been taken from the queue here, so it is posted again with its exit
            // code.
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
