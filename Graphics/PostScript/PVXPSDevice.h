#pragma once

#include "Graphics/PostScript/PVXPSOutputRecord.h"
#include "Graphics/Raster/ClientArray.h"

class PVXPort;
class PVXPSPort;

// A PostScript document: the port of its pages, and the resources that all its ports share.
class PVXPSDevice {
public:
    PVXPSDevice(const PVXMemRecord& memory, PVXPSOutputRecord* output);
    ~PVXPSDevice();

    PVXPort* BeginPage();
    bool EndPage();

    PVXPSResource* Find(const void* key) const;
    bool Register(PVXPSResource* resource);
    void Flush(bool keep);

    const PVXMemRecord memory;

private:
    PVXPSOutputRecord* const output;
    PVXPSPort* page = nullptr;
    ClientArray<PVXPSResource*> resources;
};
