/*
 * Checks how view types are registered, created, activated and disposed of for a window, and what
 * they can ask about it through the suites. Made-up types share the Note procedures, which log to
 * the global string calls and fail or throw on request; other tests make the default viewer the
 * only type. Types are registered before Init is called on a set of handlers, since that is when
 * the set creates its viewers.
 */
#include "App/Commands/Notices.h"
#include "App/Dialog/Bars/DocumentViewBar.h"
#include "App/Framework/Controls/PopupListControl.h"
#include "App/PlugIn/Suites/Faces.h"
#include "App/PlugIn/Views/ViewSuites.h"
#include "App/PlugIn/Views/ViewTypeRegistry.h"
#include "Resources/Dialogs/BarsItems.h"
#include "Resources/MenuCommandId.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/PlugIn/Views/SceneViewFixture.h"

#include <cstring>

namespace {

const ZVWindowQueries& Queries()
{
    return *kZVViewType.window;
}

std::string calls;             // the first letter of each type's name, and what it was told
std::string failing, throwing; // such a call

// Each call letter makes a function of its own that fits a record's procedures. The type is told
// by the first letter of its typeData, so activating Draft logs "D^ ". Logging comes before
// throwing or answering 0, so failed calls are in the log too.
template<char call>
int32_t Note(ZVView* view)
{
    const std::string note = {*static_cast<const char*>(Queries().GetTypeData(view)), call};
    calls += note + ' ';
    if (note == throwing)
        throw std::bad_alloc();
    return note != failing;
}

class ViewTypes : public SceneViewFixture {
public:
    void SetUp() override
    {
        SceneViewFixture::SetUp();
        calls = failing = throwing = "";
    }

    // From now on the program knows only these. They are created (+), activated (^), deactivated (v) and disposed (-).
    void Register(std::initializer_list<const char*> names)
    {
        while (Types().Count() > 0)
            Types().Remove(0);
        for (const char* name : names) {
            ViewTypeRecord record{};
            record.typeData = const_cast<char*>(name);
            record.Create = Note<'+'>;
            record.Dispose = Note<'-'>;
            record.Activate = Note<'^'>;
            record.Deactivate = Note<'v'>;
            std::strcpy(record.name, name);
            kZVViewMgr.AddViewType(nullptr, &record);
        }
    }

    // The document's only view type is the default viewer, with that render procedure.
    ZVView* UseDefaultViewer(ZVDrawProc render)
    {
        Register({});
        ViewTypeRecord record{};
        kZVViewMgr.InitViewType(nullptr, &record, "Wireframe");
        kZVViewMgr.AddViewType(nullptr, &record);
        // The open document still has viewers of the types just removed, so its set is emptied and
        // built again from the new list. The ZVView handed out is a face of that set.
        document->viewHandlers->DisposeAll();
        document->viewHandlers->Init(*document);
        ZVView* const view = ToFace<ViewHandlerAdapter>(document->viewHandlers.get());
        kZVDefaultViewer.SetRenderProc(view, render);
        Wait();
        return view;
    }

