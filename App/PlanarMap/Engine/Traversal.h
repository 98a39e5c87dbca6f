#pragma once

#include "App/PlanarMap/Engine/Records.h"
#include "App/PlanarMap/Support/EngineFailure.h"

#include <utility>

// Walks over the whole map, without memory of their own: marks and queue live in the half-edges. One
// walk at a time. When a callback fails, no more are called, but the walk goes on to its end and leaves
// the half-edges in order; then the failure is passed on.

using ipmtvscbk = void (*)(ipm* m, ipmedg* e, void* data);

enum : int32_t {
    ipmtvsv = 0,  // step around the vertex
    ipmtvsf = 1,  // step along the face
    ipmtvsfv = 2, // step to the twin
};

// Handles every cycle of the outer step that can be reached from q: `start` once, `outer` for each of
// its elements, `inner` for each step of the inner cycle through that element, `end` once.
ipm* ipmtvsbas(ipm* m, ipmtvscbk start, ipmtvscbk inner, ipmtvscbk end, ipmtvscbk outer, void* data, ipmedg* q,
               uint32_t t, int32_t innerStep, int32_t outerStep);

ipm* ipmtvsfac(ipm* m, ipmtvscbk callback, void* data); // once for each face
ipm* ipmtvsvtx(ipm* m, ipmtvscbk callback, void* data); // once for each vertex
ipm* ipmtvsedg(ipm* m, ipmtvscbk callback, void* data); // once for each edge

// The queue of a walk is a stack threaded through the stamp words of one side. The head is null when
// it is empty; visited half-edges, whose mark is t, and queued ones are not taken again.
ipmedg* ipmtvsquecre(ipmedg* e, int32_t side);
ipmedg* ipmtvsqueins(ipmedg* head, int32_t side, uint32_t t, ipmedg* e);
ipmedg* ipmtvsquedel(ipmedg* head, int32_t side);

// Runs calls until one fails, and raises that failure when the walk is over.
class WalkFailure {
public:
    template<class Call>
    void Try(Call&& call)
    {
        if (!failure)
            failure = catch1(std::forward<Call>(call));
    }
    void Raise() const
    {
        if (failure)
            raise1(failure.code, failure.message);
    }

private:
    EngineFailure failure;
};
