/*
 * Collects curves as records in a vector and sorts them by start point or by chain. A new curve is
 * compared only with the record that stands last, so the order of insertion decides the chains,
 * and curves are to be added before either sort moves the records.
 */
#include "App/PlanarMap/Exact/ReducedCurve.h"

#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineRandom.h"
#include "App/PlanarMap/Support/EngineSort.h"
#include "App/PlanarMap/Support/EngineVector.h"

#include <tuple>

namespace {

int32_t lastChain = 0;

template<class Key>
int32_t Compare(const Key& a, const Key& b)
{
    return a < b ? -1 : b < a;
}

} // namespace

vtr* ipmrdcins(vtr* v, ipmcrv* c)
{
    ENGINE_CHECK("ipmrdcins", v && c);
    const int32_t n = vtrlen(v);
    // The length grows first, because ipmrdcndx accepts only indices below it.
    vtrlenset(v, n + 1);
    ipmrdcini(ipmrdcndx(v, n), c, n > 0 ? ipmrdcndx(v, n - 1) : nullptr);
    return v;
}

ipmrdc* ipmrdcini(ipmrdc* d0, ipmcrv* c0, const ipmrdc* previous)
{
    ENGINE_CHECK("ipmrdcini", d0 && c0);
    ipmcrvedgset(c0, nullptr);
    iplpnt end, start;
    // The points must match exactly. Three curves joined end to end get positions 0, 1 and 2 under
    // one number and key.
    if (previous && iplpnteq(ipmcrvpnt(previous->c, &end, 1), ipmcrvpnt(c0, &start, 0)))
        *d0 = {c0, previous->chn, previous->key, previous->pos + 1};
    else
        *d0 = {c0, ++lastChain, -rannxt(), 0};
    return d0;
}

ipmrdc* ipmrdcndx(const vtr* v, int32_t i)
{
    ENGINE_CHECK("ipmrdcndx", v && 0 <= i && i < vtrlen(v));
    return vtrv<ipmrdc>(v) + i;
}

ipmcrv* ipmrdccrv(const ipmrdc* d)
{
    ENGINE_CHECK("ipmrdccrv", d);
    return d->c;
}

void ipmrdccrvset(ipmrdc* d, ipmcrv* c)
{
    ENGINE_CHECK("ipmrdccrvset", d);
    d->c = c;
}

bool ipmrdcchn(const ipmrdc* d)
{
    ENGINE_CHECK("ipmrdcchn", d);
    return d->pos > 0;
}

vtr* ipmrdcsrt(vtr* r)
{
    ENGINE_CHECK("ipmrdcsrt", r && vtrlen(r) > 0);
    // Chains are torn apart here, but the records keep number and position, from which ipmrdcran
    // can restore them.
    srtran(vtrv<ipmrdc>(r), vtrlen(r), [](const ipmrdc& a, const ipmrdc& b) {
        iplpnt p, q;
        ipmcrvpnt(a.c, &p, 0);
        ipmcrvpnt(b.c, &q, 0);
        return Compare(std::tie(p.x, p.y), std::tie(q.x, q.y));
    });
    return r;
}

vtr* ipmrdcran(vtr* r)
{
    ENGINE_CHECK("ipmrdcran", r && vtrlen(r) > 0);
    // The number comes after the key so that two chains that drew the same key do not mix.
    srtran(vtrv<ipmrdc>(r), vtrlen(r), [](const ipmrdc& a, const ipmrdc& b) {
        return Compare(std::tie(a.key, a.chn, a.pos), std::tie(b.key, b.chn, b.pos));
    });
    return r;
}
