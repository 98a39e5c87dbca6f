/*
 * Takes the selected parts out of a tree of groups, puts them back where they stood, and takes
 * them out again. SplitChildren runs Plan and then TakeOut, RestoreChildren runs MakeRoom and then
 * PutBack, and UndoRestoreChildren runs HoldsAll and then TakeOutAgain. The second step of each
 * pair relies on the first having succeeded on the same tree. Records run in rising order of place
 * and count places as they were before the split; the objects taken match them one for one.
 */
#include "App/Scene/Objects/Members.h"
#include "App/Scene/Objects/Object3DParts.h"

#include <algorithm>

// Each of the three operations first checks all that it will do and gets all the memory for it, and only then
// touches the tree. The record of a group that has stayed is the one with records below it.
class GroupSplit {
public:
    explicit GroupSplit(bool onlyFree) : onlyFree(onlyFree) {}

    // --- Taking out

    int Plan(const GGroup& group, RecordList& records, RecordList& nested)
    {
        // Nothing in the tree changes here. Take children A, G and C, with A selected and G losing
        // its own child at 1: the records are 0 and 1, the second with a 1 below it, and `nested`
        // gets a single 1 with an empty list below.
        for (int32_t place = 0; place < group.children.Count(); place++) {
            Object3D& child = *group.children[place];
            if (IsTakenWhole(child)) {
                if (!AddRecord(records, place))
                    return 1;
            } else if (IsTakenInPart(child) && PlanParts(*AsGroup(&child), place, records, nested)) {
                return 1;
            }
        }
        return 0;
    }

    // `taken` gets one object for each record, in the same order; this is what later pairs
    // source.children[i] with records[i]. The room for it was reserved during planning, so Append
    // needs no check.
    void TakeOut(GGroup& group, const RecordList& records, PtrList<Object3D>& taken)
    {
        for (const IndexRecord* record : records) {
            Object3D* const child = group.children[record->index];
            taken.Append(record->sub ? TakeOutParts(*AsGroup(child), *record->sub) : child);
        }
        // The slots are emptied, not removed, because the records hold places from before the
        // split. CloseUp then drops the gaps in one go.
        for (const IndexRecord* record : records)
            if (!record->sub)
                group.children[record->index] = nullptr;
        CloseUp(group);
    }

    // --- Putting back

    static bool MakeRoom(GGroup& group, const GGroup& source, const RecordList& records, const RecordList& nested)
    {
        if (source.children.Count() != records.Count())
            return false;
        // Counts the earlier records of children taken whole, which are missing from the group
        // now. With b taken from a, b, c, G, the records are 1 and 3; at the second one `whole` is
        // 1, so G is found at place 2 and its nested record at 0.
        int32_t whole = 0;
        for (int32_t i = 0; i < records.Count(); i++) {
            const IndexRecord& record = *records[i];
            if (!record.sub) {
                whole++;
                continue;
            }
            const IndexRecord* const rest = i - whole < nested.Count() ? nested[i - whole] : nullptr;
            GGroup* const stayed = GroupAt(group, record.index - whole);
            const GGroup* const parts = AsGroup(source.children[i]);
            // Both lists have to name the same group at the same place, and there must be a group
            // on either side, because PutBack follows these pointers without a test.
            if (!rest || rest->index != record.index || !rest->sub || !stayed || !parts ||
                !MakeRoom(*stayed, *parts, *record.sub, *rest->sub))
                return false;
        }
        // If a later step fails, the groups visited so far have gained spare room but no children.
        return group.children.Reserve(whole) == 0;
    }

    static void PutBack(GGroup& group, const GGroup& source, const RecordList& records)
    {
        int32_t whole = 0;
        for (int32_t i = 0; i < records.Count(); i++) {
            // The groups that stayed are filled first, while their places are still the recorded
            // ones less `whole`; Merge moves them. It also means that they are settled before the
            // group above them is.
            if (const RecordList* const below = records[i]->sub)
                PutBack(*GroupAt(group, records[i]->index - whole), *AsGroup(source.children[i]), *below);
            else
                whole++;
        }
        Merge(group, source, records, whole);
        Settle(group);
    }

