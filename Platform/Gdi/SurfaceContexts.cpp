/*
 * Makes contexts on areas of surfaces and later moves them, with ContextRecord::SetArea doing the
 * work both times.
 */
#include "Platform/Gdi/ContextRecord.h"

DeviceContext CreateSurfaceContext(const SurfaceArea& area)
{
    const auto context = std::make_shared<ContextRecord>();
    context->SetArea(area);
    return AddContext(context);
}

void SetSurfaceArea(DeviceContext dc, const SurfaceArea& area)
{
    // A context that never had an area is left alone.
    ContextRecord* context = ContextRecord::Of(dc);
    if (context && context->area)
        context->SetArea(area);
}
