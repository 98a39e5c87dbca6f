#pragma once

class ArtPath;

// The pen tool, as the commands on paths know it: it goes on drawing one open path at its end.
class CommandTracker {
public:
    virtual ~CommandTracker() = default;

    virtual void SetCurrentPath(ArtPath& path) = 0; // and selects its last anchor
    virtual bool HasCurrentPath() = 0;
    virtual void ClearCurrentPath() = 0;
};
