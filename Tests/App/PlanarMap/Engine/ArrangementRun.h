#pragma once

#include "App/PlanarMap/Engine/Arrangement.h"
#include "App/PlanarMap/Support/EngineFailure.h"

#include <functional>
#include <string>
#include <vector>

// A subpath as a list of points, in which a curve is two handles and its end.
struct RunPoint {
    int32_t x;
    int32_t y;
    bool handle = false;
};
struct RunSubpath {
    std::vector<RunPoint> points; // of a closed one the last is not the first again
    bool closed = true;
};
struct RunPath {
    std::vector<int32_t> groups; // from its annotations
    bool edge = false;           // they were those of an edge
    std::vector<RunSubpath> subpaths;

    double Area() const; // the signed areas of the subpaths added up
};

struct RunOptions {
    int32_t flatness = 1;
    int32_t incremental = 0;
    int32_t statistics = 0;
};

// Feeds paths to an arrangement, runs it, destroys it and keeps what came out.
class ArrangementRun {
public:
    // A path reads like "0,0 10,0 10,10 / 2,2 c 4,4 5,5 6,6": points, a slash before each further subpath
    // and a c before the three points of a curve. All subpaths are closed. A path that ends with "clip"
    // clips the paths behind it, up to one that is just "endclip".
    ArrangementRun(int32_t rule, const std::vector<std::string>& input, const RunOptions& options = {});
    ArrangementRun(int32_t rule, const std::function<void(PathOperatorTable* in)>& feed,
                   const RunOptions& options = {});

    EngineFailure failure;
    std::vector<RunPath> paths;
    std::vector<std::string> comments;

    // The result in the same notation, each subpath from where it reads smallest; an open one ends with a
    // "~". The groups of the geometry rules come first, "1 2: ".
    std::vector<std::string> Text() const;
    std::vector<std::string> SortedText() const;
    double Area() const;

private:
    int32_t rule;
};

void FeedPath(PathOperatorTable* in, const std::string& path);
