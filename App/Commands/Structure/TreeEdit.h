#pragma once

#include "App/Commands/NamedCommand.h"
#include "App/System/OwningList.h"

#include <memory>

class Art;
class ArtComplex;
class GGroup;
class Object3D;

// A change of which children containers have, planned first and then made, taken back and made again as a whole.
// It takes as long as the containers' lists are, however many children move, and taking it back at once needs no
// memory.
//
// What is outside the document because of the edit belongs to the edit. Planning reports nothing: when it has
// run out of memory, Apply fails.
template<class Container, class Child>
class TreeEdit {
public:
    static constexpr int32_t kAtEnd = INT32_MAX;

    TreeEdit() = default;
    TreeEdit(const TreeEdit&) = delete;
    TreeEdit& operator=(const TreeEdit&) = delete;
    ~TreeEdit();

    // --- The plan. Children that leave one container one after the other are named in its order; those that
    // enter one land side by side, at the index given for the first.
    void Delete(Child& child);
    void Add(Container& container, Child* made, int32_t index = kAtEnd); // null: there was no memory for it
    void Replace(Child& child, Child* made);
    // A child that stays in the document is taken out, and later in the plan put in.
    void TakeOut(Child& child) { Plan(*child.parent, child, kLeaves, 0); }
    void PutIn(Container& container, Child& child, int32_t index = kAtEnd) { Plan(container, child, kEnters, index); }

    // Both answer 1 without memory, and kCommandRefused when a child is not where it was; nothing has changed then.
    int Apply();
    int Revert();

    bool IsComplete() const { return !isIncomplete; } // the plan so far
    bool IsEmpty() const { return !isIncomplete && runs.IsEmpty(); }
    const PtrList<Child>& Deleted() const { return deleted; }
    const PtrList<Child>& Added() const { return added; }

    static int32_t IndexOf(const Child& child); // in its parent; -1 when it has none, or is not there

private:
    enum Direction { kLeaves, kEnters };

    // Children that leave or enter one container together, and their indexes while they are in it.
    struct Run : Allocated {
        Run(Container& container, Direction direction) : container(container), direction(direction) {}

        int Forward() { return direction == kEnters ? Enter() : Leave(); }
        int Back() { return direction == kEnters ? Leave() : Enter(); }
        int Enter();
        int Leave();

        Container& container;
        const Direction direction;
        PtrList<Child> children;
        IntList indexes;
        uint32_t flagsWhileEmpty = 0; // of the container, before the children entered
    };

    void Plan(Container& container, Child& child, Direction direction, int32_t index);

    OwningList<Run> runs;
    PtrList<Child> deleted;
    PtrList<Child> added;
    bool isIncomplete = false;
    bool isApplied = false;
};

using ArtEdit = TreeEdit<ArtComplex, Art>;
using SceneEdit = TreeEdit<GGroup, Object3D>;

// Plans that the root's selected containers of that type are deleted, and their children taken out to be put elsewhere.
void DissolveContainers(ArtEdit& edit, ArtComplex& root, int type);
