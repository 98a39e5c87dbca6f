/*
 * Plays the browser's side of a DDE conversation inside the program. DdeConnect accepts a topic,
 * and DdeClientTransaction cuts the address out of the item and gives it to the desktop through
 * OpenAddress. String handles and conversations are allocated here and belong to the caller until
 * DdeFreeStringHandle or DdeDisconnect.
 */
#include "Platform/Shell/Browser.h"

#include "Platform/Kernel/Files/Files.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/TextCode.h"
#include "Platform/Shell/DesktopBrowser.h"
#include "Platform/Shell/Exchange/Clipboard.h"

#include <cstring>
#include <strings.h>

struct DdeString {
    const std::string text;
};

enum class BrowserTopic { kOpen, kActivate };

struct DdeConversationRecord {
    const BrowserTopic topic;
};

struct DdeDataBlock {};

// Stands for success by not being null; it is static, so nobody has to free it.
static constexpr DdeDataBlock kDone;

uint32_t DdeInitializeA(uint32_t* instance, void*, uint32_t)
{
    *instance = 1;
    return 0;
}

DdeStringHandle DdeCreateStringHandleA(uint32_t, const char* text, int32_t)
{
    return new DdeString{text};
}

bool DdeFreeStringHandle(uint32_t, DdeStringHandle text)
{
    const bool isOne = text;
    delete text;
    return isOne;
}

DdeConversation DdeConnect(uint32_t, DdeStringHandle service, DdeStringHandle topic)
{
    // Without an opener the conversation is refused here already. The service's name is not
    // compared.
    if (!service || !topic || AddressOpener().empty())
        return nullptr;
    if (strcasecmp(topic->text.c_str(), "WWW_OpenURL") == 0)
        return new DdeConversationRecord{BrowserTopic::kOpen};
    if (strcasecmp(topic->text.c_str(), "WWW_Activate") == 0)
        return new DdeConversationRecord{BrowserTopic::kActivate};
    return nullptr;
}

// Behind the address stand ",,", the number of a browser window and more commas; the address may hold commas itself.
static std::string AddressOf(const std::string& item)
{
    // Searches from the end for commas with a digit behind them: in "a,,b,,1,," the last pair has
    // none, the one before the 1 does, and "a,,b" remains. Without any pair the whole item is the
    // address.
    size_t end = item.rfind(",,");
    while (end != std::string::npos && end > 0 && !std::isdigit(static_cast<uint8_t>(item[end + 2])))
        end = item.rfind(",,", end - 1);
    return item.substr(0, end);
}

DdeData DdeClientTransaction(DdeConversation conversation, DdeStringHandle item, uint32_t format, uint32_t type,
                             uint32_t)
{
    if (!conversation || !item || format != CF_TEXT || type != XTYP_REQUEST)
        return nullptr;
    // Succeeds without doing anything.
    if (conversation->topic == BrowserTopic::kActivate)
        return &kDone;
    const std::string address = AddressOf(item->text);
    return !address.empty() && OpenAddress(ToUtf8(address)) ? &kDone : nullptr;
}

bool DdeDisconnect(DdeConversation conversation)
{
    const bool isOne = conversation;
    delete conversation;
    return isOne;
}

uintptr_t FindExecutableA(const char* file, const char*, char* program)
{
    constexpr uintptr_t kFileNotFound = 2, kNoProgram = 31, kFound = 33;
    constexpr size_t kRoom = 260;
    const std::string opener = AddressOpener(), path = opener.empty() ? "" : ProgramPath(opener);
    *program = 0;
    if (GetFileAttributesA(file) == kNoFileAttributes)
        return kFileNotFound;
    // The room includes the closing zero: a path of 259 characters fits, one of 260 does not.
    if (path.empty() || path.size() >= kRoom)
        return kNoProgram;
    std::strcpy(program, path.c_str());
    return kFound;
}
