#pragma once

// The items of the palette in Objects.rc, which reads this header too.

enum ObjectsItem {
    kObjectsName = 1,
    kObjectsScrollBar = 2,
    kObjectsGrowBox = 3,
    kObjectsList = 4,
    kObjectsRename = 5,
};
