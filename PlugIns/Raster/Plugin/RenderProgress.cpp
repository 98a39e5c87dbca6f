#include "PlugIns/Raster/Plugin/RenderProgress.h"

#include "PlugIns/Interface/ZVServiceSuites.h"
#include "PlugIns/Raster/Plugin/RasterHost.h"

static const ZVProgressSuite& Bar()
{
    return Host<ZVProgressSuite>();
}

RenderProgress::RenderProgress(ZVObject* scene, int32_t rows)
{
    constexpr int32_t kHostTitles = 265, kRenderingTitle = 1;
    constexpr int32_t kStepsBesideRows = 30;
    constexpr double kGeometryShare = 0.3;

    HostText title = {};
    Bar().LoadString(title.data(), kHostTitles, kRenderingTitle);
    Bar().SetStatus(title.data());
    Bar().SetText(LoadRasterString(kRasterProgressText).data());

    const double geometrySteps = (rows + kStepsBesideRows) * kGeometryShare;
    stepsPerUnit = float(geometrySteps / std::max(Objects().group->GroupCountRenderUnits(scene, false), 1));
    total = int32_t(rows + kStepsBesideRows + geometrySteps);
    Bar().SetTotal(total);
    Bar().SetValue(0);
}

RenderProgress::~RenderProgress()
{
    Bar().SetValue(total);
}

void RenderProgress::SceneExported()
{
    constexpr int32_t kExportSteps = 20;
    Bar().SetValue(kExportSteps);
    Bar().SpinBusyCursor();
}

bool RenderProgress::AdvanceByUnits(int32_t units)
{
    return Advance(int32_t(float(units) * stepsPerUnit));
}

bool RenderProgress::Advance(int32_t steps)
{
    Bar().Increment(steps);
    Bar().SpinBusyCursor();
    isCancelled = isCancelled || Bar().TestCancel();
    return !isCancelled;
}
