#pragma once

#include <cstdint>

// Splay trees whose nodes carry the client's data behind them. A tree is named by any of its nodes and
// serves as a search tree or as a sequence, its items from left to right; a cyclic sequence goes on
// with the first item after the last.
struct spt {
    spt* lt;
    spt* rt;
    spt* p; // null at the root
    uint32_t k;
};

inline bool SPTROOTITEM(const spt* i)
{
    return !i->p;
}
inline bool SPTLEAFITEM(const spt* i)
{
    return !i->lt && !i->rt;
}
inline bool SPTSEEDITEM(const spt* i)
{
    return SPTROOTITEM(i) && SPTLEAFITEM(i);
}

// The data of a node, which starts directly behind it.
template<class Data>
Data* sptdat(spt* i)
{
    static_assert(alignof(Data) <= alignof(spt));
    return reinterpret_cast<Data*>(i + 1);
}

// Negative when the key belongs before the node, 0 when it equals it. Without a comparator the key is
// compared with the node's k.
using sptcmp = int32_t (*)(uintptr_t key, const spt* node, void* data);

spt* sptcre(uint32_t key, int32_t n); // with n bytes of data
spt* sptini(spt* i, uint32_t key, int32_t n);
void sptdes(spt* i, int32_t n); // of a single item

spt* sptsplay(spt* x); // makes x the root
spt* sptjoin(spt* s1, spt* i, spt* s2);
spt* sptsplit(spt** l, spt* i, spt** r); // l and r may be null
// Exchanges what follows i1 and i2 in their cyclic sequences: -1 when that joined two, 1 when it cut
// one in two, 0 when i1 is i2.
int32_t sptsplice(spt* i1, spt* i2);

// The item equal to the key; failing that, with mode 1 the one after it, with -1 the one before it.
spt* sptfin(uintptr_t key, spt* tree, sptcmp cmp, int32_t mode, void* data);
// Both remove and free the item equal to the key and answer the new root; the second allows for none.
spt* sptfdd(uintptr_t key, spt* tree, sptcmp cmp, int32_t n, void* data);
spt* sptfdd1(uintptr_t key, spt* tree, sptcmp cmp, int32_t n, void* data);
// Inserts i1 at its place; the comparator gets i1 as its key. An equal item is a failure.
spt* sptins(spt* i1, spt* tree, sptcmp cmp, void* data);

// Each answers the new root, or null when nothing is left.
spt* sptinssuc(spt* i1, spt* i);
spt* sptinspre(spt* i1, spt* i);
spt* sptdel(spt* i);
spt* sptdd(spt* i, int32_t n); // removes and frees i

spt* sptfst(spt* i);
spt* sptlst(spt* i);
spt* sptsuc(spt* i, bool cyclic);
spt* sptpre(spt* i, bool cyclic);
int32_t sptcnt(const spt* i);
bool sptsam(spt* i1, spt* i2); // both are in one tree

// From the subtree after i (before it) down towards i, as long as `pred` answers 1.
using sptprd = int32_t (*)(const spt* node, void* data);
spt* sptsucwlk(spt* i, sptprd pred, void* data);
spt* sptprewlk(spt* i, sptprd pred, void* data);
