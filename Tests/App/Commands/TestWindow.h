#pragma once

#include "App/Art/Artwork.h"
#include "App/Art/UserInterface.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Commands/CommandTarget.h"
#include "App/Commands/CommandWindow.h"
#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/Scene3D.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// A window without a screen, on a scene or on an artwork of its own.
class TestWindow : public CommandWindow {
public:
    explicit TestWindow(std::unique_ptr<Scene3D> scene);
    explicit TestWindow(std::initializer_list<Art*> art = {});

    Scene3D* GetEditedScene() override { return scene.get(); }
    Artwork* GetEditedArtwork() override { return scene ? nullptr : &artwork; }
    Command* NewDeselectCommand() override;
    int DoCommand(Command* command) override { return history->DoCommand(command); }
    void CommandDone(Command& command) override;

    CommandTarget Target() { return scene ? CommandTarget(*scene) : CommandTarget(artwork); }

    // These replace the selection, and have the processor know it.
    void SelectObjects(const std::string& names);
    void SelectArt(std::initializer_list<int32_t> children);
    void RecordSelection();

    std::unique_ptr<Scene3D> scene;
    Artwork artwork;
    std::function<void(Command&)> onCommandDone;
    const std::unique_ptr<CommandProcessor> history{CommandProcessor::Create(*this)};
};

// Stands for the program while it exists, and notes what is asked of it. New objects are named "n", the number of their
// kind, a dot and a number.
class TestSurroundings : public Workspace, public UserInterface {
public:
    TestSurroundings();
    ~TestSurroundings() override;

    int32_t GetUndoLevels() override { return undoLevels; }
    PaintAttribute* GetPaletteMaterial() override { return paletteMaterial; }
    void CloseObjectWindows(Object3D& object) override;
    void RetargetObjectWindows(DocumentWindow*, Object3D& from, Object3D& to) override;
    bool ShowsAttributesFrom(const PaintAttributeTable&, int32_t first) override;

    void ErrorAlert(int error) override { alerts.push_back(error); }
    bool Confirm(int) override { return confirms; }
    std::string LoadUIString(int, int index) override { return "n" + std::to_string(index) + "."; }

    int32_t undoLevels = 3;
    bool confirms = true;
    PaintAttribute* paletteMaterial = nullptr;
    const Art* artInWindow = nullptr;

    std::vector<int> alerts;
    std::string windows; // "closed a; a to b; "
};
