#pragma once

#include "App/PlanarMap/Engine/Records.h"
#include "App/PlanarMap/Exact/CommonPoints.h"
#include "App/PlanarMap/Support/BoxTree.h"
#include "App/PlanarMap/Support/DisjointSets.h"
#include "App/PlanarMap/Support/EngineArray.h"

// From left to right, or upwards.
inline bool IsForward(const iplpnt& from, const iplpnt& to)
{
    return from.x < to.x || (from.x == to.x && from.y < to.y);
}

// Works out where curves meet each other and the edges of a map, which it leaves alone.
//
// Curves are taken as runs: pieces that are monotone in x, y, x - y and x + y and that go through the
// plane from left to right (upwards where x stays) or the other way round. A run lies in the box of its
// ends, never meets itself, and its leftmost point, the lowest one of them, is an end. Every common point
// of two runs is found exactly, as a position on each; positions that are one point are one vertex.
//
// A part that touches nothing is tied to what lies below its leftmost point by a piece of that point's
// connecting line. The line is so steep that it passes no other integer point and meets nothing of its own
// part; and what it does meet belongs to a part that reaches further to the left, or starts lower, so that
// going on from part to part ends at the frame. The whole is therefore connected.
class Overlay {
public:
    // Some segments of a curve.
    struct Run {
        ipmcrv* c;
        const iplpnt* p; // the start of the first segment
        int32_t i;       // the index of that segment on the curve
        int32_t n;       // segments
        int32_t v0;      // names of the vertices at its ends
        int32_t v1;
        uint32_t type = ipmnmlarctyp; // of its arcs
        // Places in the lists of the overlay, or -1:
        int32_t copied = -1; // of the points, when they are a copy
        int32_t limits = -1; // of its ends in `spans`, when it does not fill its segments
        int32_t twin = -1;   // of an earlier run along the same points, which is looked at in its place
        int32_t last = -1;   // of the vertex inside it that was found last

        const iplpnt& Start() const { return p[0]; }
        const iplpnt& End() const { return p[n]; }
        iplbox Box() const
        {
            iplbox box;
            return *iplpntbox(&box, &Start(), &End());
        }
        bool IsSegment() const { return n == 1 && limits < 0; } // a whole one
        bool GoesForward() const { return IsForward(Start(), End()); }
        const iplpnt& Leftmost() const { return GoesForward() ? Start() : End(); }
    };

    // An edge of the map. Each of its curves has a run; the last of these stands for the edge.
    struct MapEdge {
        int32_t run;
        ipmedg* along; // the half in the direction of that curve
        ipmedg* against;
    };

    Overlay() = default;
    Overlay(const Overlay&) = delete;
    Overlay& operator=(const Overlay&) = delete;
    ~Overlay(); // frees the connecting lines on which no arc lies

    void Reserve(int32_t curves); // room for about that many
    void AddCurve(ipmcrv* c);
    // After the curves: the edges of the map that these may meet, or be tied to.
    void AddMap(ipm* m);
    void Resolve(const ipm* m);

    // The runs of the new curves come first, then those of the map's edges, then connecting lines.
    int32_t RunCount() const { return runs.Count(); }
    int32_t NewRuns() const { return newRuns; }
    int32_t MapRuns() const { return mapRuns; }
    const Run& RunAt(int32_t run) const { return runs[run]; }
    const EngineArray<MapEdge>& MapEdges() const { return mapEdges; }
    bool IsOfMap(int32_t run) const { return run >= newRuns && run < newRuns + mapRuns; }
    bool IsConnectingLine(int32_t run) const { return run >= newRuns + mapRuns; }

    // Position 0 of a run is its start, then come the vertices inside it, and last its end.
    int32_t CutCount(int32_t run) const
    {
        const int32_t twin = runs[run].twin;
        return twin < 0 ? firstCut[run + 1] - firstCut[run] : firstCut[twin + 1] - firstCut[twin];
    }
    iplpvl PositionAt(int32_t run, int32_t k) const;
    int32_t VertexAt(int32_t run, int32_t k);
    int32_t VertexNames() const { return vertices.Count(); }

private:
    struct Span {
        iplpvl from;
        iplpvl to;
    };
    struct Cut {
        iplpvl q;
        int32_t vertex;
        int32_t run;
    };
    struct Hit {
        int32_t run;
        iplpvl q;
    };
    struct MapVertex {
        ipmedg* e;
        int32_t vertex;
    };

    // Gathering runs.
    void AddRun(ipmcrv* c, const iplpnt* p, int32_t i, int32_t n, int32_t copied);
    int32_t CopyPoints(const ipmcrv* c, const ipmmonipl& run);
    void FindCopiedPoints();
    void AddMapEdge(ipmedg* e);
    void JoinMapVertices();

    // Finding where they meet.
    void FindTwins();
    void BuildTree(BoxTree& tree);
    void Meet(int32_t a, int32_t b);
    bool MeetWhereKnown(const Run& a, const Run& b);
    bool Holds(const Run& run, const iplpvl& q) const;
    int32_t NameVertex(int32_t run, const iplpvl& q);

    // Tying them together.
    void ConnectParts(const BoxTree& tree);
    void Connect(const BoxTree& tree, const Run& run);
    iplpvl FindBelow(const BoxTree& tree, const iplpnt* line);

    void SortCuts();
    bool IsMirrored(const Run& twin) const;
    iplpvl PositionOnTwin(const Run& twin, int32_t k) const;

    EngineArray<Run> runs;
    iplpnt lastEnd; // of the run added last
    int32_t newRuns = 0;
    int32_t mapRuns = 0;
    EngineArray<iplpnt> points; // of cubics, whose own are given back at once
    EngineArray<Span> spans;
    EngineArray<MapEdge> mapEdges;
    EngineArray<MapVertex> mapVertices;
    EngineArray<ipmcrv*> lines;

    DisjointSets vertices;
    DisjointSets parts; // of runs that touch
    CommonPoints common;
    EngineArray<Hit> hits;
    EngineArray<Cut> found; // in no order
    EngineArray<Cut> cuts;  // by run and position, each once
    EngineArray<int32_t> firstCut;
};
