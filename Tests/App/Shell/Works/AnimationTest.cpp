/*
 * Turns and moves a title between two uses of the sequence command, has 24 frames written, and
 * compares the first and last with what the view showed at either end. Each run gets its format
 * from GetParam, which decides the file names, the way frames are read and the dialogs that need
 * an answer.
 */
#include "Tests/App/Shell/Works/Workshop.h"

#include <set>

namespace {

constexpr int kFrames = 24;

class Animation : public Workshop, public testing::WithParamInterface<std::string> {
public:
    std::string Frame(int number) const
    {
        char name[20];
        std::snprintf(name, sizeof name, "turn%04d.", number);
        return name + GetParam();
    }

    ReadPicture PictureOf(int number)
    {
        const ReadPicture picture = GetParam() == "eps" ? ReadPicture::OfEps(folder, Frame(number), 144)
                                                        : ReadPicture::OfTiff(folder, Frame(number));
        KeepPicture("animation-" + Frame(number), picture);
        return picture;
    }

    // Selection marks would count as a difference from the frames, which have none. Everything is
    // selected again afterwards, ready for the next command.
    ReadPicture ShownWithoutMarks()
    {
        Choose(kMenuDeselectAll);
        const ReadPicture shown = Shown();
        Choose(kMenuSelectAll);
        return shown;
    }
};

TEST_P(Animation, GoesFromWhereTheTitleWasToWhereItWasPut)
{
    OpenSample("Title.vsc");
    ChooseViewType(kViewNameVector);
    const ReadPicture atStart = Shown();
    const std::string place = Describe(Object(0).Bounds());
    Choose(kMenuSelectAll);
    AnswerAlert(kAlertYes);
    // The first use marks the start and the second, after the moves, asks for the file and writes
    // the frames.
    Choose(kMenuSequence);
    RotateBy({0, 50, 0});
    MoveBy({30, 90, 0});
    const ReadPicture atEnd = ShownWithoutMarks();
    // If start and end looked alike, the comparisons with the frames would prove nothing.
    ASSERT_GT(atEnd.Mismatch(atStart), 0.2);

    AnswerSequenceDialog("turn." + GetParam(), kFrames);
    if (GetParam() == "tif")
        AnswerPictureWidth(1280);
    Choose(kMenuSequence);

    std::string names = "Title.vsc";
    // A set drops equal entries, so it holds 24 only if all frames differ.
    std::set<std::string> contents;
    for (int number = 1; number <= kFrames; ++number) {
        names += ' ' + Frame(number);
        contents.insert(folder.Read(Frame(number)));
    }
    ASSERT_EQ(Files(), names);
    EXPECT_EQ(contents.size(), std::size_t{kFrames}) << "no two frames are the same";
    const ReadPicture first = PictureOf(1), middle = PictureOf(kFrames / 2), last = PictureOf(kFrames);
    EXPECT_LT(first.Mismatch(atStart), kAlike);
    EXPECT_LT(last.Mismatch(atEnd), kAlike);
    EXPECT_EQ(std::pair(first.Width(), first.Height()), std::pair(last.Width(), last.Height()));
    // Pictures count rows downward, so a title that rises by 90 has an ever smaller bottom.
    EXPECT_GT(first.ColoredRect().bottom, middle.ColoredRect().bottom);
    EXPECT_GT(middle.ColoredRect().bottom, last.ColoredRect().bottom);
    // The object is back where it stood before the sequence.
    EXPECT_EQ(Describe(Object(0).Bounds()), place);
}

INSTANTIATE_TEST_SUITE_P(As, Animation, testing::Values("eps", "tif"), [](const auto& run) { return run.param; });

} // namespace
