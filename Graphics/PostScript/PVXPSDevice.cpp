/*
 * Keeps one port for all pages of a document and a list of resources shared by the ports that
 * write to it. The port is made for the first page and reused afterwards.
 */
#include "Graphics/PostScript/PVXPSDevice.h"

#include "Graphics/PostScript/PVXPSPort.h"

PVXPSDevice::PVXPSDevice(const PVXMemRecord& memory, PVXPSOutputRecord* output)
    : memory(memory),
      output(output),
      resources(&this->memory)
{
}

PVXPSDevice::~PVXPSDevice()
{
    if (page)
        page->Release(); // first: the text that it still writes needs the resources
    for (int32_t i = 0; i < resources.Count(); ++i)
        resources[i]->release(resources[i]);
}

PVXPort* PVXPSDevice::BeginPage()
{
    // A new port begins its first page in its constructor, so only later pages are begun here.
    if (!page)
        page = static_cast<PVXPSPort*>(PVXNewPSPort(&memory, nullptr, output, this));
    else
        page->BeginPage();
    return page;
}

bool PVXPSDevice::EndPage()
{
    if (!page)
        return false;
    page->EndPage();
    // Asking also clears the error, so it is not reported again for the next page.
    return !page->GetError();
}

PVXPSResource* PVXPSDevice::Find(const void* key) const
{
    for (int32_t i = 0; i < resources.Count(); ++i)
        if (resources[i]->key == key)
            return resources[i];
    return nullptr;
}

bool PVXPSDevice::Register(PVXPSResource* resource)
{
    // On false the resource stays with the caller; once added, it is released by the destructor.
    if (!resources.Reserve(1))
        return false;
    resources.Add(resource);
    return true;
}

void PVXPSDevice::Flush(bool keep)
{
    for (int32_t i = 0; i < resources.Count(); ++i)
        resources[i]->flush(resources[i], 0, 0, keep);
}

// ---- The exports

PVXPSDevice* PVXNewPSDevice(const PVXMemRecord* memory, PVXPSOutputRecord* output)
{
    return PVXNew<PVXPSDevice>(memory, *memory, output);
}

void PVXDeletePSDevice(PVXPSDevice* device)
{
    if (device)
        PVXDelete(&device->memory, device);
}

PVXPort* PVXBeginPSPage(PVXPSDevice* device)
{
    return device->BeginPage();
}

bool PVXEndPSPage(PVXPSDevice* device)
{
    return device->EndPage();
}

PVXPSResource* PVXFindPSResource(PVXPSDevice* device, const void* key)
{
    // A port may have no device; nothing is found then, and registering fails.
    return device ? device->Find(key) : nullptr;
}

bool PVXRegisterPSResource(PVXPSDevice* device, PVXPSResource* resource)
{
    return device && device->Register(resource);
}

void PVXFlushPSResources(PVXPSDevice* device, bool keep)
{
    device->Flush(keep);
}

void PVXMakePSVMAvail(PVXPSDevice*, int32_t)
{
}
