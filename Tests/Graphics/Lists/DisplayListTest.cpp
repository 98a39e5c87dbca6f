/*
 * Records drawing on display list ports and checks that a replay gives the expected pixels and
 * comments. The fixture owns the ports in lists. Its page helps to draw, through a Detour that
 * sends the drawing to another port, and supplies the memory whose budget some tests cut short.
 * Comments met in a replay reach NoteComment, which adds them to the global comments, so a test
 * clears those before it plays a list.
 */
#include "Tests/Graphics/Lists/SamplePage.h"
#include "Tests/Graphics/Lists/StringStream.h"

#include <gtest/gtest.h>

#include <cstring>

namespace {

class DisplayList : public testing::Test {
protected:
    // Runs before the members are destroyed, so page.memory and stream still exist while the ports
    // go. Ports are deleted in the order of their creation, and the call must return 0 even for a
    // list that a multiplexer still names.
    ~DisplayList() override
    {
        for (PVXPort* list : lists)
            EXPECT_EQ(PVXDeletePort(list), 0u);
    }

    PVXPort* NewList(PVXStream* stream = nullptr)
    {
        return lists.emplace_back(PVXNewDisplayListPort(page.memory, stream));
    }
    void DrawSampleOn(PVXPort* port)
    {
        const Detour detour(page, port);
        DrawSamplePage(page, font);
    }
    std::vector<uint8_t> DirectPixels()
    {
        Page direct(kSampleWidth, kSampleHeight);
        DrawSamplePage(direct, font);
        EXPECT_FALSE(PVXGetError(direct));
        direct.Look("sample-page", 3);
        return direct.pixels.bytes;
    }

    static std::vector<int32_t> WordsOf(const StringStream& stream)
    {
        std::vector<int32_t> words(stream.bytes.size() / 4);
        std::memcpy(words.data(), stream.bytes.data(), words.size() * 4);
        return words;
    }

    Page page{kSampleWidth, kSampleHeight};
    FakeFont font;
    StringStream stream;
    std::vector<PVXPort*> lists;
};

std::vector<std::string> comments;

void NoteComment(PVXPort* target, uint32_t kind, const void* data, int32_t length)
{
    comments.push_back((target ? "drawn " : "") + std::to_string(kind) +
                       std::string(static_cast<const char*>(data), size_t(length)));
}

} // namespace

TEST_F(DisplayList, PaintsWhatWasDrawnOnIt)
{
    const std::vector<uint8_t> direct = DirectPixels();
    for (PVXStream* where : {static_cast<PVXStream*>(&stream), static_cast<PVXStream*>(nullptr)}) {
        PVXPort *const list = NewList(where), *const copy = NewList();
        DrawSampleOn(list);
        PVXPlayDisplayList(list, copy, nullptr);
        // The list is played again after its copy, so a replay that used it up would show.
        for (PVXPort* played : {list, copy, list}) {
            const Page target(kSampleWidth, kSampleHeight);
            PVXPlayDisplayList(played, target, nullptr);
            EXPECT_FALSE(PVXGetError(target) || PVXGetError(played));
            EXPECT_TRUE(target.pixels.bytes == direct);
        }
    }
}

TEST_F(DisplayList, KeepsItsWordsAndCodes)
{
    // Neither the stroke adjustment nor the null show record leaves a word in the expected stream.
    // The colour ends with the size of its name including the final zero, 3 + 1 = 4, and the
    // letters packed into one word, low byte first.
    PVXPort* const list = NewList(&stream);
    PVXPort* const pattern = NewSamplePattern(page);
    const PVXPoint point = {7, 8};
    const PVXColor ink = {"Ink", 1, kPVXCMYK, 0, {2, 3, 4, 5}, 6};
    const PVXFixedMatrix matrix = {1, 2, 3, 4, 5, 6};
    PVXAddComment(list, 9, nullptr, 0);
    PVXLineTo(list, &point);
    PVXSetStrokeAdjust(list, 1);
    PVXShow(list, nullptr, kPVXShowFill);
    list->TranslateFloat(1, 0.5f);
    PVXSetColorAlpha(list, &ink);
    PVXSetColorServer(list, nullptr);
    PVXSetPattern(list, pattern, &matrix, false);
    PVXStroke(list);
    // clang-format off
    EXPECT_EQ(WordsOf(stream), (std::vector<int32_t>{
        0, 9, 0,
        4, 7, 8,
        21, kFixedOne, kFixedHalf,
        29, 1, 1, kPVXCMYK, 0, 2, 3, 4, 5, 6, 4, 'I' | 'n' << 8 | 'k' << 16,
        48, 0, 0, -1,
        47, 1, 2, 88, 1, 2, 3, 4, 5, 6, 0,
        44}));
    // clang-format on
    EXPECT_EQ(PVXDeletePort(pattern), 1u);
}

TEST_F(DisplayList, HandsOutItsCommentsAlsoWithoutATarget)
{
    PVXPort* const list = NewList();
    const std::string longOne(5000, 'x');
    PVXAddComment(list, 1, nullptr, 0);
    DrawSampleOn(list);
    PVXAddComment(list, 2, longOne.data(), 5000);
    comments.clear();
    PVXPlayDisplayList(list, nullptr, NoteComment);
    PVXPlayDisplayList(page, nullptr, NoteComment);
    EXPECT_EQ(comments, (std::vector<std::string>{"1", "1sample", "2" + longOne}));
}

