#pragma once

#include "App/IO/Scanning/Scanner.h"

// The operators and comments of artwork files that the reader acts on, and the tokens that only these files have.
enum LMToken : int {
    kLMEnd = 12,
    kLMCloseParenthesis = 113,
    kLMGuide = 114,
    kLMTilde = 115,
    kLMContinuation = 130, // of a comment: the rest of the line counts
    kLMBegin = 198,
    kLMIgnored = 199, // a word of the format that means nothing here, but is no name

    // Sections
    kLMBeginSetup = 116,
    kLMEndSetup = 117,
    kLMBeginProcSet = 118,
    kLMEndProcSet = 119,
    kLMBeginEncoding = 120,
    kLMBeginProlog = 122,
    kLMEndProlog = 123,
    kLMBeginDocumentSetup = 125,
    kLMEndDocumentSetup = 126,
    kLMCustomColors = 129,
    kLMBeginPlace = 133,
    kLMEndPlace = 134,
    kLMBeginDocument = 136,
    kLMEndDocument = 137,
    kLMCreator = 138,
    kLMBeginGradient = 139,
    kLMBeginPattern = 141,
    kLMEndPattern = 143,
    kLMTilePaint = 145,
    kLMTileArt = 146,
    kLMBeginRaster = 150,
    kLMEndRaster = 151,
    kLMArtName = 152,
    kLMResolution = 153,
    kLMHidden = 154,
    kLMLocked = 155,
    kLMNextName = 156,
    kLMPictureStroke = 157,
    kLMImage = 395,

    // Paths
    kLMMoveTo = 301,
    kLMLineTo = 302,
    kLMLineToCorner = 314,
    kLMCurveTo = 303,
    kLMCurveToCorner = 315,
    kLMCurveFromAnchor = 316, // without a first handle
    kLMCurveFromAnchorCorner = 340,
    kLMCurveToAnchor = 317, // without a second one
    kLMCurveToAnchorCorner = 341,
    kLMCloseFillStroke = 319,
    kLMFillStroke = 320,
    kLMCloseFill = 321,
    kLMFill = 322,
    kLMStroke = 323,
    kLMCloseStroke = 324,
    kLMNoPaint = 334,
    kLMClip = 332,
    kLMDirection = 318,

    // Paint
    kLMFillProcess = 304,
    kLMStrokeProcess = 305,
    kLMFillCustom = 306,
    kLMStrokeCustom = 307,
    kLMFillGray = 308,
    kLMStrokeGray = 309,
    kLMStrokePattern = 409,
    kLMFillPattern = 410,
    kLMFillRGB = 411,
    kLMStrokeRGB = 412,
    kLMFillCustomRGB = 413,
    kLMStrokeCustomRGB = 414,
    kLMLineWidth = 333,
    kLMDash = 338,
    kLMLineCap = 342,
    kLMLineJoin = 343,
    kLMFlatness = 347,
    kLMMiterLimit = 394,
    kLMAttributeIndex = 388,

    // Containers
    kLMBeginCompound = 310,
    kLMEndCompound = 311,
    kLMBeginGroup = 312,
    kLMEndGroup = 313,
    kLMBeginClipGroup = 335,
    kLMEndClipGroup = 336,

    // Gradients
    kLMGradientDefinition = 400,
    kLMGradientStop = 401,
    kLMBeginGradientFill = 403,
    kLMGradientGeometry = 404,
    kLMEndGradientFill = 408,

    // Text objects
    kLMBeginText = 359,
    kLMEndText = 350,
    kLMTextOrientation = 132,
    kLMTextRun = 346,
    kLMOverflowRun = 375,
    kLMResetPatternMatrix = 352,
    kLMAlignment = 353,
    kLMMoveText = 354,
    kLMRenderMode = 361,
    kLMFont = 356,
    kLMTextMatrix = 358,
    kLMTextPath = 360,
    kLMLeading = 362,
    kLMTracking = 363,
    kLMRise = 368,
    kLMHorizontalScale = 370,
    kLMEndEncodingVector = 373,
    kLMEncodeFont = 374,
    kLMNextLine = 379,
    kLMVerticalText = 382,
    kLMCharacterDirection = 383,

    // Text line by line
    kLMLineText = 384,
    kLMLineFont = 385,
    kLMLineMatrix = 387,

    // Text in documents
    kLMNativeFont = 389,
    kLMNativeTextMatrix = 390,
    kLMNativeString = 391,
    kLMNativeTracking = 392,
    kLMNativeEndText = 393,
};

extern const std::span<const Keyword> LMKeywords;
