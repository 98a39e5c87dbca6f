#pragma once

#include "App/Framework/Drawing/DrawingPort.h"
#include "App/System/BusyTicker.h"

#include <optional>

// The guards under which view types draw.

// The port draws into the window, whether or not the caller has opened that phase.
class OnScreen {
public:
    explicit OnScreen(DrawingPort& port)
    {
        if (!port.IsInScreenPhase())
            phase.emplace(port);
    }

private:
    std::optional<ScreenDrawing> phase;
};

// The port draws into that area of a world, which takes the port's origin. The area must not be empty.
class WorldDrawing {
public:
    WorldDrawing(DrawingPort& port, OffscreenBitmap& world, const IntRect& area)
        : port(port),
          world(world),
          targetBefore(port.GetDrawTarget())
    {
        port.SetDrawTarget(&world);
        port.BeginDrawing();
        world.SetClipRect(area);
        BusyTickerStartUntimed(this);
    }
    ~WorldDrawing()
    {
        BusyTickerStop();
        world.SetClipRect({});
        port.EndDrawing();
        port.SetDrawTarget(targetBefore);
    }
    WorldDrawing(const WorldDrawing&) = delete;
    WorldDrawing& operator=(const WorldDrawing&) = delete;

private:
    DrawingPort& port;
    OffscreenBitmap& world;
    OffscreenBitmap* const targetBefore;
};

// The port has no phase open, so that dialogs can come up and the window can be painted meanwhile.
class SuspendedDrawing {
public:
    explicit SuspendedDrawing(DrawingPort& port) : port(port) { port.SaveState(interrupted); }
    ~SuspendedDrawing() { port.RestoreState(interrupted); }
    SuspendedDrawing(const SuspendedDrawing&) = delete;
    SuspendedDrawing& operator=(const SuspendedDrawing&) = delete;

private:
    DrawingPort& port;
    DrawingPortState interrupted;
};
