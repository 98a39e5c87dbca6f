#pragma once

// What menu items and shortcuts ask for. The sources of the resources read this header too.
enum MenuCommandId {
    kMenuResetVariants = 24, // in the caption menu of a tool palette
    kMenuAbout = 100,

    kMenuNew = 200,
    kMenuOpen = 201,
    kMenuImport = 202,
    kMenuClose = 203,
    kMenuCloseAll = 204,
    kMenuSave = 205,
    kMenuSaveAs = 206,
    kMenuExport = 207,
    kMenuRevert = 208,
    kMenuPageSetup = 209,
    kMenuPrint = 210,
    kMenuPreferences = 211,
    kMenuExit = 212,
    kMenuImportColors = 213,

    kMenuUndo = 300,
    kMenuRedo = 301,
    kMenuCut = 302,
    kMenuCopy = 303,
    kMenuPaste = 304,
    kMenuDuplicate = 305,
    kMenuClear = 306,
    kMenuExportPostScriptView = 307, // without lasting effect
    kMenuSelectAll = 308,
    kMenuDeselectAll = 309,
    kMenuInvertSelection = 310,
    kMenuPreviousSurface = 311,
    kMenuNextSurface = 312,
    kMenuHideSelection = 313,
    kMenuHideOthers = 314,
    kMenuShowSelection = 315,
    kMenuShowAll = 316,

    kMenuTransformAgain = 400,
    kMenuMovePalette = 401,
    kMenuScalePalette = 402,
    kMenuRotatePalette = 403,
    kMenuGroup = 404,
    kMenuUngroup = 405,
    kMenuBringToFront = 406,
    kMenuSendToBack = 407,
    kMenuLockSelection = 408,
    kMenuLockOthers = 409,
    kMenuUnlockSelection = 410,
    kMenuUnlockAll = 411,
    kMenuExtrudePalette = 412,
    kMenuRevolvePalette = 413,
    kMenuSequence = 414,
    kMenuAlignCenters = 415,
    kMenuAlignOnAxis = 416,
    kMenuAlignDirections = 417,
    kMenuAlignInPlane = 418,

    kMenuZoomIn = 505,
    kMenuZoomOut = 506,
    kMenuZoomActual = 507,
    kMenuZoomToFit = 508,
    kMenuViewRotatePalette = 509,
    kMenuSpareViewA = 510, // the windows enable these two; nothing serves them
    kMenuSpareViewB = 511,
    kMenuCamera = 512,

    kMenuToolPalette = 600,
    kMenuResetTools = 601,
    kMenuInfoBar = 602,
    kMenuCascade = 603,
    kMenuTile = 604,
    kMenuObjectsPalette = 605,

    kMenuColorPalette = 700,
    kMenuCustomColors = 701,
    kMenuLightPalette = 702,
    kMenuMapArtwork = 703,

    kMenuEditArtwork = 750,
    kMenuTextPalette = 751,
    kMenuCreateOutlines = 752,
    kMenuJoinPaths = 753,
    kMenuAveragePoints = 754,
    kMenuReverseSurface = 755,
    kMenuMakeGuides = 756,
    kMenuReleaseGuides = 757,
    kMenuMakeCompound = 758,
    kMenuReleaseCompound = 759,
    kMenuNewArtwork = 760,
    kMenuMakeClipGroup = 761,
    kMenuReleaseClipGroup = 762,

    kMenuFirstStandardView = 800, // in the order of the camera's standard views
    kMenuLastStandardView = 812,
    kMenuFirstLens = 900, // in the order of the view bar's lenses
    kMenuLastLens = 903,
    kMenuCustomLens = 904,

    kMenuHelpIntroduction = 1000,
    kMenuHelpWebPage = 1001,
    kMenuHelpContents = 1002,
    kMenuHelpSearch = 1003,
    kMenuHelpOnHelp = 1004,

    kMenuTextSize = 1100, // the text palette, with the focus on the size
    kMenuNextWindow = 1101,
    kMenuPreviousWindow = 1102,
    kMenuToggleSelectionTool = 1103,
    kMenuCustomView = 1104,
    kMenuTextSpacing = 1105, // the text palette, with the focus on the spacing
    kMenuTextLarger = 1108,
    kMenuTextSmaller = 1109,
    kMenuSpareMapping = 1111, // the mapping window takes it without effect

    kMenuCreateBox = 1200,
    kMenuCreateCone = 1201,
    kMenuCreateCylinder = 1202,
    kMenuCreateSphere = 1203,

    kMenuFirstWindow = 2000,
    kMenuLastWindow = 2998,
    kMenuFirstViewType = 3000,
    kMenuLastViewType = 3099,
};

// A submenu is named by the id of its first item "***", which is taken away when the menu is loaded.
enum SubmenuId {
    kSubmenuFile = 129,
    kSubmenuEdit = 130, // switched off while no window is open
    kSubmenuObject = 131,
    kSubmenuRender = 132,
    kSubmenuWindow = 133,
    kSubmenuCreate = 136, // switched off while no window is open
    kSubmenuView = 150,
    kSubmenuHelp = 153,
    kSubmenuDraw = 160,
    kSubmenuStandardViews = 161,
    kSubmenuText = 162,
    kSubmenuTransform = 164,
    kSubmenuAlign = 165,
    kSubmenuLock = 166,
    kSubmenuCaption = 224, // a palette's caption menu
};