    ViewTypeList& Types() { return app->viewTypeRegistry->viewTypes; }
};

TEST_F(ViewTypes, TheProgramBringsItsOwnAndListsThemInTheMenu)
{
    EXPECT_STREQ(app->viewTypeRegistry->viewers.At(0)->name, "Preview");
    EXPECT_STREQ(app->viewTypeRegistry->viewers.At(1)->name, "Outlines");
    EXPECT_FALSE(Types().At(0)->RenderToPixelWorld);
    app->NewUntitledDocument(false);
    EXPECT_EQ(MenuText(kMenuFirstViewType), "Vector");
    EXPECT_EQ(MenuText(kMenuFirstViewType + 1), "Wireframe");

    uint16_t submenu = 0;
    int position = 0;
    ASSERT_TRUE(app->menuBar.FindItem(kMenuZoomIn, submenu, position));
    // Zoom In would have moved further down if the second document had listed the types again.
    EXPECT_EQ(position, Types().Count() + 2) << "behind a separator; a second document adds no items";
}

TEST_F(ViewTypes, ARecordGetsAtMost31LettersAndKeepsItsLastProcedure)
{
    const std::string long31(31, 'a'), long40(40, 'a');
    const std::pair<const char*, std::string> cases[] = {
        {nullptr, ""}, {long31.c_str(), long31}, {long40.c_str(), long31}};
    for (const auto& [given, kept] : cases) {
        ViewTypeRecord record;
        // Filled with junk first, so that a typeData left untouched or a name without its
        // terminating zero would show.
        std::memset(&record, 'x', sizeof record);
        ASSERT_TRUE(kZVViewMgr.InitViewType(nullptr, &record, given));
        EXPECT_EQ(record.name, kept);
        EXPECT_FALSE(record.typeData);
        EXPECT_TRUE(record.RenderToPixelWorld);
    }
    EXPECT_FALSE(kZVViewMgr.AddViewer(nullptr, nullptr));
}

TEST_F(ViewTypes, AWindowStartsWithThePreferredOneOrFallsBack)
{
    // Draft is the preferred type: coming later, it takes over from Wireframe, while X does not.
    // In the fifth row its activation fails, so it is deactivated again and Wireframe, which had
    // been put to rest for it, is activated a second time.
    const struct {
        std::initializer_list<const char*> names;
        const char *failing, *calls, *active;
    } cases[] = {
        {{"Wireframe", "X"}, "", "W+ W^ X+ ", "Wireframe"},
        {{"Wireframe", "Draft"}, "", "W+ W^ D+ Wv D^ ", "Draft"},
        {{"Draft", "Wireframe"}, "", "D+ D^ W+ ", "Draft"},
        {{"Wireframe", "Draft"}, "D+", "W+ W^ D+ ", "Wireframe"},
        {{"Wireframe", "Draft"}, "D^", "W+ W^ D+ Wv D^ Dv W^ ", "Wireframe"},
        {{"Draft", "Wireframe"}, "D^", "D+ D^ Dv W+ W^ ", "Wireframe"},
    };
    for (const auto& c : cases) {
        Register(c.names);
        DocumentViewHandlers handlers;
        calls = "";
        failing = c.failing;
        testing::internal::CaptureStderr(); // where a type's author learns of its failure
        EXPECT_TRUE(handlers.Init(*document));
        // Activating the one that is already active must add nothing to the calls.
        handlers.Activate(handlers.ActiveIndex());
        EXPECT_EQ(testing::internal::GetCapturedStderr().starts_with("The view type Draft failed"), !failing.empty());
        EXPECT_EQ(calls, c.calls);
        EXPECT_EQ(handlers.ActiveName(), c.active) << c.calls;
    }
}

TEST_F(ViewTypes, AnExceptionOfOneIsNamedAndCountsAsItsFailure)
{
    Register({"Wireframe", "Draft"});
    throwing = "D^";
    DocumentViewHandlers handlers;
    testing::internal::CaptureStderr();
    EXPECT_TRUE(handlers.Init(*document));
    // One failure gives two lines: the exception is reported first and then counts as an answer of
    // 0.
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "The view type Draft has let out an exception: std::bad_alloc\n"
                                                      "The view type Draft failed: its Activate answered 0\n");
    EXPECT_EQ(handlers.ActiveName(), "Wireframe");
}

TEST_F(ViewTypes, AWindowsBarListsThoseThatItCouldCreate)
{
    Register({"A", "Wireframe"});
    failing = "A+";
    app->NewUntitledDocument(false);
    EXPECT_EQ(Doc().bar->ItemAs<PopupListControl>(kViewBarType).GetSelectedText(), "Wireframe");
}

TEST_F(ViewTypes, OneThatCannotBeCreatedLeavesOpenWindowsAlone)
{
    Register({"A", "Wireframe", "C"});
    DocumentViewHandlers first, second, third;
    first.Init(*document);
    failing = "A+";
    second.Init(*document);
    calls = failing = "";
    third.Init(*document);
    // A would succeed again by now but is not even tried, because its failure in the second set
    // has dropped it for later ones. Indices count what a set has created, so 0 is Wireframe in
    // second and still A in first.
    EXPECT_EQ(calls, "W+ W^ C+ ");
    EXPECT_EQ(second.NameOf(0), "Wireframe");

    calls = "";
    first.Activate(0);
    first.DisposeAll();
    EXPECT_EQ(calls, "Wv A^ A- W- C- ");
}

TEST_F(ViewTypes, StayWhenNoneOfThemCanBeCreated)
{
    Register({"Wireframe"});
    DocumentViewHandlers whileMemoryIsShort, later;
    failing = "W+";
    EXPECT_FALSE(whileMemoryIsShort.Init(*document));
    // Unlike one type that fails among several, the only one is not dropped when it fails, so the
    // next set can try it again.
    failing = "";
    EXPECT_TRUE(later.Init(*document));
}

TEST_F(ViewTypes, TheirQueriesAnswerForTheWindow)
{
    ZVView* const view = UseDefaultViewer(nullptr);
    Choose(kMenuZoomIn);
    const float zoom = Queries().GetZoom(view);
    ZVRect pasteboard, all, client;
    ZVPoint offset;
    Queries().GetViewRect(view, &pasteboard);
    Queries().GetPageRect(view, &all);
    Queries().GetClientRect(view, &client);
    Queries().GetScrollOffset(view, &offset);
    EXPECT_GT(zoom, 1);
    // The pasteboard is 1296 units wide, which at a zoom of 2 would be 2592 pixels. The next check
    // wants equal margins on both sides, such as 100 to 2692 within 0 to 2792.
    EXPECT_EQ(pasteboard.right - pasteboard.left, 1296 * zoom);
    EXPECT_EQ(all.right, pasteboard.right + pasteboard.left);
    EXPECT_EQ(client.top, offset.y);

    EXPECT_FALSE(Queries().IsTracking(view));
    document->viewHandlers->BeginTracking();
    EXPECT_TRUE(Queries().IsTracking(view));
    document->viewHandlers->EndTracking();
    EXPECT_FALSE(Queries().IsTracking(view));

    // With no view the scale is a neutral 1, but the zoom is 0.
    EXPECT_EQ(Queries().GetScaleX(nullptr), 1);
    EXPECT_EQ(Queries().GetZoom(nullptr), 0);
}

