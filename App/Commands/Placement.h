#pragma once

// Where something is put in relation to an object.
enum Placement {
    kPlaceInto = 0, // behind the last child of the object, which is a group
    kPlaceBefore = 1,
    kPlaceAfter = 2,
};
