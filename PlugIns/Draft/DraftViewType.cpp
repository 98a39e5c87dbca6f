#include "PlugIns/Draft/DraftViewType.h"

#include "PlugIns/Draft/DraftHost.h"
#include "PlugIns/Draft/DraftView.h"

#include <new>

// The host's call for a window, passed on to its DraftView. `kFailed` is the answer without one, and without memory.
template<auto method, int32_t kFailed = 0, class... Arguments>
static int32_t Call(ZVView* view, Arguments... arguments)
try {
    auto* const draft = static_cast<DraftView*>(Window().GetTypeData(view));
    return draft ? (draft->*method)(arguments...) : kFailed;
} catch (const std::bad_alloc&) {
    return kFailed;
}

bool AddDraftViewType()
{
    const auto& manager = Host<ZVViewMgrSuite>();
    ViewTypeRecord record = {};
    manager.InitViewType(nullptr, &record, LoadDraftString(kDraftName).c_str());
    record.Create = DraftView::Create;
    record.Dispose = DraftView::Dispose;
    record.Activate = Call<&DraftView::Activate>;
    record.Deactivate = Call<&DraftView::Deactivate>;
    record.Resize = Call<&DraftView::Resize>;
    record.Draw = Call<&DraftView::Draw>;
    record.CommandDone = Call<&DraftView::CommandDone>;
    record.HitTest = Call<&DraftView::HitTest>;
    record.BeginTracking = record.EndTracking = Call<&DraftView::ClearCommandFlag>;
    record.TrackCommand = Call<&DraftView::TrackCommand>;
    record.RenderToPixelWorld = Call<&DraftView::RenderToPixelWorld, kDraftNoMemory>;
    return manager.AddViewType(nullptr, &record);
}
