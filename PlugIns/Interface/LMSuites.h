#pragma once

#include "PlugIns/Interface/KVMessages.h"
#include "PlugIns/Interface/ZVTypes.h"

// What file-format plug-ins are sent, and the suites through which they move pictures. Slots without a name are null.

constexpr char kLMFileFormatCaller[] = "LM File Format";
constexpr char kLMCheckSelector[] = "LM Check"; // answers 0 when it can read the file
constexpr char kLMGoSelector[] = "LM Go";       // reads or writes it

// What a plug-in answers when it fails. The user is told what these mean, and of others, that reading or writing
// failed; a small positive number is a reason of the system (errno).
constexpr KVErr kLMStopped = FourCC("STOP"); // by the user, who is told nothing
constexpr KVErr kLMOutOfMemory = FourCC("!MEM");
constexpr KVErr kLMTooLarge = FourCC("SIZE"); // the format has no room for the picture's sides
// And what the suites below answer.
constexpr KVErr kLMBadParameter = FourCC("PARM");
constexpr KVErr kLMUnknownArt = FourCC("ART?");
constexpr KVErr kLMNoDocument = FourCC("DOC?");
constexpr KVErr kLMNotImplemented = FourCC("!IMP");

// What a format can do, as AddFileFormat is told, and what kLMGoSelector asks of it: kLMImport to read a picture,
// kLMWrite to write one, and of a 3DMF document kLMReadDocument or kLMWrite.
enum LMFormatOption : uint32_t {
    kLMImport = 0x1, // it stands in the list of Import
    kLMWrite = 0x2,  // in that of Export
    kLMPlace = 0x4,  // as good as kLMImport
    // Whole documents are exchanged with plug-ins as 3DMF alone; of other types these two have no effect.
    kLMReadDocument = 0x400,
    kLMSaveDocument = 0x800, // and kLMWrite, by which it is asked for
};

struct LMFileFormatMessage {
    KVMessageHeader header;
    void* handle = nullptr; // the host's record of the format; for a 3DMF document its ZVStream
    KVFileSpec file;        // empty for a 3DMF document
    uint32_t option = 0;    // of kLMGoSelector: LMFormatOption
};

struct LMFormatDescription {
    uint32_t type = 0; // a four-character code
    uint32_t unread[2] = {};
    const char* extension = nullptr; // without the full stop
};

struct LMFileFormatSuite {
    static constexpr char kName[] = "LM File Format Suite";
    static constexpr int32_t kVersion = 5;

    KVErr (*AddFileFormat)(KVPlugin* plugin, const char* name, const LMFormatDescription* description, uint32_t options,
                           void* ignoredGlobals);
    void* unused[11] = {};
};

constexpr int16_t kLMRasterArt = 9;
constexpr int32_t kLMSelectedFlag = 1;

struct LMArtSuite {
    static constexpr char kName[] = "LM Art Suite";
    static constexpr int32_t kVersion = 2;

    KVErr (*NewRasterArt)(int16_t type, int16_t paintOrder, ZVObject* container, ZVObject** art); // appended, selected
    KVErr (*DisposeArt)(ZVObject* art); // the last picture of its container
    void* unused2 = nullptr;
    KVErr (*DuplicateArt)(ZVObject* art, int16_t paintOrder, ZVObject* container, ZVObject** copy); // not inserted
    // Where an import puts its picture; while an export runs, the picture itself.
    KVErr (*GetInsertionGroup)(void* reserved, ZVObject** container);
    void* unused5[3] = {};
    KVErr (*SetArtFlag)(ZVObject* art, int32_t which, int32_t value);
    void* unused9[7] = {};
};

// Fixed numbers have 16 bits of fraction, fracts 30. Results are cut toward zero, and limited to what fits.
struct LMFixedMathSuite {
    static constexpr char kName[] = "LM Fixed Math Suite";
    static constexpr int32_t kVersion = 2;

    void* unused0 = nullptr;
    int32_t (*FixedMultiply)(int32_t a, int32_t b);
    int32_t (*FractMultiply)(int32_t a, int32_t b);
    void* unused3 = nullptr;
    int32_t (*FixedDivide)(int32_t a, int32_t b);
    void* unused5[2] = {};
    int32_t (*FractDivide)(int32_t a, int32_t b);
    void* unused8[11] = {};
    double (*FixedToFloat)(int32_t a);
    int32_t (*FloatToFixed)(float x);
};

// A record that is asked for has its top and bottom the other way round: top is the greater.
struct LMRasterRecord {
    int16_t flags = 0;
    int32_t left = 0, top = 0, right = 0, bottom = 0;
    int32_t byteWidth = 0;
    int16_t colorSpace = 0; // a ZVColorMode
    int16_t bitsPerPixel = 0;
};

struct LMFixedMatrix {
    int32_t a = 0, b = 0, c = 0, d = 0, tx = 0, ty = 0;
};

// Rows, columns and channels, each up to but without its end.
struct LMSlice {
    int32_t top = 0, left = 0, bottom = 0, right = 0, front = 0, back = 0;
};

// The host reads only the data and the row bytes.
struct LMTile {
    uint8_t* data = nullptr;
    LMSlice bounds;
    int32_t rowBytes = 0;
    int32_t columnBytes = 0;
    int32_t planeBytes = 0;
};

struct LMRasterSuite {
    static constexpr char kName[] = "LM Raster Suite";
    static constexpr int32_t kVersion = 3;

    KVErr (*GetRasterInfo)(ZVObject* art, LMRasterRecord* record);
    // The picture gets 32 bits a pixel; the record's depth says what the tiles that are set from now on hold.
    KVErr (*SetRasterInfo)(ZVObject* art, const LMRasterRecord* record);
    void* unused2[2] = {};
    KVErr (*GetRasterMatrix)(ZVObject* art, LMFixedMatrix* matrix);
    KVErr (*SetRasterMatrix)(ZVObject* art, const LMFixedMatrix* matrix); // transforms it, and sets its resolution
    void* unused6[2] = {};
    KVErr (*GetRasterTile)(ZVObject* art, const LMSlice* slice, const LMTile* tile);
    KVErr (*SetRasterTile)(ZVObject* art, const LMSlice* slice, const LMTile* tile, const LMSlice* ignored);
    void* unused10[4] = {};
};
