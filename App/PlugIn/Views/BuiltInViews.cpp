/*
 * Registers the program's own view types by the same route a plug-in would use. Each entry passes
 * its name, its creating function and the manager's method for adding it to one shared function.
 * That function acts on the startup message alone: it borrows the view manager's suite, describes
 * the type in a record, adds it and gives the suite back.
 */
#include "App/PlugIn/Views/BuiltInViews.h"

#include "App/Framework/Services/UIStrings.h"
#include "App/PlugIn/Views/HandlerSlot.h"
#include "App/PlugIn/Views/PaintedViews.h"
#include "App/PlugIn/Views/ViewHandler.h"
#include "PlugIns/Interface/KVBasicSuite.h"
#include "PlugIns/Interface/KVMessages.h"
#include "Resources/StringIds.h"

#include <string_view>

namespace {

struct BuiltInView {
    int name; // a string of kStringsViewTypes
    // A pointer to member, so that one function can serve both AddViewer and AddViewType.
    decltype(&ZVViewMgrSuite::AddViewer) add;
    ZVViewProc create;
};

KVErr Answer(const BuiltInView& type, std::string_view caller, std::string_view selector, void* message)
{
    // Other messages are answered as successes. The cast below depends on this test, since another
    // message might have another layout.
    if (caller != kKVInterfaceCaller || selector != kKVStartupSelector)
        return kKVNoError;
    const KVBasicSuite& basic = *static_cast<KVMessageHeader*>(message)->basic;
    const ZVViewMgrSuite* manager = nullptr;
    if (basic.Acquire(manager) != kKVNoError)
        return kZVViewTypeNotAdded;

    ViewTypeRecord record{};
    manager->InitViewType(manager, &record, LoadUIString(kStringsViewTypes, type.name).c_str());
    // Set after InitViewType, which is handed the whole record and could overwrite it.
    record.Create = type.create;
    const bool isAdded = (manager->*type.add)(manager, &record);
    // Released whether or not the type was added.
    basic.Release(manager);
    return isAdded ? kKVNoError : kZVViewTypeNotAdded;
}

} // namespace

KVErr BuiltinViewerA(const char* caller, const char* selector, void* message)
{
    return Answer({kViewNameOutlines, &ZVViewMgrSuite::AddViewer, kCreateHandler<ViewHandler>}, caller, selector,
                  message);
}

KVErr BuiltinViewerB(const char* caller, const char* selector, void* message)
{
    return Answer({kViewNameArtwork, &ZVViewMgrSuite::AddViewer, kCreateHandler<BuiltinViewerHandlerB>}, caller,
                  selector, message);
}

KVErr BuiltinViewTypeC(const char* caller, const char* selector, void* message)
{
    return Answer({kViewNameWireframe, &ZVViewMgrSuite::AddViewType, kCreateHandler<ViewHandler>}, caller, selector,
                  message);
}

KVErr BuiltinViewTypeD(const char* caller, const char* selector, void* message)
{
    return Answer({kViewNameVector, &ZVViewMgrSuite::AddViewType, kCreateHandler<BuiltinViewTypeHandlerD>}, caller,
                  selector, message);
}
