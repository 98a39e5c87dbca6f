#pragma once

#include <cstdint>
#include <new>

// What the library answers, beside 0 and the codes of the caller's stream procedures.
enum MetafileError : int32_t {
    kMetafileEndOfFile = 12000,
    kMetafileNullArgument = 12001,
    kMetafileNoMemory = 12002,
    kMetafileNoObjects = 12003,
    kMetafileMalformed = 12004,
    kMetafileDataLeft = 12005, // an object is longer than its fields
    kMetafileTwoLabels = 12006,
    kMetafileBadTypeName = 12007,
    kMetafileNoQuote = 12008,
    kMetafileOddDigits = 12009,
    kMetafileNotInTable = 12010, // of an enumeration or of flags
    kMetafileBadEncoding = 12011,
    kMetafileBadGroupState = 12012,
    kMetafileBadCustomType = 12016,
    kMetafileTooManyIndices = 12018,
    kMetafileNoCorners = 12019,
    kMetafileNoEdges = 12020,
    kMetafileCornerWithoutFaces = 12021,
    kMetafileOrderTooLow = 12022,
    kMetafileTooFewPoints = 12023,
    kMetafileNoContours = 12024,
    kMetafileTooFewVertices = 12025,
    kMetafileEmptyImage = 12026,
    kMetafileClosedInsideObject = 12027,
    kMetafileUnmatchedEndGroup = 12028,
    kMetafileUnmatchedEnd = 12029,
    kMetafileOverrunsContainer = 12030,
    kMetafileUnprintable = 12031, // a label that could not be read again
    kMetafileBadReference = 12032,
    kMetafileSameLabelId = 12033,
    kMetafileSameLabelText = 12034,
    kMetafileNoGroupObject = 12035,
    kMetafileStreamFailed = 12037, // or has ended
    kMetafileVersionZero = 12051,
    kMetafileVersionTooNew = 12053,
    kMetafileForeignBytes = 12054, // an object of unknown type was written, but in the encoding that it came in
};

// Within the library and the plug-in a code travels as an exception, up to the next MetafileAttempt.
struct MetafileFailure {
    int32_t code;
};

inline void MetafileRequire(bool holds, int32_t code = kMetafileMalformed)
{
    if (!holds)
        throw MetafileFailure{code};
}

inline void MetafileCheck(int32_t answer)
{
    MetafileRequire(answer == 0, answer);
}

template<class Work>
int32_t MetafileAttempt(const Work& work, int32_t withoutMemory = kMetafileNoMemory)
{
    try {
        work();
        return 0;
    } catch (const MetafileFailure& failure) {
        return failure.code;
    } catch (const std::bad_alloc&) {
        return withoutMemory;
    }
}
