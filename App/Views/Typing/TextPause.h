#pragma once

#include <memory>

class ArtText;
class FinishTextCommand;
class ObjectWindow;

// While one exists, the text that is open in the window is finished, so that its artwork is whole. Then typing goes on
// where it was, unless the window or the text has gone. The undo list hears nothing of this.
class TextPause {
public:
    explicit TextPause(ObjectWindow& window);
    ~TextPause();
    TextPause(const TextPause&) = delete;
    TextPause& operator=(const TextPause&) = delete;

    bool HasFailed() const { return hasFailed; } // for lack of memory, and the user was told: the text is still open

private:
    ObjectWindow& window;
    ArtText* const text; // null: none was open
    std::unique_ptr<FinishTextCommand> finish;
    bool hasFailed = false;
    bool isRemoved = false;
};
