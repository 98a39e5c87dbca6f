/*
 * Decides, from lists of groups and their windings, which elements are struck out and which faces
 * and edges a rule keeps. The markers go through Mark, which overwrites w in place, so an element
 * struck out early can change the answer for later ones. The keepers only read, and deal with an
 * empty record before any helper that takes element 0 or the last one. Search, clipping and the
 * choice of a topmost group all rely on g ascending through a record.
 */
#include "App/PlanarMap/Engine/RulePrimitives.h"

#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineSort.h"

#include <algorithm>

namespace {

const WindingElement* Find(const WindingRecord* w, int32_t g)
{
    // Finds g only while the elements ascend by g; null when the group has no element here.
    return srtfin(g, w->elements(), w->n, [](int32_t key, const WindingElement& e) { return key - e.g; });
}

bool Covers(const WindingRecord* wf, int32_t g)
{
    // An element already marked with 0 counts as absent, so one removal can lead to the next.
    const WindingElement* e = Find(wf, g);
    return e && e->w != 0;
}

// The frame clips nothing, and neither does group 0.
bool IsClipped(const WindingRecord* w, const WindingElement& e)
{
    // The record must not be empty here; callers ask only while they go over its elements.
    const WindingElement& first = w->elements()[0];
    return e.gc != 0 && !(e.gc == first.g && first.gc == 0);
}

// What marks an element in its third word.
constexpr int32_t kFaceMark = 0, kEdgeMark = 1;

template<class Condition>
int32_t Mark(WindingRecord* w, int32_t mark, Condition marks)
{
    int32_t marked = 0;
    for (WindingElement& e : *w) {
        // The condition sees marks set earlier in this loop. An element that already held the mark
        // still makes the answer 1.
        if (marks(e)) {
            e.w = mark;
            marked = 1;
        }
    }
    return marked;
}

bool SomePathWindsOddly(const WindingRecord* wf)
{
    // Skipping the frame needs at least one element. The low bit catches negative windings too: -1
    // & 1 is 1.
    return std::any_of(wf->begin() + 1, wf->end(), [](const WindingElement& e) { return e.w & 1; });
}

bool IsOnly(const WindingRecord* wf, int32_t g)
{
    return wf->n == 2 && wf->elements()[1].g == g;
}

int32_t Top(const WindingRecord* w)
{
    return w->elements()[w->n - 1].g;
}

} // namespace

// Say group 5 is clipped by 3, and 3 by 2, which has no element here: 3 is set to 0 first, then no
// longer covers, and 5 goes as well.
int32_t ipmprmfacclp(WindingRecord* wf, void*)
{
    ENGINE_CHECK("ipmprmfacclp", wf);
    // In ascending order: a clip path that is itself clipped away here is gone before those it clips.
    return Mark(wf, kFaceMark, [&](const WindingElement& e) { return IsClipped(wf, e) && !Covers(wf, e.gc); });
}

int32_t ipmprmedgclp(WindingRecord* wf0, WindingRecord* wf1, WindingRecord* we, void*)
{
    ENGINE_CHECK("ipmprmedgclp", wf0 && wf1 && we);
    return Mark(we, kEdgeMark, [&](const WindingElement& e) {
        if (!IsClipped(we, e) || Covers(wf0, e.gc) || Covers(wf1, e.gc))
            return false;
        // With neither face covered, the clip path may still run along the edge itself. Its
        // element there counts while w is 0, the reverse of a face record.
        const WindingElement* clip = Find(we, e.gc);
        return !clip || clip->w != 0;
    });
}

int32_t ipmprmfacrem(WindingRecord* wf, void* data)
{
    const ipmprmrem* r = static_cast<ipmprmrem*>(data);
    ENGINE_CHECK("ipmprmfacrem", wf && r && r->p);
    return Mark(wf, kFaceMark, [&](const WindingElement& e) { return r->p(e.g, r->data); });
}

int32_t ipmprmeorul(WindingRecord* wf, void* data)
{
    const ipmprmrem* r = static_cast<ipmprmrem*>(data);
    ENGINE_CHECK("ipmprmeorul", wf && r && r->p);
    return Mark(wf, kFaceMark, [&](const WindingElement& e) { return r->p(e.g, r->data) && e.w % 2 == 0; });
}

int32_t ipmprmedgrem(WindingRecord* wf0, WindingRecord* wf1, WindingRecord* we, void* data)
{
    const ipmprmrem* r = static_cast<ipmprmrem*>(data);
    ENGINE_CHECK("ipmprmedgrem", wf0 && wf1 && we && r && r->p);
    return Mark(we, kEdgeMark, [&](const WindingElement& e) { return r->p(e.g, r->data); });
}

