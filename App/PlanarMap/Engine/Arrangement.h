#pragma once

#include "App/PlanarMap/Engine/Records.h"

// The door to the planar-map engine. A client describes paths in integer coordinates, runs the
// arrangement with a rule and gets the result as paths again. One arrangement at a time.

// How paths are told, to the engine and by it: newpath, for each subpath moveto, any lineto and curveto
// and closepath or openpath, then endpath. Every operator gets the table as its first argument.
struct PathOperatorTable {
    void* context; // the client's own; an arrangement keeps the client's output table here
    void (*newpath)(PathOperatorTable* t);
    void (*moveto)(PathOperatorTable* t, int32_t x, int32_t y);
    void (*lineto)(PathOperatorTable* t, int32_t x, int32_t y);
    void (*curveto)(PathOperatorTable* t, int32_t x1, int32_t y1, int32_t x2, int32_t y2, int32_t x3, int32_t y3);
    void (*closepath)(PathOperatorTable* t);
    void (*openpath)(PathOperatorTable* t);
    void (*endpath)(PathOperatorTable* t);
    void (*beginclip)(PathOperatorTable* t); // the current path clips those that follow
    void (*endclip)(PathOperatorTable* t);
    // The engine annotates its paths with "facepath" and "edgepath". Under the geometry rules `args` is a
    // WindingElement of the face or edge, under the boolean rules a single 1.
    void (*extension)(PathOperatorTable* t, const int32_t* args, int32_t n, const char* op);
    void (*comment)(PathOperatorTable* t, const char* lin); // statistics
};

// Paths are groups 2, 3, 4 and so on in the order of their newpath; group 1 is the frame around them all.
// A path covers where its winding number is not zero and its clip paths cover too.
enum PlanarMapRule : int32_t {
    kRuleFaces = 0,            // every face of the map, in painter's order
    kRuleEdges = 1,            // every edge, in painter's order
    kRuleReduced = 2,          // faces merged where the topmost path is the same, and the edges above both their faces
    kRuleZeroWidth = 3,        // faces merged across all but the edges above both their faces, and those edges
    kRuleVertices = 4,         // corners, junctions and free ends, as paths of one point
    kRuleCurves = 5,           // the paths themselves, cut where they meet others
    kRuleUnion = 6,            // covered by any path
    kRuleEvenOddUnion = 7,     // by any path that winds an odd number of times
    kRuleNotEvenOddUnion = 8,  // by paths that all wind an even number of times
    kRuleIntersection = 9,     // by every path
    kRuleNotIntersection = 10, // by some path but not all
    kRuleFirst = 11,           // by the first path alone
    kRuleNotFirst = 12,        // by any path, but not by the first alone
    kRuleLast = 13,            // by the last path alone
    kRuleNotLast = 14,         // by any path, but not by the last alone
    kRuleExclusion = 15,       // by an odd number of paths
    kRuleNotExclusion = 16,    // by an even number of paths
};

// The arrangement is itself the table through which it is told its paths.
struct PlanarArrangement : PathOperatorTable {
    ipm* m;
    int32_t inc;    // 1: the map is built while the curves arrive
    int32_t sta;    // 1: statistics before and after the output
    int32_t rul;    // PlanarMapRule
    int32_t g;      // the current group; during the output the identity of the element being written
    vtr* gcf;       // for each group, whether it is a clip path
    vtr* gcs;       // the groups of the open clips on top of a 1
    int32_t clip;   // there are clip paths
    vtr* crvs;      // every curve, in the order of the input
    vtr* subpaths;  // for each subpath its first curve
    vtr* paths;     // for each path its first subpath
    iplpnt start;   // of the subpath
    iplpnt current; // point
    int32_t skip;   // the element being written does not go out
    int32_t closed; // how the subpath being written ends
    int32_t reduce; // chains go out only where they lie above both their faces
};

// `cch` bounds how many points of cubics may be held at a time, `flt` is how far a cubic's segments may deviate from
// it.
PlanarArrangement* ipmarrcre(PathOperatorTable* out, int32_t cch, int32_t flt, int32_t inc, int32_t sta, int32_t rul);
PlanarArrangement* ipmarrrun(PlanarArrangement* in); // once, when the input is complete
void ipmarrdes(PlanarArrangement* in);               // also after a failure
void ipmarrsta(PlanarArrangement* in);
