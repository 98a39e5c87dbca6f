/*
 * Checks drag and drop between a source and the windows registered as targets, files dropped from
 * the desktop, and the holder that passes on notices of changed data. The fixture registers one
 * target that takes copies and one that takes nothing; both write their calls into a shared list
 * of notes. A test first puts the user's moves on the scripted screen, then Drag runs them, and at
 * last the notes and the resulting effect are compared.
 */
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Platform/Shell/Exchange/Counted.h"
#include "Platform/Shell/Exchange/FormatList.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

namespace {

// Shared by both targets, so it also shows the order between them: a leave must come before the
// other's enter. The fixture clears it for each test.
std::vector<std::string> notes;

class Target final : public Counted<IDropTarget, IID_IDropTarget> {
public:
    Target(const char* name, uint32_t wanted) : name(name), wanted(wanted) {}

    // Notes the files before the enter itself, if there are some. Data answers S_FALSE when asked,
    // which is not S_OK, so drags within the program skip this part.
    OleResult DragEnter(IDataObject* data, uint32_t keys, PixelPoint point, uint32_t* effect) override
    {
        FORMATETC format = {.clipboardFormat = CF_HDROP};
        if (data->QueryGetData(&format) == S_OK) {
            StorageMedium medium;
            data->GetData(&format, &medium);
            notes.push_back(name + " files " + BytesOf(static_cast<GlobalHandle>(medium.handle)));
            ReleaseStgMedium(&medium);
        }
        return Tell("enter", keys, point, effect);
    }
    OleResult DragOver(uint32_t keys, PixelPoint point, uint32_t* effect) override
    {
        return Tell("over", keys, point, effect);
    }
    OleResult DragLeave() override
    {
        notes.push_back(name + " leave");
        return S_OK;
    }
    OleResult Drop(IDataObject*, uint32_t keys, PixelPoint point, uint32_t* effect) override
    {
        // Checked inside the call: the mouse has to be let go before Drop, not just when the drag
        // returns.
        EXPECT_EQ(GetCapture(), nullptr) << "a dialog could not be clicked";
        return Tell("drop", keys, point, effect);
    }

private:
    // Answers with the same effect whatever the keys are, so the tests know the result beforehand.
    // Just x is noted, as the windows lie side by side.
    OleResult Tell(const char* what, uint32_t keys, PixelPoint point, uint32_t* effect)
    {
        notes.push_back(name + " " + what + " " + std::to_string(point.x) + (keys & MK_ALT ? " alt" : ""));
        *effect = wanted;
        return S_OK;
    }

    const std::string name;
    const uint32_t wanted;
};

class Source final : public Counted<IDropSource, IID_IDropSource> {
public:
    OleResult QueryContinueDrag(bool escapePressed, uint32_t keyState) override
    {
        // Esc comes before the button: pressed while the button is still held, it cancels.
        // Otherwise the drag goes on while the left button is down and drops once it is up.
        return escapePressed ? DRAGDROP_S_CANCEL : keyState & MK_LBUTTON ? S_OK : DRAGDROP_S_DROP;
    }
    OleResult GiveFeedback(uint32_t effect) override
    {
        lastEffect = effect;
        return DRAGDROP_S_USEDEFAULTCURSORS;
    }

    // Starts with a value that is no effect, so a drag without feedback cannot pass for one that
    // gave DROPEFFECT_NONE.
    uint32_t lastEffect = 99;
};

// Never asked: the targets above only look at files.
class Data final : public Counted<IDataObject, IID_IDataObject> {
public:
    explicit Data(bool& isGone) : isGone(isGone) {}
    // Tells the test that the last reference is gone. The flag is the caller's and must outlive
    // the object.
    ~Data() override { isGone = true; }

