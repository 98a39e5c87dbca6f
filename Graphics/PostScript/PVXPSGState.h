#pragma once

#include "Graphics/Ports/PVXGState.h"
#include "Graphics/PostScript/PVXObjectFilter.h"
#include "Graphics/PostScript/PVXPSWrittenState.h"
#include "Graphics/Raster/ClientArray.h"

// A graphics state of a PostScript port. The printer gets one of its own only when something clips in it.
class PVXPSGState final : public PVXGState {
public:
    PVXPSGState(PVXPort& port, PVXObjectFilter* writingFilter);
    PVXPSGState(PVXPSGState& parent);
    ~PVXPSGState() override;

    PVXPSGState* Parent() const { return static_cast<PVXPSGState*>(parent); }
    bool StrokesAreOutlines() const { return postScript; }

    PVXObjectFilter& Filter() const { return *filter; }
    bool Install(PVXObjectFilter* newFilter); // false when there is no memory

    std::optional<PVXPSWrittenState> saved; // once "gsave" has been written: the printer's state from then on

private:
    PVXObjectFilter* filter;
    ClientArray<PVXObjectFilter*> installed; // in this state
};
