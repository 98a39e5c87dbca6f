/*
 * Makes each kind of build fail at its first allocation, then its second and so on until it gets
 * through, and checks that no objects remain after any attempt.
 */
#include "App/Scene/Solids/SolidAssembly.h"

#include "App/Scene/Solids/Primitives.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Solids/SolidBuilder.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Scene/Solids/BuilderFixture.h"

#include <functional>

namespace {

TEST(SolidAssembly, ABuildThatRunsOutOfMemoryLeavesNothingBehind)
{
    const std::unique_ptr<Art> b = NewLetter('B'), c = NewLetter('C'),
                               profile = NewOutline({"0 9 m 1 9 2 8 2 7 c 2 0 L"});
    // This axis cuts through the arms of the C, so the build also has to split its profile.
    const RevolveParams quarter{.angle = 90, .axisStart{65, 0}, .axisEnd{65, 1}};
    const std::function<GObject*()> builds[] = {
        [&] { return SolidBuilder().BuildExtrusion(*b, 10); },
        [&] { return SolidBuilder{.flags = SolidBuilder::BevelInward}.Build(*profile, *c); },
        [&] { return RevolveParams(quarter).RevolveArt(*c); },
        [&] {
            return BuildCylinderObject({}, {9, 9, 9}, 0);
        },
    };
    const unsigned before = CountSolidObjects();
    for (const auto& build : builds) {
        for (int successes = 0;; successes++) {
            const AllocationFault fault(successes);
            // The temporary Solid frees a finished object within this statement, so the count
            // below must be back at its start after a success too.
            const bool failed = !Solid(build());
            // No object may come back after a failed allocation, and a missing object without one
            // is an error as well.
            ASSERT_EQ(failed, fault.Struck()) << successes;
            ASSERT_EQ(CountSolidObjects(), before) << successes;
            if (!fault.Struck())
                break;
        }
    }
}

} // namespace
