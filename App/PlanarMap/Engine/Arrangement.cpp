/*
 * Takes paths through a table of operators, inserts their segments as curves into a planar map
 * and, when run, sends the result to the client's own table. Each newpath opens the next group
 * number, and the lists of curves, subpaths and paths record where each begins, which the output
 * of whole curves reads back. ipmarrrun then goes through fixed stages: finish the map, make the
 * winding records, clip, and write what the rule asks for. The rule decides which records are made
 * and which primitives run over them.
 */
#include "App/PlanarMap/Engine/Arrangement.h"

#include "App/PlanarMap/Engine/ArrangementOutput.h"
#include "App/PlanarMap/Engine/Map.h"
#include "App/PlanarMap/Engine/RulePrimitives.h"
#include "App/PlanarMap/Engine/Winding.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineMemory.h"
#include "App/PlanarMap/Support/EngineVector.h"
#include "App/PlanarMap/Support/Statistics.h"

#include <algorithm>
#include <cstdio>

namespace {

constexpr int32_t kUsualCurves = 16; // in the runs that rendering asks for

// The input operators. An arrangement is the table through which they are called.

PlanarArrangement* In(PathOperatorTable* t)
{
    // Holds only for a table that is the base of an arrangement; another table passed here would
    // be misread.
    return static_cast<PlanarArrangement*>(t);
}

void AddCurve(PlanarArrangement* in, ipmcrv* c, iplpnt end)
{
    vtrapp(in->crvs, c);
    in->current = end;
}

int32_t ClipGroup(const PlanarArrangement* in)
{
    return vtrv<int32_t>(in->gcs)[vtrlen(in->gcs) - 1];
}

void newpath(PathOperatorTable* t)
{
    PlanarArrangement* in = In(t);
    ENGINE_CHECK("ipmarr::newpath", in);
    // `gcf` has one entry for each group up to g, so the append lands at the new g. The path notes
    // the index that its first subpath will get.
    ++in->g;
    vtrapp(in->gcf, int32_t(0));
    vtrapp(in->paths, vtrlen(in->subpaths));
}

void moveto(PathOperatorTable* t, int32_t x, int32_t y)
{
    PlanarArrangement* in = In(t);
    ENGINE_CHECK("ipmarr::moveto", in);
    in->start = in->current = {x, y};
    vtrapp(in->subpaths, vtrlen(in->crvs));
}

void lineto(PathOperatorTable* t, int32_t x, int32_t y)
{
    PlanarArrangement* in = In(t);
    ENGINE_CHECK("ipmarr::lineto", in);
    const iplpnt points[] = {in->current, {x, y}};
    AddCurve(in, ipminsipl(in->m, points, 1, in->g, ClipGroup(in)), points[1]);
}

void curveto(PathOperatorTable* t, int32_t x1, int32_t y1, int32_t x2, int32_t y2, int32_t x3, int32_t y3)
{
    PlanarArrangement* in = In(t);
    ENGINE_CHECK("ipmarr::curveto", in);
    const iplpnt points[] = {in->current, {x1, y1}, {x2, y2}, {x3, y3}};
    AddCurve(in, ipminsbc3(in->m, points, in->g, ClipGroup(in)), points[3]);
}

// An open path encloses area too.
void closepath(PathOperatorTable* t)
{
    PlanarArrangement* in = In(t);
    ENGINE_CHECK("ipmarr::closepath", in);
    // A subpath that is back at its start gets no extra line, which would have no length.
    if (!iplpnteq(&in->current, &in->start))
        lineto(t, in->start.x, in->start.y);
}

void openpath(PathOperatorTable* t)
{
    ENGINE_CHECK("ipmarr::openpath", t);
    closepath(t);
}

void endpath(PathOperatorTable* t)
{
    ENGINE_CHECK("ipmarr::endpath", t);
}

void beginclip(PathOperatorTable* t)
{
    PlanarArrangement* in = In(t);
    ENGINE_CHECK("ipmarr::beginclip", in);
    // Comes after the path's own curves: those keep the clip group around them, and later curves
    // get this path's. With 2 clipping 3 and 3 clipping 4, the curves of 3 carry 2 and those of 4
    // carry 3, so clips nest.
    in->clip = 1;
    vtrv<int32_t>(in->gcf)[in->g] = 1;
    vtrapp(in->gcs, in->g);
}

void endclip(PathOperatorTable* t)
{
    PlanarArrangement* in = In(t);
    // The frame's group at the bottom has to stay, because ClipGroup reads the last entry without
    // a test.
    ENGINE_CHECK("ipmarr::endclip", in && vtrlen(in->gcs) > 1);
    vtrlenset(in->gcs, vtrlen(in->gcs) - 1);
}

void extension(PathOperatorTable* in, const int32_t*, int32_t n, const char* op)
{
    ENGINE_CHECK("ipmarr::extension", in && n >= 0 && op);
}

void comment(PathOperatorTable* in, const char* lin)
{
    ENGINE_CHECK("ipmarr::comment", in && lin);
}

bool ipmarrclp(int32_t g, void* data)
{
    const auto* in = static_cast<const PlanarArrangement*>(data);
    ENGINE_CHECK("ipmarr::ipmarrclp", ipminfg <= g && g < vtrlen(in->gcf));
    return vtrv<int32_t>(in->gcf)[g] != 0;
}

bool IsGeometryRule(int32_t rule)
{
    return kRuleFaces <= rule && rule <= kRuleCurves;
}

vtr* NewList()
{
    return vtrcre(sizeof(int32_t));
}

// The paths that cover: all but those that only clip.
struct CoveringPaths {
    int32_t n = 1; // and the frame
    int32_t first = ipminfg + 1;
    int32_t last = ipminfg + 1;