    OleResult GetData(FORMATETC*, StorageMedium*) override { return DV_E_FORMATETC; }
    OleResult GetDataHere(FORMATETC*, StorageMedium*) override { return DV_E_FORMATETC; }
    OleResult QueryGetData(FORMATETC*) override { return S_FALSE; }
    OleResult GetCanonicalFormatEtc(FORMATETC*, FORMATETC*) override { return DATA_S_SAMEFORMATETC; }
    OleResult SetData(FORMATETC*, StorageMedium*, bool) override { return S_OK; }
    OleResult EnumFormatEtc(uint32_t, IEnumFORMATETC**) override { return E_FAIL; }
    OleResult DAdvise(FORMATETC*, uint32_t, IAdviseSink*, uint32_t*) override { return E_FAIL; }
    OleResult DUnadvise(uint32_t) override { return E_FAIL; }
    OleResult EnumDAdvise(IUnknown**) override { return E_FAIL; }

private:
    bool& isGone;
};

// Two windows side by side: one that takes copies below x = 200, one that takes nothing from there on.
class DragDropTest : public WindowFixture {
protected:
    DragDropTest()
    {
        notes.clear();
        OleInitialize(nullptr);
        main = MakeMain();
        left = Make("left", WS_CHILD | WS_VISIBLE, {0, 0, 200, 200}, main);
        // Is not registered itself. At x = 150 the pointer is over this child, and the target of
        // its parent has to be found.
        inner = Make("inner", WS_CHILD | WS_VISIBLE, {100, 0, 200, 200}, left);
        right = Make("right", WS_CHILD | WS_VISIBLE, {200, 0, 400, 200}, main);
        EXPECT_EQ(RegisterDragDrop(left, taker), S_OK);
        // A second registration is refused and must not keep a reference, or the count in the
        // destructor would not reach zero.
        EXPECT_EQ(RegisterDragDrop(left, taker), DRAGDROP_E_ALREADYREGISTERED);
        EXPECT_EQ(RegisterDragDrop(right, refuser), S_OK);
    }
    ~DragDropTest() override
    {
        RevokeDragDrop(left);
        RevokeDragDrop(right);
        EXPECT_EQ(RevokeDragDrop(right), DRAGDROP_E_NOTREGISTERED);
        // Revoking has given back the reference of the registration, so the test's own is the last
        // one.
        EXPECT_EQ(taker->Release(), 0u);
        EXPECT_EQ(refuser->Release(), 0u);
        OleUninitialize();
    }

    OleResult Drag(uint32_t* effect)
    {
        // Handles messages up to the press of the button, as a program starts a drag in answer to
        // it. That message itself is not dispatched.
        for (WindowMessage message; GetMessageA(&message, nullptr, 0, 0) && message.message != WM_LBUTTONDOWN;)
            DispatchMessageA(&message);
        bool isGone = false;
        auto* const data = new Data(isGone);
        const OleResult result = DoDragDrop(data, &source, DROPEFFECT_COPY | DROPEFFECT_MOVE, effect);
        data->Release();
        // With its own reference released, the object must be gone: the drag has kept none.
        EXPECT_TRUE(isGone);
        EXPECT_EQ(GetCapture(), nullptr);
        return result;
    }

    Target* const taker = new Target("left", DROPEFFECT_COPY);
    Target* const refuser = new Target("right", DROPEFFECT_NONE);
    Source source;
    WindowHandle main, left, inner, right;
};

} // namespace

TEST_F(DragDropTest, TheTargetBelowThePointerIsToldAndGetsTheDrop)
{
    screen.After(10).Move({50, 50}).Press();
    // Goes from the left window to the right one and back. Pressing Alt without moving makes the
    // "over" with alt, and since it is still held at the release, the drop has it too.
    screen.After(10).Move({300, 50}).After(10).Move({150, 50}).After(10);
    screen.KeyDown(VK_MENU);
    screen.After(10).Release();
    screen.KeyUp(VK_MENU);
    uint32_t effect = 99;
    EXPECT_EQ(Drag(&effect), DRAGDROP_S_DROP);
    EXPECT_EQ(effect, DROPEFFECT_COPY);
    EXPECT_EQ(notes, (std::vector<std::string>{"left enter 50", "left leave", "right enter 300", "right leave",
                                               "left enter 150", "left over 150 alt", "left drop 150 alt"}));
}

