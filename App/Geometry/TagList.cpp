/*
 * Keeps the named values in a singly linked list without repeated keys. Find hands back the link
 * rather than the node, so SetTagValue appends and unlinks by writing through it, with no special
 * case for the head.
 */
#include "App/Geometry/TagList.h"

#include <cstring>

TagList::Node** TagList::Find(const char* key)
{
    Node** link = &head;
    while (*link && std::strcmp((*link)->key, key) != 0)
        link = &(*link)->next;
    return link;
}

void TagList::SetTagValue(uintptr_t value, const char* key)
{
    if (!key || std::strlen(key) > kKeyLength)
        return;
    Node** const link = Find(key);
    if (Node* const found = *link) {
        found->value = value;
        if (value == 0) {
            *link = found->next;
            delete found;
        }
    } else if (value != 0) {
        Node* const node = new Node;
        if (!node)
            return;
        // The length check above keeps this within the node: five characters and the final null
        // fill its six bytes.
        std::strcpy(node->key, key);
        node->value = value;
        node->next = nullptr;
        *link = node;
    }
}

uintptr_t TagList::GetTagValue(const char* key) const
{
    if (!key)
        return 0;
    for (const Node* node = head; node; node = node->next)
        if (std::strcmp(node->key, key) == 0)
            return node->value;
    return 0;
}

void TagList::ClearTagValues()
{
    while (head) {
        Node* const next = head->next;
        delete head;
        head = next;
    }
}
