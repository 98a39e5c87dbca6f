#include "App/System/RecordList.h"

IndexRecord::~IndexRecord()
{
    delete sub;
}

void RecordList::DeleteAll()
{
    while (!IsEmpty())
        delete PopFront();
}
