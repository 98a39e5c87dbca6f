#pragma once

#include "App/PlanarMap/Engine/Records.h"

#include <string>

// Looks for anything that must not be in a planar map: links that don't pair up, halves of an edge that
// disagree about their curves, vertices out of order or not in one point, edges that meet between
// vertices, curves with gaps, several parts, faces whose curves wind another way than the map says.
// Answers the first fault in words, or nothing.
std::string FindFault(ipm* m);

// What is wrong with `found` as the place of p: it must start there, else pass through it, else lie along
// the face around it.
std::string FindLocationFault(ipm* m, ipmedg* found, const iplpnt& p);

// Counts for comparing maps.
struct MapCounts {
    int32_t vertices = 0;
    int32_t edges = 0;
    int32_t faces = 0;
    int32_t ordinaryEdges = 0; // those with an ordinary curve

    bool operator==(const MapCounts&) const = default;
};
MapCounts CountMap(ipm* m);
