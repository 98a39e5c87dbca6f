#pragma once

class Artwork;
class Command;
class Scene3D;

// A window, as its commands and their processor know it.
class CommandWindow {
public:
    virtual ~CommandWindow() = default;

    // Where its selection lives: a document window answers the first, an object window the second.
    virtual Scene3D* GetEditedScene() { return nullptr; }
    virtual Artwork* GetEditedArtwork() { return nullptr; }

    virtual Command* NewDeselectCommand() = 0; // null when nothing is selected
    // Hands the command, which may be null, to the window's processor, and answers what that does.
    virtual int DoCommand(Command* command) = 0;
    // The command was done, undone or redone. Its selections are in the order in which the window has seen them.
    virtual void CommandDone(Command& command) = 0;
};
