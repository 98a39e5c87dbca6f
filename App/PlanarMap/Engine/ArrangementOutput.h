#pragma once

#include "App/PlanarMap/Engine/Arrangement.h"

// Replays the map of an arrangement into the client's operators.
class ArrangementOutput {
public:
    explicit ArrangementOutput(PlanarArrangement* in);

    void Faces(bool sorted);
    void Edges();
    void FacesAndEdges(); // the edges only where they lie above both their faces
    void Vertices();
    void Curves();

private:
    void EndElement();

    PlanarArrangement* in;
};
