/*
 * Moves the host's progress bar and busy cursor during a render and notices a cancel. The
 * constructor sizes the bar for the rows and a share for the geometry; ObjectPrepared and the two
 * advances then end in GoesOn, which remembers a cancel, so that later calls answer false as well.
 */
#include "PlugIns/Raster/Plugin/RenderProgress.h"

#include "PlugIns/Common/Facets/RenderUnits.h"
#include "PlugIns/Raster/Plugin/RasterHost.h"

constexpr int32_t kExportSteps = 20;

static const ZVProgressSuite& Bar()
{
    return Host<ZVProgressSuite>();
}

RenderProgress::RenderProgress(ZVObject* scene, int32_t rows)
{
    constexpr PlugInString kRenderingTitle = {265, 1}; // the host's
    constexpr int32_t kStepsBesideRows = 30;
    constexpr double kGeometryShare = 0.3;

    Bar().SetStatus(TextOf(kRenderingTitle, nullptr).c_str());
    Bar().SetText(TextOf(kRasterProgressText).c_str());

    // 1000 rows give 309 steps for geometry and 1339 in all. A scene without render units counts
    // as one, against a division by zero.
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

bool RenderProgress::ObjectPrepared(size_t done, size_t count)
{
    // Multiplied first, as these are whole numbers: 3 of 7 objects give 8. The count must not be
    // 0.
    Bar().SetValue(int32_t(kExportSteps * done / count));
    return GoesOn();
}

void RenderProgress::SceneExported()
{
    Bar().SetValue(kExportSteps);
    Bar().SpinBusyCursor();
}

bool RenderProgress::AdvanceOver(ZVObject* surface)
{
    // Cut to whole steps: a small surface may add 0, yet still asks for a cancel.
    return Advance(int32_t(float(RenderUnitsOf(Objects().any->GetType(surface))) * stepsPerUnit));
}

bool RenderProgress::Advance(int32_t steps)
{
    Bar().Increment(steps);
    return GoesOn();
}

bool RenderProgress::GoesOn()
{
    Bar().SpinBusyCursor();
    isCancelled = isCancelled || Bar().TestCancel();
    return !isCancelled;
}

ProgressDisplay::ProgressDisplay()
{
    Bar().Begin();
    Bar().BeginBusyCursor();
}

ProgressDisplay::~ProgressDisplay()
{
    Bar().EndBusyCursor();
    Bar().End();
}
