#pragma once

#include <cstdint>
#include <vector>

// For each node, the nodes that its edges lead to.
using Graph = std::vector<std::vector<int32_t>>;

// Walks a graph along its edges, in their order, and enters every node once. It keeps its own stack: a scene may
// be a chain of any length.
class DepthFirstWalk {
public:
    explicit DepthFirstWalk(const Graph& graph) : graph(graph), states(graph.size(), kNotEntered) {}

    // Calls finish(node) when all that the node leads to has been entered, and closeCycle(node, target) for an edge
    // to a node that is not finished. Does nothing when the root has been entered before.
    template<class Finish, class CloseCycle>
    void From(int32_t root, Finish&& finish, CloseCycle&& closeCycle)
    {
        if (states[root] == kNotEntered)
            Enter(root);
        while (!path.empty()) {
            const int32_t node = path.back().node;
            if (path.back().nextEdge == graph[node].size()) {
                path.pop_back();
                states[node] = kFinished;
                finish(node);
                continue;
            }
            const int32_t target = graph[node][path.back().nextEdge++];
            if (states[target] == kNotEntered)
                Enter(target);
            else if (states[target] == kOnPath)
                closeCycle(node, target);
        }
    }

    template<class Finish>
    void From(int32_t root, Finish&& finish)
    {
        From(root, finish, [](int32_t, int32_t) {});
    }

private:
    enum State : uint8_t { kNotEntered, kOnPath, kFinished };

    struct Step {
        int32_t node;
        std::size_t nextEdge;
    };

    void Enter(int32_t node)
    {
        states[node] = kOnPath;
        path.push_back({node, 0});
    }

    const Graph& graph;
    std::vector<State> states;
    std::vector<Step> path;
};
