#pragma once

#include "App/Geometry/Curves/Bezier3D.h"

#include <utility>
#include <vector>

// How far a curve has got at each parameter, as a share of its length: it slows down beside a point without a handle.
// Beyond its ends it goes on evenly, as all of it does where nobody would see the difference.
class Pace {
public:
    Pace() = default;
    explicit Pace(const Bezier3D& curve);

    bool IsEven() const { return shares.empty(); }
    double ShareAt(double parameter) const;
    double ParameterAt(double share) const;

private:
    static constexpr int kPieces = 16;

    std::vector<double> shares; // at the ends of equal pieces
};

// One parameter of a mesh laid out flat: each patch has a length and a pace of its own. Beyond the ends the outer
// patches go on.
class Ruler {
public:
    void Add(double length, Pace pace = {})
    {
        starts.push_back(starts.back() + static_cast<float>(length));
        paces.push_back(std::move(pace));
    }

    float Total() const { return starts.back(); }
    bool IsEven() const; // all patches are equally long, and none slows down
    bool HasPaces() const;
    float ToArt(float parameter) const;
    float ToParameter(float distance) const;

private:
    int Count() const { return static_cast<int>(paces.size()); }
    float LengthOf(int patch) const { return starts[patch + 1] - starts[patch]; }

    std::vector<float> starts = {0};
    std::vector<Pace> paces;
};
