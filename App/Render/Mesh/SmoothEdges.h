#pragma once

class GObject;

// Where a mesh of a solid goes on into another, or into a flat face, without a stroke between them, tells it what lies
// beyond its edge. There may be a slight corner, at which one turns away from the eye before the other does. Documents
// keep of the mesh alone that there is no stroke, so a flat face with curved edges learns it here.
void LinkSmoothEdges(GObject& copy); // of a render, which its patches then point into
