#pragma once

class GObject;
class Surface3D;

// A bevel that is wider than half a stroke of a letter turns the outline of its cap over, or most of it, and the cap
// would be taken for one that faces away. In a render's copy of the solid, such caps become double-sided.
void ShowTwistedCaps(GObject& copy);
bool IsTwistedCap(const Surface3D& surface); // its outline may cross itself
