#pragma once

class ArtList;
class Object3D;

// For objects that are built again from the profile that they have. Where a text in it lacks its font, the profile
// would give other letters; but each solid still knows the path that it was built from. Gives copies of those, or
// answers false when the profile is to be used. Runs inside a FailureTrap.
bool TakeKeptLetters(const ArtList& profile, Object3D& old, ArtList& paths);
