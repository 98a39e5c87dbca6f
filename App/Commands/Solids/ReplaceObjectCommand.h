#pragma once

#include "App/Commands/Structure/TreeEditCommand.h"

#include <string>
#include <vector>

class GObject;

// Builds solids from a profile, one for each of its paths, and selects them. Several come as a group. They lie on top
// of the scene, in the middle of the view, or take the place of an old object with that one's matrix, paint, mapped
// art and windows, and stay as they were arranged (see KeptArrangement.h). When nothing comes of the profile, the old
// object is just removed.
class ReplaceObjectCommand : public TreeEditCommand {
public:
    struct Request {
        DocumentWindow* document; // only passed on; may be null
        Scene3D& scene;
        const CameraMapping& view;
        Object3D* oldObject;              // or null
        std::unique_ptr<ArtList> profile; // null keeps that of the old object
        std::string name;
        bool takesDrawing = false; // that stands in windows, and has not been applied before
    };

    int Do() override;
    int Redo() override;

protected:
    // What a generator keeps of the profile: what it builds from and, where that differs, what was drawn.
    struct Profile {
        std::unique_ptr<ArtList> outlined;
        std::unique_ptr<ArtList> drawn;
    };

    ReplaceObjectCommand(CommandName nameId, Request request);

    // --- All of these run inside a FailureTrap.

    // Gives the group the solids, each with its own record, and the record of the whole, and sets the matrix that
    // places them: in the scene, or within the old object. They have none of their own yet: the next build would take
    // it over and add to it. Answers 0, or kCommandRefused.
    virtual int Build(GGroup& solids, Matrix4& matrix) = 0;

    const ArtList* NewProfile() const; // as it was given, or the art of old placed artwork; else null
    Profile OutlineProfile(const ArtList& drawn);
    static std::unique_ptr<ArtList> LeavesOf(const ArtList& profile); // those that can be seen and are not locked
    static bool IsBuilt(const Art& path);
    Matrix4 PlaceFor(const Rect2D& profileBounds) const;
    void AddSolid(GGroup& solids, std::unique_ptr<GObject> solid) const;

    Request request;

private:
    struct Successor {
        Object3D* old;
        Object3D* heir;
    };

    int BuildObject(std::unique_ptr<Object3D>& object);
    void TakeOverFromOld(Object3D& object);
    void FindSuccessors(Object3D& object);
    void HandOverWindows(bool isUndone) override;
    void TellUser() const;

    std::vector<Successor> successors; // of the object and, in groups, of their solids; for their windows
    bool hadStrokes = false;
};
