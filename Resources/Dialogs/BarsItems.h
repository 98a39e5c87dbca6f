#pragma once

// The items of the bars in Bars.rc, which reads this header too.

enum ViewBarItem {
    kViewBarType = 1,
    kViewBarView = 2,
    kViewBarLens = 3,
};

enum InfoBarItem {
    kInfoBarReadout = 2,
    kInfoBarTool = 3,
};
