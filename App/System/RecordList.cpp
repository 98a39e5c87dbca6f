#include "App/System/RecordList.h"

IndexRecord::~IndexRecord()
{
    delete sub;
}
