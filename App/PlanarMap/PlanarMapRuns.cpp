/*
 * Carries out the public runs, which differ in how they choose the scale and what they feed. Run
 * turns the operation into an engine rule, makes the list, sets the scale and lets the arrangement
 * send its result to a PlanarFaceCollector that fills the list. The scale has to be set before
 * feeding, because feeders and collector both read it as shared state. Engine failures are caught
 * in Run and become a null result or, for a cancel, a failure of the application.
 */
#include "App/PlanarMap/PlanarMapRuns.h"

#include "App/PlanarMap/PlanarFaceCollector.h"
#include "App/PlanarMap/PlanarMapFeeders.h"
#include "App/PlanarMap/PlanarMapScale.h"
#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineMemory.h"
#include "App/System/Failure.h"

namespace {

constexpr int32_t kCurveCache = 20480;
constexpr int kOperations = 17;

// The codes of the boolean operations are those of their rules.
bool PlanarMapRuleForOperation(int operation, int32_t& rule)
{
    // Indexed by the operation code, so the order of the entries counts: 0 gives kRuleFaces, while
    // 7 lies past the table and is its own rule.
    static constexpr int32_t kGeometryRules[] = {kRuleFaces,   kRuleVertices,  kRuleEdges,
                                                 kRuleReduced, kRuleZeroWidth, kRuleCurves};
    if (operation < 0 || operation >= kOperations)
        return false;
    rule = operation < kRuleUnion ? kGeometryRules[operation] : operation;
    return true;
}

void PollForCancel(void*)
{
    // The counter runs on from one run to the next, so a run shorter than 1024 calls can still
    // poll. Raising an engine failure here, not one of the application, lets RunArrangement
    // destroy the arrangement first.
    constexpr uint32_t kCallsBetweenPolls = 1024;
    static uint32_t calls = 0;
    if (++calls % kCallsBetweenPolls == 0 && HasUserCancelled())
        raise1(kEngineCancelled, nullptr);
}

// Feeds the arrangement and runs it; it is destroyed whatever happens.
template<class Feed>
void RunArrangement(PathOperatorTable* out, int32_t flatness, int32_t rule, bool canBeCancelled, const Feed& feed)
{
    PlanarArrangement* const in = ipmarrcre(out, kCurveCache, flatness, 0, 0, rule);
    in->m->cbk = canBeCancelled ? PollForCancel : nullptr;
    // One ipmarrdes serves the failing way out and the other the normal end; the arrangement must
    // not be destroyed by both.
    try1(
        [&] {
            feed(in);
            ipmarrrun(in);
        },
        [&] { ipmarrdes(in); });
    ipmarrdes(in);
}

// A list outside scratch mode, where all that a run makes lies.
PlanarMapFaces NewFaces()
{
    PlanarMapFaces faces;
    {
        ScratchSuspension permanent;
        faces.reset(new FaceRecordList);
    }
    if (!faces && GetScratchLevel() != 0)
        RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
    return faces;
}

template<class ChooseScale, class Feed>
PlanarMapFaces Run(int operation, int32_t idLimit, int32_t flatness, const ChooseScale& chooseScale, const Feed& feed)
{
    int32_t rule = 0;
    if (!PlanarMapRuleForOperation(operation, rule))
        return nullptr;
    PlanarMapFaces faces = NewFaces();
    if (!faces)
        return nullptr;

    // Has to be read before the suspension below. Only a run started in scratch mode polls for a
    // cancel, so kFailUserCancel is raised only there.
    const bool isTrapped = GetScratchLevel() != 0;
    EngineFailure failure;
    {
        ScratchSuspension permanent;
        chooseScale();
        failure = catch1([&] {
            PlanarFaceCollector collector(*faces, rule, idLimit);
            RunArrangement(collector.Table(), flatness, rule, isTrapped, feed);
        });
        alloc1flush();
    }
    if (failure.code == kEngineCancelled)
        RaiseFailure(__FILE__, __LINE__, kFailUserCancel);
    // Faces appended before the failure are thrown away too, so a caller gets a whole result or
    // none.
    if (failure)
        faces.reset();
    return faces;
}

} // namespace

PlanarMapFaces PlanarMapRunPathList(const PtrList<Path2D>& paths, int operation, int32_t idLimit, int32_t flatness)
{
    return Run(
        operation, idLimit, flatness, [&] { ChooseScaleForPaths(paths); },
        [&](PathOperatorTable* in) { FeedPathList(in, paths); });
}

PlanarMapFaces PlanarMapRunFaceDepth(const FaceRecord& a, const FaceRecord& b, int operation, int32_t idLimit,
                                     int32_t flatness)
{
    return Run(
        operation, idLimit, flatness, [&] { ChooseScaleForTwoFaces(a, b); },
        [&](PathOperatorTable* in) { FeedTwoFaces(in, a, b); });
}

PlanarMapFaces PlanarMapRunSurface(const FaceRecord& face, const PtrList<Path2D>& paths, int operation, int32_t idLimit,
                                   int32_t flatness)
{
    return Run(
        operation, idLimit, flatness, [&] { ChooseScaleForFaceAndPaths(face, paths); },
        [&](PathOperatorTable* in) { FeedFaceAndPaths(in, face, paths); });
}

PlanarMapFaces PlanarMapRunFaceAndFaces(const FaceRecord& face, const PtrList<FaceRecord>& faces, int operation,
                                        int32_t idLimit, int32_t flatness)
{
    return Run(
        operation, idLimit, flatness, [&] { ChooseScaleForFaceAndFaces(face, faces); },
        [&](PathOperatorTable* in) { FeedFaceAndFaces(in, face, faces); });
}

PlanarMapFaces PlanarMapRunPatchOutline(const PtrList<FaceRecord>& faces, const PtrList<Path2D>& paths, int operation,
                                        int32_t idLimit, int32_t flatness)
{
    // The empty chooser leaves the scale as it stands, so a run in between with other inputs may
    // change the grid this one works on.
    return Run(
        operation, idLimit, flatness, [] {}, [&](PathOperatorTable* in) { FeedFacesAndPaths(in, faces, paths); });
}

PlanarMapFaces PlanarMapRunTwoFaceLists(const PtrList<FaceRecord>& a, const PtrList<FaceRecord>& b, int operation,
                                        int32_t idLimit, int32_t flatness)
{
    return Run(
        operation, idLimit, flatness, [&] { ChooseScaleForTwoFaceLists(a, b); },
        [&](PathOperatorTable* in) { FeedTwoFaceLists(in, a, b); });
}

PlanarMapFaces PlanarMapRunPatchFaces(const PtrList<FaceRecord>& faces, const PlanarMapArt& art, int operation,
                                      int32_t idLimit, int32_t flatness)
{
    // With three faces the art has id 3. An idLimit of 3 drops that id, and under kPlanarFaces a
    // region covered by the art alone then has no ids and is left out.
    return Run(
        operation, idLimit, flatness, [&] { ChooseScaleForFacesAndArt(faces, art); },
        [&](PathOperatorTable* in) { FeedFacesAndArt(in, faces, art); });
}
