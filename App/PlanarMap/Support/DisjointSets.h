#pragma once

#include "App/PlanarMap/Support/EngineArray.h"

// Numbers that turn out to name the same thing. One member of each set, its root, stands for all.
class DisjointSets {
public:
    int32_t Count() const { return parents.Count(); }
    void Reserve(int32_t count) { parents.Reserve(count); }
    int32_t Add()
    {
        parents.Append(parents.Count());
        return parents.Count() - 1;
    }
    int32_t Root(int32_t i)
    {
        while (parents[i] != i)
            i = parents[i] = parents[parents[i]];
        return i;
    }
    void Join(int32_t i, int32_t j)
    {
        i = Root(i);
        j = Root(j);
        parents[std::max(i, j)] = std::min(i, j);
    }

private:
    EngineArray<int32_t> parents;
};
