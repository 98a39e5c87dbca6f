/*
 * Checks where a new artwork window opens: whole within the program's client area, whatever
 * rectangle the preferences hold and even after a maximized one was closed. Restore() has to come
 * before the openings that are measured, since a maximized MDI child passes that state on to the
 * next.
 */
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

class WindowPlaces : public ObjectWindowFixture {
public:
    // Of the document's window, which lets the next one open in a frame of its own, too.
    void Restore()
    {
        SendMessageA(app->mdiClient, WM_MDIRESTORE, AsParam(Doc().handle), 0);
        Wait();
    }
    bool IsWholeInProgram()
    {
        const IntRect window = Front().GetWindowRect(), program = ToIntRect(WindowRectOf(app->mdiClient));
        // The union equals the program's rectangle just when the window doesn't reach beyond it.
        return !IsZoomed(Front().handle) && IntRectUnion(window, program) == program;
    }
};

TEST_F(WindowPlaces, AMaximizedDrawingLeavesNoSizeForTheNextOne)
{
    OpenNewArtwork();
    Choose(kMenuNextWindow);
    Choose(kMenuNextWindow);
    ASSERT_TRUE(IsZoomed(Front().handle));
    Choose(kMenuClose);
    Restore();
    OpenNewArtwork();
    EXPECT_TRUE(IsWholeInProgram());
    EXPECT_LT(WidthOf(Front().GetWindowRect()), 800);
}

TEST_F(WindowPlaces, ADrawingOpensWithinTheProgramHoweverLargeTheLastOneWas)
{
    Restore();
    for (const IntRect& last : {IntRect{-4, -2, 1028, 749}, {100, 100, 1900, 1000}, {500, 300, 1100, 800}}) {
        preferences.objectWindowRectD = last;
        OpenNewArtwork();
        EXPECT_TRUE(IsWholeInProgram()) << last.left;
        SavePicture("place-" + std::to_string(last.left));
        Choose(kMenuClose);
    }
    // The loop's last rectangle began at 500,300, and closing the window that was fitted in must
    // not have replaced that corner.
    OpenNewArtwork();
    EXPECT_EQ(Front().PlaceLeft(), (IntPoint{500, 300})) << "on a larger screen it returns there";
}

} // namespace
