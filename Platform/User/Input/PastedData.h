#pragma once

#include <cstdint>
#include <string>

// Fetches what somebody pastes from the desktop's clipboard. While another program is at work on it the pointer is
// busy, and Esc gives it up. Then this and all that is read later is empty, as it is once the other program has been
// silent for too long.
class PastedData {
public:
    std::string Read(const std::string& type);
    uint32_t Failure() const { return failure; } // ECANCELED, ETIMEDOUT or 0

private:
    uint32_t failure = 0;
};
