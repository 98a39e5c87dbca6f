#pragma once

// The numbers of everything in ZVRes but texts (StringIds.h) and commands (MenuCommandId.h). The sources of the
// resources read this header too.

enum DialogTemplateId {
    kTemplateNote = 255,
    kTemplateDocumentViewBar = 300,
    kTemplateObjectWindowBar = 301,
    kTemplateScale = 400,
    kTemplateRotate = 401,
    kTemplateText = 430,
    kTemplateRevolve = 440,
    kTemplateLights = 450,
    kTemplateColor = 451,
    kTemplateShadeOptions = 452,
    kTemplateSaveChanges = 500,   // buttons: 1 save, 2 cancel, 3 don't save
    kTemplateReplaceFrames = 501, // buttons: 1 replace, 2 cancel, 3 another folder
    kTemplateApplyChanges = 502,  // buttons: 1 apply, 2 cancel, 3 don't apply
    kTemplateOlderFormat = 503,   // buttons: 1 save in the present format, 2 cancel, 3 keep the older one
    kTemplateAveragePoints = 510,
    kTemplateCustomColors = 550,
    kTemplateViewRotate = 560,
    kTemplateCamera = 561,
    kTemplateInfoBar = 600,
    kTemplatePreferences = 601,
    kTemplateBox = 700,
    kTemplateCone = 701,
    kTemplateCylinder = 702,
    kTemplateSphere = 703,
    kTemplateMove = 704,
    kTemplateExtrude = 705,
    kTemplateSequence = 706,
    kTemplateSplash = 710,
    kTemplateConfirm = 810, // buttons: 1 go on, 2 cancel
    kTemplateMessage = 811,
    kTemplateReadingWarnings = 815,
    kTemplateRevert = 903, // buttons: 1 revert, 2 cancel
    kTemplateProgress = 952,
    kTemplateObjects = 960,
    kTemplateDefault = 1000,
    kTemplateChooseFolder = 5003,
    kTemplateRasterSize = 5005,
    kTemplateExportWithPreview = 5009,
    kTemplateExportOptions = 5010,
    kTemplateOpenWithButtonOld = 6001,
    kTemplateOpenWithButton = 6003,
};

enum MenuResourceId {
    kMainMenuBar = 100, // with the accelerators of the same number

    // These fill drop-down lists, or stand for lists whose entries come at run time.
    kChoicesStandardViews = 151,
    kChoicesViewTypes = 170,
    kChoicesViews = 171,
    kChoicesLenses = 172,
    kChoicesViewers = 173,
    kChoicesFontFamilies = 300,
    kChoicesFontStyles = 301,
    kChoicesSequenceFormats = 1031,
    kChoicesUnits = 1032,
    kChoicesTextDirections = 1036,
    kChoicesSizeUnits = 5006,
    kChoicesResolutionUnits = 5008,
};

enum CursorId {
    kCursorArrow = 0, // the system's
    kCursorMove = 200,
    kCursorOpenHand = 201,
    kCursorZoomLimit = 202,
    kCursorCopy = 203,
    kCursorClosedHand = 204,
    kCursorUnusable = 205,
    kCursorSnapped = 206,
    kCursorTextHorizontal = 400,
    kCursorTextVertical = 402,
    kCursorPenStart = 410,
    kCursorPenClose = 411,
    kCursorPenContinue = 412,
    kCursorPenAdjust = 413,
    kCursorPenJoin = 414,
    kCursorAddPointIdle = 420,
    kCursorDeletePointIdle = 430,
    kCursorScissorsReady = 440,
    kCursorScissorsCutting = 441,
    kCursorConvertPointIdle = 450,
    kCursorHelp = 460,
    kCursorFirstBusy = 27502,
    kCursorLastBusy = 27523,
};
constexpr int kToolCursorBase = 300; // plus the tool's number

enum IconId {
    kIconProgram = 100,
    kIconDocument = 101,
    kIconAlertNote = 110,
    kIconAlertQuestion = 111,
    kIconAlertWarning = 112,
    kIconFirstHandle = 3264,
    kIconLastHandle = 3271,
};

enum BitmapId {
    kBitmapVisibleHeader = 250,
    kBitmapVisibleHeaderMask = 251,
    kBitmapLockHeader = 252,
    kBitmapLockHeaderMask = 253,
    kBitmapRowMark = 254,
    kBitmapRowMarkMask = 255,
    kBitmapCollapsed = 256,
    kBitmapCollapsedMask = 257,
    kBitmapExpanded = 258,
    kBitmapExpandedMask = 259,
    kBitmapRevolveMark = 260,
    kBitmapRevolveMarkMask = 261,
    kBitmapExtrudeMark = 262,
    kBitmapExtrudeMarkMask = 263,
    kBitmapBevelMark = 264,
    kBitmapBevelMarkMask = 265,
    kBitmapArtMark = 266,
    kBitmapArtMarkMask = 267,
    kBitmapRevolveMarkPressed = 270,
    kBitmapExtrudeMarkPressed = 271,
    kBitmapBevelMarkPressed = 272,
    kBitmapArtMarkPressed = 273,
    kBitmapSplash = 700,
    kBitmapCredits = 704,
    kBitmapSliderThumb = 1001,
    kBitmapSliderThumbMask = 1101,
    kBitmapFlatShading = 2000,
    kBitmapFlatShadingMask = 2001,
    kBitmapDiffuseShading = 2002,
    kBitmapDiffuseShadingMask = 2003,
    kBitmapPhongShading = 2004,
    kBitmapPhongShadingMask = 2005,
    kBitmapShadingOptions = 2010,
    kBitmapShadingOptionsMask = 2011,
    kBitmapExtrudeCapped = 2030,
    kBitmapExtrudeOpen = 2032,
    kBitmapBevelInward = 2034,
    kBitmapBevelOutward = 2036,
    kBitmapRevolveClosed = 2038,
    kBitmapRevolveOpen = 2040,
};
constexpr int kToolBitmapBase = 5000; // plus the tool's number
constexpr int kSelectedToolBitmapBase = 6000;

enum DataResourceId {
    kDataObjectTools = 1000,
    kDataDocumentTools = 2000,
    kDataBitmapTable = 10000,
};
constexpr int kTableSliderThumb = 1001; // the entry of the bitmap table, and so the style of a slider

constexpr int kCommandTopicBase = 10000; // plus the command
constexpr int kToolTopicBase = 20000;    // plus the tool's number
enum HelpTopic {
    kTopicRasterSize = 30001,
    kTopicShadeOptions = 30002,
    kTopicExportOptions = 30003,
    kTopicProgram = 40001,
};
