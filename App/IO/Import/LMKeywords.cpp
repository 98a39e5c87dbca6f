#include "App/IO/Import/LMKeywords.h"

// Those of comments stand without their percent signs.
// clang-format off
constexpr auto kKeywords = SortKeywords({
    {"EOF", kTokenEnd}, {"begin", kLMBegin}, {"end", kLMEnd}, {"+", kLMContinuation},
    {"BeginSetup", kLMBeginSetup}, {"EndSetup", kLMEndSetup},
    {"BeginProcSet:", kLMBeginProcSet}, {"EndProcSet", kLMEndProcSet},
    {"BeginProlog", kLMBeginProlog}, {"EndProlog", kLMEndProlog},
    {"BeginFile:", kLMBeginProlog}, {"EndFile", kLMEndProlog},
    {"BeginDocumentSetup", kLMBeginDocumentSetup}, {"EndDocumentSetup", kLMEndDocumentSetup},
    {"LM5_BeginPlace", kLMBeginPlace}, {"LM5_EndPlace", kLMEndPlace},
    {"BeginDocument:", kLMBeginDocument}, {"EndDocument", kLMEndDocument},
    {"CMYKCustomColor:", kLMCustomColors}, {"Creator:", kLMCreator}, {"Vsc_ArtName", kLMArtName},
    {"LM5_BeginRaster", kLMBeginRaster}, {"LM5_EndRaster", kLMEndRaster}, {"XI", kLMImage},
    {"Vsc_Resolution:", kLMResolution}, {"Vsc_Hidden", kLMHidden}, {"Vsc_Locked", kLMLocked},
    {"Vsc_Name:", kLMNextName}, {"Vsc_PictureStroke", kLMPictureStroke},

    {"BeginEncoding:", kLMBeginEncoding}, {"LM3_BeginEncoding:", kLMBeginEncoding},
    {"TE", kLMEndEncodingVector}, {"TZ", kLMEncodeFont},
    {"BeginPattern:", kLMBeginPattern}, {"LM3_BeginPattern:", kLMBeginPattern},
    {"EndPattern", kLMEndPattern}, {"LM3_EndPattern", kLMEndPattern}, {"@", kLMTilePaint}, {"&", kLMTileArt},
    {"LM5_BeginGradient:", kLMBeginGradient}, {"Bd", kLMGradientDefinition}, {"Bs", kLMGradientStop},
    {"Bb", kLMBeginGradientFill}, {"Bg", kLMGradientGeometry}, {"BB", kLMEndGradientFill},

    {"m", kLMMoveTo}, {"l", kLMLineTo}, {"L", kLMLineToCorner}, {"c", kLMCurveTo}, {"C", kLMCurveToCorner},
    {"v", kLMCurveFromAnchor}, {"V", kLMCurveFromAnchorCorner}, {"y", kLMCurveToAnchor}, {"Y", kLMCurveToAnchorCorner},
    {"b", kLMCloseFillStroke}, {"B", kLMFillStroke}, {"f", kLMCloseFill}, {"F", kLMFill},
    {"s", kLMCloseStroke}, {"S", kLMStroke}, {"n", kLMNoPaint}, {"N", kLMNoPaint},
    {"*", kLMGuide}, {"W", kLMClip}, {"D", kLMDirection},

    {"k", kLMFillProcess}, {"K", kLMStrokeProcess}, {"x", kLMFillCustom}, {"X", kLMStrokeCustom},
    {"g", kLMFillGray}, {"G", kLMStrokeGray}, {"p", kLMFillPattern}, {"P", kLMStrokePattern},
    {"Xa", kLMFillRGB}, {"XA", kLMStrokeRGB}, {"Xx", kLMFillCustomRGB}, {"XX", kLMStrokeCustomRGB},
    {"w", kLMLineWidth}, {"J", kLMLineCap}, {"j", kLMLineJoin}, {"M", kLMMiterLimit}, {"i", kLMFlatness},
    {"d", kLMDash}, {"lm", kLMAttributeIndex},

    {"*u", kLMBeginCompound}, {"*U", kLMEndCompound}, {"u", kLMBeginGroup}, {"U", kLMEndGroup},
    {"q", kLMBeginClipGroup}, {"Q", kLMEndClipGroup},

    {"To", kLMBeginText}, {"TO", kLMEndText}, {"Vsc_TextOrientation:", kLMTextOrientation},
    {"Tx", kLMTextRun}, {"TX", kLMOverflowRun}, {"TR", kLMResetPatternMatrix}, {"Ta", kLMAlignment},
    {"Td", kLMMoveText}, {"Tr", kLMRenderMode}, {"Te", kLMRenderMode}, {"Tf", kLMFont}, {"Tm", kLMTextMatrix},
    {"Tp", kLMTextPath}, {"Tl", kLMLeading}, {"Tt", kLMTracking}, {"Ts", kLMRise}, {"Tz", kLMHorizontalScale},
    {"T*", kLMNextLine}, {"Tv", kLMVerticalText}, {"TV", kLMCharacterDirection},
    {"t", kLMLineText}, {"z", kLMLineFont},
    {"e", kLMLineMatrix}, {"a", kLMLineMatrix}, {"o", kLMLineMatrix}, {"r", kLMLineMatrix}, {"I", kLMLineMatrix},
    {"fontAttr", kLMNativeFont}, {"textMatrix", kLMNativeTextMatrix}, {"textString", kLMNativeString},
    {"kernPair", kLMNativeTracking}, {"textOutline", kLMNativeEndText},

    {"EndEncoding", kLMIgnored}, {"LM3_EndEncoding", kLMIgnored}, {"LM3_TileBox", kLMIgnored},
    {"LM5_EndGradient", kLMIgnored}, {"LM6_ColorSeparationSet:", kLMIgnored},
    {"DocumentSuppliedResources", kLMIgnored}, {"LM5_FileFormat", kLMIgnored},
    {"h", kLMIgnored}, {"Z", kLMIgnored}, {"BD", kLMIgnored}, {"Bc", kLMIgnored}, {"Bm", kLMIgnored},
    {"Bh", kLMIgnored}, {"TM", kLMIgnored}, {"TP", kLMIgnored}, {"Tj", kLMIgnored}, {"TW", kLMIgnored},
    {"Tw", kLMIgnored}, {"TC", kLMIgnored}, {"Tc", kLMIgnored}, {"Ti", kLMIgnored}, {"TA", kLMIgnored},
    {"Tq", kLMIgnored}, {"TS", kLMIgnored}, {"Tk", kLMIgnored}, {"TK", kLMIgnored}, {"T-", kLMIgnored},
    {"T+", kLMIgnored},
});
// clang-format on

constinit const std::span<const Keyword> LMKeywords = kKeywords;