TEST_F(ViewTypes, TheDefaultViewerRendersOnlyAfterAChangeOfTheScene)
{
    // Having no captures, the lambda converts to a plain procedure pointer, which is why it logs
    // to the global string. The comma appends the letter and then answers 1.
    UseDefaultViewer([](ZVView*, const ZVRect*) -> int32_t { return calls += 'r', 1; });
    const std::pair<uint32_t, bool> cases[] = {
        {kCmdRedrawView, false},    {kCmdNamesChanged, false},   {kCmdObjectsChanged, true},
        {kCmdTransformed, true},    {kCmdLightsChanged, true},   {kCmdMaterialsChanged, true},
        {kCmdMappingChanged, true}, {kCmdDocumentChanged, true},
    };
    for (const auto& [flag, renders] : cases) {
        calls = "";
        Command notice;
        notice.SetFlags(flag);
        document->viewHandlers->Notify(notice);
        // Painting twice shows that the rendering is kept: a change of the scene gives one r, not
        // two.
        for (int paint = 0; paint < 2; ++paint) {
            document->FlushView();
            Wait();
        }
        EXPECT_EQ(calls, renders ? "r" : "") << flag;
    }
}

TEST_F(ViewTypes, TheDefaultViewerShowsWhatIsAddedToItsArt)
{
    ZVView* const view = UseDefaultViewer(nullptr);
    int visits = 0;
    const auto count = [](ZVObject*, void* counter) -> int32_t { return ++*static_cast<int*>(counter), 0; };
    EXPECT_EQ(kZVDefaultViewer.ForEachArt(view, count, &visits), 1);

    Art* const square = NewSquare(748, 748, 20);
    square->SetFlags(kArtFilled);
    ASSERT_TRUE(kZVDefaultViewer.AddArt(view, ToFace(NewGroup({square}))));
    EXPECT_EQ(kZVDefaultViewer.ForEachArt(view, count, &visits), 0);
    // The counter is not reset between the two walks, so 2 is their sum.
    EXPECT_EQ(visits, 2);
    Queries().InvalidateView(view);
    Wait();
    // The square covers 748 to 768, which is 100 to 120 from the page's middle at 648, so all 5 by
    // 5 pixels around 110 have ink.
    EXPECT_EQ(CountInk({110, 110}, 2), 25);
}

TEST_F(ViewTypes, TheDefaultViewersMarksGoWhenTheyArePresentedAgain)
{
    GObject& box = Add(NewBox({100, 100, 0}));
    ZVView* const view = UseDefaultViewer(nullptr);
    const Pixels plain = Shown();
    Select({&box});
    const Pixels marked = Shown();
    EXPECT_GT(CountDifferences(plain, marked), 0);

    ZVRect all;
    Queries().GetClientRect(view, &all);
    // The box stays selected throughout; the last argument alone decides whether its marks are
    // drawn.
    kZVDefaultViewer.Present(view, &all, false);
    EXPECT_EQ(CountDifferences(plain, Shown()), 0);
    kZVDefaultViewer.Present(view, &all, true);
    EXPECT_EQ(CountDifferences(marked, Shown()), 0);
}

TEST_F(ViewTypes, TheDefaultViewerDrawsThePageIntoAPlugInsPixels)
{
    ZVView* const view = UseDefaultViewer(nullptr);
    const IntRect client = document->GetClientRect();
    const int width = client.right - client.left;
    const std::unique_ptr<OffscreenBitmap> world(
        NewOffscreenBitmap(32, width, client.bottom - client.top, true, kDirectBitmap));
    world->Clear();
    ASSERT_TRUE(kZVDefaultViewer.DrawFrameInto(view, nullptr, kZVFrameIntoPixelWorld, ToFace<PixelMap>(world.get())));

    // With four bytes to a pixel, rows follow each other without padding. This is the pixel in row
    // 10 on the page's left border, whose first byte is 0; that of its left neighbour, four bytes
    // back, is 255.
    const uint8_t* const edge = world->GetBits() + 4 * (10 * width + document->GetPageRect().left - client.left);
    EXPECT_EQ(edge[0], 0);
    EXPECT_EQ(edge[-4], 255);
    // Drawing must leave nothing behind: the bitmap's origin is zero and the viewer has no target
    // any more.
    EXPECT_EQ(world->GetOrigin(), IntPoint());
    EXPECT_FALSE(kZVDefaultViewer.GetDrawTarget(view));
    EXPECT_FALSE(kZVDefaultViewer.DrawFrameInto(view, nullptr, 2, ToFace<PixelMap>(world.get())));
}

} // namespace