int32_t ipmprmuni(WindingRecord* wf, void*)
{
    ENGINE_CHECK("ipmprmuni", wf);
    // With n == 1 there is the frame and no path, so the face is dropped.
    return wf->n == 0 || wf->n >= 2;
}

int32_t ipmprmeouni(WindingRecord* wf, void*)
{
    ENGINE_CHECK("ipmprmeouni", wf);
    return wf->n == 0 || SomePathWindsOddly(wf);
}

int32_t ipmprmnoteouni(WindingRecord* wf, void*)
{
    ENGINE_CHECK("ipmprmnoteouni", wf);
    // The frame alone has no odd path either; without the test for 2 it would be kept.
    return wf->n == 0 || (wf->n >= 2 && !SomePathWindsOddly(wf));
}

int32_t ipmprmint(WindingRecord* wf, void* data)
{
    const int32_t n = *static_cast<const int32_t*>(data);
    ENGINE_CHECK("ipmprmint", wf && n >= 1);
    return wf->n == 0 || (wf->n >= 2 && wf->n == n);
}

int32_t ipmprmnotint(WindingRecord* wf, void* data)
{
    const int32_t n = *static_cast<const int32_t*>(data);
    ENGINE_CHECK("ipmprmnotint", wf && n >= 1);
    // Not the plain opposite of ipmprmint: an empty record passes both, the frame alone neither.
    return wf->n == 0 || (wf->n >= 2 && wf->n != n);
}

int32_t ipmprmdif(WindingRecord* wf, void* data)
{
    ENGINE_CHECK("ipmprmdif", wf);
    return wf->n == 0 || IsOnly(wf, *static_cast<const int32_t*>(data));
}

int32_t ipmprmnotdif(WindingRecord* wf, void* data)
{
    const int32_t g = *static_cast<const int32_t*>(data);
    ENGINE_CHECK("ipmprmnotdif", wf && g);
    return wf->n == 0 || (wf->n >= 2 && !IsOnly(wf, g));
}

int32_t ipmprmexc(WindingRecord* wf, void*)
{
    ENGINE_CHECK("ipmprmexc", wf);
    // The frame is counted, so an even n means an odd number of paths: n == 4 is three paths and
    // stays.
    return wf->n == 0 || (wf->n >= 2 && wf->n % 2 == 0);
}

int32_t ipmprmnotexc(WindingRecord* wf, void*)
{
    ENGINE_CHECK("ipmprmnotexc", wf);
    return wf->n == 0 || (wf->n >= 2 && wf->n % 2 == 1);
}

int32_t ipmprmdivers(WindingRecord* wf0, WindingRecord* wf1, WindingRecord* we, void*)
{
    ENGINE_CHECK("ipmprmdivers", wf0 && wf1 && we);
    return we->n > 0;
}

int32_t ipmprmzwders(WindingRecord* wf0, WindingRecord* wf1, WindingRecord* we, void*)
{
    ENGINE_CHECK("ipmprmzwders", wf0 && wf1 && we);
    if (wf0->n == 0 || wf1->n == 0)
        return 1;
    // Strictly above both: between faces topped by 5 and 4, an edge topped by 7 stays and one
    // topped by 5 does not.
    return we->n > 0 && Top(we) > std::max(Top(wf0), Top(wf1));
}

int32_t ipmprmreders(WindingRecord* wf0, WindingRecord* wf1, WindingRecord* we, void*)
{
    ENGINE_CHECK("ipmprmreders", wf0 && wf1 && we);
    // The tests for empty records must come first, as Top reads the last element.
    return wf0->n == 0 || wf1->n == 0 || Top(wf0) != Top(wf1) || ipmprmzwders(wf0, wf1, we, nullptr);
}

int32_t ipmprmfmtcmp(const WindingRecord* w0, const WindingRecord* w1)
{
    ENGINE_CHECK("ipmprm::ipmprmfmtcmp", w0 && w1);
    int32_t i0 = w0->n, i1 = w1->n;
    while (i0 > 0 && i1 > 0) {
        // {1, 4, 7} against {1, 5, 7}: 7 ties, then 4 < 5 gives -1. Windings are not compared, so
        // 0 does not mean equal records.
        const int32_t g0 = w0->elements()[--i0].g, g1 = w1->elements()[--i1].g;
        if (g0 != g1)
            return g0 > g1 ? 1 : -1;
    }
    // All shared places tied, so the record with elements left over lies higher.
    return i0 > 0 ? 1 : i1 > 0 ? -1 : 0;
}
