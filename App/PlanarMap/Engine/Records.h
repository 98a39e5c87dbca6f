#pragma once

#include "App/PlanarMap/Exact/IntegerGeometry.h"

#include <cstdint>

// The records of the planar map. The map owns the half-edges, a half-edge owns its arcs, and a curve that
// loses its last arc goes with it; one that never had any stays as long as the map.

struct ipm;
struct ipmarc;
struct ipmcrv;
struct ipmedg;
struct iplbin;
struct vtr;

// Bounds of every point a client gives. The frame and the connecting lines reach out to IPLPNTMAXCD.
constexpr int32_t IPMPNTMINCD = -536870909;
constexpr int32_t IPMPNTMAXCD = 536870909;

constexpr int32_t ipminfg = 1; // the frame's group; group 0 marks connecting lines, paths start at 2

enum : uint32_t {
    ipminccaarctyp = 0, // lower half of a connecting line
    ipmuprcaarctyp = 1, // its upper half, or what remains of a deleted curve that held the map together
    ipmnmlarctyp = 2,   // an ordinary curve
};

enum : int32_t {
    ipmranmod = 0, // curves are collected
    ipmincmod = 1, // the map is built and shows every curve
};

// One element per group, in ascending order of the groups. Faces hold the groups whose winding number
// `w` is not zero; edges hold the groups with a curve along the edge, where `w` marks a removal.
struct WindingElement {
    int32_t g;
    int32_t gc;
    int32_t w;

    bool operator==(const WindingElement&) const = default;
};

struct WindingRecord {
    int32_t n;
    int32_t keep;

    WindingElement* elements() { return reinterpret_cast<WindingElement*>(this + 1); }
    const WindingElement* elements() const { return reinterpret_cast<const WindingElement*>(this + 1); }
    WindingElement* begin() { return elements(); }
    WindingElement* end() { return elements() + n; }
    const WindingElement* begin() const { return elements(); }
    const WindingElement* end() const { return elements() + n; }
};

// Half of an edge. The other half is e->f->v.
struct ipmedg {
    ipmedg* v;     // next half-edge around the origin, counter-clockwise
    ipmedg* f;     // next half-edge along the face
    ipmarc* a;     // the curves along the edge
    uintptr_t ts0; // stamp words of the two traversal sides: bit 0 is the mark, the rest the queue link
    uintptr_t ts1;
    WindingRecord* rf; // of the face, shared by its cycle
    WindingRecord* re; // of the edge, shared by its halves
};

// A curve runs along a half-edge, from this parameter value on it. A half-edge lists its arcs by the
// curve's serial number, then by position, then by direction.
struct ipmarc {
    ipmarc* a; // next arc of the half-edge
    ipmcrv* c;
    uint32_t i : 16;  // segment index of the parameter value
    uint32_t typ : 2; // ipmnmlarctyp and its kin
    uint32_t mec : 1;
    uint32_t d : 1;   // 1: along the curve's increasing parameter
    uint32_t ers : 1; // the curve's contribution here is removed
    uint32_t cls : 2; // 0: at point i, 1: at point i + 1, 2: between them
    iplpnt slp;       // direction at the origin, (0, 0) until asked for
    int64_t num;
    int64_t den;
};

// A run of a curve's segments: `p` is the point with index i, the last point has index j.
struct ipmmonipl {
    const iplpnt* p;
    int32_t i;
    int32_t j;
};

// A polyline or a cubic. The points of a polyline follow the record in the same block; a cubic's
// record is followed by its own part.
struct ipmcrv {
    int32_t a;        // arcs of the map that lie on the curve
    int32_t g;        // group
    int32_t gc;       // clip group
    int32_t h;        // serial number
    ipmedg* edg;      // a half-edge that starts with the curve; for a connecting line the next item of its bin
    uint32_t n : 16;  // segments
    uint32_t typ : 1; // 0: polyline, 1: cubic
    uint32_t des : 1; // a cubic to be freed as soon as the cache lets go of it
    uint32_t d : 5;   // a cubic's depth of subdivision
    uint32_t l : 8;   // runs handed out and not given back
};

struct ipm {
    int32_t flt;        // flatness of the cubics
    void (*cbk)(void*); // called from time to time during long work, null for none
    void* cbkdat;
    int32_t mod; // ipmranmod or ipmincmod
    uint32_t ts; // 0 or 1, flipped by every traversal
    ipmedg* e;   // of the frame, on its outside: every traversal starts here
    vtr* rdc;    // curves that wait to be inserted
    iplbin* bin; // connecting half-edges by their origin
    int32_t crvs;
    int32_t chds;
    vtr* facs; // one half-edge of each face and of each edge, while the map has winding records
    vtr* edgs;
};
