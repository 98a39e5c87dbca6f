/*
 * Lights mapped art like the mesh that carries it. The flattened leaves pass one by one through a
 * RunShader, which gathers successive shapes of equal colours into a run and, when a leaf doesn't
 * fit, delivers the run as a masked group of tinted bands and then a group of strokes. Clips wait
 * on a stack: a mask opens one, an end of clip closes the innermost, and what is delivered in
 * between goes into it and not to the mesh. Finish must follow the last leaf, or the pending run
 * and the open clips are lost.
 */
#include "App/Render/Mesh/ShadedMappedArt.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Render/RenderJob.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/Scene/Mesh/PatMesh.h"

#include <algorithm>
#include <memory>

namespace {

constexpr int32_t kHeaviestRun = 600; // in anchors; printers fail at longer masks

// Descends into containers within containers. Whatever AsInnerContainer doesn't recognise is cast
// to ArtPath unchecked, so only shapes may come here, no pictures.
template<class Visit>
void ForEachContour(const Art& art, const Visit& visit)
{
    if (const ArtComplex* const container = AsInnerContainer(&art))
        for (const Art* child : container->children)
            ForEachContour(*child, visit);
    else
        visit(static_cast<const ArtPath&>(art));
}

int32_t WeightOf(const Art& art)
{
    int32_t anchors = 0;
    // An open path has one anchor more than segments: 4 segments weigh 5.
    ForEachContour(art, [&anchors](const ArtPath& contour) { anchors += contour.path.segments.Count() + 1; });
    return anchors;
}

std::unique_ptr<ArtGroup> NewGroup(uint32_t flags)
{
    auto group = std::make_unique<ArtGroup>();
    group->SetFlags(flags);
    return group;
}

// Takes the leaves of flattened art one by one.
class RunShader {
public:
    RunShader(PatMesh& mesh, const ArtGroup& bands, const RenderJob& job, int side)
        : mesh(mesh),
          bands(bands),
          job(job),
          side(side)
    {
    }

    void Take(const Art& leaf);
    void Finish();

private:
    const PaintAttribute& PaintOf(const Art& art) const { return job.shading.AttributeAt(art.GetAttrIndex()); }

    bool FitsRun(const Art& leaf) const;
    void ShadeArtRun();
    std::unique_ptr<Art> MaskOfRun() const;
    std::unique_ptr<ArtGroup> ShadedFill() const;
    std::unique_ptr<ArtGroup> TintShadeBands(const Rect2D& bounds, const ColorValue& fill) const;
    std::unique_ptr<ArtGroup> Strokes() const;

    void CloseClip(uint32_t flags);
    void Deliver(std::unique_ptr<ArtGroup> group);

    PatMesh& mesh;
    const ArtGroup& bands;
    const RenderJob& job;
    const int side;

