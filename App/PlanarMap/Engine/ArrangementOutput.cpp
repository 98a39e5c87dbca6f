/*
 * Turns the map's geometry into path operators on the client's table. The map calls the emitters
 * with runs of segments; consecutive runs of the same identity continue one subpath, and ext opens
 * and ends what a new identity calls for. What is open is remembered in the arrangement: g holds
 * the identity being written, 0 for none, so a subpath ends when the next one begins, or in
 * EndElement after the last.
 */
#include "App/PlanarMap/Engine/ArrangementOutput.h"

#include "App/PlanarMap/Engine/Map.h"
#include "App/PlanarMap/Engine/RulePrimitives.h"
#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineVector.h"

namespace {

PathOperatorTable* Out(const PlanarArrangement* in)
{
    return static_cast<PathOperatorTable*>(in->context);
}

void EndSubpath(PlanarArrangement* in)
{
    PathOperatorTable* out = Out(in);
    if (in->closed)
        out->closepath(out);
    else
        out->openpath(out);
}

void Annotate(PathOperatorTable* out, const WindingRecord* r, const char* kind)
{
    for (const WindingElement& element : *r)
        out->extension(out, &element.g, 1, kind);
}

void AnnotateRun(const PlanarArrangement* in, const ipmgeorun* run)
{
    static const int32_t covered = 1;
    if (in->rul >= kRuleUnion)
        Out(in)->extension(Out(in), &covered, 1, "facepath");
    else if (run->face)
        Annotate(Out(in), run->a, "facepath");
    else
        Annotate(Out(in), run->c, "edgepath");
}

bool GoesOut(const PlanarArrangement* in, const ipmgeorun* run)
{
    if (in->skip || !run->a->keep)
        return false;
    if (run->face || !in->reduce)
        return true;
    // The primitives take records that they may mark; this one only looks.
    return ipmprmzwders(const_cast<WindingRecord*>(run->a), const_cast<WindingRecord*>(run->b),
                        const_cast<WindingRecord*>(run->c), nullptr);
}

// Opens the element of a run unless it is open already. False when the element does not go out.
bool ext(PlanarArrangement* in, const iplpnt& start, const ipmgeorun* run)
{
    // Decided at the first run of an element and kept for its rings, so that they go out or stay
    // behind with it.
    if (!run->ring)
        in->skip = run->a->n == 0 || run->b->n == 0; // next to the outside of the frame
    if (!GoesOut(in, run))
        return false;
    // The run continues the open subpath, so its start is taken to be where the last run ended and
    // is not sent.
    if (in->g == run->identity)
        return true;
    PathOperatorTable* out = Out(in);
    // Ends the previous subpath by its own `closed`, so this comes before the new value is stored.
    // An outline with identity 5 and its ring with 6 give one newpath, a moveto for each, and one
    // endpath after both.
    if (in->g)
        EndSubpath(in);
    if (!run->ring) {
        if (in->g)
            out->endpath(out);
        out->newpath(out);
        AnnotateRun(in, run);
    }
    out->moveto(out, start.x, start.y);
    in->g = run->identity;
    in->closed = run->closed;
    return true;
}

int32_t EmitPolyline(const iplpnt* points, int32_t segments, const ipmgeorun* run, void* x)
{
    auto* in = static_cast<PlanarArrangement*>(x);
    if (!ext(in, points[0], run))
        return 0;
    PathOperatorTable* out = Out(in);
    for (int32_t i = 1; i <= segments; ++i)
        out->lineto(out, points[i].x, points[i].y);
    return 1;
}

int32_t EmitCurve(const iplpnt* b, const ipmgeorun* run, void* x)
{
    auto* in = static_cast<PlanarArrangement*>(x);
    if (!ext(in, b[0], run))
        return 0;
    PathOperatorTable* out = Out(in);
    out->curveto(out, b[1].x, b[1].y, b[2].x, b[2].y, b[3].x, b[3].y);
    return 1;
}

void EmitVertex(const iplpnt* p, WindingRecord* const* records, ipmedg* const*, int32_t count, void* x)
{
    // A vertex whose first record starts with the frame's group is left out. The record's n is
    // tested before its first element is read, as a record may be empty.
    if (count == 0 || (records[0]->n > 0 && records[0]->begin()->g == ipminfg))
        return;
    PathOperatorTable* out = Out(static_cast<PlanarArrangement*>(x));
    out->newpath(out);
    for (int32_t i = 0; i < count; ++i)
        Annotate(out, records[i], "edgepath");
    out->moveto(out, p->x, p->y);
    out->openpath(out);
    out->endpath(out);
}

int32_t PaintersOrder(const ipmgeoelm* a, const ipmgeoelm* b, void*)
{
    return ipmprmfmtcmp(a->kind ? a->face : a->edge, b->kind ? b->face : b->edge);
}

} // namespace

ArrangementOutput::ArrangementOutput(PlanarArrangement* in) : in(in)
{
    // After the input g still holds the last group, which ext would take for an open element and
    // try to end.
    in->g = 0;
    in->skip = 0;
    in->reduce = 0;
}

void ArrangementOutput::Faces(bool sorted)
{
    ipmfacgeo(in->m, nullptr, EmitPolyline, EmitCurve, in, sorted ? PaintersOrder : nullptr, nullptr);
    EndElement();
}

void ArrangementOutput::Edges()
{
    ipmedggeo(in->m, nullptr, EmitPolyline, EmitCurve, in, PaintersOrder, nullptr);
    EndElement();
}

void ArrangementOutput::FacesAndEdges()
{
    in->reduce = 1;
    ipmfacedggeo(in->m, EmitPolyline, EmitCurve, in, PaintersOrder, nullptr);
    EndElement();
}

void ArrangementOutput::Vertices()
{
    // Needs no EndElement, as EmitVertex writes each path whole and leaves g alone.
    ipmvtxgeo(in->m, EmitVertex, in);
}

void ArrangementOutput::Curves()
{
    const int32_t paths = vtrlen(in->paths), subpaths = vtrlen(in->subpaths), curves = vtrlen(in->crvs);
    const int32_t* firstSubpath = vtrv<int32_t>(in->paths);
    const int32_t* firstCurve = vtrv<int32_t>(in->subpaths);
    ipmcrv* const* curve = vtrv<ipmcrv*>(in->crvs);
    for (int32_t i = 0; i < paths; ++i) {
        // The lists are flat, and each end is the next one's start: with paths at {0, 2} and 3
        // subpaths, the first path has subpaths 0 and 1 and the second has 2.
        const int32_t end = i + 1 < paths ? firstSubpath[i + 1] : subpaths;
        for (int32_t j = firstSubpath[i]; j < end; ++j) {
            // Whatever comes first opens the path: its first subpaths may have no curves left.
            const int32_t ring = in->g != 0;
            const int32_t behind = j + 1 < subpaths ? firstCurve[j + 1] : curves;
            // The identity is j + 1 because 0 stands for nothing open.
            for (int32_t k = firstCurve[j]; k < behind; ++k)
                ipmcrvgeo(in->m, curve[k], j + 1, ring, 1, 0, EmitPolyline, EmitCurve, in);
        }
        EndElement();
    }
}

void ArrangementOutput::EndElement()
{
    // Nothing is open when every run was held back, and then there is no path to end either.
    if (!in->g)
        return;
    EndSubpath(in);
    Out(in)->endpath(Out(in));
    in->g = 0;
}
