#pragma once

#include "App/Geometry/View/GfxPort.h"
#include "Graphics/PVX.h"

// While it exists, the graphics library takes the port's device for itself.
class ModalUpdate {
public:
    explicit ModalUpdate(const GfxPort& port) : port(port.port) { PVXSetPortModalUpdate(this->port, 1); }
    ~ModalUpdate() { PVXSetPortModalUpdate(port, 0); }
    ModalUpdate(const ModalUpdate&) = delete;
    ModalUpdate& operator=(const ModalUpdate&) = delete;

private:
    PVXPort* port;
};
