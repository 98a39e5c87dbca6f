/*
 * Offers the window type to the host: a record is initialised under the plug-in's name, gets the
 * procedures of DraftView, and is handed over. The initialising comes first, so that it can't undo
 * the procedures.
 */
#include "PlugIns/Draft/DraftViewType.h"

#include "PlugIns/Draft/DraftHost.h"
#include "PlugIns/Draft/DraftView.h"

bool AddDraftViewType()
{
    const auto& manager = Host<ZVViewMgrSuite>();
    ViewTypeRecord record = {};
    manager.InitViewType(nullptr, &record, TextOf(kDraftName).c_str());
    record.Create = DraftView::Create;
    record.Dispose = DisposeView<std::unique_ptr<DraftView>>;
    record.Activate = CallViewType<&DraftView::Activate>;
    record.Deactivate = CallViewType<&DraftView::Deactivate>;
    record.Resize = CallViewType<&DraftView::Resize>;
    record.Draw = CallViewType<&DraftView::Draw>;
    record.CommandDone = CallViewType<&DraftView::CommandDone>;
    record.HitTest = CallViewType<&DraftView::HitTest>;
    // Go by the record's names here: ClearCommandFlag begins a drag, CommandUndone shows a step of
    // it, and ClearCommandFlagB ends it.
    record.BeginTracking = CallViewType<&DraftView::ClearCommandFlag>;
    record.EndTracking = CallViewType<&DraftView::ClearCommandFlagB>;
    record.TrackCommand = CallViewType<&DraftView::CommandUndone>;
    record.RenderToPixelWorld = CallViewType<&DraftView::RenderToPixelWorld, kDraftNoMemory>;
    return manager.AddViewType(nullptr, &record);
}
