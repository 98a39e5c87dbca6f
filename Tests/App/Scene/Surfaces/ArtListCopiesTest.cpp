/*
 * Clones a box whose first five sides share one art list and whose sixth has its own, then checks
 * that the copy shares in the same pattern, through a new list.
 */
#include "App/Scene/Surfaces/ArtListCopies.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <gtest/gtest.h>

TEST(ArtListCopies, TheSidesOfACopiedSolidShareOneListWhereTheOriginalsDo)
{
    const std::unique_ptr<GObject> box(NewBox());
    ArtList* const shared = new ArtList;
    shared->AppendNew(NewSquare(0, 0));
    for (Surface3D* side : box->surfaces)
        side->SetArtB(shared, 0);
    shared->Release();
    box->surfaces[5]->SetArtB(nullptr, 0);
    box->surfaces[5]->AddArtB(NewSquare(0, 0), 0);

    std::unique_ptr<GObject> copy(box->Clone());
    ArtList* const copied = copy->surfaces[0]->GetArtB(0);
    EXPECT_NE(copied, box->surfaces[0]->GetArtB(0));
    for (int side = 0; side < 5; side++)
        EXPECT_EQ(copy->surfaces[side]->GetArtB(0), copied) << side;
    EXPECT_NE(copy->surfaces[5]->GetArtB(0), copied);

    // Letting go of the list on side 0 must leave it alive for side 1, with its one square.
    copy->surfaces[0]->SetArtB(nullptr, 0);
    EXPECT_EQ(copy->surfaces[1]->GetArtB(0)->Count(), 1);
}
