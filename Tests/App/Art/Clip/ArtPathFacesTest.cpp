/*
 * Checks what ArtList::FlattenCollect leaves of a list once masks have cut the art that follows
 * them and stroke outlines have lost their loops. The tests build art from small squares and path
 * texts, append it, flatten the list in place and compare the rest by bounds, description, flags
 * or segments. Order in the list matters, since a mask acts on what comes after it and spares what
 * came before. The last test cuts planar map faces by a compound's outlines instead.
 */
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtOutlines.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/PlanarMap/PlanarMapRuns.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

// What is seen of the objects in turn; masks among them clip those behind them.
std::string Seen(std::initializer_list<ArtPath*> objects)
{
    ArtList output;
    for (ArtPath* object : objects)
        output.Append(object);
    output.FlattenCollect();
    std::string text;
    for (const Art* art : output) {
        const Rect2D bounds = art->ExactBounds();
        char buffer[100];
        // Bounds are rounded to whole units. The {} in front marks a compound, so a result with a
        // hole cannot pass for a plain path with the same bounds.
        std::snprintf(buffer, sizeof buffer, "%s%.0f,%.0f-%.0f,%.0f", art->GetType() == kTypeArtCompound ? "{}" : "",
                      bounds.x0, bounds.y0, bounds.x1, bounds.y1);
        text += (text.empty() ? "" : " ") + std::string(buffer);
    }
    return text;
}

ArtPath* Mask(ArtPath* path)
{
    path->SetFlags(kArtMask);
    return path;
}

TEST(ArtPathFaces, MasksClipWhatComesBehindThem)
{
    EXPECT_EQ(Seen({NewSquare(0, 0)}), "0,0-10,10");
    // The square before the mask stays whole, the one after it keeps the overlap from 5 to 10, and
    // the mask itself is not in the result.
    EXPECT_EQ(Seen({NewSquare(0, 0), Mask(NewSquare(5, 5)), NewSquare(0, 0)}), "0,0-10,10 5,5-10,10");
    EXPECT_EQ(Seen({Mask(NewSquare(0, 0)), Mask(NewSquare(5, 5)), NewSquare(0, 0, 50)}), "5,5-10,10");
    EXPECT_EQ(Seen({Mask(NewSquare(0, 0)), NewSquare(50, 0)}), "");
}

TEST(ArtPathFaces, MasksApartHideEverything)
{
    EXPECT_EQ(Seen({Mask(NewSquare(0, 0)), Mask(NewSquare(50, 0)), NewSquare(0, 0), NewSquare(50, 0)}), "");
    EXPECT_EQ(Seen({Mask(NewPath("5 5 m")), NewSquare(0, 0)}), "") << "a mask without an inside";
}

TEST(ArtPathFaces, PartsAndHolesGiveObjectsOfTheirOwn)
{
    const char* const kComb = "0 0 m 0 10 L 2 10 L 2 2 L 8 2 L 8 10 L 10 10 L 10 0 L 0 0 L z";
    // The comb is open between x 2 and 8 above y 2, so the bar at y 5 to 8 meets just the two
    // teeth. The string also fixes the order of the pieces, right tooth first.
    EXPECT_EQ(Seen({Mask(NewPath(kComb)), NewPath("-5 5 m -5 8 L 20 8 L 20 5 L -5 5 L z")}), "8,5-10,8 0,5-2,8");

    ArtCompound* const ring = new ArtCompound;
    ring->AppendChild(NewPath("0 0 m 0 10 L 10 10 L 10 0 L 0 0 L z"));
    ring->AppendChild(NewPath("4 4 m 6 4 L 6 6 L 4 6 L 4 4 L z"));
    ring->SetFlags(kArtMask);
    // It reaches from 1 to 8 and so encloses the hole from 4 to 6, which makes the result one
    // compound with a hole.
    ArtPath* const square = NewSquare(1, 1, 7);
    square->attrIndex = 3;
    ArtList output;
    output.Append(ring);
    output.Append(square);
    output.FlattenCollect();
    ASSERT_EQ(output.Count(), 1);
    EXPECT_EQ(Describe(*output[0]), "{1,1 4,4}");
    EXPECT_EQ(output[0]->GetAttrIndex(), 3);
}

TEST(ArtPathFaces, OutlinesOfStrokesLoseTheirLoopsAndBeginWhereTheyDid)
{
    // Both texts trace the same corner from different starting points. The edges at y 36 and x 4
    // cross at 4,36, and dropping the small loop up to 0,40 leaves six segments.
    for (const char* corner : {"-4 0 m -4 44 L 40 44 L 40 36 L 0 36 L 0 40 L 4 40 L 4 0 L -4 0 L z",
                               "40 44 m 40 36 L 0 36 L 0 40 L 4 40 L 4 0 L -4 0 L -4 44 L 40 44 L z"}) {
        ArtList output;
        output.Append(NewPath(corner, kArtStrokeOutline));
        output.FlattenCollect();
        ASSERT_EQ(output.Count(), 1);
        const Path2D& outline = static_cast<ArtPath*>(output[0])->path;
        EXPECT_EQ(outline.segments.Count(), 6);
        EXPECT_EQ(outline.start, TextContour(corner).start);
    }
}

TEST(ArtPathFaces, WhatIsHiddenIsSeenAsHiddenThroughout)
{
    const auto newRing = [](uint32_t flags) {
        ArtCompound* const ring = new ArtCompound;
        ring->AppendChild(NewSquare(0, 0));
        ring->AppendChild(NewPath("4 4 m 6 4 L 6 6 L 4 6 L 4 4 L z"));
        ring->SetFlagsDeep(flags);
        return ring;
    };
    ArtList compound, cutByMask;
    compound.Append(newRing(kArtHidden));
    cutByMask.Append(newRing(kArtMask));
    cutByMask.Append(NewSquare(1, 1, 7));
    // Here the hidden flag is on the square alone, so the compound made by the cut has to take it
    // from the object, not from the mask.
    cutByMask[1]->SetFlags(kArtHidden);
    for (ArtList* const list : {&compound, &cutByMask}) {
        list->FlattenCollect();
        ASSERT_EQ(list->Count(), 1);
        ASSERT_EQ((*list)[0]->GetType(), kTypeArtCompound);
        EXPECT_TRUE((*list)[0]->IsHidden());
        for (const Art* part : AsInnerContainer((*list)[0])->children)
            EXPECT_TRUE(part->IsHidden());
    }
}

TEST(ArtOutlines, RunsCutFacesByCompounds)
{
    FaceRecordList faces;
    faces.Append(new FaceRecord(new TextContour("0 0 m 0 10 L 10 10 L 10 0 L 0 0 L z")));
    ArtCompound ring;
    ring.AppendChild(NewSquare(2, 2, 6));
    ring.AppendChild(NewPath("4 4 m 6 4 L 6 6 L 4 6 L 4 4 L z"));
    const PlanarMapFaces cut = PlanarMapRunPatchFaces(faces, ArtOutlines(ring), kPlanarFaces, 0, 50);
    ASSERT_TRUE(cut);
    int covered = 0;
    // Two face ids mean that the piece lies in both the old face and the ring. The hole and the
    // outside must not count as covered.
    for (const FaceRecord* face : *cut)
        covered += face->faceIds.Count() == 2;
    EXPECT_EQ(cut->Count(), 3) << "around the ring, the ring and its hole";
    EXPECT_EQ(covered, 1);
}

} // namespace