TEST_F(DragDropTest, WhatIsNotWantedIsNotDropped)
{
    // Letting go over a place that takes nothing still ends with DRAGDROP_S_DROP; that nothing was
    // dropped shows in the effect. A target that was entered gets a leave instead of a drop. At x
    // = 700 there is no target, so the last note is the leave from the window where the drag
    // began.
    const struct {
        const char* what;
        int32_t x;
        bool escape;
        OleResult result;
    } cases[] = {{"on one that refuses", 300, false, DRAGDROP_S_DROP},
                 {"where there is no target", 700, false, DRAGDROP_S_DROP},
                 {"after Esc", 60, true, DRAGDROP_S_CANCEL}};
    for (const auto& c : cases) {
        notes.clear();
        screen.After(1000).Move({50, 50}).Press().After(10).Move({c.x, 50}).After(10);
        if (c.escape)
            screen.Key("Esc");
        screen.After(10).Release();
        uint32_t effect = 99;
        EXPECT_EQ(Drag(&effect), c.result) << c.what;
        EXPECT_EQ(effect, DROPEFFECT_NONE) << c.what;
        EXPECT_TRUE(notes.back().ends_with("leave")) << c.what << notes.back();
        // The last feedback before Esc at x = 60 was still a copy, although the final effect is
        // none.
        EXPECT_EQ(source.lastEffect, c.x == 60 ? DROPEFFECT_COPY : DROPEFFECT_NONE) << c.what;
        // Handles what the drag left in the queue, such as the release after Esc, before the next
        // case begins.
        RunUntilIdle();
    }
}

TEST_F(DragDropTest, FilesFromTheDesktopReachTheTargetsAsPaths)
{
    screen.After(10).Add({.kind = ScreenEvent::kFilesDropped, .point = {120, 50}, .files = {"/home/a b.vsc", "/x"}});
    screen.After(10).Add({.kind = ScreenEvent::kFilesDropped, .point = {220, 50}, .files = {"/x"}});
    RunUntilIdle();
    // The list has a zero after each path and one more at its end: C:\x is 4 letters and 2 zeros,
    // 6 bytes.
    const std::string one = std::string("C:\\x\0\0", 6);
    // The paths arrive in the form that the program knows, with a drive and backslashes. The
    // target on the right refuses on entering, so it gets a leave where the left one gets its
    // drop.
    EXPECT_EQ(notes,
              (std::vector<std::string>{"left files " + std::string("C:\\home\\a b.vsc\0", 16) + one, "left enter 120",
                                        "left drop 120", "right files " + one, "right enter 220", "right leave"}));
}

TEST(DataAdviseHolder, TellsThoseWhoAskedUntilTheyLeave)
{
    class Sink final : public Counted<IAdviseSink, IID_IAdviseSink> {
    public:
        void OnDataChange(FORMATETC* format, StorageMedium*) override { told = format->clipboardFormat; }
        uint16_t told = 0;
    };
    bool isGone = false;
    auto* const data = new Data(isGone);
    auto* const sink = new Sink;
    IDataAdviseHolder* holder = nullptr;
    ASSERT_EQ(CreateDataAdviseHolder(&holder), S_OK);
    FORMATETC format = {.clipboardFormat = CF_DIB};
    uint32_t connection = 0;
    constexpr uint32_t kWithoutData = 1;
    EXPECT_EQ(holder->Advise(data, &format, kWithoutData, sink, &connection), S_OK);

    IUnknown* list = nullptr;
    EXPECT_EQ(holder->EnumAdvise(&list), S_OK);
    FORMATETC listed;
    // The list comes as a plain IUnknown, and its entries are formats.
    EXPECT_EQ(static_cast<IEnumFORMATETC*>(list)->Next(1, &listed, nullptr), S_OK);
    EXPECT_EQ(listed.clipboardFormat, CF_DIB);
    list->Release();

    holder->SendOnDataChange(data, 0, 0);
    EXPECT_EQ(sink->told, CF_DIB);
    EXPECT_EQ(holder->Unadvise(connection), S_OK);
    // A connection ends once; its number is not valid a second time.
    EXPECT_EQ(holder->Unadvise(connection), E_INVALIDARG);
    // Zero shows that the holder gave up its reference to the sink with the connection, not later
    // with itself.
    EXPECT_EQ(sink->Release(), 0u);
    holder->Release();
    data->Release();
}
