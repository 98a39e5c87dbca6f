#pragma once

#include <atomic>
#include <new>
#include <span>
#include <system_error>
#include <thread>
#include <vector>

// Calls `work(item, room)` for each item, on a thread for each room: the caller's, and others that are gone afterwards.
// Throws when one of them has lacked memory. Fewer threads than wanted only take longer.
template<class Room, class Work>
void ShareOut(size_t items, std::span<Room> rooms, const Work& work)
{
    std::atomic<size_t> next = 0;
    std::atomic<bool> hasLackedMemory = false;
    const auto takeItems = [&](Room* room) {
        try {
            for (size_t item = next++; item < items; item = next++)
                work(item, *room);
        } catch (const std::bad_alloc&) {
            hasLackedMemory = true;
        }
    };
    std::vector<std::jthread> helpers;
    try {
        helpers.reserve(rooms.size());
        for (Room& room : rooms.subspan(1))
            helpers.emplace_back(takeItems, &room);
    } catch (const std::system_error&) {
    } catch (const std::bad_alloc&) {
    }
    takeItems(&rooms.front());
    helpers.clear();
    if (hasLackedMemory)
        throw std::bad_alloc();
}
