#pragma once

#include "App/Art/RefExtension.h"
#include "App/Commands/Solids/ReplaceObjectCommand.h"

// Extrudes the profile, with a bevel whose cross-section is the first path of other art.
class ExtrudeCommand : public ReplaceObjectCommand {
public:
    // Of the settings the numbers and the edit callback count. Without bevel art the old object's bevel stays; art
    // without a path takes it away.
    ExtrudeCommand(Request request, std::unique_ptr<RefExtension> settings, std::unique_ptr<ArtList> bevelArt);

protected:
    int Build(GGroup& solids, Matrix4& matrix) override;

private:
    const RefExtension* OldRecord() const;
    std::unique_ptr<Art> ChooseBevel() const;
    std::unique_ptr<RefExtension> NewRecord(const Art* bevel) const;
    int Extrude(const ArtList& paths, const RefExtension& whole, const Art* bevel, uint32_t flags,
                GGroup& solids) const;
    Vector3 ShiftOfOld() const;

    const std::unique_ptr<RefExtension> settings;
    const std::unique_ptr<ArtList> bevelArt;
};
