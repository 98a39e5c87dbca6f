#pragma once

// While it exists, the lower floors get from the running program what they can't know themselves: the user's
// preferences, progress and alerts, and the windows around a document.
class ProgramServices {
public:
    ProgramServices();
    ~ProgramServices();
    ProgramServices(const ProgramServices&) = delete;
    ProgramServices& operator=(const ProgramServices&) = delete;
};
