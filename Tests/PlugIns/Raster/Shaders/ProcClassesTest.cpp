/*
 * Checks the built-in procedure classes together: the needs and result type an instance ends up
 * with, the status that unusable parameters give, and the memory left after failures and garbled
 * input. Instances are built from descriptor texts on a ShadingBench, whose cache AddTables has to
 * fill first because many descriptors name those tables. The memory test and Garbled draw on
 * NiBuiltinProcClasses(), so they take in a class added to that list by themselves, while the
 * expected needs are kept by hand.
 */
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"
#include "Tests/Setting.h"

#include <random>

namespace {

// `image` and `row` go in twice, under an empty and a null subName, so that either way of asking
// finds them. `none` has a width of 0 and so no texels, which gives the garbled descriptors an
// empty table to name.
void AddTables(ShadingBench& bench)
{
    const uint8_t bytes[] = {0, 200};
    const NiDepthTexel depths[] = {{5, 1, -1}, {0, 0, 0}};
    bench.AddQuarters("image");
    bench.AddQuarters("image", nullptr);
    bench.AddTable("row", "", NiDataType::Byte, 2, 0, bytes);
    bench.AddTable("row", nullptr, NiDataType::Byte, 2, 0, bytes);
    bench.AddTable("none", "", NiDataType::RGBA8, 0, 1, bytes);
    bench.AddTable("depth", nullptr, NiDataType::Depth, 2, 1, depths);
}

// Random words of its own parameters, with values that are meant for others or for none.
std::string Garbled(ShadingBench& bench, std::mt19937& random)
{
    // The values go to parameters without regard to their type: numbers out of range, lists that
    // are too long or too short, an open quote, tables of the wrong kind. Garbled texts are used
    // in groups of four, so @9 and @-1 link to nothing and a link may also lead back to its own
    // descriptor.
    constexpr const char* kValues[] = {"=0",     "=1",     "=2",       "=3",
                                       "=-1",    "=34",    "=255",     "=0.5",
                                       "=nan",   "=inf",   "=-inf",    "=1e38,-1e38,1e-38",
                                       "=0,0,0", "=0,0,1", "=1,nan,3", "=-2147483648,2147483647",
                                       "=",      "=\"",    "=image",   "=row",
                                       "=none",  "=depth", "@0",       "@1",
                                       "@2",     "@3",     "@3",       "@9",
                                       "@-1"};
    const char* const name = NiBuiltinProcClasses()[random() % NiBuiltinProcClasses().size()]->name;
    // The blank instance is needed just for its `params` list, which ends at a record without a
    // name.
    const NiRef<NiProcInstance> blank = NiProcNew(bench.Environment());
    EXPECT_EQ(NiProcLookup(name, *blank), NI_OK);
    // Usable names and directions come first, so that a class which needs them can still be set up
    // when none of its parameters is garbled below.
    std::string text = std::string(name) + " name=image tableName=row sMapName=depth direction=0,0,1 up=0,1,0";
    for (const NiParamRecord* param = blank->params; param->name; ++param) {
        // About one parameter in five is garbled. Garbling them all would let hardly any
        // descriptor get as far as shading.
        if (random() % 5 == 0)
            text += std::string(" ") + param->name + kValues[random() % std::size(kValues)];
    }
    return text;
}

} // namespace

