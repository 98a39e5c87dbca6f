#pragma once

#include "PlugIns/Interface/ZVViewSuites.h"

// The tables through which plug-ins register view types, and these work on their windows.

extern const ZVViewMgrSuite kZVViewMgr;
extern const ZVDefaultViewerSuite kZVDefaultViewer;
extern const ZVViewTypeSuite kZVViewType;
