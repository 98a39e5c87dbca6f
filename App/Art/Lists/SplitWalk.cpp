/*
 * Steps through the places and the sparser rests together, while a running shift turns old
 * positions into present ones.
 */
#include "App/Art/Lists/SplitWalk.h"

const IndexRecord* SplitWalk::Rest() const
{
    const bool isThere = rests && restsBefore < rests->Count() && (*rests)[restsBefore]->index == Position();
    return isThere ? (*rests)[restsBefore] : nullptr;
}

int32_t SplitWalk::CountPieces() const
{
    const IndexRecord* const rest = Rest();
    return rest && !Parts() && rest->sub && !rest->sub->IsEmpty() ? (*rest->sub)[0]->index : 0;
}

bool SplitWalk::Next()
{
    if (step >= 0 && step < places.Count()) {
        // Must precede the change of restsBefore, since CountLeft reads Rest: three pieces add 2,
        // a child wholly taken adds -1.
        shift += CountLeft() - 1;
        restsBefore += Rest() != nullptr;
    }
    return ++step < places.Count();
}

void SplitWalk::GoToEnd()
{
    while (Next()) {
    }
}

bool SplitWalk::Previous()
{
    if (--step < 0)
        return false;
    if (restsBefore > 0 && (*rests)[restsBefore - 1]->index == Position())
        restsBefore--;
    shift -= CountLeft() - 1;
    return true;
}
