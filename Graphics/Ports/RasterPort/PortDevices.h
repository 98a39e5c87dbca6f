#pragma once

#include "Graphics/PVX.h"

class ContextDevice;

// The devices of a raster port: those it was given, and those of the screen or, in their place, a device context. They
// are held for the time of a drawing, and told of it through the client's procs.
class PortDevices {
public:
    // Without a device the port draws to the screen, or to the context if there is one; that is owned.
    PortDevices(const PVXPort& port, PVXRasterDevice* device, ContextDevice* context);
    PortDevices(const PortDevices&) = delete;
    ~PortDevices();

    // ---- Which ones there are

    // False when there is no memory.
    bool Attach(PVXRasterDevice* device);
    bool Detach(PVXRasterDevice* device);
    bool HaveAttached() const { return count > 0; }
    // The only one that a drawing reaches, or null.
    PVXRasterDevice* OnlyOne() const;
    // What is drawn in a transparency group reaches only the devices that were attached in it.
    bool OpenGroup(PVXRasterDevice* groupDevice);
    // True when a drawing that began inside the group now holds the devices outside it.
    bool CloseGroup(PVXRasterDevice* groupDevice);
    bool DrawToScreen() const { return usesScreen && groupDepth == 0; }

    void SetOffset(const PVXPoint16& newOffset);
    const PVXPoint16& Offset() const { return offset; }
    // An area of the port as the screen has it.
    PVXRect16 OnScreen(const PVXRect16& area) const;

    // ---- A drawing. One may begin inside another: true for the outermost, which holds the devices.

    bool Begin();
    bool End();
    void Notify();
    // False when the screen is no longer as the port last saw it.
    bool Revalidate();
    void AddPainted(const PVXRect16& area);

    // Walks the devices that a drawing within an area reaches.
    class Walk {
    public:
        Walk(const PortDevices& devices, const PVXRect16& area) : devices(devices), area(area) {}
        // Null when there are no more.
        PVXRasterDevice* Next();
        bool IsOnScreen() const { return nextAttached == 0; } // the one that came last

    private:
        bool Reaches(const PVXRasterDevice* device) const;

        const PortDevices& devices;
        const PVXRect16 area;
        int32_t nextOnScreen = 0;
        int32_t nextAttached = 0;
    };

    bool usesScreen;
    ContextDevice* const context;
    PVXVerifyVisProc verifyVisible = nullptr;
    PVXDevResourceProc resourceProc = nullptr;

private:
    struct Attached {
        PVXRasterDevice* device;
        int32_t groupDepth;
    };
    static constexpr int32_t kInline = 4;

    int32_t ScreenCount() const;
    PVXRasterDevice* OnScreen(int32_t index) const;
    void MoveScreen(int32_t sign);
    void TellScreen(PVXDeviceResource code);
    void TellAttached(PVXDeviceResource code);
    void FreeList();

    const PVXPort& port;
    PVXPoint16 offset = {0, 0};
    int32_t drawings = 0;
    bool holdsScreen = false;
    bool holdsAttached = false;
    int32_t groupDepth = 0;

    int32_t count = 0;
    int32_t capacity = kInline;
    Attached inlineList[kInline];
    Attached* list = inlineList;
};
