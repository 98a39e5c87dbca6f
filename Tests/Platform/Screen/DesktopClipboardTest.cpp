/*
 * Checks the clipboard against other programs on a virtual display, above all against owners that
 * answer slowly. SlowOwner serves requests in a thread of its own while the test waits in Data,
 * and sends its picture piece by piece from a further thread and connection. The pauses between
 * pieces decide whether Data waits, gives up or hears of a late answer. Number tells whether the
 * content has changed since the last look.
 */
#include "Platform/Screen/DesktopClipboard.h"
#include "Tests/Platform/Screen/OtherProgram.h"
#include "Tests/Platform/Screen/VirtualDisplay.h"

#include <X11/Xatom.h>
#include <future>
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

// Together 600005 bytes; the unlike letters show a piece that is lost or out of order.
const std::string kPieces[] = {std::string(300000, 'a'), std::string(300000, 'b'), std::string(5, 'c')};
const std::string kWhole = kPieces[0] + kPieces[1] + kPieces[2];

// Of data too long to print.
std::string Summary(const std::string& data)
{
    return std::to_string(data.size()) + " bytes" + (data == kWhole ? ", the whole" : "");
}

// Offers a picture whose pieces take their time, and a text.
class SlowOwner : public OtherProgram {
public:
    SlowOwner() { Own("CLIPBOARD"); }

    // Answers that many requests, then returns. A picture is only begun here, so that further
    // requests are served while its pieces are under way.
    void Serve(std::chrono::milliseconds pause, int requests)
    {
        while (requests-- > 0) {
            const XSelectionRequestEvent request = Await(SelectionRequest).xselectionrequest;
            if (!request.type) // on a busy machine, who asked may have given up before
                return;
            const Atom targets[] = {AtomOf("image/png"), AtomOf("UTF8_STRING")};
            if (request.target == AtomOf("TARGETS"))
                Write(request, XA_ATOM, 32, targets, 2);
            else if (request.target == AtomOf("UTF8_STRING"))
                Write(request, request.target, 8, "text", 4);
            else
                picture = std::async(std::launch::async, [this, request, pause] { SendPieces(request, pause); });
            // SendPieces notifies by itself for a picture, once the property holds the
            // announcement.
            if (request.target != AtomOf("image/png"))
                Notify(request);
        }
    }

    // Waits up to a minute for the sending thread; true at once when no picture was asked for.
    bool HasSentAll() const { return !picture.valid() || picture.wait_for(60s) == std::future_status::ready; }

private:
    // Sends by the INCR protocol: first the size, then one piece each time the receiver has
    // deleted the property, and at last an empty piece that says it is the end.
    void SendPieces(const XSelectionRequestEvent& request, std::chrono::milliseconds pause)
    {
        // Await throws away events of other types, so sharing a connection with Serve would lose
        // requests or deletions.
        OtherProgram sender; // has its own connection
        const long size = static_cast<long>(kWhole.size());
        // Has to come before the first Write, or the deletion that asks for the first piece could
        // be missed.
        XSelectInput(sender.display, request.requestor, PropertyChangeMask);
        // The sender's own writes raise PropertyNotify too, as new values, and are passed over. An
        // event of type 0 means that the receiver takes nothing more, and ends the waiting.
        const auto awaitTaken = [&] {
            XPropertyEvent event;
            do
                event = sender.Await(PropertyNotify).xproperty;
            while (event.type && (event.atom != request.property || event.state != PropertyDelete));
        };
        sender.Write(request, AtomOf("INCR"), 32, &size, 1);
        sender.Notify(request);
        for (const std::string& piece : kPieces) {
            awaitTaken();
            std::this_thread::sleep_for(pause);
            sender.Write(request, request.target, 8, piece.data(), piece.size());
        }
        awaitTaken();
        sender.Write(request, request.target, 8, "", 0);
    }

    // The destructor of a future from std::async waits for its thread. As a member of the derived
    // class it goes before the base closes the connection that SendPieces still uses for its
    // atoms.
    std::future<void> picture;
};

class DesktopClipboardTest : public testing::Test {
protected:
    void SetUp() override
    {
        if (!display.IsRunning())
            GTEST_SKIP() << "Xvfb is not installed";
        XInitThreads();
        // Xlib's own handler ends the process on an error, such as writing to the window of a
        // program that has already gone.
        XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
    }

    const VirtualDisplay display;
};

} // namespace

TEST_F(DesktopClipboardTest, WaitsAsLongAsSomethingComes)
{
    SlowOwner owner;
    DesktopClipboard clipboard;
    // Declared last and so destroyed first: it waits for Serve to return before the owner goes.
    const auto served = std::async(std::launch::async, [&] { owner.Serve(1200ms, 2); });
    // Three pauses of 1.2 seconds make at least 3.6 in all, yet no single one is long enough to
    // give up.
    EXPECT_EQ(Summary(clipboard.Data("image/png")), Summary(kWhole));
}

