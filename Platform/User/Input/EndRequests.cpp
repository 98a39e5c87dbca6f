#include "Platform/User/Input/EndRequests.h"

#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/ScreenAccess.h"
#include "Platform/User/Windows/WindowTree.h"

#include <algorithm>
#include <utility>

static EndRequest waiting = EndRequest::kNone;

void ResetEndRequest()
{
    waiting = EndRequest::kNone;
}

void RequestEnd(EndRequest request)
{
    const WindowRecord* main = MainWindow();
    if (!main)
        return PostQuitMessage(0);
    const bool hasDialog = main->Has(WS_DISABLED);
    if (main->Has(WS_MINIMIZE) || request != EndRequest::kClose) // it may have a question
        CurrentScreen().BringToFront();
    if (hasDialog && request == EndRequest::kClose)
        return;
    waiting = std::max(waiting, request);
    if (const WindowHandle holder = GetCapture()) {
        SendMessageA(holder, WM_CANCELMODE, 0, 0);
        PostMessageA(nullptr, 0, 0, 0); // its loop looks when a message has come
    }
}

// The program saves what the user wants to keep, and may refuse.
void DeliverEndRequest()
{
    const WindowRecord* main = waiting == EndRequest::kNone ? nullptr : MainWindow();
    if (!main || main->Has(WS_DISABLED))
        return;
    const WindowHandle window = main->handle;
    const EndRequest request = std::exchange(waiting, EndRequest::kNone);
    bool mayEnd = false;
    if (request == EndRequest::kClose)
        SendMessageA(window, WM_SYSCOMMAND, SC_CLOSE, 0);
    else
        mayEnd = SendMessageA(window, WM_QUERYENDSESSION, 0, request == EndRequest::kSessionEnded);
    // The user has answered for what came meanwhile too.
    CurrentScreen().AnswerSessionEnd(mayEnd || !MainWindow());
    ResetEndRequest();
    if (!mayEnd || request == EndRequest::kLogout)
        return;
    SendMessageA(window, WM_ENDSESSION, true, 0);
    PostQuitMessage(0);
}
