/*
 * Registers user procs with the bench's context and runs them through shading. One is linked as
 * userDef into several surfaces and changes their colour; the other stands alone as the surface
 * and turns the normal. The procs are captureless lambdas, so what they share with the test has to
 * be static.
 */
#include "PlugIns/Raster/Shaders/Surfaces/UserProc.h"
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"

TEST(UserProc, ChangesTheColourForOneBatchWithWhatItMadeOfItsDescriptor)
{
    static int disposed;
    disposed = 0;
    NiUserProc other = {.name = "other"};
    // The data is a pointer into the descriptor itself, at the last space, so shade reads " 0.5"
    // from there and that text has to outlive the instance.
    NiUserProc dim = {
        .name = "dim",
        .init = [](char* descriptor, void** data) { return *data = std::strrchr(descriptor, ' '), NI_OK; },
        .shade =
            [](void* data, NiUserSample* sample) {
                return sample->color.color.r *= NiGetFloat(static_cast<char*>(data)), NI_OK;
            },
        .dispose = [](void*) { return ++disposed, NI_OK; },
        .flags = USER_COLOR,
    };
    other.next = &dim;
    ShadingBench bench;
    NfSetUserProcs(bench.context.get(), &other);
    bench.Light({"ambient"});
    for (const char* descriptor : {"flat userDef@1", "diffuse ka=1 userDef@1", "phong ka=1 userDef@1",
                                   "metal ka=1 userDef@1", "ADS txtBlend=1 userDef@1"}) {
        const NiRef<NiProcInstance> surface = bench.Make({descriptor, "userDef name=dim 0.5"});
        // A change that stuck to the surface would show in the second batch as 0.25 instead of
        // 0.5.
        for (int batch = 0; batch < 2; ++batch) {
            EXPECT_EQ(bench.ShadeBatch(*surface, 3), NI_OK);
            EXPECT_TRUE(Near(bench.batch.results[2].color, {0.5f, 0, 0, 1})) << descriptor << ", batch " << batch;
        }
    }
    EXPECT_EQ(disposed, 5);
}

TEST(UserProc, MayTurnTheNormalButNotTheReflection)
{
    static uint32_t handedBack;
    NiUserProc turn = {
        .name = "turn",
        .shade =
            [](void*, NiUserSample* sample) {
                sample->N = NiVecUnit(sample->R + NiVector{1, 0, 0});
                sample->mask = handedBack;
                return NI_OK;
            },
        .flags = USER_NORMAL | USER_REFLECT,
    };
    ShadingBench bench;
    NfSetUserProcs(bench.context.get(), &turn);
    const NiRef<NiProcInstance> surface = bench.Make({"userDef name=turn"});
    EXPECT_EQ(surface->needs, NEED_NORMAL | NEED_REFLECT | PROC_ACTIVE);

    handedBack = USER_NORMAL | USER_REFLECT;
    EXPECT_EQ(bench.ShadeBatch(*surface), 0x100006eu);
    // With R at 0,0,-1 the new normal is 0.707,0,-0.707, and the view direction 0,0,1 reflects
    // from it to 1,0,0.
    handedBack = USER_NORMAL;
    EXPECT_EQ(bench.ShadeBatch(*surface), NI_OK);
    EXPECT_TRUE(Near(bench.batch.R[0], {1, 0, 0}));
}
