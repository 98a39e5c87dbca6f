#pragma once

#include "Platform/Kernel/PixelRect.h"

#include <functional>
#include <string>
#include <vector>

// Drags between this program and the desktop's others. Types are those of the clipboard, and whatever is dropped is
// copied.

// Another program's, over this one.
class IncomingDrag {
public:
    virtual ~IncomingDrag() = default;

    virtual const std::vector<std::string>& Types() const = 0;
    virtual std::string Data(const std::string& type) = 0; // empty when it is not given
    virtual void Answer(bool wouldTake) = 0;               // to each move
    virtual void Finish(bool wasTaken) = 0;                // to the drop
};

// This program's. When it ends without a drop, it leaves the program that it is over.
class OutgoingDrag {
public:
    using Renderer = std::function<std::string(const std::string& type)>; // called from within the two below
    enum Place { kOverThisProgram, kRefusedElsewhere, kWantedElsewhere };

    virtual ~OutgoingDrag() = default;

    // Also while the pointer rests elsewhere: that is when answers and questions of the other program are heard.
    virtual Place MoveTo(PixelPoint point) = 0;
    virtual bool Drop() = 0; // there; whether it was taken
};
