#pragma once

// The program's texts: a group and an index from 1 to 100 name the string group * 100 + index. The sources of the
// resources read this header too.

enum StringGroup {
    kStringsGeneral = 128,
    kStringsQuestions = 150,
    kStringsErrors = 151,
    kStringsRanges = 152,
    kStringsFailures = 153,
    kStringsFileDialogs = 254,
    kStringsToolStates = 255,
    kStringsToolNames = 256, // by the tool's number
    kStringsMenuItems = 257,
    kStringsUndo = 258,
    kStringsCaptions = 261,
    kStringsUnits = 262,
    kStringsProgressMessages = 264,
    kStringsProgressTitles = 265,
    kStringsReadouts = 266,
    kStringsFileNames = 267,
    kStringsColorCaptions = 268,
    kStringsObjectNames = 269, // by the object's kind
    kStringsFonts = 270,
    kStringsSelection = 271,
    kStringsText = 272,
    kStringsStartStages = 273,
    kStringsMappingStates = 274, // by the mapping window's state
    kStringsViewTypes = 275,
    kStringsAddresses = 276,
};

constexpr int kGeneralUntitled = 1;
constexpr int kAddressHelpPage = 1;
constexpr int kToolStateBase = 2; // plus what a window answers for a tool that it has no use for

// These are whole numbers, in no group.
enum PlainString {
    kProgramTitleString = 501,
    kClosePaletteString = 510,
    kCloseAllPalettesString = 511,
    kMovePaletteString = 512,
    kAllFormatsString = 520,
};

enum QuestionString {
    kAskSolidCrossesItself = 1,
    kAskRenderFlatShaded = 2,
    kAskSkipPlacedFiles = 4,
    kAskSequenceWithoutMotion = 5,
    kAskSkipUnknownArt = 6,
    kAskOutlineCrossesItself = 7,
    kAskSkipUnusableArt = 9,
};

enum ErrorString {
    kErrorFontUnreadable = 1, // takes a font's name
    kErrorBaseNameTooLong = 5,
    kErrorProfileUnusable = 8,
    kErrorNoMemoryForText = 12,
    kErrorLastFrameTooHigh = 13,
    kErrorPercentRange = 14,
    kErrorAmbientRange = 15,
    kErrorDiffuseRange = 16,
    kErrorHighlightRange = 17,
    kErrorTooManyBlendSteps = 18,
    kErrorAngleRange = 19,
    kErrorDepthTooSmall = 20,
    kErrorIntensityRange = 21,
    kErrorAngleTooSmall = 25,
    kErrorTooFewBlendSteps = 27,
    kErrorFirstFrameRange = 28,
    kErrorFrameCountRange = 29,
    kErrorNotANumber = 30,
    kErrorUnknownFormat = 31,
    kErrorNotAWholeNumber = 32,
    kErrorNoFonts = 33,
    kErrorUndoLevelsRange = 36,
    kErrorResolutionRange = 38,
    kErrorFrequencyRange = 39,
    kErrorColorNameTaken = 40,
    kErrorNothingToRevolve = 42,
    kErrorNothingToExtrude = 43,
    kErrorNoBevelPath = 44,
    kErrorObjectNameTaken = 45,
    kErrorSeveralBevelPaths = 46,
    kErrorBaseNameEmpty = 47,
    kErrorObjectNameEmpty = 49,
    kErrorSequenceBegun = 50,
    kErrorAlignNeedsEdges = 52,
    kErrorAlignNeedsFaces = 53,
    kErrorSeveralEdges = 54,
    kErrorSeveralFaces = 55,
    kErrorScaleTooSmall = 56,
    kErrorBevelNotPostScript = 57,
    kErrorEpsWithoutPostScript = 58,
    kErrorScaleTooLarge = 59,
    kErrorPictureTooLarge = 60,
    kErrorStrokeNotShown = 61,
    kErrorShadeColorNotShown = 62,
    kErrorHighlightNotShown = 63,
    kErrorClipboardResolutionRange = 64,
    kErrorTooFarOut = 65,
    kErrorStrokesOutlined = 66,
    kErrorArtExpanded = 67,
    kErrorPatternsMet = 68,
    kErrorGradientsRasterized = 69,
    kErrorPictureOnCaps = 70,
    kErrorPatternOnCaps = 71,
    kErrorDashesMet = 72,
    kErrorPixelCountRange = 73,
    kErrorForeignPostScript = 74,
    kErrorTooManyPixels = 75,
    kErrorPartlyForeign = 76,
    kErrorTiffKind = 77,
    kErrorNoColorsInFile = 78,
    kErrorObjectGone = 79,
    kErrorBitmapKind = 80,
    kErrorObjectLocked = 81,
    kErrorSaveInSequence = 82,
    kErrorNothingPasted = 83,
    kErrorPictureCutOff = 84,
};

// Formats of the lower limit, the upper limit and the unit's name, all texts, unless said otherwise.
enum RangeString {
    kRangeWidth = 1,
    kRangeHeight = 2,
    kRangeDepth = 3,
    kRangeRadius = 4,
    kRangeDistance = 5,
    kRangeSize = 6,
    kRangeScale = 7, // no unit
    kRangeAngle = 8, // no unit
    kRangeExtrusionDepth = 9,
    kRangeStrokeWidth = 10,
    kRangeFontSize = 11,   // no unit
    kRangeNumber = 12,     // no unit
    kRangeRasterSize = 13, // two doubles
    kRangePixels = 14,     // no unit
};

