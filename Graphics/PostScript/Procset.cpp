/*
 * Sends the PVXHeader procedures to the printer when PostScript first needs them. EnsureProcset
 * looks for a resource registered with the device, makes one if there is none, and writes the
 * lines unless they are marked as sent. Flushing the resource clears that mark, so the next call
 * sends them again.
 */
#include "Graphics/PVX.h"
#include "Graphics/PostScript/PSWriter.h"

// The procedures that the library's PostScript relies on, sent once for each document.

namespace {

constexpr int32_t kPrinterBytes = 1650; // what they take there

// The first line is also the resource's key. The operators are defined only for printers that lack them.
const char* const kLines[] = {
    "%%BeginResource: procset PVXHeader 1.0 0\n",
    "%%Version: 1.0\n%%CreationDate: (03/24/95) ()\n",
    "%%Title: (Procedures of the graphics library)\n",
    "userdict/PVXHeader 3 dict dup begin put\n",
    "/str256 256 string def/tmpmatrix matrix def\n",
    "/skip{dup 256 idiv{currentfile PVXHeader/str256 get readstring pop pop}repeat\n",
    "currentfile PVXHeader/str256 get 0 4 -1 roll 256 mod getinterval readstring pop pop}bind def\n",
    "end\nuserdict begin\n",
    "/setcmykcolor where{pop}{/setcmykcolor{1 sub 4 1 roll 3{3 index add\n",
    "neg dup 0 lt{pop 0}if 3 1 roll}repeat setrgbcolor pop}bind def}ifelse\n",
    "/setcustomcolor where{pop}{/setcustomcolor{exch aload pop pop 4\n",
    "{4 index mul 4 1 roll}repeat setcmykcolor pop}bind def}ifelse\n",
    "/setoverprint where{pop}{/setoverprint/pop load def}ifelse\n",
    "/setstrokeadjust where{pop}{/setstrokeadjust/pop load def}ifelse\n",
    "end\n%%EndResource\n",
};

// It outlives the port that made it.
struct Procset : PVXPSResource {
    // A copy of the client's memory record, since the port's own may be gone when the block is
    // freed.
    PVXMemRecord memory;
    PVXPSOutputRecord* output;
    bool isSent;
};

void Flush(PVXPSResource* resource, uintptr_t, uintptr_t, bool keep)
{
    constexpr std::string_view kRemoval = "userdict /PVXHeader undef\n";
    Procset& procset = *static_cast<Procset*>(resource);
    // When the printer is not to keep the procedures, they are taken out of userdict. The mark is
    // cleared in either case.
    if (!keep)
        procset.output->text->Write(kRemoval.data(), kRemoval.size());
    procset.isSent = false;
}

void Release(PVXPSResource* resource)
{
    // The record lies inside the block that it frees, so it is copied out first.
    const PVXMemRecord memory = static_cast<Procset*>(resource)->memory;
    PVXDeletePtr(&memory, resource);
}

// Null when there is no memory.
Procset* ProcsetOf(const PSWriter& writer)
{
    if (PVXPSResource* const known = PVXFindPSResource(writer.device, kLines[0]))
        return static_cast<Procset*>(known);
    void* const block = PVXNewPtr(writer.port.Memory(), sizeof(Procset));
    if (!block)
        return nullptr;
    auto* const procset = new (block) Procset{{kLines[0], Flush, Release}, *writer.port.Memory(), writer.output, false};
    // From here on the device's list has the resource, and Release is called through it. If it was
    // not taken, the block is freed at once.
    if (PVXRegisterPSResource(writer.device, procset))
        return procset;
    Release(procset);
    return nullptr;
}

} // namespace

PSWriter& PSWriter::EnsureProcset()
{
    Procset* const procset = ProcsetOf(*this);
    if (!procset) {
        // The writer is returned even then, so that chained calls can go on; the port's error
        // tells of the failure.
        port.SetError();
    } else if (!std::exchange(procset->isSent, true)) {
        PVXMakePSVMAvail(device, kPrinterBytes);
        for (const char* line : kLines)
            Text(line);
    }
    return *this;
}
