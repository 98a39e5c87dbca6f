/*
 * Keeps the filter that sees a state's objects: a nested state inherits its parent's filter but
 * releases only those installed in itself.
 */
#include "Graphics/PostScript/PVXPSGState.h"

PVXPSGState::PVXPSGState(PVXPort& port, PVXObjectFilter* writingFilter)
    : PVXGState(port, kIdentityFixedMatrix),
      filter(writingFilter),
      installed(memory)
{
}

PVXPSGState::PVXPSGState(PVXPSGState& parent) : PVXGState(parent), filter(parent.filter), installed(memory)
{
}

PVXPSGState::~PVXPSGState()
{
    for (int32_t i = 0; i < installed.Count(); ++i)
        installed[i]->release(installed[i]);
}

bool PVXPSGState::Install(PVXObjectFilter* newFilter)
{
    // Room comes first, so a failure leaves the old filter working.
    if (!installed.Reserve(1))
        return false;
    installed.Add(newFilter);
    filter = newFilter;
    return true;
}
