#pragma once

#include "App/Commands/Solids/ReplaceObjectCommand.h"
#include "App/Scene/ArtExtension.h"

// Revolves the profile about the line through the ends of its first guide, or else about its left edge.
class RevolveCommand : public ReplaceObjectCommand {
public:
    // Without a new profile, the settings are a copy of the old object's record: its profile and its axis stay.
    RevolveCommand(Request request, std::unique_ptr<ArtExtension> settings);

    int Do() override;

protected:
    int Build(GGroup& solids, Matrix4& matrix) override;

private:
    int Revolve(const ArtList& paths, const ArtExtension& whole, const Art* guide, uint32_t state, GGroup& solids);
    Vector3 ShiftOfOld();
    const ArtExtension* OldRecord() const; // null when the old object was not revolved

    const std::unique_ptr<ArtExtension> settings;
    bool isProfileUnusable = false;
};
