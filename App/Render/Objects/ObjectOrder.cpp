/*
 * Orders objects for painting by their boxes alone. OrderPairs decides for each two boxes that
 * overlap on the page which is in front, and records it in a graph and its reverse. Pairs without
 * a clear answer are entered both ways, which makes a cycle. FindOverlapComponents gathers the
 * objects of such cycles into groups, and OrderComponents lines the groups up so that each follows
 * those it covers.
 */
#include "App/Render/Objects/ObjectOrder.h"

#include "App/Art/UserInterface.h"
#include "App/Geometry/Plane.h"
#include "App/Render/Hidden/DepthFirstWalk.h"
#include "App/Render/Hidden/OverlapIndex.h"
#include "App/Render/RenderProgress.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace {

constexpr int kBoxFaces = 6;
constexpr int kBoxCorners = 8;
constexpr double kTouching = 0.1; // so that the line of one may lie on pixels of the other

enum DepthOrder { kFirstInFront, kSecondInFront, kInterlocked };

struct ObjectRenderRecord {
    ObjectRenderRecord(const BBox3D& viewBox, bool perspective);

    // The first face of this box that has the other box wholly outside; -1 when there is none.
    int SeparatingFace(const ObjectRenderRecord& other) const;
    bool Touches(const ObjectRenderRecord& other) const; // at that face

    // Refers to the caller's box, which must outlive the record.
    const BBox3D& box;
    Vector3 middle;
    Plane faces[kBoxFaces]; // their normals point outward
    bool turnsAway[kBoxFaces];
};

ObjectRenderRecord::ObjectRenderRecord(const BBox3D& viewBox, bool perspective) : box(viewBox)
{
    const Vector3* const corners = box.GetCorners();
    // The first and the last corner lie opposite each other, so halfway between them is the
    // middle.
    middle = Interpolate(corners[0], corners[kBoxCorners - 1], 0.5);
    box.GetFacePlanes(faces);

    // The box of an object that was mirrored is inside out.
    double inwardness = 0;
    // Seen from outward faces, the middle has negative distances: a box of 2 by 4 by 6 gives -1,
    // -1, -2, -2, -3 and -3, so -12 in all. Its mirror image gives +12, and then every plane is
    // turned round.
    for (const Plane& face : faces)
        inwardness += face.SignedDistance(middle);
    for (int i = 0; i < kBoxFaces; i++) {
        if (inwardness > 0)
            faces[i] = Plane(-faces[i].normal, faces[i].point);
        // Asked only now, as turning the plane changes the answer.
        turnsAway[i] = faces[i].IsFrontFacing(perspective);
    }
}

int ObjectRenderRecord::SeparatingFace(const ObjectRenderRecord& other) const
{
    for (int i = 0; i < kBoxFaces; i++)
        if (!faces[i].IsBehind(other.middle) && faces[i].BoxInFront(other.box))
            return i;
    return -1;
}

bool ObjectRenderRecord::Touches(const ObjectRenderRecord& other) const
{
    const int face = SeparatingFace(other);
    // A corner 0.05 from the separating face counts as touching, one at 0.2 doesn't. Boxes without
    // such a face answer false here; DepthOrderRecords deals with them.
    return face >= 0 && std::ranges::any_of(std::span(other.box.GetCorners(), kBoxCorners), [&](const Vector3& corner) {
               return faces[face].SignedDistance(corner) < kTouching;
           });
}

// For boxes that overlap on the page.
DepthOrder DepthOrderRecords(bool perspective, const ObjectRenderRecord& first, const ObjectRenderRecord& second)
{
    // In parallel projection a smaller z is nearer: a box from 2 to 5 is in front of one from 5 to
    // 9.
    if (!perspective && first.box.max.z <= second.box.min.z)
        return kFirstInFront;
    if (!perspective && second.box.max.z <= first.box.min.z)
        return kSecondInFront;
    // What lies beyond a face that turns away from the eye is behind this box; what lies beyond a
    // face turned to the eye is in front of it.
    if (const int face = first.SeparatingFace(second); face >= 0)
        return first.turnsAway[face] ? kFirstInFront : kSecondInFront;
    // Boxes may stand askew to each other, so a face of the second can separate them where none of
    // the first does.
    if (const int face = second.SeparatingFace(first); face >= 0)
        return second.turnsAway[face] ? kSecondInFront : kFirstInFront;
    // Boxes that are apart can end up here too, when they pass edge to edge and no face of either
    // separates them. Ordering them together costs time but isn't wrong.
    return kInterlocked;
}

// What a box covers as the camera sees it. One that reaches behind the eye may cover anything.
Rect2D RectOnPage(const BBox3D& box, bool perspective)
{
    if (!perspective)
        return RectOf(box);
    // Beyond this test every z is above 0, so the corners can be divided by it. The negated form
    // also catches a z that is not a number.
    if (!(box.min.z > 0))
        return {-HUGE_VALF, -HUGE_VALF, HUGE_VALF, HUGE_VALF};
    const auto seen = [](const Vector3& corner) { return Point2D(corner.x / corner.z, corner.y / corner.z); };
    const std::span corners(box.GetCorners(), kBoxCorners);
    Rect2D rect(seen(corners.front()));
    for (const Vector3& corner : corners)
        rect.Extend(seen(corner));
    return rect;
}

