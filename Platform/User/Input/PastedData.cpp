#include "Platform/User/Input/PastedData.h"

#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/ScreenAccess.h"

#include <cerrno>
#include <optional>

std::string PastedData::Read(const std::string& type)
{
    if (failure)
        return "";
    std::optional<CursorHandle> before; // of who had to wait
    const std::string data = CurrentScreen().ClipboardData(type, [&] {
        if (!before)
            before = SetCursor(LoadCursorA(nullptr, IDC_WAIT));
        failure = TakeKeyPresses(VK_ESCAPE) ? ECANCELED : 0;
        return failure != 0;
    });
    if (!failure && CurrentScreen().IsClipboardSilent())
        failure = ETIMEDOUT;
    if (before)
        SetCursor(*before);
    return data;
}
