#pragma once

#include "App/System/Allocation.h"
#include "App/System/ItemOrder.h"

#include <cstdint>
#include <utility>

// Before, previous or head; after, next or tail.
enum ListSide {
    kBefore = 0,
    kAfter = 1,
};

// A doubly linked list kept in order by a comparison that each call brings along: compare(key, item)
// answers an ItemOrder. The list owns its nodes, not what the items point to.
template<class Item>
class SortedList {
public:
    struct Node : Allocated {
        Node(Item item) : item(item) {}

        Item item;
        Node* previous = nullptr;
        Node* next = nullptr;
    };

    // Where a key belongs: on this side of this node, which is null in an empty list.
    struct Place {
        Node* node;
        ListSide side;
        bool found;     // the node's item equals the key
        int32_t passed; // nodes before the place, and the equal one
    };

    SortedList() = default;
    SortedList(const SortedList&) = delete;
    SortedList& operator=(const SortedList&) = delete;
    ~SortedList();

    int32_t Count() const { return count; }
    Node* End(ListSide side) const { return side == kBefore ? head : tail; }
    static Node* Neighbour(Node* node, ListSide side);
    static Item ItemOf(const Node* node) { return node ? node->item : Item(); }

    template<class Key, class Compare>
    Place Find(const Key& key, Compare compare) const;
    // An item that equals one in the list comes before it; `found` tells. These answer the new node,
    // null when memory is exhausted.
    template<class Compare>
    Node* InsertSorted(Item item, Compare compare, bool& found);
    // `reference` is null for an empty list.
    Node* InsertAt(Item item, Node* reference, ListSide side);

    void Remove(Node* node);
    // The nodes change places, each with its item.
    void SwapNodes(Node* a, Node* b);

private:
    void Link(Node* node, Node* reference, ListSide side);
    void Unlink(Node* node);

    Node* head = nullptr;
    Node* tail = nullptr;
    int32_t count = 0;
};

template<class Item>
SortedList<Item>::~SortedList()
{
    while (head)
        delete std::exchange(head, head->next);
}

template<class Item>
typename SortedList<Item>::Node* SortedList<Item>::Neighbour(Node* node, ListSide side)
{
    if (!node)
        return nullptr;
    return side == kBefore ? node->previous : node->next;
}

template<class Item>
template<class Key, class Compare>
typename SortedList<Item>::Place SortedList<Item>::Find(const Key& key, Compare compare) const
{
    int32_t passed = 0;
    for (Node* node = head; node; node = node->next) {
        const int order = compare(key, node->item);
        if (order != kComesAfter) {
            const bool equal = order == kComesEqual;
            return {node, kBefore, equal, passed + equal};
        }
        ++passed;
    }
    return {tail, kAfter, false, passed};
}

template<class Item>
template<class Compare>
typename SortedList<Item>::Node* SortedList<Item>::InsertSorted(Item item, Compare compare, bool& found)
{
    const Place place = Find(item, compare);
    found = place.found;
    return InsertAt(item, place.node, place.side);
}

template<class Item>
typename SortedList<Item>::Node* SortedList<Item>::InsertAt(Item item, Node* reference, ListSide side)
{
    Node* node = new Node(item);
    if (node) {
        Link(node, reference, side);
        ++count;
    }
    return node;
}

template<class Item>
void SortedList<Item>::Remove(Node* node)
{
    Unlink(node);
    delete node;
    --count;
}

template<class Item>
void SortedList<Item>::SwapNodes(Node* a, Node* b)
{
    if (a == b)
        return;
    if (b->next == a)
        std::swap(a, b);
    if (a->next == b) {
        Unlink(a);
        Link(a, b, kAfter);
        return;
    }
    Node* const beforeB = b->previous;
    Node* const afterB = b->next;
    Unlink(b);
    Link(b, a, kAfter);
    Unlink(a);
    if (beforeB)
        Link(a, beforeB, kAfter);
    else
        Link(a, afterB, kBefore);
}

template<class Item>
void SortedList<Item>::Link(Node* node, Node* reference, ListSide side)
{
    node->previous = side == kAfter ? reference : Neighbour(reference, kBefore);
    node->next = side == kAfter ? Neighbour(reference, kAfter) : reference;
    (node->previous ? node->previous->next : head) = node;
    (node->next ? node->next->previous : tail) = node;
}

template<class Item>
void SortedList<Item>::Unlink(Node* node)
{
    (node->previous ? node->previous->next : head) = node->next;
    (node->next ? node->next->previous : tail) = node->previous;
}
