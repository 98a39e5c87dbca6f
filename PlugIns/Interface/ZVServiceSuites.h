#pragma once

#include "PlugIns/Interface/KVTypes.h"
#include "PlugIns/Interface/ZVTypes.h"

// The host's memory, settings, texts, progress display and files.

// Blocks that change hands between a plug-in and the host come from here.
struct ZVMemorySuite {
    static constexpr char kName[] = "ZV Memory Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    void* (*Allocate)(uintptr_t size);
    void (*Free)(void* block);
    uintptr_t (*GetSize)(const void* block); // as it was asked for
    void* unused = nullptr;
};

struct ZVPreferenceSuite {
    static constexpr char kName[] = "ZV Preference Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    int32_t (*GetViewSetting1)();  // the resolution of the output
    int32_t (*GetViewSetting2)();  // its screen frequency
    int32_t (*GetRenderSetting)(); // the steps of a blend
    int32_t (*GetRenderFlag)();
    int32_t (*GetBeepWhenDone)();
    int32_t (*GetExportSetting)(); // the resolution of pictures that are copied
    int32_t (*GetShadeMappedArt)();
};

// The host keeps no log: every function does nothing and answers null.
struct ZVDebugSuite {
    static constexpr char kName[] = "ZV Debug Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    using Put = void* (*)(void* log, ...);

    void* (*GetLog)();
    Put PutText;
    Put Put2To8[7];
    Put PutInteger;
    Put Put10To22[13];
};

// The dialog is shown only when the operation that calls the plug-in has asked for it; else the busy cursor turns.
struct ZVProgressSuite {
    static constexpr char kName[] = "ZV Progress Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    void (*Begin)(); // with a total of 100
    int32_t (*TestCancel)();
    void (*SetTotal)(int32_t total);
    void (*SetValue)(int32_t value);
    void (*Increment)(int32_t steps);
    void (*SetStatus)(const char* title);
    void (*SetText)(const char* text);
    void (*End)();
    void (*LoadString)(char* buffer, int32_t group, int32_t index); // of the host's; the buffer has 256 bytes
    void (*BeginBusyCursor)();
    void (*SpinBusyCursor)();
    void (*EndBusyCursor)();
    void (*ReportFailure)(); // tells the user that memory ran out
};

struct ZVVDIUtilSuite {
    static constexpr char kName[] = "ZV VDIUtil Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    // The plug-in's text number |list| + index, or without a plug-in the host's of that group. 1 without a buffer.
    int32_t (*LoadPluginString)(KVPlugin* plugin, int32_t list, int32_t index, char* buffer, int32_t size);
    int32_t (*ShowAlert)(uint16_t templateId, const char* text, int32_t buttons); // answers the button
};

// The file of a 3DMF document, which the host has opened. What answers no number answers the stream.
struct ZVStreamSuite {
    static constexpr char kName[] = "ZV Stream Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    ZVStream* (*Read)(ZVStream* stream, void* buffer, int32_t count); // at the end it stores the byte 255
    ZVStream* (*Read2)(ZVStream* stream, void* buffer, int32_t count);
    ZVStream* (*Read3)(ZVStream* stream, void* buffer, int32_t count);
    int32_t (*IsGood)(ZVStream* stream); // neither failed nor at its end
    int32_t (*Tell)(ZVStream* stream);
    int32_t (*Seek)(ZVStream* stream, int32_t position);
    ZVStream* (*Write)(ZVStream* stream, const void* buffer, int32_t count);
    ZVStream* (*Write2)(ZVStream* stream, const void* buffer, int32_t count);
    ZVStream* (*Write3)(ZVStream* stream, const void* buffer, int32_t count);
    ZVStream* (*Flush)(ZVStream* stream);
};
