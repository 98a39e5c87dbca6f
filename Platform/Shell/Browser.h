#pragma once

#include "Platform/User/Windows/Windows.h"

// Conversations with the user's browser: the layer answers them itself and hands the address to the desktop.
using DdeStringHandle = struct DdeString*;
using DdeConversation = struct DdeConversationRecord*;
using DdeData = const struct DdeDataBlock*;

constexpr uint32_t APPCMD_CLIENTONLY = 0x10;
constexpr uint32_t CBF_SKIP_REGISTRATIONS = 0x80000, CBF_SKIP_UNREGISTRATIONS = 0x100000,
                   CBF_SKIP_CONNECT_CONFIRMS = 0x40000, CBF_SKIP_DISCONNECTS = 0x200000,
                   CBF_SKIP_ALLNOTIFICATIONS = 0x3C0000;
constexpr int32_t CP_WINANSI = 1004;
constexpr uint32_t XTYP_REQUEST = 0x20B0;

// 0 when it succeeds; `instance` becomes the number for the calls below.
uint32_t DdeInitializeA(uint32_t* instance, void* callback, uint32_t flags);
DdeStringHandle DdeCreateStringHandleA(uint32_t instance, const char* text, int32_t codePage);
bool DdeFreeStringHandle(uint32_t instance, DdeStringHandle text);
// Topics "WWW_OpenURL" and "WWW_Activate" of any browser; null for others, and where the desktop can open no addresses.
DdeConversation DdeConnect(uint32_t instance, DdeStringHandle service, DdeStringHandle topic);
// An item "address,,..." opens the address; its browser comes to the front by itself. Null when that fails. The answer
// needs not be freed.
DdeData DdeClientTransaction(DdeConversation conversation, DdeStringHandle item, uint32_t format, uint32_t type,
                             uint32_t milliseconds);
bool DdeDisconnect(DdeConversation conversation);

// The program that opens the file, into 260 characters. Above 32 when there is one.
uintptr_t FindExecutableA(const char* file, const char* folder, char* program);

// Help is an HTML file, shown in the browser at the anchor "topic<number>", "search" or "help" (on help itself). Of
// several calls for one command only the last page is shown, when the next message is taken; a file that is missing is
// reported then.
constexpr uint32_t HELP_CONTEXT = 1, HELP_QUIT = 2, HELP_CONTENTS = 3, HELP_HELPONHELP = 4, HELP_COMMAND = 0x102;
// `data`: the topic's number, or for HELP_COMMAND the macro's text: "Contents()" or "Search()".
bool WinHelpA(WindowHandle owner, const char* file, uint32_t command, uintptr_t data);
