#pragma once

#include "App/Framework/Application/Units.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/View/StandardViewAngles.h"
#include "App/IO/Streams/FileSpec.h"

#include <array>
#include <string>

// Where the preferences keep the place of a palette, and whether it was open.
enum PaletteNumber : int {
    kMovePalette = 0,
    kScalePalette = 1,
    kRotatePalette = 2,
    kColorPalette = 4,
    kLightPalette = 5,
    kRevolvePalette = 6,
    kExtrudePalette = 7,
    kInfoBarPalette = 8,
    kDocumentToolPalette = 9,
    kViewRotatePalette = 10,
    kTextPalette = 11,
    kObjectToolPalette = 12,
    kHelpPalette = 13,
    kObjectsPalette = 14,
};
constexpr int kPaletteCount = 20;

// The user's settings, and where the windows were. Whoever changes a field sets `changed`. Switches are 0 or 1.
class Preferences {
public:
    static constexpr int32_t kVersion = 6;

    Preferences();

    void SetDefaults();
    bool Equals(const Preferences& other) const; // in what the settings dialog shows

    // The file is dataFiles.preferences (PreferencesFile.cpp). What it lacks, or has out of range, keeps its default.
    int Read();        // always 0
    int Write() const; // only when changed, and whole or not at all; 1 when it fails

    // Indexes that no palette has are ignored.
    IntPoint GetPalettePosition(int index) const;
    void SetPalettePosition(int index, int32_t x, int32_t y);
    bool IsPaletteOpen(int index) const;
    void SetPaletteOpen(int index, bool open);

    void SetStandardView(int view);
    int GetStandardView() const; // counted from 1

    void LoadUnitName(); // after `unit` has changed
    const std::string& GetUnitName() const { return unitName; }

    int32_t version = kVersion; // of the file that was read
    bool changed = false;

    // --- Drawing and rendering

    int32_t drawOption = 1;
    int32_t renderOptionA = 1;   // the curves of patches are shown
    int32_t viewSetting1 = 1200; // the resolution of the output, in dots per inch
    int32_t viewSetting2 = 75;   // its screen frequency, in lines per inch
    int32_t renderSetting = 25;  // the steps of a blend
    int32_t renderOptionB = 0;
    int32_t renderFlag = 0;
    int32_t beepWhenDone = 1;
    int32_t renderOptionC = 1;
    int32_t renderOptionExtra = 0; // rendered art is grouped again
    int32_t exportSetting = 72;    // dots per inch of pictures that are copied or dragged; not kept in the file
    int32_t operationSetting = 5;
    int32_t meshOption = 0; // patches are divided finely
    int32_t viewOption = 1; // documents show their axes
    int32_t showPageMarks = 1;
    int32_t feedbackSetting = 10;
    ViewAngles viewAngles{-26.57f, 24.09f}; // of the camera of new documents

    // --- Editing

    int32_t unit = kUnitPoints;
    std::string unitName;
    float arrowStep = 1; // points
    int32_t undoLevels = 5;
    FileSpec folderA;
    FileSpec folderB;
    int32_t reservedSetting = 0;
    int32_t dialogSetting = 1;

    // --- Windows, on the screen

    std::array<IntPoint, kPaletteCount> palettePositions{}; // (0, 0): none yet
    std::array<int32_t, kPaletteCount> paletteOpen{};
    IntRect objectWindowRectA; // of the four kinds of object window
    IntRect objectWindowRectB;
    IntRect objectWindowRectC;
    IntRect objectWindowRectD;
    IntRect objectsPaletteRect;
    IntRect frameRect;
    int32_t frameMaximized = 1;
};

inline Preferences preferences; // the program's
