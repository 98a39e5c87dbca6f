#pragma once

#include <string>

// Fetches what somebody pastes from the desktop's clipboard. While another program is at work on it the pointer is
// busy, and Esc gives it up: then this and all that is read later is empty.
class PastedData {
public:
    std::string Read(const std::string& type);

private:
    bool isGivenUp = false;
};