TEST(ProcClasses, SayWhatTheyNeedAndGive)
{
    // The needs are compared as whole values, so a bit too many fails as surely as a bit too few.
    // Parameters add bits: an opacity of 0.5 brings PROC_TRANSPARENT, and `infinite` goes from 0
    // to 0x3200 with flags=2 and to 0x1003200 with flags=34, which is 2 and 32 together.
    constexpr NiNeeds kLit = NEED_NORMAL | PROC_ACTIVE | NEED_LIGHTING, kPlaced = NEED_POINT | PROC_ACTIVE;
    constexpr NiNeeds kTraced = NEED_POINT | NEED_TRACE | NEED_TRACE_POINT;
    constexpr NiParamType kColors = PT_COLOR_SAMPLE_ARRAY;
    const struct {
        const char* descriptor;
        NiNeeds needs;
        NiParamType result;
    } cases[] = {
        {"phong", kLit | NEED_REFLECT, kColors},
        {"phong color=1,1,1,0.5 twosided=0 kr=1", kLit | NEED_REFLECT | PROC_TRANSPARENT | PROC_ONE_SIDED | kTraced,
         kColors},
        {"phong kt=1", kLit | NEED_REFLECT | kTraced | NEED_NDOTV | NEED_REFRACT | NEED_TRACE_REFRACT, kColors},
        {"metal", kLit | NEED_POINT | NEED_REFLECT | NEED_NDOTV, kColors},
        {"ADS shininess=0 opacBlend=1", kLit | NEED_POINT | PROC_TRANSPARENT, kColors},
        {"ADS type=0 transparency=0.5", 0x1410, kColors},
        {"diffuse", kLit, kColors},
        {"flat", 0, kColors},
        {"cinterp", 0x40600, kColors},
        {"ramp", 0x100600, kColors},
        {"inset", 0x10200, kColors},
        {"wood", NEED_OBJECT_POINT | PROC_ACTIVE, kColors},
        {"granite useXYZ=1 color4=1,1,1,0.5", kPlaced | PROC_TRANSPARENT, kColors},
        {"texture name=image", 0x10600, kColors},
        {"texture name=image sampletype=3", 0x210600, kColors},
        {"opacity name=image", 0x10600, PT_FLOAT_ARRAY},
        {"environment name=image", 0x4200, kColors},
        {"bumpmap name=image", 0x29f200, PT_NONE},
        {"grooves", 0x9a000, PT_NONE},
        {"fog", NEED_POINT, PT_NONE},
        {"ambient", PROC_AMBIENT_LIGHT, PT_NONE},
        {"infinite", 0, PT_NONE},
        {"infinite flags=2", 0x3200, PT_NONE},
        {"infinite flags=34", 0x1003200, PT_NONE},
        {"local", kPlaced, PT_NONE},
        {"spot direction=0,0,1 flags=32", 0x1803200, PT_NONE},
        {"sphere flags=32", 0x1001200, PT_NONE},
    };
    ShadingBench bench(OPTION_RAY_TRACING);
    AddTables(bench);
    // A class added or removed has to change this number, which is a reminder to look at the cases
    // above too.
    EXPECT_EQ(NiBuiltinProcClasses().size(), 34u);
    for (const auto& c : cases) {
        const NiRef<NiProcInstance> instance = bench.Make({c.descriptor});
        EXPECT_EQ(instance->needs, c.needs) << c.descriptor;
        EXPECT_EQ(instance->resultType, c.result) << c.descriptor;
        EXPECT_TRUE(instance->IsPrepared()) << c.descriptor;
    }
}

TEST(ProcClasses, RefuseWhatTheyCannotWorkWith)
{
    const std::pair<const char*, NiStatus> cases[] = {
        {"infinite direction=0,0,0", INVALID_VECTOR},
        {"spot", INVALID_VECTOR},
        {"slide direction=0,0,1 name=image", INVALID_VECTOR},
        {"slide direction=0,0,1 up=0,1,0 name=row", CANT_CONVERT_DATA},
        {"directed tableName=image", CANT_CONVERT_DATA},
        {"directed", OPEN_ERROR},
        {"texture name=missing", OPEN_ERROR},
        {"bumpmap", OPEN_ERROR},
        {"environment name=missing", OPEN_ERROR},
        {"userDef", INFO_MISSING},
        {"userDef name=unknown", NULL_DESCRIPTOR},
    };
    for (const auto& [descriptor, code] : cases) {
        // Each case gets a bench of its own, because the constructor clears `reported` and the
        // check below wants exactly one code in it.
        ShadingBench bench;
        AddTables(bench);
        EXPECT_TRUE(bench.Make({descriptor})->HasFailed()) << descriptor;
        EXPECT_EQ(bench.reported, std::vector{code}) << descriptor;
    }
}