    explicit CoveringPaths(const PlanarArrangement* in)
    {
        const int32_t* clips = vtrv<int32_t>(in->gcf);
        for (int32_t g = ipminfg + 1; g < vtrlen(in->gcf); ++g) {
            if (clips[g])
                continue;
            // True for the first covering path alone, as n starts at 1. With groups 2 to 5, of
            // which 2 is a clip, n ends as 4, `first` as 3 and `last` as 5.
            if (n++ == 1)
                first = g;
            last = g;
        }
    }
};

// Takes what its clip path does not cover out of the records, and then the clip paths.
void Clip(PlanarArrangement* in)
{
    ipmprmrem clips{ipmarrclp, in};
    ipmwndfacflt(in->m, ipmprmfacclp, nullptr);
    // Edge records are made for geometry rules alone, hence the tests here and below. Under
    // kRuleFaces and kRuleEdges the clip paths are not taken out of them.
    if (IsGeometryRule(in->rul))
        ipmwndedgflt(in->m, ipmprmedgclp, nullptr);
    ipmwndfacflt(in->m, ipmprmfacrem, &clips);
    if (kRuleReduced <= in->rul && in->rul <= kRuleCurves)
        ipmwndedgflt(in->m, ipmprmedgrem, &clips);
}

// Keeps the faces that the boolean rule asks for.
void Select(PlanarArrangement* in)
{
    CoveringPaths paths(in);
    switch (in->rul) {
    case kRuleUnion:
        return ipmwndfacers(in->m, ipmprmuni, nullptr);
    case kRuleEvenOddUnion:
        return ipmwndfacers(in->m, ipmprmeouni, nullptr);
    case kRuleNotEvenOddUnion:
        return ipmwndfacers(in->m, ipmprmnoteouni, nullptr);
    case kRuleIntersection:
        return ipmwndfacers(in->m, ipmprmint, &paths.n);
    case kRuleNotIntersection:
        return ipmwndfacers(in->m, ipmprmnotint, &paths.n);
    case kRuleFirst:
        return ipmwndfacers(in->m, ipmprmdif, &paths.first);
    case kRuleNotFirst:
        return ipmwndfacers(in->m, ipmprmnotdif, &paths.first);
    case kRuleLast:
        return ipmwndfacers(in->m, ipmprmdif, &paths.last);
    case kRuleNotLast:
        return ipmwndfacers(in->m, ipmprmnotdif, &paths.last);
    case kRuleExclusion:
        return ipmwndfacers(in->m, ipmprmexc, nullptr);
    case kRuleNotExclusion:
        return ipmwndfacers(in->m, ipmprmnotexc, nullptr);
    default:
        // ipmarrcre stores the rule without a test, so an unknown one comes to light here, late in
        // the run.
        raise1(kEngineCheck, ENGINE_MESSAGE("ipmarrrun", "0"));
    }
}

void Output(PlanarArrangement* in)
{
    // Creating the output resets the state in `in` that the emitters share, so g no longer names a
    // group from here on.
    ArrangementOutput output(in);
    switch (in->rul) {
    case kRuleFaces:
        ipmwndedgers(in->m, ipmprmdivers, nullptr);
        return output.Faces(true);
    case kRuleEdges:
        ipmwndedgers(in->m, ipmprmdivers, nullptr);
        return output.Edges();
    case kRuleReduced:
        ipmwndedgers(in->m, ipmprmreders, nullptr);
        return output.FacesAndEdges();
    case kRuleZeroWidth:
        ipmwndedgers(in->m, ipmprmzwders, nullptr);
        return output.FacesAndEdges();
    case kRuleVertices:
        ipmwndedgers(in->m, ipmprmdivers, nullptr);
        return output.Vertices();
    case kRuleCurves:
        return output.Curves();
    default:
        Select(in);
        return output.Faces(false);
    }
}

void Comment(PlanarArrangement* in, const char* name, int32_t count)
{
    char line[64];
    std::snprintf(line, sizeof line, "%%%s: %d\n", name, count);
    auto* out = static_cast<PathOperatorTable*>(in->context);
    out->comment(out, line);
}

} // namespace