TEST_F(DesktopClipboardTest, WhoPastesWaitsForSlowOwnersUntilItIsTooLong)
{
    SlowOwner owner;
    DesktopClipboard clipboard;
    const auto served = std::async(std::launch::async, [&] { owner.Serve(2200ms, 3); });
    int looks = 0;
    // The fifth look says that it is too long; Data then returns nothing and does not look again.
    EXPECT_EQ(clipboard.Data("image/png", [&] { return ++looks == 5; }), "");
    EXPECT_EQ(looks, 5);
    // Who does not give up gets the whole from the same slow owner.
    EXPECT_EQ(Summary(clipboard.Data("image/png", [] { return false; })), Summary(kWhole));
}

TEST_F(DesktopClipboardTest, TellsWhenAnAnswerComesLate)
{
    SlowOwner owner;
    // A promise takes one value, so a second message of this kind would throw.
    std::promise<void> came;
    DesktopClipboard clipboard("CLIPBOARD", [&](const DesktopMessage& message) {
        if (message.kind == kAnswerIsLate)
            came.set_value();
    });
    const auto served = std::async(std::launch::async, [&] { owner.Serve(2500ms, 2); });
    // Pauses of 2.5 seconds are too long for Data when no one says whether to go on.
    EXPECT_EQ(Summary(clipboard.Data("image/png")), Summary(""));
    EXPECT_TRUE(clipboard.IsSilent());
    const uint32_t number = clipboard.Number();
    ASSERT_EQ(came.get_future().wait_for(60s), std::future_status::ready);
    // The number changes although the owner is the same, so that who keeps the old one looks
    // again.
    EXPECT_NE(clipboard.Number(), number);
    EXPECT_FALSE(clipboard.IsSilent());
    EXPECT_EQ(Summary(clipboard.Data("image/png")), Summary(kWhole));
}

TEST_F(DesktopClipboardTest, TellsWhenAnotherProgramCopies)
{
    std::promise<void> told;
    DesktopClipboard clipboard("CLIPBOARD", [&](const DesktopMessage& message) {
        if (message.kind == kOwnerIsNew)
            told.set_value();
    });
    clipboard.Offer({{kTextType, "ours"}});
    // Taken after the own offer, so that only the other program can change it.
    const uint32_t number = clipboard.Number();
    const SlowOwner other;
    ASSERT_EQ(told.get_future().wait_for(60s), std::future_status::ready);
    EXPECT_NE(clipboard.Number(), number) << "who looks now sees what is new";
}

TEST_F(DesktopClipboardTest, WhatOneOwnerStillSendsIsNoAnswerOfTheNext)
{
    SlowOwner first;
    DesktopClipboard clipboard;
    const auto served = std::async(std::launch::async, [&] { first.Serve(2500ms, 2); });
    EXPECT_EQ(Summary(clipboard.Data("image/png")), Summary(""));
    const uint32_t number = clipboard.Number();
    SlowOwner second;
    const auto servedToo = std::async(std::launch::async, [&] { second.Serve(500ms, 2); });
    // The second owner is asked only after the number has changed; the first may still be sending
    // its pieces by then.
    while (clipboard.Number() == number)
        std::this_thread::sleep_for(10ms);
    EXPECT_EQ(Summary(clipboard.Data("image/png")), Summary(kWhole));
    // The first has gone on to its end, so its pieces did have the chance to get mixed in.
    EXPECT_TRUE(first.HasSentAll());
}

TEST_F(DesktopClipboardTest, AProgramThatEndedWhilePastingMayPasteAgain)
{
    DesktopClipboard clipboard;
    clipboard.Offer({{"image/png", kWhole}});
    Window before = 0;
    {
        // Asks for the picture and ends right after the notification, without having taken any of
        // the data.
        OtherProgram ends;
        before = ends.window;
        ends.Ask("CLIPBOARD", "image/png");
        ends.Await(SelectionNotify);
    }
    OtherProgram again;
    // The same window number is what makes the case hard: a transfer still kept for the old window
    // must not get in the way of the new one.
    EXPECT_EQ(again.window, before) << "the display numbers its programs anew";
    again.Ask("CLIPBOARD", "image/png");
    EXPECT_EQ(Summary(again.Take()), Summary(kWhole));
}

TEST_F(DesktopClipboardTest, IsHandedOverAtTheEnd)
{
    OtherProgram manager;
    manager.Own("CLIPBOARD_MANAGER");
    // On the heap, so that another thread can destroy it while this one plays the manager.
    auto clipboard = std::make_unique<DesktopClipboard>();
    clipboard->Offer({{kTextType, "Grüße"}});
    const auto ended = std::async(std::launch::async, [&] { clipboard.reset(); });
    const XSelectionRequestEvent request = manager.Await(SelectionRequest).xselectionrequest;
    EXPECT_EQ(request.target, manager.AtomOf("SAVE_TARGETS"));
    // The destructor is still running at this point and has to serve the data meanwhile.
    manager.Ask("CLIPBOARD", "UTF8_STRING");
    EXPECT_EQ(manager.Take(), "Grüße");
    // Tells the clipboard that everything is saved, which lets its destructor return.
    manager.Notify(request);
    EXPECT_EQ(ended.wait_for(2s), std::future_status::ready) << "without waiting for more";
}
