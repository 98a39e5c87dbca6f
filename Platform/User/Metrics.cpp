#include "Platform/User/Metrics.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/ScreenAccess.h"

#include <array>

using Metrics = std::array<int32_t, kMetricCount>;

// A menu bar is no caption: its height differs from that of every caption with its border, because the program tells
// palettes from other windows by what lies above their client area.
static Metrics UsualMetrics()
{
    Metrics metrics = {};
    metrics[SM_CXVSCROLL] = metrics[SM_CYHSCROLL] = 16;
    metrics[SM_CYCAPTION] = 20;
    metrics[SM_CYSMCAPTION] = 17;
    metrics[SM_CXBORDER] = metrics[SM_CYBORDER] = 1;
    metrics[SM_CXDLGFRAME] = metrics[SM_CYDLGFRAME] = 3;
    metrics[SM_CXFRAME] = metrics[SM_CYFRAME] = 4;
    metrics[SM_CYMENU] = 22;
    metrics[SM_CXDOUBLECLK] = metrics[SM_CYDOUBLECLK] = 4;
    metrics[SM_CXMENUCHECK] = metrics[SM_CYMENUCHECK] = 13;
    return metrics;
}

static Metrics metrics = UsualMetrics();

int32_t GetSystemMetrics(int32_t metric)
{
    if (metric < 0 || metric >= kMetricCount)
        return 0;
    if (metric == SM_CXSCREEN && !metrics[metric])
        return CurrentScreen().Size().width;
    if (metric == SM_CYSCREEN && !metrics[metric])
        return CurrentScreen().Size().height;
    return metrics[metric];
}

void SetSystemMetric(int32_t metric, int32_t value)
{
    if (metric >= 0 && metric < kMetricCount)
        metrics[metric] = value;
}

void ResetMetrics()
{
    metrics = UsualMetrics();
}
