#include "Platform/User/Input/PastedData.h"

#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/ScreenAccess.h"

#include <optional>

std::string PastedData::Read(const std::string& type)
{
    if (isGivenUp)
        return "";
    std::optional<CursorHandle> before; // of who had to wait
    const std::string data = CurrentScreen().ClipboardData(type, [&] {
        if (!before)
            before = SetCursor(LoadCursorA(nullptr, IDC_WAIT));
        return isGivenUp = TakeKeyPresses(VK_ESCAPE);
    });
    if (before)
        SetCursor(*before);
    return data;
}
