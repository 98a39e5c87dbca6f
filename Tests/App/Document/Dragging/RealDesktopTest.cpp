/*
 * Runs the built program on a virtual display next to a small Tcl window, and moves pictures
 * between them by mouse and by clipboard. StartForReal makes and saves a document inside the test,
 * then hands the file to the separate process. From there the tests act by key and mouse commands
 * alone, and judge by the files that both sides write. SaveAndLook has the program save, ends it,
 * and opens the result in the test's own application, where the objects can be examined.
 */
#include "App/Framework/Application/DataFiles.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Shell/Exchange/ClipboardPictures.h"
#include "Tests/App/Document/Placing/SampleFiles.h"
#include "Tests/Platform/Screen/Process.h"
#include "Tests/Platform/Screen/VirtualDisplay.h"

// The executable itself, beside programs of other people.

namespace {

// A window to the right of the program's. It writes down the picture that is dropped on it, and gives one to drag.
constexpr char kOtherProgram[] = R"(
package require tkdnd
cd [file dirname [info script]]
wm title . Other
wm geometry . 200x200+1060+100
pack [label .all] -fill both -expand 1
proc save {name bytes} { set f [open $name wb]; puts -nonewline $f $bytes; close $f }
proc picture {} { set f [open given.png rb]; read $f }
proc tkdnd::xdnd::_supported_types {types} { return $types }
proc tkdnd::xdnd::_normalise_data {type bytes} { save dropped.png $bytes }
# The library sends binary data unspoilt only as pairs of bytes.
proc tkdnd::xdnd::_SendData {args} {
    binary scan [picture]x su* pairs
    set asked [lmap word {requestor property target time} { set ::tkdnd::xdnd::_dodragdrop_selection_$word }]
    XChangeProperty .all {*}[lrange $asked 0 2] 16 [lindex $asked 3] $pairs [llength $pairs]
    return -code break
}
tkdnd::drop_target register .all image/png
bind .all <<Drop>> { list copy }
tkdnd::drag_source register .all image/png
bind .all <<DragInitCmd>> { list copy image/png picture }
bind .all <<DragEndCmd>> { save ended yes }
)";

class RealDesktop : public TransferFixture {
public:
    // A document with a box that fills the middle of its window.
    void StartForReal()
    {
        AddBox({0, 0, 0}, {400, 400, 400});
        SaveAs("drawing.vsc");
        End();
        // These bytes are what SaveAndLook compares with, so they have to be read before the
        // program can touch the file.
        saved = folder.Read("drawing.vsc");
        folder.Write("given.png", PngOfDib(TwoByTwoDib()));
        folder.Write("other.tcl", kOtherProgram);

        // The display comes first, since both processes need a screen to open their windows on.
        display.emplace();
        program.emplace(RealPath((ProgramFolder() + "Vertiscape").c_str()), folder.Real("drawing.vsc"));
        other.emplace("wish", folder.Real("other.tcl"));
        // A failed ASSERT leaves just this function, so the tests call it within
        // ASSERT_NO_FATAL_FAILURE to stop as well.
        ASSERT_TRUE(Eventually([&] { return display->Do("search --onlyvisible --name Other"); }));
        // The drags use fixed screen positions, which hold only when the window stands in the
        // corner of the screen.
        ASSERT_TRUE(Eventually([&] { return display->Do("search --onlyvisible --name Vertiscape windowmove 0 0"); }));
        Focus("Vertiscape");
    }

    void Focus(const std::string& title)
    {
        display->Do("search --onlyvisible --name " + title + " windowfocus --sync sleep 0.3");
    }

    void DragForReal(PixelPoint from, PixelPoint to)
    {
        const auto moveTo = [](int32_t x, int32_t y) {
            return " mousemove " + std::to_string(x) + ' ' + std::to_string(y) + " sleep 0.2";
        };
        // The pointer goes in small steps with pauses, so that both programs see motion and not a
        // single jump. From 440 to 1150 it stops at 450, 460, 1145 and 1150 before the button is
        // let go.
        display->Do(moveTo(from.x, from.y) + " mousedown 1 sleep 0.4" + moveTo(from.x + 10, from.y) +
                    moveTo(from.x + 20, from.y) + moveTo(to.x - 5, to.y) + moveTo(to.x, to.y) + " mouseup 1 sleep 0.5");
    }

    // What the real program has made of the document.
    void SaveAndLook()
    {
        // The keys are sent again until the file differs from the saved bytes, as a key may come
        // before the program is ready for it.
        EXPECT_TRUE(
            Eventually([&] { return display->Do("key ctrl+s sleep 0.5") && folder.Read("drawing.vsc") != saved; }));
        // The process is ended before the test's own application opens the same file.
        program.reset();
        Start();
        Open("drawing.vsc");
    }

    // The other window covers 1060 to 1260 across and 100 to 300 down, so this point is well
    // inside it.
    const PixelPoint inOther = {1150, 200};
    const PixelPoint inBox = {440, 340};
    std::string saved;
    std::optional<VirtualDisplay> display;
    // Declared after the display, so that both processes are destroyed before it.
    std::optional<Process> program, other;
};

TEST_F(RealDesktop, PicturesAreDraggedBothWays)
{
    ASSERT_NO_FATAL_FAILURE(StartForReal());
    EXPECT_TRUE(Eventually([&] {
        DragForReal(inBox, inOther);
        // That program takes the bytes for text and spoils some, but both ends of the file can be told.
        const std::string file = folder.Read("dropped.png");
        // A missing IHDR gives npos, which is less than nothing, so the first test fails. A
        // missing IEND would pass that one, hence the second.
        return file.find("IHDR") < file.find("IEND") && file.find("IEND") != std::string::npos;
    }));
    EXPECT_TRUE(Eventually([&] {
        DragForReal(inOther, {inBox.x + 100, inBox.y});
        return folder.Read("ended") == "yes";
    }));
    Focus("Vertiscape");
    SaveAndLook();
    // The box still lies around the origin with its 400 points, so dragging its picture out has
    // not moved it.
    EXPECT_EQ(Describe(Object(0).Bounds()), "-200 -200 -200 to 200 200 200");
    EXPECT_EQ(PixelsOf(PictureOf(1)), kTwoByTwo);
}

TEST_F(RealDesktop, PicturesAreCopiedAndPastedBothWays)
{
    ASSERT_NO_FATAL_FAILURE(StartForReal());
    EXPECT_TRUE(Eventually([&] {
        Focus("Vertiscape");
        display->Do("key ctrl+a ctrl+c sleep 0.3");
        Focus("Other");
        // Over 30000 bytes is more than 100 by 100 pixels of three bytes take, so a short error
        // text or a tiny picture does not pass for the copy.
        return DibOfPng(OutputOf("xclip -selection clipboard -t image/png -o 2>&1")).size() > 100 * 100 * 3;
    }));
    // xclip stays behind to serve the clipboard. Its output is sent away, as it would otherwise
    // hold the pipe open and OutputOf would wait for its end.
    OutputOf("xclip -selection clipboard -t image/png " + folder.Real("given.png") + " >/dev/null 2>&1; sleep 0.5");
    Focus("Vertiscape");
    display->Do("key ctrl+v");
    SaveAndLook();
    EXPECT_EQ(PixelsOf(PictureOf(1)), kTwoByTwo);
}

} // namespace
