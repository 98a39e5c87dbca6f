/*
 * Manages the member list of a port that repeats its calls on other ports, and offers this through
 * free functions that return false for a port of another type. Append keeps the nesting free of
 * loops, on which both the search and the forwarding rely to come to an end.
 */
#include "Graphics/Ports/PVXMultiPlexPort.h"

#include "Graphics/PVX.h"

#include <span>

namespace {

PVXMultiPlexPort* AsMultiPlex(PVXPort* port)
{
    return port->GetPortType() == kPVXMultiplexPort ? static_cast<PVXMultiPlexPort*>(port) : nullptr;
}

} // namespace

PVXMultiPlexPort::PVXMultiPlexPort(const PVXMemRecord& memory)
    : PVXPort(memory, kPVXMultiplexPort, nullptr),
      members(Memory())
{
}

bool PVXMultiPlexPort::IsReachedThrough(PVXPort* port) const
{
    const PVXMultiPlexPort* const other = AsMultiPlex(port);
    if (!other)
        return false;
    // Searches nested members too. If A holds B, then B refuses A, because B is found among A's
    // members.
    return other == this || std::ranges::any_of(std::span(other->members.Data(), size_t(other->members.Count())),
                                                [this](PVXPort* member) { return IsReachedThrough(member); });
}

bool PVXMultiPlexPort::Append(PVXPort* member)
{
    if (!member || IsReachedThrough(member) || !members.Reserve(1))
        return false;
    members.Add(member);
    return true;
}

bool PVXMultiPlexPort::Remove(PVXPort* member)
{
    PVXPort** const end = members.Data() + members.Count();
    PVXPort** const found = std::find(members.Data(), end, member);
    if (found == end)
        return false;
    // Closes the gap and keeps the order: taking A from A, B, A leaves B, A. The member itself is
    // not released.
    std::copy(found + 1, end, found);
    members.RemoveLast();
    return true;
}

bool PVXMultiPlexPort::SetPattern(PVXPort* pattern, const void* matrix, bool isFloat)
{
    Tell(&PVXPort::SetPattern, pattern, matrix, isFloat);
    return true;
}

PVXPort* PVXNewMultiPlexPort(const PVXMemRecord* memory, PVXPort* firstPort)
{
    PVXMultiPlexPort* const port = NewPort<PVXMultiPlexPort>(memory);
    // A null firstPort gives an empty port; a refused one gives up the new port.
    if (!port || !firstPort || port->Append(firstPort))
        return port;
    port->Release();
    return nullptr;
}

bool PVXAppendPort(PVXPort* port, PVXPort* member)
{
    return AsMultiPlex(port) && AsMultiPlex(port)->Append(member);
}

bool PVXRemovePort(PVXPort* port, PVXPort* member)
{
    return AsMultiPlex(port) && AsMultiPlex(port)->Remove(member);
}