    // Not owned: they point into the caller's flattened list, which must outlive the run.
    std::vector<const Art*> run;
    int32_t weight = 0;
    std::vector<std::unique_ptr<ArtGroup>> openClips; // the innermost is the last
};

void RunShader::Take(const Art& leaf)
{
    const bool isShape = !(leaf.flags & (kArtEndOfClip | kArtMask)) && leaf.GetType() != kTypeRasterArt;
    // What was gathered before this leaf has to be delivered before it, or the order of the art
    // would change.
    if (!isShape || !FitsRun(leaf))
        ShadeArtRun();
    if (isShape) {
        run.push_back(&leaf);
        weight += WeightOf(leaf);
    } else if (leaf.flags & kArtEndOfClip) {
        CloseClip(leaf.flags & kArtCountedGroup);
    } else if (leaf.flags & kArtMask) {
        // The mask is the first child of its clip; what Deliver gets before the clip ends is
        // appended after it.
        openClips.emplace_back(NewGroup(kArtMask))->AppendChild(leaf.Clone());
    } else {
        std::unique_ptr<ArtGroup> picture = NewGroup(kArtShading);
        picture->AppendChild(leaf.Clone());
        Deliver(std::move(picture));
    }
}

void RunShader::Finish()
{
    // The run comes first, because it belongs in the innermost clip still open. The clips then
    // close from the inside outward, each into the next.
    ShadeArtRun();
    while (!openClips.empty())
        CloseClip(0);
}

// Shapes that overlap would cut holes into each other in one mask.
bool RunShader::FitsRun(const Art& leaf) const
{
    // So a shape that is heavier than the limit by itself still gets a run, which no other can
    // join.
    if (run.empty())
        return true;
    const PaintAttribute &own = PaintOf(leaf), &theirs = PaintOf(*run[0]);
    const Rect2D bounds = leaf.Bounds();
    // Comparing with the first shape is enough, as the others had to match it to get in. At a
    // weight of 590, a shape of 9 anchors still fits, with 599 in all, and one of 10 doesn't.
    return own.fillColor.Equals(theirs.fillColor) && own.strokeColor.Equals(theirs.strokeColor) &&
           weight + WeightOf(leaf) < kHeaviestRun &&
           std::ranges::none_of(run, [&bounds](const Art* other) { return other->Bounds().Overlaps(bounds); });
}

void RunShader::ShadeArtRun()
{
    if (run.empty())
        return;
    // ShadedFill and Strokes both read the run, so it is emptied only after them. Either group may
    // be empty, and Deliver then drops it.
    Deliver(ShadedFill());
    Deliver(Strokes());
    run.clear();
    weight = 0;
}

// Null when nothing in the run is filled.
std::unique_ptr<Art> RunShader::MaskOfRun() const
{
    // A single shape is its own mask; several are taken apart into contours that share one
    // compound.
    if (run.size() == 1)
        return std::unique_ptr<Art>(run[0]->CloneAsMask());
    auto mask = std::make_unique<ArtCompound>();
    for (const Art* shape : run) {
        ForEachContour(*shape, [&mask](const ArtPath& contour) {
            if (Art* const part = contour.CloneAsMask())
                mask->AppendChild(part);
        });
    }
    mask->SetFlags(kArtMask);
    return mask->children.IsEmpty() ? nullptr : std::move(mask);
}

std::unique_ptr<ArtGroup> RunShader::ShadedFill() const
{
    std::unique_ptr<ArtGroup> shaded = NewGroup(kArtShading);
    const ColorValue& fill = PaintOf(*run[0]).fillColor;
    // Black fills that aren't shaded by Phong need no bands, so the shapes go in as they are,
    // without a mask.
    if (fill.IsBlack() && job.shading.ShaderOf(mesh.attrIndex) != kShadePhong) { // only a highlight shows on black
        for (const Art* shape : run)
            shaded->AppendChild(shape->Clone());
        return shaded;
    }
    std::unique_ptr<Art> mask = MaskOfRun();
    if (!mask)
        return shaded;
    std::unique_ptr<ArtGroup> tinted = TintShadeBands(mask->Bounds(), fill);
    // With no band near the mask, the group stays empty. Otherwise the mask goes in before the
    // bands, as in the clips that Take opens.
    if (!tinted->children.IsEmpty()) {
        shaded->SetFlags(kArtMask);
        shaded->AppendChild(mask.release());
        shaded->AppendChild(tinted.release());
    }
    return shaded;
}

std::unique_ptr<ArtGroup> RunShader::TintShadeBands(const Rect2D& bounds, const ColorValue& fill) const
{
    auto tinted = std::make_unique<ArtGroup>();
    for (const Art* band : bands.children) {
        if (!band->Bounds().Intersects(bounds))
            continue;
        // The bands serve every run, so each run colours copies of its own. All of them must be
        // paths, as the cast isn't checked.
        ArtPath* const copy = static_cast<ArtPath*>(band->Clone());
        tinted->AppendChild(copy);
        copy->attrIndex = job.attributes.AddForColor(job.shading.ShadeColor(copy->shadeLevel, fill));
    }
    return tinted;
}

std::unique_ptr<ArtGroup> RunShader::Strokes() const
{
    auto strokes = std::make_unique<ArtGroup>();
    for (const Art* shape : run) {
        // Looked up for each shape, since a run has only its colours in common and the attribute
        // also serves as the template for the rest.
        const PaintAttribute& paint = PaintOf(*shape);
        ForEachContour(*shape, [&](const ArtPath& contour) {
            if (!(contour.flags & kArtStroked))
                return;
            Art* const stroke = contour.Clone();
            stroke->SetAttrIndex(nullptr, job.attributes.AddFromTemplate(ColorValue(), paint.strokeColor, paint),
                                 false);
            // The fill has been dealt with by ShadedFill, so the copy may only draw its line.
            stroke->ClearFlags(kArtFilled | kArtMask);
            strokes->AppendChild(stroke);
        });
    }
    return strokes;
}

void RunShader::CloseClip(uint32_t flags)
{
    // An end of clip that has no beginning is passed over.
    if (openClips.empty())
        return;
    std::unique_ptr<ArtGroup> clip = std::move(openClips.back());
    // The clip must leave the stack before Deliver looks at it, or it would be appended to itself.
    openClips.pop_back();
    clip->SetFlags(flags);
    Deliver(std::move(clip));
}

void RunShader::Deliver(std::unique_ptr<ArtGroup> group)
{
    if (group->children.IsEmpty())
        return;
    if (openClips.empty())
        mesh.AddArtA(group.release(), side);
    else
        openClips.back()->AppendChild(group.release());
}

} // namespace

void ShadeMappedArtInRuns(PatMesh& mesh, const ArtGroup& bands, const RenderJob& job, int side)
{
    // Flatten takes the groups apart, so it works on a copy. The copy is declared before the
    // shader, whose run points into it.
    const std::unique_ptr<ArtList> leaves(mesh.artB[0]->Clone());
    leaves->Flatten();
    RunShader shader(mesh, bands, job, side);
    for (const Art* leaf : *leaves)
        shader.Take(*leaf);
    shader.Finish();
}
