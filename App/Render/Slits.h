#pragma once

class Art;

// The outline of a face with a pole in it runs out to that along the seam, and back; so it does along a cut that
// divides nothing. That shows nothing, but other programs leave such a shape out, or stroke the seam. Runs inside a
// FailureTrap.
void RemoveSlits(Art& art);
