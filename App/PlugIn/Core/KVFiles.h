#pragma once

#include "App/PlugIn/Core/KVList.h"

struct KVFile {
    static constexpr char kTag[] = "an KVFile";

    KVFile* next;
    KVFileSpec spec;
    KVFileInfo info;
};

// The files that may be plug-ins, in the order in which they were found.
struct KVFileList : KVList<KVFile> {
    static constexpr char kTag[] = "an KVFileList";

    static KVFileList* OrGlobal(KVFileList* list) { return list ? list : kvCore.files; }

    KVFile* last = nullptr;
};

struct KVFileListIterator : KVIterator<KVFile, KVErrStaleIterator::files> {
    static constexpr char kTag[] = "an KVFileListIterator";
};

extern const KVFilesSuite kKVFiles;

// Folders and files are put aside by writing their name in parentheses: "(Old)", "(tiff).zvp".
int32_t KVSkipFileDefault(const KVFileSpec* file);

// Adds a plug-in for each PiPL resource of our kind in the files of the global list. No code of theirs is run.
KVErr KVScanPluginFiles();
