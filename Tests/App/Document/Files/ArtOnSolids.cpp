/*
 * Builds and changes solids by running the document's commands on artwork given as text. Read
 * turns the text into art against the scene's attribute table, and RequestOf joins it with the
 * document for Extrude and Revolve. The mapping methods first lay out the outlines of a surface or
 * of the whole solid, then Map fits the art to them.
 */
#include "Tests/App/Document/Files/ArtOnSolids.h"

#include "App/Commands/Solids/ExtrudeCommand.h"
#include "App/Commands/Solids/RevolveCommand.h"
#include "App/Document/Placing/ArtReaders.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Views/Generators/FlatOutlines.h"

#include <sstream>

std::string ArtworkOf(const std::string& body)
{
    return "%!PS-Zentu-3.0\n" + body + "\n%%EOF\n";
}

std::unique_ptr<ArtList> ArtOnSolids::Read(const std::string& artwork)
{
    std::unique_ptr<ArtList> art;
    std::istringstream text(artwork);
    if (uint32_t status; !artwork.empty())
        ReadArtwork(text, *Doc().scene->attributeTable, art, status);
    return art;
}

ReplaceObjectCommand::Request ArtOnSolids::RequestOf(const std::string& profile)
{
    // An empty profile names the topmost object as the one to rebuild, and Read then gives null
    // for its art.
    return {&Doc(), *Doc().scene, *Doc().cameraMapping, profile.empty() ? &Topmost() : nullptr, Read(profile), ""};
}

void ArtOnSolids::Extrude(const std::string& profile, const std::string& bevel)
{
    auto settings = std::make_unique<RefExtension>(1);
    settings->depth = 80;
    Doc().DoCommand(new ExtrudeCommand(RequestOf(profile), std::move(settings), Read(bevel)));
}

void ArtOnSolids::Revolve(const std::string& profile)
{
    // Rebuilding works on a clone of the object's own settings, so the topmost object has to carry
    // an ArtExtension.
    std::unique_ptr<ArtExtension> settings(profile.empty() ? static_cast<ArtExtension&>(*Topmost().extension).Clone()
                                                           : new ArtExtension(1, 250));
    Doc().DoCommand(new RevolveCommand(RequestOf(profile), std::move(settings)));
}

void ArtOnSolids::Map(const std::string& artwork, Surface3D* surface, const FlatOutlines& outlines)
{
    Rect2D frame;
    outlines.guides->GetBounds(frame, false, nullptr);
    std::unique_ptr<ArtList> art = Read(artwork);
    // The factor is the frame's size over 100: a frame of 200 by 80 scales by 2 and 0.8. The text
    // must not be empty here, as the art is used without a test for null.
    for (Art* item : *art)
        item->Scale((frame.MaxCorner() - frame.MinCorner()) * 0.01);
    Doc().DoCommand(new MapArtworkCommand(*Doc().scene, Topmost(), surface, std::move(art), !surface,
                                          outlines.faceRects, surface ? surface->GetMapMode() : kMapUniform));
}

void ArtOnSolids::MapOntoEverySurface(const std::string& artwork)
{
    for (Surface3D* const surface : static_cast<GObject&>(Topmost()).surfaces) {
        // Each surface has its own outlines, so the art is read and scaled anew for every one.
        FlatOutlines outlines;
        outlines.BuildSurface(*surface, Topmost(), Doc().GetCamera());
        Map(artwork, surface, outlines);
    }
}

void ArtOnSolids::WrapAroundBox(const std::string& artwork)
{
    FlatOutlines cross;
    cross.BuildCross(Topmost(), Doc().GetCamera());
    // Without a surface the art is mapped once over the whole cross, with kMapUniform.
    Map(artwork, nullptr, cross);
}
