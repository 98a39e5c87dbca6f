/*
 * Takes a stream through one import: checks the header if asked, turns tokens into art and custom
 * colours, and settles the status at the end. Operands wait in members, numbers on a list and the
 * last name and string by themselves, until an operator comes that uses them. Prologs and placed
 * files are skipped by reading on to their closing words. NextToken() also shows the tokens of a
 * whole file to the judge of foreign words, whose verdict has to wait until all art is placed.
 */
#include "App/IO/Import/LineamIO.h"

#include "App/Art/UserInterface.h"
#include "App/IO/DosEpsHeader.h"
#include "App/System/ScopedValue.h"

uint32_t LineamIO::Import(PaintAttributeTable& attributes, std::unique_ptr<ArtList>& art, std::istream& stream,
                          uint32_t importOptions)
{
    scanner.emplace(stream);
    table = &attributes;
    options = importOptions;
    attributeIndex = attributes.currentIndex;
    if (options & kImportInDocument)
        gradientBudget.UseUp();
    // With colours alone `result` stays null, which below selects the short way through the file,
    // and the caller's `art` is not touched.
    if (!(options & kImportColorsOnly)) {
        art.reset(new ArtList);
        if (!art)
            return kReadOutOfMemory;
        result = art.get();
    }
    // After a fault in the header the caller is left with an empty list.
    if (const uint32_t fault = options & kImportCheckHeader ? CheckHeader(*scanner) : 0)
        return fault;

    if (result)
        Parse();
    else
        ReadOnlyCustomColors();
    MergeCustomColors();
    // This has to look at the nesting before CloseContainers() empties it, or an unfinished group
    // would go unreported.
    if (scanner->input.IsCutShort() || !nesting.open.empty() || openImage)
        scanner->status |= kReadCutShort;
    CloseContainers();
    if (result && options & kImportCheckHeader)
        JudgeForeignWords();
    return scanner->status;
}

// --- The header

namespace {

constexpr uint32_t kLongestPreamble = 100;
constexpr int kFirstLevelWithEndWord = 3;

// The byte is taken whether it fits or not. For 'P' it accepts 80 and, as 80 - 65 + 97, also 112,
// which is 'p'.
bool TakeLetter(CheckedInput& input, char capital)
{
    const int byte = input.Get();
    return byte == capital || byte == capital - 'A' + 'a';
}

// Takes bytes up to one that may begin a header, at most that many, and answers the last.
int FindHeader(CheckedInput& input, uint32_t most)
{
    int byte = kEndOfInput;
    for (uint32_t count = 0; count < most; ++count) {
        byte = input.Get();
        if (byte == '%' || byte == static_cast<uint8_t>(kDosEpsMagic.front()) || byte == UINT8_MAX)
            break;
    }
    return byte;
}

// Takes everything up to the percent sign of the first line.
uint32_t FindPostScript(CheckedInput& input)
{
    // When the limit is reached the answer is just the last byte taken, which then fails both
    // tests below.
    const int byte = FindHeader(input, kLongestPreamble);
    if (byte == '%')
        return 0;
    if (byte != static_cast<uint8_t>(kDosEpsMagic.front()) || !input.TakeText(kDosEpsMagic.substr(1)))
        return kReadNoPostScript;
    constexpr uint32_t kNumberBytes = kDosEpsHeaderSize - kDosEpsMagic.size(); // they may look like anything
    for (uint32_t count = 0; count < kNumberBytes; ++count)
        input.Get();
    // The bytes skipped above count towards the limit, so that the percent sign must come within
    // 100 bytes of the magic.
    return FindHeader(input, kLongestPreamble - kNumberBytes) == '%' ? 0u : kReadEpsWithoutPostScript;
}

} // namespace