enum FailureString {
    kFailureCannotOpen = 1,
    kFailureCannotCreate = 2,
    kFailureCannotWrite = 5,
    kFailureNoMemory = 9,
    kFailureDragTooSmall = 10,
    kFailureBevelClosed = 11,
    kFailureProfileOnAxis = 13,
    kFailureAlreadyOpen = 14,
    kFailureBevelNoPath = 16,
    kFailureFileGone = 17,
    kFailurePrinterUnusable = 19,
    kFailureNoNewDocument = 21,
    kFailureRendering = 22,
    kFailureFormatTooSmall = 23,
    kFailureFactoryColors = 81,
};

enum FileDialogString {
    kPromptSaveAs = 1,
    kPromptExport = 2,
    kPromptSequenceFolder = 3,
    kPromptExportColors = 4,
    kFormatNameVersion9 = 11,
    kFormatNameVersion17 = 12,
    kFormatNameDocument = 13,
    kFormatNameArtwork = 14,
    kFormatNameBitmap = 24,
    kPromptImportColors = 25,
    kPromptImportBevel = 26,
    kPromptImport = 27,
    kFormatNameEps = 29,
};

// Where an item toggles, the text that hides follows the one that shows.
enum MenuItemString {
    kItemShowTools = 1,
    kItemShowInfoBar = 3,
    kItemBeginSequence = 5,
    kItemEndSequence = 6,
    kItemShowLights = 10,
    kItemShowColor = 12,
    kItemShowScale = 16,
    kItemShowRotate = 18,
    kItemShowMove = 20,
    kItemResetTools = 24,
    kItemShowRevolve = 25,
    kItemShowExtrude = 27,
    kItemShowText = 29,
    kItemShowViewRotate = 33,
    kItemShowObjects = 41,
};

constexpr int kUndoItemFormat = 1; // these two take the command's name
constexpr int kRedoItemFormat = 2;
constexpr int kUndoNameBase = 2; // plus the command's name id

enum CaptionString {
    kCaptionLightToBack = 1,
    kCaptionLightToFront = 2,
    kCaptionNewProfile = 5,
    kCaptionEditProfile = 6,
    kCaptionNewOutline = 7,
    kCaptionEditOutline = 8,
    kCaptionNewBevel = 9,
    kCaptionEditBevel = 10,
    kCaptionNewColorName = 11, // takes a number

    // What follows the document's title; they take the object's name.
    kCaptionMappingWindow = 12,
    kCaptionBevelWindow = 13,
    kCaptionOutlineWindow = 14,
    kCaptionProfileWindow = 15,
    kCaptionArtworkWindow = 16,
};

constexpr int kUnitNameBase = 1; // plus the unit
constexpr int kUnitShortNameBase = 5;

// The text of a message has the index that is one more.
enum ProgressMessageId {
    kProgressMessageCount = 0, // takes the item's number and how many are left
    kProgressMessagePreparing = 1,
    kProgressMessageSurfaces = 2,
    kProgressMessageMapping = 3,
    kProgressMessageCutting = 4,
    kProgressMessageRendering = 5,
    kProgressMessageFinishing = 6,
    kProgressMessagePrinting = 7,
};

enum ProgressTitleId {
    kProgressTitleRendering = 1,
    kProgressTitleWorking = 2,
    kProgressTitlePrinting = 3,
    kProgressTitleFile = 4,
};

// A label of two characters and one double. Where there are three, x comes first.
enum ReadoutString {
    kReadoutPosition = 1,
    kReadoutSize = 4,
    kReadoutScale = 7,
    kReadoutAngles = 10,
    kReadoutAngle = 13,
};

enum FileNameString {
    kFileNamePreferences = 1,
    kFileNameSequence = 2,
    kFileNameUserColors = 3,
    kFileNamePlugInFolder = 4,
    kFileNameFactoryColors = 5,
    kFileNameHelpFolder = 6,
    kFileNameHelp = 7,
};

enum ColorCaptionString {
    kColorCaptionNone = 1,
    kColorCaptionWhite = 2,
    kColorCaptionGray = 3,
    kColorCaptionProcess = 4,
    kColorCaptionCustom = 5,
    kColorCaptionFlat = 6,
    kColorCaptionDiffuse = 7,
    kColorCaptionPhong = 8,
    kColorCaptionFill = 9,
    kColorCaptionStroke = 10,
    kColorCaptionShade = 11,
    kColorCaptionShading = 12,
};

enum SelectionString {
    kSelectionTextProfile = 1,
    kSelectionTextOutline = 2,
    kSelectionTextBevel = 3,
    kSelectionTextSurface = 4, // takes a number
    kSelectionTextNone = 5,
    kSelectionTextCount = 6, // takes a number
    kSelectionTextGroup = 7, // takes a number
};

enum TextString {
    kFontTextMissing = 2,    // takes a font's name
    kFontTextSubstitute = 3, // takes a font's name
    kFontTextNoFonts = 4,
    kFontTextNotShown = 5,
    kFontTextTracking = 6,
    kFontTextKerning = 7,
    kFontTextSpacing = 8,
    kReadingTextIncomplete = 9,
    kReadingTextSurfacesLost = 10,
    kReadingTextOldFile = 11, // the file's name is the next line
};

enum StartStageString {
    kStartStageWindows = 2,
    kStartStageClipboard = 3,
    kStartStageServices = 5,
    kStartStageFonts = 7,
    kStartStageFont = 8, // the font's name follows
};

enum ViewTypeString {
    kViewNameOutlines = 1,
    kViewNameArtwork = 2,
    kViewNameWireframe = 3,
    kViewNameVector = 4,
    kViewNameDraft = 5,
    kViewNameRaster = 6,
    kViewNameSpare = 7, // no view type bears it
};
