/*
 * Implements the window and the program that command tests run against. The selection helpers
 * clear what was selected, mark the new choice and end in RecordSelection(), so that the processor
 * learns of it. While a TestSurroundings exists it serves as the global workspace and user
 * interface, and keeps a log of window calls.
 */
#include "Tests/App/Commands/TestWindow.h"

#include "App/Commands/DeselectAllCommand.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Paint/AppendedAttributes.h"
#include "Tests/App/Scene/SmallScenes.h"

TestWindow::TestWindow(std::unique_ptr<Scene3D> scene) : scene(std::move(scene))
{
}

// Leaves the scene null, which is how the rest of the class knows that it edits the artwork. The
// first item lies at the back.
TestWindow::TestWindow(std::initializer_list<Art*> art)
{
    for (Art* item : art)
        artwork.AppendChild(item);
}

Command* TestWindow::NewDeselectCommand()
{
    BaseObject& root = Target().Root();
    return root.IsSelected() ? new DeselectAllCommand(root) : nullptr;
}

void TestWindow::CommandDone(Command& command)
{
    if (onCommandDone)
        onCommandDone(command);
}

void TestWindow::SelectObjects(const std::string& names)
{
    scene->Select(0, 0);
    SelectNamed(*scene, names);
    RecordSelection();
}

void TestWindow::SelectArt(std::initializer_list<int32_t> children)
{
    artwork.Select(0, 0);
    for (const int32_t index : children)
        artwork.children[index]->Select(1, 0);
    RecordSelection();
}

void TestWindow::RecordSelection()
{
    // The containers must be up to date before the command runs.
    Target().Root().ChildSelectionChanged(0, nullptr);
    DoCommand(new SelectCommand);
}

// --- The program

namespace {

std::string NameOf(const Object3D& object)
{
    return object.GetName() ? object.GetName() : "?";
}

} // namespace

TestSurroundings::TestSurroundings()
{
    workspace = this;
    userInterface = this;
}

TestSurroundings::~TestSurroundings()
{
    // Goes back to the empty defaults, not to an earlier instance, so two of them should not
    // overlap.
    workspace = &emptyWorkspace;
    userInterface = &nobody;
}

void TestSurroundings::CloseObjectWindows(Object3D& object)
{
    windows += "closed " + NameOf(object) + "; ";
}

void TestSurroundings::RetargetObjectWindows(DocumentWindow*, Object3D& from, Object3D& to)
{
    windows += NameOf(from) + " to " + NameOf(to) + "; ";
}

bool TestSurroundings::ShowsAttributesFrom(const PaintAttributeTable&, int32_t first)
{
    return artInWindow && UsesAttributesFrom(*artInWindow, first);
}