PlanarArrangement* ipmarrcre(PathOperatorTable* out, int32_t cch, int32_t flt, int32_t inc, int32_t sta, int32_t rul)
{
    ENGINE_CHECK("ipmarrcre", out);
    // Everything is cleared before it is filled, because a failure further down calls ipmarrdes,
    // which tells what was made by what is not null.
    auto* in = create1<PlanarArrangement>();
    *in = {};
    static_cast<PathOperatorTable&>(*in) = {out,      newpath, moveto,    lineto,  curveto,   closepath,
                                            openpath, endpath, beginclip, endclip, extension, comment};
    in->inc = inc;
    in->sta = sta;
    in->rul = rul;
    in->g = ipminfg;
    try1(
        [&] {
            in->m = ipmcre(cch, flt, nullptr, nullptr);
            ENGINE_CHECK("ipmarrcre", in->m);
            in->gcf = NewList();
            in->gcs = NewList();
            in->crvs = vtrcre(sizeof(ipmcrv*));
            in->subpaths = NewList();
            in->paths = NewList();
            vtrexp(in->crvs, kUsualCurves);
            // Entries up to the frame's group are filled, so that a group number can serve as an
            // index from the start.
            vtrlenset(in->gcf, ipminfg + 1);
            std::fill_n(vtrv<int32_t>(in->gcf), ipminfg + 1, 0);
            vtrapp(in->gcs, ipminfg);
            if (in->inc == 1)
                ipminc(in->m);
        },
        [&] { ipmarrdes(in); });
    return in;
}

PlanarArrangement* ipmarrrun(PlanarArrangement* in)
{
    ENGINE_CHECK("ipmarrrun", in);
    // Unless `inc` was 1, the map is built here, with all the curves at hand.
    if (ipmmod(in->m) == ipmranmod)
        ipminc(in->m);
    // Clipping works on the face records, so they are made for it even under a boolean rule. The
    // records have to exist before Clip filters them.
    if (IsGeometryRule(in->rul) || in->clip)
        ipmwndfaccre(in->m);
    if (IsGeometryRule(in->rul))
        ipmwndedgcre(in->m);
    if (in->clip)
        Clip(in);
    if (in->sta)
        ipmarrsta(in);
    Output(in);
    if (in->sta)
        ipmarrsta(in);
    return in;
}

void ipmarrdes(PlanarArrangement* in)
{
    ENGINE_CHECK("ipmarrdes", in);
    // Copes with a half-made arrangement: each part is released only if it exists. `crvs` holds
    // pointers, and the curves behind them are not released one by one here.
    if (in->m)
        ipmdes(in->m);
    for (vtr* list : {in->gcf, in->gcs, in->crvs, in->subpaths, in->paths})
        if (list)
            vtrdes(list);
    destroy1(in);
}

void ipmarrsta(PlanarArrangement* in)
{
    ENGINE_CHECK("ipmarrsta", in);
    ipm* m = in->m;
    Comment(in, "crvs", ipmcrvs(m));
    Comment(in, "chds", ipmchds(m));

    const int32_t bc = ipmbascmps(m), bf = ipmbasfacs(m), be = ipmbasedgs(m), bv = ipmbasvtxs(m);
    // Euler's formula for a drawing in the plane: a single triangle has 3 vertices, 3 edges, 2
    // faces and 1 component, and 1 + 1 = 3 - 3 + 2. A miscount raises before these counts go out.
    ENGINE_CHECK("ipmarrsta", bc + 1 == bv - be + bf);
    Comment(in, "basfacs", bf);
    Comment(in, "basedgs", be);
    Comment(in, "basvtxs", bv);

    const int32_t vc = ipmviscmps(m), vf = ipmvisfacs(m), ve = ipmvisedgs(m), vv = ipmvisvtxs(m);
    ENGINE_CHECK("ipmarrsta", vc + 1 == vv - ve + vf);
    Comment(in, "viscmps", vc);
    Comment(in, "visfacs", vf);
    Comment(in, "visedgs", ve);
    Comment(in, "visvtxs", vv);
}
