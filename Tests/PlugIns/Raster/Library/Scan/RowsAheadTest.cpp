/*
 * Checks that painting rows on several threads gives the same picture as painting on one, that
 * memory is taken and given back on the calling thread only, and that a frame stopped early
 * returns its blocks. The fixture sets the global number of painting threads for the length of a
 * test. WidePicture is the common scene, a row of overlapping balls with an optional further one
 * low in the picture.
 */
#include "PlugIns/Raster/Library/Scan/RowsAhead.h"
#include "PlugIns/Raster/Library/Scene/ProcList.h"
#include "PlugIns/Raster/Tables/Table.h"
#include "PlugIns/Raster/Tables/TableCache.h"
#include "Tests/PlugIns/Raster/Library/Core/ScarceMemory.h"
#include "Tests/PlugIns/Raster/Library/Scan/Stage.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

class RasterRowsAhead : public testing::Test {
protected:
    static constexpr size_t kThreads = 4;

    // The number is global, so the destructor has to put it back to 0, or later tests in the same
    // program would paint with four threads too. It does so even when an ASSERT ends a test early.
    RasterRowsAhead() { NiPaintingThreads = kThreads; }
    ~RasterRowsAhead() { NiPaintingThreads = 0; }
};

struct WidePicture : Stage {
    explicit WidePicture(int filterType) : Stage(600, 160, filterType) {}

    // `late` is a surface that is seen only in the lower half.
    NiStatus Draw(const char* late = nullptr)
    {
        // Without a late surface the fourth entry is null, and then no primitive uses index 3.
        const Descriptors surfaces = {"phong color@1 ks=0.5", "texture name=board mappingMode=2 sampletype=2",
                                      "phong color=0.2,0.8,0.2,0.4,1,1,1,1", late};
        NiStatus status = Open();
        if (status || (status = AddChessboard("board", 64, 8)))
            return status;
        NiTable& board = *NfTableCacheFind(tables, "board", "");
        board.Set(NiTable::clamp);
        NfTableSetSample(&board, NiSampleType::Table);
        if ((status = renderer->SetAttributes(surfaces)) ||
            (status = renderer->SetLights(Descriptors{"ambient color=0.2,0.2,0.2", "infinite direction=-1,2,-1"})))
            return status;
        // The balls stand 40 apart with a radius of 70, so neighbours overlap. i % 2 * 2 gives 0
        // and 2 in turn, the chequered surface and the glass.
        for (int i = 0; i < 15; ++i)
            if ((status = AddBounded(Sphere({i * 40.f, 80, 0}, 70, i % 2 * 2, 8))))
                return status;
        if (late)
            status = AddBounded(Sphere({300, 40, -90}, 30, 3, 8));
        return status ? status : Render();
    }
};

TEST_F(RasterRowsAhead, ShowWhatPaintingOneRowAfterTheOtherShows)
{
    for (int filterType = 1; filterType <= 5; ++filterType) {
        for (const char* late : {(const char*)nullptr, "marble", "ADS type=0 diffC=1,0,0"}) {
            WidePicture shared(filterType), alone(filterType);
            ASSERT_EQ(shared.Draw(late), NI_OK);
            // Only the second picture is painted by one thread. The number is set back below so
            // that the next round shares its work again.
            NiPaintingThreads = 1;
            ASSERT_EQ(alone.Draw(late), NI_OK);
            NiPaintingThreads = kThreads;
            EXPECT_EQ(shared.rowsReported.size(), 160u);
            EXPECT_EQ(shared.pixels, alone.pixels) << filterType;
        }
    }
}

TEST_F(RasterRowsAhead, ArePaintedByOtherThreadsWhichTakeNoMemory)
{
    // The hooks and slots below are lambdas without captures, which can reach static variables but
    // no locals. Their values are set here at each run, as statics keep them from one run to the
    // next.
    static std::atomic<int> samplesOfOthers;
    static std::thread::id own;
    own = std::this_thread::get_id();
    samplesOfOthers = 0;
    // Taking and freeing a block check the thread, while realloc is passed on as it is. The stage
    // lives in an inner block so that it gives its memory back through these same hooks before the
    // old ones return.
    const NiMemoryHooks before = NfSetMemoryHooks({[](size_t size) {
                                                       EXPECT_EQ(std::this_thread::get_id(), own);
                                                       return std::malloc(size);
                                                   },
                                                   std::realloc,
                                                   [](void* block) {
                                                       EXPECT_EQ(std::this_thread::get_id(), own);
                                                       std::free(block);
                                                   }});
    {
        Stage stage(3000, 100);
        stage.Open();
        NiProcInstance* surface = nullptr;
        NiGetProcInstance(stage.renderer->currentState->attributes, stage.renderer->environment, 0, kNiFirstOfGroup,
                          surface);
        // The surface declares that several threads may shade with it at once, and its Shade is
        // replaced by one that only counts.
        surface->slots.IsReentrant = [](const NiProcInstance&) { return true; };
        surface->slots.Shade = [](NiProcInstance&, NiShadeContext&, void*, int count) {
            if (std::this_thread::get_id() != own)
                samplesOfOthers += count;
            else if (samplesOfOthers == 0)
                std::this_thread::sleep_for(std::chrono::microseconds(100));
            return NI_OK;
        };
        surface->needs |= PROC_ACTIVE;
        stage.Add(stage.Rectangle(0, 0, 3000, 100));
        EXPECT_EQ(stage.Render(), NI_OK);
    }
    NfSetMemoryHooks(before);
    EXPECT_GT(samplesOfOthers, 0);
}

TEST_F(RasterRowsAhead, EndWhereTheApplicationStopsWithEveryBlockBack)
{
    for (const int stop : {1, 40, 100, 159}) {
        const ScarceMemory memory;
        {
            WidePicture picture(5);
            picture.stopAtRow = stop;
            EXPECT_NE(picture.Draw(), NI_OK);
            // Rows that were painted ahead but lie beyond the stop must not be reported.
            EXPECT_EQ(picture.rowsReported.size(), size_t(stop));
        }
        EXPECT_EQ(memory.BlocksOut(), 0);
    }
    constexpr int kStride = 97;
    ExpectNoLeakAtAnyFailure(
        [](const ScarceMemory& memory) {
            WidePicture picture(2);
            const NiStatus status = picture.Draw();
            // An error is allowed only where memory has run short.
            EXPECT_TRUE(memory.HasFailed() || status == NI_OK);
        },
        kStride);
}

} // namespace
