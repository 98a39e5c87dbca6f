#pragma once

#include "App/System/PtrList.h"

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

// A list that owns its records.
class RecordList : public PtrList<IndexRecord> {
public:
    ~RecordList() { DeleteAll(); }

    void DeleteAll();
};
