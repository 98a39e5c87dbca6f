#pragma once

#include <memory>

// Gives `copy` a clone of what `source` holds, if anything. False without memory.
template<class T>
bool CloneOwned(std::unique_ptr<T>& copy, const std::unique_ptr<T>& source)
{
    if (source)
        copy.reset(source->Clone());
    return !source || copy;
}
