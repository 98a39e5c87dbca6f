#pragma once

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Interface/ZVObjectSuite.h"

#include <string>

inline KVPlugin* DraftPlugin = nullptr;

enum DraftString { kDraftName = 1, kDraftProgressText = 2 };
std::string LoadDraftString(DraftString string);

void DraftReportError(); // that memory has run out
