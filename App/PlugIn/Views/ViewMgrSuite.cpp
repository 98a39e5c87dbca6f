/*
 * Gives plug-ins a table of procedures to set up and register view types. InitViewType fills a
 * record with the default viewer's procedures; the finished record goes to AddViewer for object
 * windows or to AddViewType for document windows. Without a registry all three answer false.
 */
#include "App/Framework/Application/Application.h"
#include "App/PlugIn/Suites/Slot.h"
#include "App/PlugIn/Views/ViewSuites.h"
#include "App/PlugIn/Views/ViewTypeRegistry.h"

#include <string_view>

static ViewTypeRegistry* Registry()
{
    return application ? application->viewTypeRegistry : nullptr;
}

static void InitViewType(ViewTypeRecord& record, std::string_view name)
{
    // `copy` answers how many characters it took, at most one less than the array holds, so the
    // closing 0 always fits. In an array of 32, a name of 40 characters keeps 31.
    record.name[name.copy(record.name, sizeof record.name - 1)] = 0;
    record.typeData = nullptr;
    record.Create = kZVDefaultViewer.CreateHandler;
    record.Dispose = kZVDefaultViewer.DisposeHandler;
    record.Activate = kZVDefaultViewer.Activate;
    record.Deactivate = kZVDefaultViewer.Deactivate;
    record.Resize = kZVDefaultViewer.Resize;
    record.Draw = kZVDefaultViewer.Draw;
    record.CommandDone = kZVDefaultViewer.CommandDone;
    record.HitTest = kZVDefaultViewer.HitTest;
    record.BeginTracking = kZVDefaultViewer.BeginTracking;
    record.EndTracking = kZVDefaultViewer.EndTracking;
    record.TrackCommand = kZVDefaultViewer.TrackCommand;
}

const ZVViewMgrSuite kZVViewMgr = {
    .InitViewType = Slot([](const void*, ViewTypeRecord& record, const char* name) {
        if (Registry())
            InitViewType(record, name ? name : "");
        return Registry() != nullptr;
    }),
    .AddViewer =
        Slot([](const void*, const ViewTypeRecord& record) { return Registry() && Registry()->viewers.Add(record); }),
    .AddViewType =
        Slot([](const void*, const ViewTypeRecord& record) { return Registry() && Registry()->viewTypes.Add(record); }),
};
