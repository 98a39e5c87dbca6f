#pragma once

#include "App/PlanarMap/Engine/Records.h"

// What the rules do with winding records. Element 0 of a face record is the frame's; an empty record is
// the outside of the frame. Faces and edges are passed to these by the passes of Winding.h.

// Markers answer whether they marked an element for removal.
int32_t ipmprmfacclp(WindingRecord* wf, void*); // elements whose clip path does not cover the face
int32_t ipmprmedgclp(WindingRecord* wf0, WindingRecord* wf1, WindingRecord* we, void*);

struct ipmprmrem {
    bool (*p)(int32_t g, void* data);
    void* data;
};
int32_t ipmprmfacrem(WindingRecord* wf, void* r); // r: an ipmprmrem that chooses groups
int32_t ipmprmeorul(WindingRecord* wf, void* r);  // only those that wind an even number of times
int32_t ipmprmedgrem(WindingRecord* wf0, WindingRecord* wf1, WindingRecord* we, void* r);

// Which faces the boolean rules keep.
int32_t ipmprmuni(WindingRecord* wf, void*);
int32_t ipmprmeouni(WindingRecord* wf, void*);
int32_t ipmprmnoteouni(WindingRecord* wf, void*);
int32_t ipmprmint(WindingRecord* wf, void* n); // n: an int32_t, 1 + the number of paths
int32_t ipmprmnotint(WindingRecord* wf, void* n);
int32_t ipmprmdif(WindingRecord* wf, void* g); // g: an int32_t, the group
int32_t ipmprmnotdif(WindingRecord* wf, void* g);
int32_t ipmprmexc(WindingRecord* wf, void*);
int32_t ipmprmnotexc(WindingRecord* wf, void*);

// Which edges the geometry rules keep.
int32_t ipmprmdivers(WindingRecord* wf0, WindingRecord* wf1, WindingRecord* we, void*);
int32_t ipmprmzwders(WindingRecord* wf0, WindingRecord* wf1, WindingRecord* we, void*);
int32_t ipmprmreders(WindingRecord* wf0, WindingRecord* wf1, WindingRecord* we, void*);

// Painter's order: by the topmost group in which two records differ.
int32_t ipmprmfmtcmp(const WindingRecord* w0, const WindingRecord* w1);
