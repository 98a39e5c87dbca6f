#pragma once

#include "App/Geometry/Sweep/VertexList.h"

#include <initializer_list>
#include <utility>
#include <vector>

// The vertices of a flattened outline. To the combination of areas it is a closed polygon, whose first
// vertex may be repeated at the end or not; to the splitting of lines it is an open polyline.
class SweepContour : public Allocated {
public:
    using Vertices = std::vector<SweepVertex, ModelAllocator<SweepVertex>>;

    explicit SweepContour(Vertices vertices) : vertices(std::move(vertices)) {}
    explicit SweepContour(const VertexList& vertices) : vertices(vertices.begin(), vertices.end()) {}
    SweepContour(std::initializer_list<SweepVertex> vertices) : vertices(vertices) {}

    int32_t Count() const { return static_cast<int32_t>(vertices.size()); }
    const SweepVertex& operator[](int32_t index) const { return vertices[static_cast<std::size_t>(index)]; }
    auto begin() const { return vertices.begin(); }
    auto end() const { return vertices.end(); }

private:
    Vertices vertices;
};
