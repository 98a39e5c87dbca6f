/*
 * Manages the stack of graphics states and mirrors what the printer knows. States are pushed
 * without writing anything; "gsave" follows only when a clip needs it, and popping such a state
 * writes the matching "grestore". Paint settings are compared with the innermost written state.
 */
#include "Graphics/PostScript/PVXPSPort.h"

// A PostScript port's life, and its graphics states.

PVXPort* PVXNewPSPort(const PVXMemRecord* memory, PVXDeleteNotifyProc deleteNotify, PVXPSOutputRecord* output,
                      PVXPSDevice* device)
{
    return NewPort<PVXPSPort>(memory, deleteNotify, output, device);
}

bool PVXInstallObjectFilter(PVXPort* port, PVXObjectFilter* filter, bool strokesAsOutlines, PVXObjectFilter** previous)
{
    return port->GetPortType() == kPVXPostScriptPort &&
           static_cast<PVXPSPort*>(port)->InstallObjectFilter(filter, strokesAsOutlines, previous);
}

PVXPSPort::WritingFilter::WritingFilter(PVXPSPort& port) : port(port)
{
    paint = [](PVXObjectFilter* self, auto... object) {
        return static_cast<WritingFilter*>(self)->port.WriteObject(object...);
    };
    image = [](PVXObjectFilter* self, const PVXImageRecord* record, const void* matrix, uint32_t flags) {
        static_cast<WritingFilter*>(self)->port.WriteImage(*record, matrix, flags);
    };
    release = [](PVXObjectFilter*) {};
}

PVXPSPort::PVXPSPort(const PVXMemRecord& memory, PVXDeleteNotifyProc deleteNotify, PVXPSOutputRecord* output,
                     PVXPSDevice* device)
    : PVXPort(memory, kPVXPostScriptPort, deleteNotify),
      writer(*this, output, device),
      writingFilter(*this),
      pending(Memory())
{
    BeginPage();
}

void PVXPSPort::BeginPage()
{
    // States left from the page before are popped first, so their "grestore" still goes out.
    EndPage();
    pageState.emplace();
    GSave();
}

void PVXPSPort::EndPage()
{
    FlushText();
    while (state)
        PopState();
}

void PVXPSPort::GSave()
{
    if (error)
        return;
    void* const block = PVXNewPtr(Memory(), sizeof(PVXPSGState));
    if (block)
        state = state ? new (block) PVXPSGState(*state) : new (block) PVXPSGState(*this, &writingFilter);
    // An invalid state stays on the stack, so that it is popped and deleted like others.
    error = !block || !state->valid;
}

// Nothing is written, but as on a raster port the group is drawn in device space, and a restore ends it.
void PVXPSPort::StartTransparencyGroup(const PVXRect*)
{
    GSave();
    if (State())
        state->SetMatrix(&kIdentityFixedMatrix, false);
}

void PVXPSPort::GRestore()
{
    if (error)
        return;
    if (state)
        PopState();
    // Popping the bottom state leaves none to draw in.
    if (!state)
        SetError();
}

void PVXPSPort::PopState()
{
    if (state->saved) {
        FlushText(); // while its clip holds
        writer.Text("grestore\n");
    }
    // The parent becomes current before the old state is destroyed.
    PVXDelete(Memory(), std::exchange(state, state->Parent()));
}

PVXPSWrittenState& PVXPSPort::Written()
{
    // The nearest level with a "gsave" holds the printer's present state; without one it is the
    // page's.
    for (PVXPSGState* level = state; level; level = level->Parent())
        if (level->saved)
            return *level->saved;
    return *pageState;
}

// Before a clip, which only "grestore" can take back.
void PVXPSPort::SaveOnce()
{
    // Held text was shown before the clip and must not be cut by it.
    FlushText();
    if (state->saved)
        return;
    // The printer's "gsave" copies its state, so the record starts as a copy of the enclosing one.
    state->saved.emplace(Written());
    writer.Text("gsave\n");
}

void PVXPSPort::WritePaint(const PVXColor& color, uint32_t overPrint)
{
    Written().SetPaint(writer, ColorOf(color), overPrint);
}

bool PVXPSPort::InstallObjectFilter(PVXObjectFilter* filter, bool strokesAsOutlines, PVXObjectFilter** previous)
{
    if (!state)
        return false;
    // Read before installing, which replaces it; the caller gets it only on success.
    PVXObjectFilter* const before = &state->Filter();
    if (!state->Install(filter))
        return false;
    *previous = before;
    if (strokesAsOutlines)
        state->postScript = true;
    return true;
}
