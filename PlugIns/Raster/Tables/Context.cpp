/*
 * Creates and frees the context and sets its search path. NfContextNew installs the file formats
 * and then copies the built-in classes; NfContextFree releases built-in and user classes before
 * the context that lists them.
 */
#include "PlugIns/Raster/Tables/Context.h"

#include "PlugIns/Raster/Library/Geometry/Primitive.h"
#include "PlugIns/Raster/Tables/Files/Formats.h"

NiStatus NfContextNew(NiContext*& context, int32_t mode)
{
    context = NiNew<NiContext>();
    if (!context)
        return RENDER_ERROR | NO_MEMORY;
    context->mode = mode;
    NiInstallFormats(*context);
    const NiStatus status = NiCopyBuiltinClasses(*context);
    // A failure leaves the caller with null, not with a half-built context.
    if (status)
        NiDelete(std::exchange(context, nullptr));
    return NiInCategory(status, RENDER_ERROR);
}

NiStatus NfContextFree(NiContext* context)
{
    if (context) {
        NiFreeBuiltinClasses(*context);
        NiFreeUserClasses(*context);
    }
    NiDelete(context);
    return NI_OK;
}

NiStatus NfSetSearchPath(NiContext* context, const char* path)
{
    // Copied first, so that running out of memory keeps the old path.
    NiText copy = path ? NiCopyText(path) : nullptr;
    if (path && !copy)
        return TABLE_ERROR | NO_MEMORY;
    context->searchPath = std::move(copy);
    return NI_OK;
}
