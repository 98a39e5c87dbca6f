/*
 * Checks searching, visiting and selecting on small trees built by hand, where the right answer
 * can be read off the construction. Each test holds only the outermost group in a smart pointer,
 * and the parts belong to the groups that they were put into. Shapes.h supplies the squares and
 * groups, and Describe writes the selection as text.
 */
#include "Tests/App/Art/Shapes.h"

#include <gtest/gtest.h>

#include <memory>
#include <vector>

namespace {

// A group that passes for a text.
class TextLikeGroup : public ArtGroup {
public:
    // Only the answer about the type differs from a plain group, and that is enough for IsInText.
    int GetType() const override { return kTypeArtText; }
};

TEST(Art, FindsObjectsByNameParentsFirst)
{
    ArtPath* const first = NewSquare(0, 0);
    ArtPath* const second = NewSquare(20, 0);
    ArtGroup* const inner = NewGroup({first});
    const std::unique_ptr<ArtGroup> outer(NewGroup({inner, second, NewSquare(40, 0)}));
    first->SetName("wheel");
    second->SetName("wheel");

    // The first square lies deeper than the second but comes earlier, so the search must go down
    // into a group before it goes on to the group's siblings.
    EXPECT_EQ(outer->FindByName("wheel"), first);
    inner->SetName("wheel");
    EXPECT_EQ(outer->FindByName("wheel"), inner);
    EXPECT_EQ(outer->FindByName("whee"), nullptr);
    EXPECT_EQ(outer->FindByName(""), nullptr) << "art without a name is not found by an empty one";
}

TEST(Art, KnowsWhetherItBelongsToAText)
{
    ArtPath* const glyph = NewSquare(0, 0);
    ArtPath* const drawn = NewSquare(20, 0);
    TextLikeGroup* const text = new TextLikeGroup;
    text->AppendChild(NewGroup({glyph}));
    const std::unique_ptr<ArtGroup> page(NewGroup({text, NewGroup({drawn})}));

    EXPECT_TRUE(glyph->IsInText());
    EXPECT_TRUE(text->IsInText());
    EXPECT_FALSE(drawn->IsInText());
    EXPECT_FALSE(page->IsInText());
}

TEST(Art, VisitsObjectsOfATypeParentsFirst)
{
    const std::unique_ptr<ArtGroup> outer(
        NewGroup({NewSquare(0, 0), NewGroup({NewSquare(20, 0), NewSquare(30, 0)}), NewSquare(40, 0)}));
    const struct {
        const char* what;
        int type;
        int answer;
        // In the order of the visits; 102 is a group and 104 a path. Type 0 takes in everything,
        // the outer group first.
        std::vector<int> visited;
    } cases[] = {
        {"everything", 0, 0, {102, 104, 102, 104, 104, 104}},
        {"paths", kTypeArtPath, 0, {104, 104, 104, 104}},
        {"groups", kTypeArtGroup, 0, {102, 102}},
        {"an answer spares the parts", kTypeArtGroup, 7, {102}},
        {"nothing", kTypeArtCompound, 7, {}},
    };
    for (const auto& c : cases) {
        std::vector<int> visited;
        const ArtVisitor visitor = [&](Art& art) {
            visited.push_back(art.GetType());
            return c.answer;
        };
        // Where no object has the type the visitor is not called, so the result is 0 whatever it
        // would have answered.
        EXPECT_EQ(outer->ForEachOfType(visitor, c.type), c.visited.empty() ? 0 : c.answer) << c.what;
        EXPECT_EQ(visited, c.visited) << c.what;
    }
}

TEST(Art, TogglingTellsTheContainersAbove)
{
    ArtPath* const path = NewSquare(0, 0);
    ArtGroup* const inner = NewGroup({path, NewSquare(20, 0)});
    const std::unique_ptr<ArtGroup> outer(NewGroup({inner}));

    path->ToggleSelection();
    // One of two squares is selected, so the inner group is partly selected, and through it the
    // outer one.
    EXPECT_EQ(Describe(*outer), "((0,0* 20,0)+)+");
    path->ToggleSelection();
    EXPECT_EQ(Describe(*outer), "((0,0 20,0))");
}

} // namespace
