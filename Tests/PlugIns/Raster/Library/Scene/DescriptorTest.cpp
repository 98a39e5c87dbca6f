/*
 * Tests how a list of descriptor texts becomes procedure instances: words set parameters, and
 * name@number links one to another entry's result. NiGetProcInstance makes an instance on request
 * and reports what goes wrong through the bench's callback, whose answer decides whether the call
 * stops. The tests cover lookup by group, each kind of failure, and instances that outlive their
 * list while memory runs out.
 */
#include "PlugIns/Raster/Library/Scene/ProcList.h"
#include "Tests/PlugIns/Raster/Library/Core/ScarceMemory.h"
#include "Tests/PlugIns/Raster/Library/Scene/SceneBench.h"

#include <gtest/gtest.h>

namespace {

using Texts = std::vector<const char*>;

// The name has to exist, as the search has no end of its own.
NiParamRecord& Param(NiProcInstance& instance, std::string_view name)
{
    NiParamRecord* param = instance.params;
    while (param->name != name)
        ++param;
    return *param;
}

TEST(NiDescriptor, WordsSetAndLinkParametersWithinTheirGroup)
{
    SceneBench bench;
    // These are the entries at which the groups start: metal is alone in group 0, and group 1
    // begins at phong. A link counts from the start of its group, so color@1 in group 1 means
    // entry 1 + 1 = 2, the flat colour.
    const uint16_t groups[] = {0, 1};
    const NiRef list =
        NiProcListBuild(Texts{"metal", "phong unknown=3 kd ka=.125 color@1", "flat color=1,0,0,.5"}, groups);
    NiProcInstance *phong = nullptr, *again = nullptr;
    ASSERT_EQ(NiGetProcInstance(list, bench.renderer->environment, 1, kNiFirstOfGroup, phong), NI_OK);
    EXPECT_EQ(*static_cast<float*>(Param(*phong, "ka").Storage()), 0.125f);
    EXPECT_EQ(Param(*phong, "color").link, list->entries[2].instance);
    EXPECT_TRUE(phong->needs & PROC_TRANSPARENT) << "from the link";
    NiGetProcInstance(list, bench.renderer->environment, 1, 0, again);
    EXPECT_EQ(again, phong);
    EXPECT_EQ(NiGetProcInstance(list, bench.renderer->environment, 2, kNiFirstOfGroup, again), BAD_ATTR_OFFSET);
    EXPECT_EQ(NiGetProcInstance(nullptr, bench.renderer->environment, 0, kNiFirstOfGroup, again), MISSING_ATTR_LIST);
}

TEST(NiDescriptor, OneThatFailsIsReportedAndStaysFailed)
{
    // The name is matched by case, and a link fails if it leads outside the group, back to itself
    // or round in a circle.
    const std::pair<Texts, NiStatus> cases[] = {
        {{"Phong"}, STUBBED_OUT},
        {{" "}, NULL_DESCRIPTOR},
        {{"phong color@1", "ambient"}, RETURN_TYPE_MISMATCH},
        {{"phong color@1"}, BAD_ATTR_OFFSET},
        {{"phong color@-1"}, BAD_ATTR_OFFSET},
        {{"phong color@0"}, LINK_FAILURE},
        {{"phong color@1", "phong color@0"}, LINK_FAILURE},
    };
    for (const auto& [texts, code] : cases) {
        for (const bool stops : {false, true}) {
            SceneBench bench;
            bench.stopsAtFailure = stops;
            const NiRef list = NiProcListBuild(texts);
            NiProcInstance* instance = nullptr;
            const NiStatus status = NiGetProcInstance(list, bench.renderer->environment, 0, kNiFirstOfGroup, instance);
            // If the callback lets the work go on, the caller still gets an instance, but one that
            // is marked as failed and answers LINK_FAILURE whenever it is prepared. If it stops,
            // the first error comes back with the abort flags and there is no instance.
            EXPECT_EQ(status, stops ? code | ATTR_ERROR | ERROR_CALLBACK_ABORT | TERMINATE : LINK_FAILURE) << texts[0];
            EXPECT_EQ(bench.reported.at(0), code | ATTR_ERROR) << texts[0];
            EXPECT_TRUE(stops ? !instance : NiProcPrepare(*instance, 0) == LINK_FAILURE) << texts[0];
        }
    }
}

TEST(NiDescriptor, AnInstanceMayOutliveItsListAndNothingLeaks)
{
    ExpectNoLeakAtAnyFailure([](const ScarceMemory& memory) {
        SceneBench bench;
        // Naming color twice brings a link that is given two times into the leak check.
        NiRef list = NiProcListBuild(Texts{"phong color@2 color@1", "flat", "flat"});
        NiProcInstance* instance = nullptr;
        if (!bench.renderer || NiGetProcInstance(list, bench.renderer->environment, 0, kNiFirstOfGroup, instance)) {
            EXPECT_TRUE(memory.HasFailed());
            return;
        }
        // Takes a reference of its own before the list goes; the null owner then shows that the
        // instance no longer points to the list.
        const NiRef kept = instance;
        list = nullptr;
        EXPECT_EQ(kept->owner, nullptr);
        NiProcPrepare(*kept, 0);
        // The link has to be prepared although its list is gone, except where memory ran out on
        // the way.
        EXPECT_TRUE(memory.HasFailed() || Param(*kept, "color").link->IsPrepared());
    });
}

} // namespace
