#pragma once

#include "PlugIns/Metafile/Library/MetafileStreamProcs.h"

#include <memory>

// Reads and writes 3DMF files object by object. Every call answers 0 or a code, and after any code but
// kMetafileForeignBytes the file can only be closed.
//
// A container comes and goes as kContainer, its members, kEndContainer; a group as kBeginGroup, its members, kEndGroup.
// Tables of contents and the declarations of custom types are the library's business: labels and names arrive with
// their objects, and are written for them.

struct MetafileContext;

// Dropping it closes the stream without finishing the file.
struct MetafileAbandon {
    void operator()(MetafileContext* context) const;
};
using MetafileHandle = std::unique_ptr<MetafileContext, MetafileAbandon>;

// The first bytes tell the encoding.
int32_t MetafileOpenRead(void* user, const MetafileStreamProcs& procs, MetafileHandle& file);
int32_t MetafileReadNext(MetafileContext* file, MetafileObject& object); // kMetafileEndOfFile behind the last

// The caller writes the header first.
int32_t MetafileOpenWrite(MetafileEncoding encoding, void* user, const MetafileStreamProcs& procs,
                          MetafileHandle& file);
int32_t MetafileWriteObject(MetafileContext* file, const MetafileObject& object);

int32_t MetafileClose(MetafileHandle file);
