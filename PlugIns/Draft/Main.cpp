/*
 * Answers the host's messages. Startup first calls StayWithHost, whose error ends it, and then
 * adds the view type; only there is the message read as a header. Others get kKVNoError.
 */
#include "PlugIns/Draft/DraftHost.h"
#include "PlugIns/Draft/DraftViewType.h"
#include "PlugIns/Interface/PlugInMain.h"

#include <cstring>

static KVErr DraftStartup(const KVMessageHeader& message)
{
    if (const KVErr error = StayWithHost(message))
        return error;
    return AddDraftViewType() ? kKVNoError : kZVViewTypeNotAdded;
}

KVErr PlugInMain(const char* caller, const char* selector, void* message)
{
    const bool isStartup =
        std::strcmp(caller, kKVInterfaceCaller) == 0 && std::strcmp(selector, kKVStartupSelector) == 0;
    return isStartup ? DraftStartup(*static_cast<KVMessageHeader*>(message)) : kKVNoError;
}
