/*
 * Runs planar map operations on random shapes and checks the answers point by point instead of
 * contour by contour. RandomFaces supplies both shapes and points. For each point, a cover
 * function tells which inputs hold it, Expected turns that into the ids of the face that should
 * lie there, and Found collects the faces that do. The two must be equal, so gaps, overlapping
 * faces and wrong ids all show. The seed decides everything, so a change in the order of draws
 * changes the cases after it.
 */
#include "App/Geometry/Contour/Knots.h"
#include "App/PlanarMap/PlanarMapRuns.h"
#include "Tests/App/PlanarMap/Faces.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>

// Runs on random stars and blobs. Whether the inputs cover a point is asked of the inputs themselves, and
// compared with the faces that hold it.
namespace {

constexpr float kSize = 200;

class RandomFaces {
public:
    explicit RandomFaces(unsigned seed) : random(seed) {}

    // Some points lie outside the square of kSize, yet stars can reach farther still: with a
    // centre near 160 and a radius near 80, corners go up to about 272.
    Point2D Point() { return {Number(-10, kSize + 10), Number(-10, kSize + 10)}; }

    // With a hole, which runs against the outline, in every second one.
    FaceRecord* Face()
    {
        const Point2D center(Number(40, 160), Number(40, 160));
        const float radius = Number(10, 80);
        auto* face = new FaceRecord(Star(center, radius, 1));
        // The hole runs the other way round the same centre, with its corners at 0.4 to 0.56 of
        // the radius.
        if (random() % 2)
            face->AddHole(Star(center, radius * 0.4f, -1));
        return face;
    }

    void Fill(FaceRecordList& faces)
    {
        // None to three, so empty lists are among the inputs. They cover nothing, and an
        // intersection with one has to be empty.
        for (unsigned i = 0, n = random() % 4; i < n; ++i)
            faces.Append(Face());
    }

    void Fill(PtrListOfPath2D& paths)
    {
        for (unsigned i = 0, n = random() % 4; i < n; ++i)
            paths.Append(Star({Number(40, 160), Number(40, 160)}, Number(10, 80), 1));
    }

private:
    // Cuts the range into 10000 steps and stops one short of its end: Number(40, 160) gives 40,
    // 40.012 and so on up to 159.988.
    float Number(float from, float to) { return from + (to - from) * static_cast<float>(random() % 10000) / 10000; }

    // Corners at the radius up to 1.4 times it, joined by lines or by curves that bulge a little.
    Path2D* Star(const Point2D& center, float radius, int direction)
    {
        const int corners = 3 + static_cast<int>(random() % 6);
        const bool curved = random() % 2;
        std::vector<Point2D> points;
        for (int i = 0; i < corners; ++i) {
            // A direction of -1 mirrors the angles, which turns the contour round.
            const double angle = direction * 2 * M_PI * i / corners, r = Number(radius, radius * 1.4f);
            points.push_back(center + Point2D(1, 0) * (r * std::cos(angle)) + Point2D(0, 1) * (r * std::sin(angle)));
        }
        auto* star = new Path2D(points[0]);
        for (int i = 1; i <= corners; ++i) {
            // The last step wraps to the first corner, so the contour ends where it starts: three
            // corners make four knots, of which 0 and 3 coincide.
            const Point2D from = points[i - 1], to = points[i % corners];
            // A handle lies a tenth farther from the centre than its corner: a corner at 50 has
            // its handles at 55.
            const Point2D handle1 = from + (from - center) * 0.1, handle2 = to + (to - center) * 0.1;
            // Knot i has to be there before its handle can be set below.
            Knots(*star).AppendPoint(to);
            if (curved) {
                Knots(*star).SetOutHandle(i - 1, handle1);
                Knots(*star).SetInHandle(i, handle2);
            }
        }
        return star;
    }