// In parallel projection, where units are points.
bool ShareSideOnPage(const Rect2D& a, const Rect2D& b)
{
    const auto areClose = [](float a, float b) { return std::fabs(a - b) < kTouching; };
    return areClose(a.x0, b.x0) || areClose(a.x1, b.x1) || areClose(a.y0, b.y0) || areClose(a.y1, b.y1);
}

struct Relations {
    Graph covers;    // of each object: those that it lies in front of, ascending
    Graph coveredBy; // the same edges, turned round
};

Relations OrderPairs(std::span<const BBox3D> viewBoxes, const std::vector<bool>& outlined, bool perspective)
{
    std::vector<ObjectRenderRecord> records;
    std::vector<Rect2D> rects;
    for (const BBox3D& box : viewBoxes) {
        records.emplace_back(box, perspective);
        rects.push_back(RectOnPage(box, perspective));
    }

    Relations relations{Graph(records.size()), Graph(records.size())};
    const auto cover = [&relations](int32_t front, int32_t back) {
        relations.covers[front].push_back(back);
        relations.coveredBy[back].push_back(front);
    };
    OverlapIndex index(rects);
    for (int32_t first = 0; first < std::ssize(records); first++) {
        userInterface->SpinBusyCursor();
        PollRenderCancel();
        // Starting after the first object meets each pair once. The lists of the graph stay
        // ascending only as long as Find answers in ascending order.
        for (const int32_t second : index.Find(rects[first], first + 1)) {
            // Calling such a pair interlocked enters it both ways, which is what brings the two
            // into one group.
            const bool shareLine =
                outlined[first] != outlined[second] &&
                (records[first].Touches(records[second]) || records[second].Touches(records[first]) ||
                 (!perspective && ShareSideOnPage(rects[first], rects[second])));
            const DepthOrder order =
                shareLine ? kInterlocked : DepthOrderRecords(perspective, records[first], records[second]);
            if (order != kSecondInFront)
                cover(first, second);
            if (order != kFirstInFront)
                cover(second, first);
        }
    }
    return relations;
}

// The sets of objects that all lie in front of each other, directly or by way of others.
std::vector<OverlapComponent> FindOverlapComponents(const Relations& relations)
{
    // Kosaraju's algorithm: walk the graph, then walk the reverse graph from the objects that
    // finished last. If 0 and 1 cover each other and 1 also covers 2, they finish as 2, 1, 0; the
    // walks back from 0 and from 2 then give the groups {0, 1} and {2}.
    std::vector<int32_t> finished;
    DepthFirstWalk forward(relations.covers);
    for (int32_t object = 0; object < std::ssize(relations.covers); object++)
        forward.From(object, [&](int32_t reached) { finished.push_back(reached); });

    std::vector<OverlapComponent> components;
    DepthFirstWalk backward(relations.coveredBy);
    for (const int32_t object : finished | std::views::reverse) {
        OverlapComponent members;
        backward.From(object, [&](int32_t reached) { members.push_back(reached); });
        std::ranges::sort(members);
        // An object that an earlier walk has reached yields nothing more, so its list is empty.
        if (!members.empty())
            components.push_back(std::move(members));
    }
    return components;
}

// Each after those that it covers, and otherwise in the order of the scene.
std::vector<OverlapComponent> OrderComponents(std::vector<OverlapComponent> components, const Graph& covers)
{
    std::vector<int32_t> componentOf(covers.size());
    for (int32_t component = 0; component < std::ssize(components); component++)
        for (const int32_t member : components[component])
            componentOf[member] = component;
    Graph behind(components.size());
    // Edges within a group lead back to it, and two groups may be joined by several. Neither does
    // harm, as the walk enters each group once.
    for (int32_t object = 0; object < std::ssize(covers); object++)
        for (const int32_t covered : covers[object])
            behind[componentOf[object]].push_back(componentOf[covered]);

    std::vector<OverlapComponent> ordered;
    DepthFirstWalk walk(behind);
    // Goes by object, not by group, so that groups independent of each other keep the order of the
    // scene. A group is reported after those behind it: {2} comes before {0, 1} in the example
    // above. It must be reported only once, as its list is moved away.
    for (const int32_t component : componentOf)
        walk.From(component, [&](int32_t reached) { ordered.push_back(std::move(components[reached])); });
    return ordered;
}

} // namespace

std::vector<OverlapComponent> OrderObjects(std::span<const BBox3D> viewBoxes, const std::vector<bool>& outlined,
                                           bool perspective)
{
    const Relations relations = OrderPairs(viewBoxes, outlined, perspective);
    return OrderComponents(FindOverlapComponents(relations), relations.covers);
}