    // --- Taking out again

    static bool HoldsAll(const GGroup& group, const GGroup& source, const RecordList& records)
    {
        if (source.children.Count() != records.Count())
            return false;
        for (int32_t i = 0; i < records.Count(); i++) {
            const IndexRecord& record = *records[i];
            // The children are back by now, so the recorded place holds as it is, without the
            // subtraction in MakeRoom.
            const GGroup* const stayed = GroupAt(group, record.index);
            const GGroup* const parts = AsGroup(source.children[i]);
            // A child that was taken whole may have moved within the group since then, but a group
            // that stayed must still stand at its recorded place.
            const bool isThere = record.sub ? stayed && parts && HoldsAll(*stayed, *parts, *record.sub)
                                            : Find(group, source.children[i], record.index) != group.children.end();
            if (!isThere)
                return false;
        }
        return true;
    }

    static void TakeOutAgain(GGroup& group, const GGroup& source, const RecordList& records)
    {
        // Both loops look children up by their recorded places, so the gaps must not be closed
        // before the end.
        for (int32_t i = 0; i < records.Count(); i++)
            if (const RecordList* const below = records[i]->sub)
                TakeOutAgain(*GroupAt(group, records[i]->index), *AsGroup(source.children[i]), *below);
        for (int32_t i = 0; i < records.Count(); i++) {
            if (records[i]->sub)
                continue;
            *Find(group, source.children[i], records[i]->index) = nullptr;
            source.children[i]->parent = nullptr;
        }
        CloseUp(group);
    }

private:
    // A group of which nothing would be left goes whole too.
    bool IsTakenWhole(const Object3D& object) const
    {
        if (!object.IsSelected() || (onlyFree && !IsFree(object)))
            return false;
        // Only a group can keep something back. Without `onlyFree` a fully selected one goes at
        // once; with it the members are looked at even then, since a hidden or locked one stays
        // and holds its group in place.
        const bool mayKeepAny = object.GetType() == kTypeGGroup && (onlyFree || !object.IsFullySelected());
        return !mayKeepAny ||
               HoldsForAll(*MembersOf(object), [this](const Object3D& child) { return IsTakenWhole(child); });
    }

    bool IsTakenInPart(const Object3D& object) const
    {
        // Plan asks this after IsTakenWhole has said no, so the group itself stays and a new group
        // stands in for it.
        return object.GetType() == kTypeGGroup && (onlyFree ? HasFreeSelection(object) : object.IsSelected());
    }

    static IndexRecord* AddRecord(RecordList& records, int32_t place)
    {
        std::unique_ptr<IndexRecord> record(new IndexRecord(place));
        return record && records.Append(record.get()) == 0 ? record.release() : nullptr;
    }

    // Answers the list below the new record.
    static RecordList* AddRecordOfGroup(RecordList& records, int32_t place)
    {
        IndexRecord* const record = AddRecord(records, place);
        // Having a list at all, even an empty one, is what marks the record as that of a group
        // that has stayed.
        return record ? record->sub = new RecordList : nullptr;
    }

    int PlanParts(const GGroup& group, int32_t place, RecordList& records, RecordList& nested)
    {
        RecordList* const recordsBelow = AddRecordOfGroup(records, place);
        RecordList* const nestedBelow = AddRecordOfGroup(nested, place);
        GGroup* const standIn = new GGroup;
        if (!standIn || standIns.Append(standIn)) {
            delete standIn;
            return 1;
        }
        return !recordsBelow || !nestedBelow || Plan(group, *recordsBelow, *nestedBelow) ||
               standIn->children.Reserve(recordsBelow->Count());
    }

    GGroup* TakeOutParts(GGroup& group, const RecordList& records)
    {
        GGroup* const standIn = standIns.PopFront();
        TakeOut(group, records, standIn->children);
        for (Object3D* part : standIn->children)
            part->parent = standIn;
        if (!standIn->children.IsEmpty())
            standIn->FollowChildren();
        return standIn;
    }