    std::mt19937 random;
};

using Coverage = std::vector<bool>; // of each input

bool IsCovered(const PtrList<Path2D>& paths, const Point2D& p)
{
    return std::any_of(paths.begin(), paths.end(), [&](const Path2D* path) { return path->Contains(p); });
}

bool IsCovered(const PtrList<FaceRecord>& faces, const Point2D& p)
{
    return std::any_of(faces.begin(), faces.end(), [&](const FaceRecord* face) { return Covers(*face, p); });
}

using Ids = std::vector<int32_t>;

struct Operation {
    int code;
    int32_t idLimit;
};
constexpr Operation kOperations[] = {
    {kPlanarFaces, 0}, {kPlanarFaces, 1}, {kPlanarUnion, 0}, {kPlanarIntersection, 0}, {kPlanarDifference, 0}};

// The ids of the faces that should lie around a point: of one, or of none.
std::vector<Ids> Expected(const Coverage& covered, const Operation& operation)
{
    // Where only the second of two inputs covers the point, a union wants a face without ids, an
    // intersection and a difference want none, and kPlanarFaces wants one with id 1, or none if
    // the limit is 1.
    const auto count = std::count(covered.begin(), covered.end(), true);
    Ids ids;
    bool wanted = count > 0;
    if (operation.code == kPlanarFaces) {
        for (int32_t id = 0; id < std::ssize(covered); ++id)
            if (covered[id] && (operation.idLimit == 0 || id < operation.idLimit))
                ids.push_back(id);
        wanted = !ids.empty();
    } else if (operation.code == kPlanarIntersection) {
        // With a single input, as for PathList, this and the difference both come down to whether
        // that input covers the point.
        wanted = count == std::ssize(covered);
    } else if (operation.code == kPlanarDifference) {
        wanted = count == 1 && covered[0];
    }
    // As a count, wanted is 1 or 0: one copy of the ids, or no face at all. A wanted face may well
    // have an empty list of ids.
    return std::vector<Ids>(wanted, ids);
}

std::vector<Ids> Found(const FaceRecordList& faces, const Point2D& p)
{
    std::vector<Ids> found;
    // Two faces over the same point give two entries and so fail the comparison. The ids must also
    // be stored in rising order, as Expected lists them.
    for (const FaceRecord* face : faces)
        if (Covers(*face, p))
            found.emplace_back(face->faceIds.begin(), face->faceIds.end());
    return found;
}

// Compares the faces with the inputs in random points.
template<class Run, class Cover>
void Compare(RandomFaces& random, const char* name, const Run& run, const Cover& cover)
{
    for (const Operation& operation : kOperations) {
        const PlanarMapFaces faces = run(operation.code, operation.idLimit);
        // A failed ASSERT leaves only this function, which is why the test asks HasFatalFailure at
        // the end of each seed.
        ASSERT_TRUE(faces) << name;
        for (int i = 0; i < 40; ++i) {
            const Point2D p = random.Point();
            ASSERT_EQ(Found(*faces, p), Expected(cover(p), operation))
                << name << ", operation " << operation.code << " at " << p.x << ',' << p.y;
        }
    }
}

} // namespace

TEST(PlanarMapRunsArea, IsWhatTheInputsCover)
{
    for (unsigned seed = 0; seed < 150; ++seed) {
        SCOPED_TRACE(seed);
        RandomFaces random(seed);
        const std::unique_ptr<FaceRecord> face(random.Face()), other(random.Face());
        FaceRecordList faces, others;
        random.Fill(faces);
        random.Fill(others);
        PtrListOfPath2D paths;
        random.Fill(paths);

        // All paths together are one input here, so 0 is the only id.
        Compare(
            random, "PathList", [&](int code, int32_t limit) { return PlanarMapRunPathList(paths, code, limit, 10); },
            [&](const Point2D& p) { return Coverage{IsCovered(paths, p)}; });
        Compare(
            random, "FaceDepth",
            [&](int code, int32_t limit) { return PlanarMapRunFaceDepth(*face, *other, code, limit, 10); },
            [&](const Point2D& p) {
                return Coverage{Covers(*face, p), Covers(*other, p)};
            });
        Compare(
            random, "Surface",
            [&](int code, int32_t limit) { return PlanarMapRunSurface(*face, paths, code, limit, 10); },
            [&](const Point2D& p) {
                return Coverage{Covers(*face, p), IsCovered(paths, p)};
            });
        Compare(
            random, "FaceAndFaces",
            [&](int code, int32_t limit) { return PlanarMapRunFaceAndFaces(*face, faces, code, limit, 10); },
            [&](const Point2D& p) {
                return Coverage{Covers(*face, p), IsCovered(faces, p)};
            });
        Compare(
            random, "PatchOutline",
            [&](int code, int32_t limit) { return PlanarMapRunPatchOutline(faces, paths, code, limit, 10); },
            [&](const Point2D& p) {
                // Each face is an input with an id of its own, and the paths together are the
                // last: two faces have the ids 0 and 1, and the paths 2. Without faces the paths
                // have id 0.
                Coverage covered;
                for (const FaceRecord* one : faces)
                    covered.push_back(Covers(*one, p));
                covered.push_back(IsCovered(paths, p));
                return covered;
            });
        Compare(
            random, "TwoFaceLists",
            [&](int code, int32_t limit) { return PlanarMapRunTwoFaceLists(faces, others, code, limit, 10); },
            [&](const Point2D& p) {
                return Coverage{IsCovered(faces, p), IsCovered(others, p)};
            });
        if (HasFatalFailure())
            return;
    }
}
