/*
 * Turns the document of a window into text and finds the first line in which two such texts really
 * differ. The constructor writes the scene or, if the window has none, the artwork, and evens out
 * line ends and brackets. Difference then goes line by line and, where lines are not identical,
 * word by word with some slack for rounding.
 */
#include "Tests/App/Commands/WrittenDocument.h"

#include "App/Art/Artwork.h"
#include "App/Commands/CommandWindow.h"
#include "App/Geometry/View/Camera.h"
#include "App/IO/Native/NativeDocument.h"
#include "App/IO/Native/OStrm3D.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/System/Failure.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <sstream>

namespace {

std::string WriteScene(const Scene3D& scene)
{
    // Compacting changes the scene that it works on, so it is done to a copy.
    const std::unique_ptr<Scene3D> copy(scene.Clone());
    copy->CompactAttributes(nullptr, true);
    auto owned = std::make_unique<std::ostringstream>();
    // The stream takes over the text buffer, so this reference is good only as long as stream
    // lives.
    const std::ostringstream& text = *owned;
    OStrm3D stream(std::move(owned), kVersionZV3F);
    Camera camera;
    IntRect page;
    WriteNativeDocument(stream, {*copy, camera, *copy->attributeTable, *scene.lights, page, page});
    return text.str();
}

std::string WriteArt(const ArtList& art, PaintAttributeTable& attributes)
{
    std::ostringstream text;
    PsOutput output;
    output.SetMode(kWriteLM6);
    const PsOutput::Attachment attachment(output, text);
    art.WriteLM(output, &attributes);
    return text.str();
}

// Flags, counts and indexes are whole numbers, and have no slack.
bool IsSameWord(const std::string& a, const std::string& b)
{
    char *endOfA, *endOfB;
    const double x = std::strtod(a.c_str(), &endOfA), y = std::strtod(b.c_str(), &endOfB);
    // A pair has slack if both are numbers and at least one has a fraction: 100.5 and 100.6 are
    // the same, as 0.12 is allowed there, while 3 and 4 are not. Equal values also pass when
    // written differently, as 3 and 3.0.
    const bool areMeasures = !*endOfA && !*endOfB && (x != std::floor(x) || y != std::floor(y) || x == y);
    return a == b || (areMeasures && std::fabs(x - y) <= 0.02 + 0.001 * std::fabs(x));
}

bool IsSameLine(const std::string& a, const std::string& b)
{
    using Words = std::istream_iterator<std::string>;
    if (a == b)
        return true;
    std::istringstream wordsOfA(a), wordsOfB(b);
    // With both ends given, lines with different numbers of words are unequal. The width of the
    // space between words does not count.
    return std::equal(Words(wordsOfA), Words(), Words(wordsOfB), Words(), IsSameWord);
}

} // namespace

WrittenDocument::WrittenDocument(CommandWindow& window, PaintAttributeTable& attributes)
{
    const auto write = [&] {
        const Scene3D* const scene = window.GetEditedScene();
        text = scene ? WriteScene(*scene) : WriteArt(window.GetEditedArtwork()->children, attributes);
    };
    EXPECT_EQ(FailureTrap::Run(write), kFailNone);
    std::ranges::replace(text, '\r', '\n');
    // A bracket that touches a number would keep it from being read as one.
    std::ranges::replace_if(
        text, [](char c) { return c == '[' || c == ']'; }, ' '); // around matrices
}

std::string WrittenDocument::Difference(const WrittenDocument& other) const
{
    if (text == other.text)
        return "";
    std::istringstream mine(text), theirs(other.text);
    for (int number = 1; mine || theirs; number++) {
        // New in each round, so a text that has ended gives empty lines against the rest of the
        // longer one.
        std::string a, b;
        std::getline(mine, a);
        std::getline(theirs, b);
        if (!IsSameLine(a, b))
            return "line " + std::to_string(number) + ": " + a + " against " + b;
    }
    return "";
}