uint32_t LineamIO::CheckHeader(TextScanner& text)
{
    CheckedInput& input = text.input;
    uint32_t fault = FindPostScript(input);
    if (!fault && !(input.Get() == '!' && TakeLetter(input, 'P') && TakeLetter(input, 'S')))
        fault = kReadNoPostScript;
    text.status |= fault;
    if (fault)
        return fault;
    // The text before the first digit goes to the foreign words, and the digit becomes the level:
    // a line with "3.0" gives 3, and the ".0" is skipped.
    std::string kind;
    input.TakeWhile([](int byte) { return !IsOfClass(byte, kDecimalDigit) && !IsLineEnd(byte); },
                    [&kind](char byte) { kind += byte; });
    foreignWords.FollowHeader(kind);
    headerLevel = input.Get() - '0';
    input.SkipWhile([](int byte) { return !IsLineEnd(byte); });
    return 0;
}

void LineamIO::ReadCreator()
{
    constexpr std::string_view kProgram = "Zentu Vertiscape";
    std::string line;
    scanner->ReadLine(line);
    if (line.starts_with(kProgram))
        creatorVersion = TextToDecimal(std::string_view(line).substr(kProgram.size()));
}

// --- The tokens

void LineamIO::Parse()
{
    while (!isDone) {
        int token = NextToken();
        // ReadCustomColors() has already taken the token behind the colours. It must not get lost,
        // and may itself begin another such list, hence a loop.
        while (token == kLMCustomColors)
            token = ReadCustomColors();
        Dispatch(token);
    }
}

void LineamIO::ReadOnlyCustomColors()
{
    // Only the first list of colours is read, and the token behind it is dropped because nothing
    // else is wanted.
    for (int token = scanner->NextToken(); token != kTokenEnd; token = scanner->NextToken())
        if (token == kLMCustomColors) {
            ReadCustomColors();
            return;
        }
}

// The themes in the order of how often they come.
void LineamIO::Dispatch(int token)
{
    static constexpr bool (LineamIO::*kThemes[])(int) = {
        &LineamIO::ReadPathOperator,     &LineamIO::ReadPaintOperator,      &LineamIO::ReadColorOperator,
        &LineamIO::ReadStrokeOperator,   &LineamIO::ReadContainerOperator,  &LineamIO::ReadMarkOperator,
        &LineamIO::ReadPatternOperator,  &LineamIO::ReadGradientOperator,   &LineamIO::ReadImageOperator,
        &LineamIO::ReadLineTextOperator, &LineamIO::ReadNativeTextOperator, &LineamIO::ReadSectionOperator,
    };
    // The search ends at the first theme that answers true, so no later one sees the token. One
    // that none of them knows has no effect.
    if (!ReadOperand(token))
        std::ranges::any_of(kThemes, [this, token](auto read) { return (this->*read)(token); });
}

bool LineamIO::ReadOperand(int token)
{
    if (IsNumber(token))
        operands.Add(scanner->TokenToFloat());
    else if (token == kTokenName)
        lastName = scanner->Token();
    else if (token == kTokenString)
        lastString = scanner->String();
    else if (token == kTokenOpenBracket)
        operands.OpenBrackets();
    else if (token == kTokenCloseBracket)
        operands.CloseBrackets();
    else
        return false;
    return true;
}

// Operators that say something of the object being built, or of the next.
bool LineamIO::ReadMarkOperator(int token)
{
    // The states add up until GiveState() hands them over, so an object can be both hidden and
    // locked. The word for a name takes the next token whatever it is; if that is no string, the
    // name becomes empty.
    if (token == kLMAttributeIndex)
        ReadAttributeIndex();
    else if (token == kLMArtName)
        NameCurrentObject();
    else if (token == kLMClip)
        MarkMask();
    else if (token == kLMHidden || token == kLMLocked)
        nextState |= token == kLMHidden ? kArtHidden : kArtLocked;
    else if (token == kLMNextName)
        nextName = scanner->NextToken() == kTokenString ? scanner->String().substr(0, Scanner::kLongestToken) : "";
    else
        return false;
    return true;
}

bool LineamIO::ReadSectionOperator(int token)
{
    switch (token) {
    case kTokenEnd:
        isDone = true;
        return true;
    case kLMBegin:
        ++openDictionaries;
        return true;
    case kLMEnd:
        ReadEndWord();
        return true;
    case kLMCreator:
        ReadCreator();
        return true;
    case kLMBeginSetup:
        ReadSetup();
        return true;
    case kLMBeginText:
        ReadTextObject();
        return true;
    case kLMBeginProcSet:
        SkipProlog(kLMEndProcSet);
        return true;
    case kLMBeginProlog:
        SkipProlog(kLMEndProlog);
        return true;
    case kLMBeginDocumentSetup:
        SkipProlog(kLMEndDocumentSetup);
        return true;
    case kLMBeginPlace:
    case kLMBeginDocument:
        scanner->status |= kReadSkippedPlacedFiles;
        SkipPlacedFile();
        return true;
    default:
        return false;
    }
}

