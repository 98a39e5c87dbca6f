#pragma once

#include "App/System/OwningList.h"

class RecordList;

// A number that the list's user gives a meaning, as a rule a child's place in its parent, and the
// records of what lies below that child.
struct IndexRecord : Allocated {
    IndexRecord(int32_t index = 0, RecordList* sub = nullptr) : index(index), sub(sub) {}
    IndexRecord(const IndexRecord&) = delete;
    IndexRecord& operator=(const IndexRecord&) = delete;
    ~IndexRecord();

    int32_t index;
    RecordList* sub; // owned
};

class RecordList : public OwningList<IndexRecord> {};
