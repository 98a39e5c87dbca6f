#pragma once

#include <unistd.h>

// What a handle stands for: a file or a section.
struct KernelObject {
    explicit KernelObject(int file) : file(file) {}
    virtual ~KernelObject() = default;

    virtual bool Close() { return close(file) == 0; } // once

    const int file;
};
