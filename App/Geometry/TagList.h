#pragma once

#include "App/System/Allocation.h"

#include <cstdint>

// Small named values that any code may attach to an object. A value of 0 is the same as none.
class TagList {
public:
    TagList() = default;
    TagList(const TagList&) = delete;
    TagList& operator=(const TagList&) = delete;
    ~TagList() { ClearTagValues(); }

    // Keys have up to five characters. A longer one, or none, is refused; so is a new value without memory.
    void SetTagValue(uintptr_t value, const char* key);
    uintptr_t GetTagValue(const char* key) const;
    void ClearTagValues();

    bool IsEmpty() const { return !head; }

private:
    static constexpr int kKeyLength = 5;

    struct Node : Allocated {
        char key[kKeyLength + 1];
        uintptr_t value;
        Node* next;
    };

    // The link to the node with the key, or the one at the end, which is null.
    Node** Find(const char* key);

    Node* head = nullptr;
};
