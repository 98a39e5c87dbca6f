/*
 * Maps the names of constants to their values and looks them up for SourceReader, whose Term asks
 * for a word that stands where a number belongs. A name that is neither listed here nor defined by
 * the source itself ends there as an error, so a source that uses a new style or key needs an
 * entry here.
 */
#include "Resources/Compiler/SourceConstants.h"

#include "Platform/Screen/Keys.h"
#include "Platform/User/Dialogs/Dialogs.h"

#include <map>

// The "#" gives the name as it is spelled, even where the constant is itself a macro, while the
// cast takes its value. Without the cast a negative constant would be a narrowing error inside the
// braces.
#define NAMED(constant)                                                                                                \
    {                                                                                                                  \
#constant, static_cast < uint32_t>(constant)                                                                   \
    }

// Those that some source uses.
static const std::map<std::string, uint32_t> constants = {
    {"IDC_STATIC", UINT32_MAX},

    NAMED(WS_POPUP),
    NAMED(WS_CHILD),
    NAMED(WS_VISIBLE),
    NAMED(WS_DISABLED),
    NAMED(WS_CLIPSIBLINGS),
    NAMED(WS_BORDER),
    NAMED(WS_CAPTION),
    NAMED(WS_VSCROLL),
    NAMED(WS_SYSMENU),
    NAMED(WS_GROUP),
    NAMED(WS_TABSTOP),
    NAMED(WS_EX_TOOLWINDOW),
    NAMED(WS_EX_WINDOWEDGE),
    NAMED(WS_EX_CLIENTEDGE),
    NAMED(DS_MODALFRAME),
    NAMED(DS_CONTROL),
    NAMED(DS_QUESTION),

    NAMED(SS_ICON),
    NAMED(SS_GRAYRECT),
    NAMED(SS_GRAYFRAME),
    NAMED(SS_SIMPLE),
    NAMED(SS_BITMAP),
    NAMED(SS_NOPREFIX),
    NAMED(ES_RIGHT),
    NAMED(ES_AUTOHSCROLL),
    NAMED(CBS_DROPDOWNLIST),
    NAMED(LBS_NOTIFY),
    NAMED(LBS_MULTIPLESEL),
    NAMED(LBS_OWNERDRAWFIXED),
    NAMED(LBS_HASSTRINGS),
    NAMED(SBS_HORZ),
    NAMED(SBS_VERT),

    NAMED(VK_ADD),
    NAMED(VK_SUBTRACT),
    NAMED(VK_F1),
    {"VK_F2", VK_F1 + 1},
    {"VK_F3", VK_F1 + 2},
    NAMED(VK_F4),
    {"VK_F5", VK_F1 + 4},
    NAMED(VK_F6),
    {"VK_F7", VK_F1 + 6},
    {"VK_F8", VK_F1 + 7},
    {"VK_F9", VK_F1 + 8},
    NAMED(VK_F10),
    {"VK_F11", VK_F1 + 10},
    NAMED(VK_F12),
    NAMED(VK_OEM_PLUS),
    NAMED(VK_OEM_COMMA),
    NAMED(VK_OEM_MINUS),
    NAMED(VK_OEM_PERIOD),
    NAMED(VK_OEM_OPEN),
    NAMED(VK_OEM_CLOSE),
};

const uint32_t* FindConstant(const std::string& name)
{
    // Case counts here, unlike in keywords. The pointer stays valid because the map is static and
    // never changes.
    const auto found = constants.find(name);
    return found == constants.end() ? nullptr : &found->second;
}