TEST_F(DisplayList, GoesOnAtItsEndAfterAReplayThatStoppedEarly)
{
    PVXPort* const list = NewList();
    const std::string longOne(5000, 'x');
    PVXAddComment(list, 1, longOne.data(), 5000);
    PVXAddComment(list, 2, nullptr, 0);
    // Cut only after recording, as the list takes its blocks from the same memory. The replay then
    // stops early, and the comment added later must still land at the end of the list and not
    // where reading stopped.
    page.memory.allowed = 0;
    PVXPlayDisplayList(list, page, nullptr);
    EXPECT_TRUE(PVXGetError(page));
    page.memory.allowed = 1000;
    PVXAddComment(list, 3, nullptr, 0);
    PVXNewPath(list);
    PVXPlayDisplayList(list, list, nullptr); // adds nothing
    EXPECT_TRUE(PVXGetError(list));
    comments.clear();
    PVXPlayDisplayList(list, page, NoteComment);
    EXPECT_EQ(comments, (std::vector<std::string>{"drawn 1" + longOne, "drawn 2", "drawn 3"}));
}

TEST_F(DisplayList, EndsWhereItsStreamWasFull)
{
    PVXPort* const list = NewList(&stream);
    // A comment without data takes three words, 12 bytes. The first fits into 18, the second finds
    // just 6 bytes left and sets the error. More room later does not revive the list, and the
    // replay ends after the first comment.
    stream.room = 18;
    PVXAddComment(list, 1, nullptr, 0);
    EXPECT_FALSE(PVXGetError(list));
    PVXAddComment(list, 2, nullptr, 0);
    EXPECT_TRUE(PVXGetError(list));
    stream.room = 1000;
    PVXAddComment(list, 3, nullptr, 0);
    EXPECT_TRUE(PVXGetError(list));
    comments.clear();
    PVXPlayDisplayList(list, nullptr, NoteComment);
    EXPECT_EQ(comments, std::vector<std::string>{"1"});
}

TEST_F(DisplayList, StopsAtACodeOrAnObjectThatItDoesNotKnow)
{
    PVXPort* const list = NewList(&stream);
    PVXSetColorServer(list, nullptr);
    PVXAddComment(list, 1, nullptr, 0);
    const std::string whole = stream.bytes;
    // Byte 0 lies in the first word, the code of the colour server entry, and byte 8 in its third
    // word. With 56 in either place the replay must stop, so the comment behind it is not reached.
    for (const size_t byte : {0, 8}) {
        stream.bytes = whole;
        stream.bytes[byte] = 56;
        comments.clear();
        PVXPlayDisplayList(list, page, NoteComment);
        EXPECT_TRUE(comments.empty()) << byte;
    }
}

TEST_F(DisplayList, GivesEveryBlockBackWhereverMemoryFails)
{
    // Allows one block more each time and ends when a run leaves part of its budget unused, so the
    // failure moves through the whole run.
    for (int allowed = 0;; ++allowed) {
        Page dry(8, 8);
        dry.memory.allowed = allowed;
        if (PVXPort* const list = PVXNewDisplayListPort(dry.memory, nullptr)) {
            DrawSampleOn(list);
            PVXPlayDisplayList(list, dry, nullptr);
            PVXGRestoreAll(dry);
            PVXDeletePort(list);
        }
        if (dry.memory.allowed > 0)
            break;
    }
}

// ---- One drawing on several ports

TEST_F(DisplayList, AMultiplexerDrawsOnEveryMember)
{
    const Page other(kSampleWidth, kSampleHeight), replayed(kSampleWidth, kSampleHeight);
    PVXPort* const list = NewList();
    PVXPort* const multiplexer = PVXNewMultiPlexPort(page.memory, other);
    EXPECT_TRUE(PVXAppendPort(multiplexer, list));
    DrawSampleOn(multiplexer);
    PVXDeletePort(multiplexer);
    PVXPlayDisplayList(list, replayed, nullptr);
    EXPECT_TRUE(other.pixels.bytes == DirectPixels());
    EXPECT_TRUE(replayed.pixels.bytes == other.pixels.bytes);
}

TEST_F(DisplayList, AMultiplexerGrowsAndShrinksAndRefusesCycles)
{
    PVXPort* const list = NewList(&stream);
    PVXPort* const inner = lists.emplace_back(PVXNewMultiPlexPort(page.memory, nullptr));
    PVXPort* const middle = lists.emplace_back(PVXNewMultiPlexPort(page.memory, inner));
    PVXPort* const outer = lists.emplace_back(PVXNewMultiPlexPort(page.memory, middle));
    // Outer already holds inner by way of middle, so either append to inner would close a circle;
    // a list takes no members at all.
    EXPECT_FALSE(PVXAppendPort(inner, inner));
    EXPECT_FALSE(PVXAppendPort(inner, outer));
    EXPECT_FALSE(PVXAppendPort(list, inner));
    for (int i = 0; i < 9; ++i)
        EXPECT_TRUE(PVXAppendPort(inner, list));
    EXPECT_TRUE(PVXRemovePort(inner, list));
    EXPECT_FALSE(PVXRemovePort(inner, outer));
    // Nine appends less one removal leave the list in inner eight times, so a single fill on outer
    // passes down through middle and arrives eight times as code 42.
    PVXFill(outer);
    EXPECT_EQ(WordsOf(stream), std::vector<int32_t>(8, 42));
}
