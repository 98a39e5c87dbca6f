#pragma once

#include "PlugIns/Interface/ZVViewSuites.h"

bool AddDraftViewType(); // to the host's, for documents