// Procedures that stand in the file between the art and its header begin and end dictionaries.
void LineamIO::ReadEndWord()
{
    // An end word that closes a counted dictionary only lowers the count. With none open it
    // finishes the reading from level 3 on, while at level 2 both flags stay false and the reading
    // goes on. Art read without a header check keeps the initial level 3, so there such a word
    // closes it.
    if (openDictionaries > 0)
        --openDictionaries;
    else
        isDone = metEndWord = headerLevel >= kFirstLevelWithEndWord;
}

int LineamIO::NextToken()
{
    const int token = scanner->NextToken();
    if (options & kImportCheckHeader)
        foreignWords.Follow(token, scanner->Token(), isInProlog);
    return token;
}

// The "EOF" comment gives the same token as the end of the input, so either one inside an
// unfinished section makes Import() report a file cut short.
int LineamIO::NextTokenInside()
{
    const int token = NextToken();
    if (token == kTokenEnd)
        scanner->input.NoteCutShort();
    return token;
}

void LineamIO::SkipProlog(int closingToken)
{
    // The words are still shown to the foreign words, but marked as standing in a prolog until
    // this goes out of scope.
    const ScopedValue<bool> onlyDefines(isInProlog, true);
    SkipTo({closingToken});
}

void LineamIO::SkipTo(std::initializer_list<int> closingTokens)
{
    // The closing word is taken too, so the caller goes on behind it.
    for (int token = NextTokenInside(); token != kTokenEnd; token = NextTokenInside())
        if (std::ranges::find(closingTokens, token) != closingTokens.end())
            return;
}

// It may end with an "EOF" of its own, which is not this file's.
void LineamIO::SkipPlacedFile()
{
    // Only the input itself running dry ends this early, not the end token. The scanner is asked
    // directly so that the words of the placed file don't count as foreign words of this one.
    while (scanner->input.Peek() != kEndOfInput)
        if (const int token = scanner->NextToken(); token == kLMEndPlace || token == kLMEndDocument)
            return;
    scanner->input.NoteCutShort();
}

void LineamIO::ReadNumbersUpTo(int closingToken)
{
    // Everything between the numbers is passed over, brackets included.
    for (int token = NextTokenInside(); token != closingToken && token != kTokenEnd; token = NextTokenInside())
        if (IsNumber(token))
            operands.Push(scanner->TokenToFloat());
}

// --- The end

void LineamIO::JudgeForeignWords()
{
    // Art made of misread foreign words is thrown away, and the status is replaced, not added to,
    // so earlier flags vanish with it. In the milder case the art stays and one flag is added.
    if (foreignWords.ReplaceTheFormat(!result->IsEmpty())) {
        result->DeleteAll();
        scanner->status = kReadForeign;
    } else if (foreignWords.HaveDrawn())
        scanner->status |= kReadPartlyForeign;
}

void LineamIO::MergeCustomColors()
{
    CCDict* const dictionary = table->dictionary;
    if (!dictionary || readColors.entries.IsEmpty())
        return;
    // Inside a scratch level a lack of memory is raised as a failure. Elsewhere room for all
    // colours is reserved first, and without it none is merged.
    const bool raisesFailures = GetScratchLevel() != 0;
    if (!raisesFailures && !NoteMemory(!dictionary->entries.Reserve(readColors.entries.Count())))
        return;
    while (ColorValue* color = readColors.entries.PopFront())
        dictionary->Add(color, true);
    const ScratchSuspension lasting;
    userInterface->RefreshCustomColors();
}

bool LineamIO::NoteMemory(bool wasEnough)
{
    if (!wasEnough)
        scanner->status |= kReadOutOfMemory;
    return wasEnough;
}
