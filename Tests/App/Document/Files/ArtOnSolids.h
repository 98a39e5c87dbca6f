#pragma once

#include "App/Commands/Solids/CreatePrimitiveCommand.h"
#include "App/Commands/Solids/ReplaceObjectCommand.h"
#include "Tests/App/Document/Placing/SampleFiles.h"

class FlatOutlines;
class Surface3D;

std::string ArtworkOf(const std::string& body); // a whole file

// Makes solids by commands, from the text of artwork files. What is changed is the topmost object.
class ArtOnSolids : public TransferFixture {
public:
    template<class Creation, GeneratorKind kKind>
    void Create()
    {
        auto parameters = std::make_unique<ParamExtension>(kKind, 0, Vector3(), Vector3(200, 200, 200));
        Doc().DoCommand(new Creation(&Doc(), *Doc().scene, std::move(parameters)));
    }

    // Without a profile the object is built anew from its record.
    void Extrude(const std::string& profile, const std::string& bevel);
    void Revolve(const std::string& profile);

    // The first square of 100 points is stretched over the whole.
    void MapOntoEverySurface(const std::string& artwork);
    void WrapAroundBox(const std::string& artwork);

private:
    Object3D& Topmost() { return Object(ObjectCount() - 1); }
    std::unique_ptr<ArtList> Read(const std::string& artwork); // null for no text
    ReplaceObjectCommand::Request RequestOf(const std::string& profile);
    void Map(const std::string& artwork, Surface3D* surface, const FlatOutlines& outlines);
};