    // From the back, so that each child moves once.
    static void Merge(GGroup& group, const GGroup& source, const RecordList& records, int32_t whole)
    {
        // Say a and c are left, and b goes back to 1. The list grows to a, c, null; c moves from 1
        // to 2, b fills 1, and a need not move. Once the last record is done, the children not yet
        // moved already stand where they belong.
        PtrList<Object3D>& children = group.children;
        int32_t unmoved = children.Count();
        for (int32_t i = 0; i < whole; i++)
            children.Append(nullptr);
        int32_t place = children.Count() - 1;
        for (int32_t i = records.Count() - 1; i >= 0; i--) {
            if (records[i]->sub)
                continue;
            // If the group has fewer children than the records expect, `unmoved` runs out and the
            // object goes in further back than its recorded place, still within the list.
            while (place > records[i]->index && unmoved > 0)
                children[place--] = children[--unmoved];
            children[place--] = source.children[i];
            source.children[i]->parent = &group;
        }
    }

    static GGroup* GroupAt(const GGroup& group, int32_t place)
    {
        return place >= 0 && place < group.children.Count() ? AsGroup(group.children[place]) : nullptr;
    }

    static Object3D** Find(const GGroup& group, const Object3D* child, int32_t likelyPlace)
    {
        const PtrList<Object3D>& children = group.children;
        // The recorded place is tried first and usually saves the search. An absent child gives
        // end(), which HoldsAll tests for; TakeOutAgain writes through the answer and depends on
        // that test.
        if (likelyPlace >= 0 && likelyPlace < children.Count() && children[likelyPlace] == child)
            return children.begin() + likelyPlace;
        return std::find(children.begin(), children.end(), child);
    }

    static void CloseUp(GGroup& group)
    {
        group.children.RemoveAll(nullptr);
        Settle(group);
    }

    static void Settle(GGroup& group)
    {
        group.Recount();
        group.FollowChildren();
    }

    const bool onlyFree;
    OwningList<GGroup> standIns; // in the order in which they will be needed
};

static void MoveRecords(RecordList& from, RecordList& to)
{
    // The caller has reserved the room in `to`, so no record is lost on the way.
    while (!from.IsEmpty())
        to.Append(from.PopFront());
}

int GGroup::SplitChildrenInto(PtrList<Object3D>& objects, RecordList& records, RecordList& nested, bool onlyFree)
{
    GroupSplit split(onlyFree);
    RecordList newRecords, newNested;
    if (split.Plan(*this, newRecords, newNested) || objects.Reserve(newRecords.Count()) ||
        records.Reserve(newRecords.Count()) || nested.Reserve(newNested.Count()))
        return 1;
    split.TakeOut(*this, newRecords, objects);
    MoveRecords(newRecords, records);
    MoveRecords(newNested, nested);
    return 0;
}

int GGroup::SplitChildren(PtrList<Object3D>& objects, RecordList*& records, RecordList*& nested, bool onlyFree)
{
    // Cleared first, so that a failure leaves the caller with null and no list to delete.
    records = nested = nullptr;
    std::unique_ptr<RecordList> newRecords(new RecordList);
    std::unique_ptr<RecordList> newNested(new RecordList);
    if (!newRecords || !newNested || SplitChildrenInto(objects, *newRecords, *newNested, onlyFree))
        return 1;
    records = newRecords.release();
    nested = newNested.release();
    return 0;
}

int GGroup::RestoreChildren(const GGroup& source, const RecordList& records, const RecordList& nested)
{
    // With nothing to put back this succeeds, and the records are not looked at.
    if (source.children.IsEmpty())
        return 0;
    if (!GroupSplit::MakeRoom(*this, source, records, nested))
        return 1;
    GroupSplit::PutBack(*this, source, records);
    return 0;
}

int GGroup::UndoRestoreChildren(const GGroup& source, const RecordList& records)
{
    if (!GroupSplit::HoldsAll(*this, source, records))
        return 1;
    GroupSplit::TakeOutAgain(*this, source, records);
    return 0;
}

void GGroup::ForgetRestored(const RecordList& records)
{
    for (int32_t i = 0; i < std::min(children.Count(), records.Count()); i++) {
        if (const RecordList* const below = records[i]->sub) {
            AsGroup(children[i])->ForgetRestored(*below);
            delete children[i];
        }
    }
    children.Clear();
}
