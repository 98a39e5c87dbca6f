#pragma once

class GGroup;

// The solids of a group that is built again from the same profile stay as they were arranged: in their order, each in
// its place, with its name, hidden or locked. What was taken out of the group stays away, and what was put into it is
// copied over. Runs inside a FailureTrap.
void KeepArrangement(GGroup& rebuilt, const GGroup& old);
