#pragma once

// The items of the dialogs in Settings.rc, which reads this header too. A field's label is the item before it.

enum SettingsItem {
    kSettingsMappedArt = 3,
    kSettingsPatchCurves = 4,
    kSettingsBlendSteps = 6,
    kSettingsBackFaces = 7,
    kSettingsBeep = 8,
    kSettingsShadedArt = 9,
    kSettingsDefaults = 10,
    kSettingsCutArt = 11,
    kSettingsStandardView = 12,
    kSettingsUnit = 13,
    kSettingsAxes = 14,
    kSettingsArrowStep = 16,
    kSettingsFineHighlights = 17,
    kSettingsUndoLevels = 19,
    kSettingsPageMarks = 20,
    kSettingsResolution = 22,
    kSettingsUnitLabel = 23,
    kSettingsStandardViewLabel = 24,
    kSettingsResolutionUnit = 25,
    kSettingsGeneralFrame = 26,
    kSettingsRenderingFrame = 27,
    kSettingsViewsFrame = 28,
};
