/*
 * Stands in for a real document window, so that the behaviour of ViewWindow itself can be tried.
 * Questions about documents, scenes and selections are answered with null, zero or false, and the
 * commands for them do nothing. What arrives is kept in public members for a test to read, such as
 * presses, typed and timesPrinted. Others, such as resourceId, object and onPress, are set by a
 * test to change how the view answers.
 */
#pragma once

#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/View/ViewMapping.h"

#include <vector>

// The least that a document window can be: an empty page with the tools that every view has, and a file of one line.
class PlainView : public ViewWindow {
public:
    explicit PlainView(Application* owner) : ViewWindow(owner, kViewWindowKind) {}
    // Has to happen here: once this body is done, the members are destroyed and calls from the
    // base class no longer reach the overrides of this one.
    ~PlainView() override { ClearUndo(); }

    uint16_t GetResourceId() const override { return resourceId; }
    void UpdatePortGeometry() override;
    void DrawContents(const IntRect& rect, PaintRecord* paint) override;
    void ViewMouseDown(const EventRecord& event) override;
    // Keeps the low byte of the message as the character, in the order of typing.
    void ViewKeyDown(const EventRecord& event) override { typed += static_cast<char>(event.message); }
    bool ReadFile(const FileSpec& file, FourCharCode type) override;
    bool WriteFile(const FileSpec& file, FourCharCode type) override;
    void Print(bool, int) override { ++timesPrinted; }
    const BaseObject* ShownObject() const override { return object; }

    DocumentWindow* GetDocument() override { return nullptr; }
    Scene3D* GetScene() override { return nullptr; }
    Artwork* GetArtwork() override { return nullptr; }
    // The one artwork that there is. GetArtwork still answers null, so code that asks for either
    // has to cope with the difference.
    Artwork* GetEditedArtwork() override { return artwork.get(); }
    PaintAttributeTable* GetArtworkAttributes() override { return nullptr; }
    CCDict* GetColorDictionary() override { return nullptr; }
    void CenterView(int) override {}
    int DrawHighlight(const IntRect&) override { return 0; }
    void ObjectChanged(Command&) override {}
    void DocumentSetup() override {}
    void Revert() override {}
    Command* Import() override { return nullptr; }
    Command* Export() override { return nullptr; }
    Command* NewDeselectCommand() override { return nullptr; }
    Command* NewDuplicateCommand() override { return nullptr; }
    Command* NewTransformAgainCommand() override { return nullptr; }
    Command* NewGroupCommand() override { return nullptr; }
    Command* NewUngroupCommand() override { return nullptr; }
    Command* NewArrangeCommand26() override { return nullptr; }
    Command* NewArrangeCommand27() override { return nullptr; }
    Command* ScaleToolDown(const IntPoint&) override { return nullptr; }
    Command* ScaleDrag(const IntPoint&) override { return nullptr; }
    Command* RotateToolDown(const IntPoint&) override { return nullptr; }
    Command* RotateDrag(const IntPoint&) override { return nullptr; }
    bool GetSelectionRect(IntRect&) override { return false; }
    void DrawSelectionMarks(bool) override {}
    int DrawObjectsInRect(const IntRect&, uint32_t) override { return 0; }

    // The page tool's test turns this into kObjectWindowId before it drags the page.
    uint16_t resourceId = kDocumentWindowId;
    const BaseObject* object = nullptr;
    std::string content; // a file can't be read without any, and "full" is written only in part
    FourCharCode writtenType = 0;
    std::string typed;
    std::vector<EventRecord> presses;
    // While this is set no tool sees the press, though it is still added to presses.
    std::function<void(const EventRecord&)> onPress; // in place of the tools
    int timesPrinted = 0;

private:
    // Made by a function of the source file, so that this header can do without the definition of
    // Artwork.
    std::shared_ptr<Artwork> artwork = NewEmptyArtwork();
    // Gets its rectangles in UpdatePortGeometry, which also makes it the view's mapping.
    ViewMapping mapping{nullptr};

    static std::shared_ptr<Artwork> NewEmptyArtwork();
};