TEST(ProcClasses, GiveEveryBlockBackWhereverMemoryRunsOut)
{
    for (const NiProcClass* procClass : NiBuiltinProcClasses()) {
        const std::string text =
            std::string(procClass->name) + " name=image sampletype=3 tableName=row direction=0,0,1 up=0,1,0";
        bool isSetUp = false;
        // Static, because the hooks are lambdas without captures and can reach only variables that
        // outlive the block. The value is set anew in each round.
        static int allowed;
        // Each round lets one allocation more succeed before one fails. If the setup takes 3
        // allocations, the rounds 0, 1 and 2 each lose one, and round 3 ends with `allowed` at 0,
        // which shows that no allocation was refused and ends the loop.
        for (int failing = 0; !isSetUp; ++failing) {
            const int64_t before = NiMemoryInUse().current;
            {
                ShadingBench bench;
                AddTables(bench);
                static NiMemoryHooks usual;
                allowed = failing;
                usual = NfSetMemoryHooks({});
                // Only the allocation that finds the count at 0 gets null. The count then turns
                // negative and later ones succeed, so the error path itself can still allocate.
                // Reallocations are passed on uncounted.
                NfSetMemoryHooks({[](size_t size) { return allowed-- == 0 ? nullptr : usual.allocate(size); },
                                  usual.reallocate, usual.free});
                NiRef<NiProcInstance> instance;
                if (!NiDescToProc(nullptr, bench.Environment(), text.c_str(), 0, instance))
                    NiProcPrepare(*instance, 0);
                // The usual hooks return before `instance` and `bench` go at the end of the block,
                // so the teardown is not part of the count.
                NfSetMemoryHooks(usual);
                isSetUp = allowed >= 0;
                EXPECT_TRUE(isSetUp || !bench.reported.empty()) << text << failing;
            }
            // Compared after the block has closed, when the bench and the instance have given back
            // what they held. A leak stops the test, since later rounds would most likely repeat
            // it.
            ASSERT_EQ(NiMemoryInUse().current, before) << text << failing;
        }
    }
}

// MUTATED_FILES asks for a longer run.
TEST(ProcClasses, AnswerGarbledDescriptorsWithAStatusAndNothingElse)
{
    const int64_t before = NiMemoryInUse().current;
    int shaded = 0;
    for (uint32_t seed = 0; seed < Setting("MUTATED_FILES", 1500); ++seed) {
        // One generator for each seed, so that a failing round can be repeated without the rounds
        // before it.
        std::mt19937 random(seed);
        ShadingBench bench(OPTION_SHADOW_MAPS | OPTION_RAY_SHADOWS);
        AddTables(bench);
        // A braced list is evaluated from left to right, so a seed gives the same four texts
        // everywhere. `descriptors` only points into them.
        const std::string texts[] = {Garbled(bench, random), Garbled(bench, random), Garbled(bench, random),
                                     Garbled(bench, random)};
        const Descriptors descriptors = {texts[0].c_str(), texts[1].c_str(), texts[2].c_str(), texts[3].c_str()};
        bench.batch.extraCount = int(random() % 9);
        for (int i = 0; i < kNiBatch; ++i) {
            const auto any = [&] { return std::uniform_real_distribution(-3.0f, 3.0f)(random); };
            bench.batch.P[i] = bench.batch.Pobj[i] = bench.batch.R[i] = {any(), any(), any()};
            bench.batch.uv[i] = bench.batch.uvExtent[i] = {any(), any()};
        }
        // The same four texts serve as lights and then as the surface, so classes also turn up in
        // the role they were not made for.
        bench.Light(descriptors);
        shaded += bench.ShadeBatch(*bench.Make(descriptors), 1 + int(random() % kNiBatch)) == NI_OK;
    }
    // Guards against a run in which nearly everything is refused early and the shading is hardly
    // tried. The count cannot exceed the number of seeds, so the setting has to stay above 100.
    EXPECT_GT(shaded, 100);
    EXPECT_EQ(NiMemoryInUse().current, before);
}
