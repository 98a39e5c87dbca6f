/*
 * Keeps ordered items in binary trees that reshape themselves on access: sptsplay rotates a node
 * up to the root, and most other operations rest on it. With a node at the root, what precedes it
 * is its left subtree and what follows it is the right one, so cutting, joining, inserting and
 * deleting take only a few links. sptjoin and sptsplit expect roots, so callers splay first.
 * Searches and steps move nodes too, so a remembered root goes stale, yet it still names its tree.
 */
#include "App/PlanarMap/Support/SplayTree.h"

#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineMemory.h"

#include <new>

namespace {

void SetParent(spt* child, spt* p)
{
    if (child)
        child->p = p;
}

// Lifts x over its parent.
void Rotate(spt* x)
{
    spt* const p = x->p;
    spt* const g = p->p;
    spt** const link = !g ? nullptr : g->lt == p ? &g->lt : &g->rt;
    if (p->lt == x) {
        ENGINE_CHECK_TEXT("sptrsplay: p -> lr", "0", !link || *link == p);
        p->lt = x->rt;
        SetParent(p->lt, p);
        x->rt = p;
    } else {
        ENGINE_CHECK_TEXT("sptsplay: p -> lr", "0", p->rt == x);
        ENGINE_CHECK_TEXT("sptlsplay: p -> lr", "0", !link || *link == p);
        p->rt = x->lt;
        SetParent(p->rt, p);
        x->lt = p;
    }
    p->p = x;
    x->p = g;
    if (link)
        *link = x;
}

spt* First(spt* i)
{
    while (i->lt)
        i = i->lt;
    return i;
}

spt* Last(spt* i)
{
    while (i->rt)
        i = i->rt;
    return i;
}

// One sequence after the other; both are roots or null.
spt* Concatenate(spt* s1, spt* s2)
{
    if (!s1 || !s2)
        return s1 ? s1 : s2;
    // Once the last item is the root it has nothing to its right, so s2 can hang there.
    spt* const last = sptsplay(Last(s1));
    last->rt = s2;
    s2->p = last;
    return last;
}

// After another node was splayed: it came from the tree that had this root.
bool CameFrom(const spt* root, const spt* splayed)
{
    // A splay lifts nodes over the old root only within one tree, so a root that now has a parent,
    // or is the splayed node itself, gives the origin away.
    return root && (root == splayed || root->p);
}

struct Place {
    spt* node;     // where the walk ended
    int32_t order; // of the key against it
};

// An unequal walk ends at a node whose side towards the key is empty. That node is a direct
// neighbour of the key, which sptfin relies on, and sptins can hang its item there.
Place Walk(uintptr_t key, spt* tree, sptcmp cmp, void* data)
{
    for (spt* i = sptsplay(tree);;) {
        const int32_t order = cmp ? cmp(key, i, data) : (key > i->k) - (key < i->k);
        spt* const next = order < 0 ? i->lt : i->rt;
        if (order == 0 || !next)
            return {i, order};
        i = next;
    }
}

} // namespace

spt* sptcre(uint32_t key, int32_t n)
{
    ENGINE_CHECK("sptcre", n >= 0);
    return sptini(static_cast<spt*>(malloc1(sizeof(spt) + n)), key, n);
}

spt* sptini(spt* i, uint32_t key, int32_t n)
{
    ENGINE_CHECK("sptini", n >= 0);
    return new (i) spt{nullptr, nullptr, nullptr, key};
}

void sptdes(spt* i, int32_t n)
{
    ENGINE_CHECK("sptdes", SPTSEEDITEM(i));
    // free1 has to be told the size taken, so n must be the one given to sptcre.
    free1(i, sizeof(spt) + n);
}

spt* sptsplay(spt* x)
{
    ENGINE_CHECK("sptsplay", x);
    while (spt* const p = x->p) {
        // When x and p hang on the same side, p is lifted first; lifting x twice would leave a
        // long chain nearly as deep as before.
        if (spt* const g = p->p)
            Rotate((g->lt == p) == (p->lt == x) ? p : x);
        Rotate(x);
    }
    return x;
}

spt* sptjoin(spt* s1, spt* i, spt* s2)
{
    ENGINE_CHECK("sptjoin", SPTLEAFITEM(i));
    ENGINE_CHECK("sptjoin", !s1 || !s1->p);
    ENGINE_CHECK("sptjoin", !s2 || !s2->p);
    i->lt = s1;
    i->rt = s2;
    SetParent(s1, i);
    SetParent(s2, i);
    return i;
}

spt* sptsplit(spt** l, spt* i, spt** r)
{
    ENGINE_CHECK("sptsplit", i);
    if (l)
        *l = i->lt;
    if (r)
        *r = i->rt;
    SetParent(i->lt, nullptr);
    SetParent(i->rt, nullptr);
    i->lt = i->rt = nullptr;
    return i;
}

int32_t sptsplice(spt* i1, spt* i2)
{
    ENGINE_CHECK("sptsplice", i1);
    ENGINE_CHECK("sptsplice", i2);
    if (i1 == i2)
        return 0;
    spt *l1, *r1, *l2, *r2;
    sptsplit(&l1, sptsplay(i1), &r1);
    sptsplay(i2);
    // Asked before i2 is split off, since that clears the parent links CameFrom reads.
    const bool before = CameFrom(l1, i2), after = CameFrom(r1, i2);
    sptsplit(&l2, i2, &r2);
    // For 1 2 3 4 5 with i1 at 2 and i2 at 4, this leaves 3 4 and 1 2 5.
    if (after) {
        sptjoin(l2, i2, nullptr);
        sptjoin(l1, i1, r2);
        return 1;
    }
    if (before) {
        sptjoin(r2, i1, nullptr);
        sptjoin(l2, i2, r1);
        return 1;
    }
    // From 1 2 3 and 4 5 6 with i1 at 2 and i2 at 5 comes 1 2 6 4 5 3: 6 now follows 2, and 3
    // follows 5.
    sptjoin(l1, i1, Concatenate(r2, sptjoin(l2, i2, r1)));
    return -1;
}

spt* sptfin(uintptr_t key, spt* tree, sptcmp cmp, int32_t mode, void* data)
{
    if (!tree)
        return nullptr;
    const Place place = Walk(key, tree, cmp, data);
    spt* const i = sptsplay(place.node);
    if (place.order == 0)
        return i;
    if (mode == 0)
        return nullptr;
    // With items 20 and 30, the walk for key 25 may end at either. If it ended at 20 and mode is
    // 1, the step to the successor gives 30.
    const bool isAfterKey = place.order < 0;
    if (isAfterKey == (mode > 0))
        return i;
    return mode > 0 ? sptsuc(i, false) : sptpre(i, false);
}

spt* sptfdd(uintptr_t key, spt* tree, sptcmp cmp, int32_t n, void* data)
{
    spt* const j = sptfin(key, tree, cmp, 0, data);
    ENGINE_CHECK("sptfdd: no item", j);
    return sptdd(j, n);
}

spt* sptfdd1(uintptr_t key, spt* tree, sptcmp cmp, int32_t n, void* data)
{
    spt* const j = sptfin(key, tree, cmp, 0, data);
    return j ? sptdd(j, n) : tree;
}

spt* sptins(spt* i1, spt* tree, sptcmp cmp, void* data)
{
    ENGINE_CHECK("sptins", SPTROOTITEM(i1));
    if (!tree)
        return i1;
    const Place place = Walk(cmp ? reinterpret_cast<uintptr_t>(i1) : i1->k, tree, cmp, data);
    // This must fail before the linking: an equal item may have a subtree on the side written
    // next.
    ENGINE_CHECK_TEXT("sptins: duplicate item", "0", place.order != 0);
    (place.order < 0 ? place.node->lt : place.node->rt) = i1;
    i1->p = place.node;
    return sptsplay(i1);
}

spt* sptinssuc(spt* i1, spt* i)
{
    ENGINE_CHECK("sptinssuc", SPTSEEDITEM(i1));
    spt* const after = sptsplay(i)->rt;
    i->rt = nullptr;
    SetParent(after, nullptr);
    return sptjoin(i, i1, after);
}

spt* sptinspre(spt* i1, spt* i)
{
    ENGINE_CHECK("sptinspre", SPTSEEDITEM(i1));
    spt* const before = sptsplay(i)->lt;
    i->lt = nullptr;
    SetParent(before, nullptr);
    return sptjoin(before, i1, i);
}

spt* sptdel(spt* i)
{
    ENGINE_CHECK("sptdel", i);
    spt *l, *r;
    sptsplit(&l, sptsplay(i), &r);
    return Concatenate(l, r);
}

spt* sptdd(spt* i, int32_t n)
{
    ENGINE_CHECK("sptdd", i);
    spt* const rest = sptdel(i);
    sptdes(i, n);
    return rest;
}

spt* sptfst(spt* i)
{
    return i ? sptsplay(First(sptsplay(i))) : nullptr;
}

spt* sptlst(spt* i)
{
    return i ? sptsplay(Last(sptsplay(i))) : nullptr;
}

spt* sptsuc(spt* i, bool cyclic)
{
    if (spt* const after = sptsplay(i)->rt)
        return sptsplay(First(after));
    return cyclic ? sptfst(i) : nullptr;
}

spt* sptpre(spt* i, bool cyclic)
{
    if (spt* const before = sptsplay(i)->lt)
        return sptsplay(Last(before));
    return cyclic ? sptlst(i) : nullptr;
}

int32_t sptcnt(const spt* i)
{
    if (!i)
        return 0;
    while (i->p)
        i = i->p;
    // Without recursion, as a tree may be as deep as it has items.
    int32_t count = 0;
    const spt* from = nullptr;
    // Where the walk came from tells what is next: from its parent a node is new and is counted,
    // from its left child the walk goes on to the right one, otherwise it climbs. At the root
    // `from` and the parent are both null at first, so it counts too.
    while (i) {
        const spt* next = i->p;
        if (from == i->p) {
            ++count;
            next = i->lt ? i->lt : i->rt ? i->rt : i->p;
        } else if (from == i->lt && i->rt) {
            next = i->rt;
        }
        from = i;
        i = next;
    }
    return count;
}

bool sptsam(spt* i1, spt* i2)
{
    if (!i1 || !i2 || i1 == i2)
        return i1 == i2;
    sptsplay(i1);
    sptsplay(i2);
    // i1 was a root, so it has a parent now only if splaying i2 lifted that over it in the same
    // tree.
    return i1->p;
}

spt* sptsucwlk(spt* i, sptprd pred, void* data)
{
    spt* at = sptsplay(i)->rt;
    if (!at || pred(at, data) != 1)
        return nullptr;
    while (at->lt && pred(at->lt, data) == 1)
        at = at->lt;
    return sptsplay(at);
}

spt* sptprewlk(spt* i, sptprd pred, void* data)
{
    spt* at = sptsplay(i)->lt;
    if (!at || pred(at, data) != 1)
        return nullptr;
    while (at->rt && pred(at->rt, data) == 1)
        at = at->rt;
    return sptsplay(at);
}
