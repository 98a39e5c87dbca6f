/*
 * Checks a single paint attribute: what counts as equal, how its numbers are limited, and how
 * names and dashes come through assignment and cloning. The equality test changes one of two
 * attributes and asks for equal hashes wherever they are to be equal. The clone test repeats with
 * one more allocation allowed each time until none fails.
 */
#include "App/Art/Paint/PaintAttribute.h"

#include "App/System/AllocationFault.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

TEST(PaintAttribute, EqualsWhatLooksTheSameAndHasTheName)
{
    const float dashes[] = {3, 1, 7, 7};
    const float otherDashes[] = {3, 2};
    const struct {
        const char* what;
        void (*change)(PaintAttribute&);
        bool equal;
    } cases[] = {
        {"nothing", [](PaintAttribute&) {}, true},
        {"marks", [](PaintAttribute& a) { a.marks = kAttributeInUse; }, true},
        {"negative zero", [](PaintAttribute& a) { a.ka = -0.0f; }, true},
        {"a colour", [](PaintAttribute& a) { a.shadeColor.c = 0.5f; }, false},
        {"a width", [](PaintAttribute& a) { a.lineWidth = 2; }, false},
        {"the blends", [](PaintAttribute& a) { a.SetBlends(3); }, false},
        {"a name", [](PaintAttribute& a) { a.SetName("oak"); }, false},
        {"no name", [](PaintAttribute& a) { a.SetName(""); }, true},
    };
    for (const auto& c : cases) {
        PaintAttribute a, b;
        // Both start from plain zero, which equals -0.0f although the bits differ; a hash over the
        // raw bytes would tell them apart.
        a.ka = b.ka = 0;
        c.change(b);
        EXPECT_EQ(a.Equals(b), c.equal) << c.what;
        // Only equal attributes must agree in their hash; different ones may clash.
        EXPECT_TRUE(!c.equal || a.Hash() == b.Hash()) << c.what;
    }

    PaintAttribute a, b;
    a.SetDash(0, dashes, 4);
    a.SetDash(0, dashes, 2); // the others stay behind
    b.SetDash(0, dashes, 2);
    EXPECT_TRUE(a.Equals(b)) << "dashes out of use";
    b.SetDash(0, otherDashes, 2);
    EXPECT_FALSE(a.Equals(b)) << "a gap";
}

TEST(PaintAttribute, KeepsItsNumbersInTheirRanges)
{
    // There are only eight lengths, so a count of 2'000'000'000 must be limited to 6 before they
    // are read.
    const float lengths[] = {1, 2, 3, 4, 5, 6, 7, 8};
    // Dashes end up within 0 to 6 and the shader within 0 to 3, while blends stop at 256 but keep
    // a negative number such as -5.
    const struct {
        int32_t given, dashes, shader, blends;
    } cases[] = {
        {-5, 0, 0, -5}, {2, 2, 2, 2}, {6, 6, 3, 6}, {8, 6, 3, 8}, {2'000'000'000, 6, 3, 256},
    };
    for (const auto& c : cases) {
        PaintAttribute attribute;
        attribute.SetDash(1, lengths, c.given);
        attribute.SetShader(c.given);
        attribute.SetBlends(c.given);
        EXPECT_EQ(attribute.DashCount(), c.dashes) << c.given;
        EXPECT_EQ(attribute.GetShader(), c.shader) << c.given;
        EXPECT_EQ(attribute.GetBlends(), c.blends) << c.given;
    }
}

TEST(PaintAttribute, AssignedToItselfStaysWhatItIs)
{
    PaintAttribute attribute;
    attribute.SetName("oak");
    attribute.fillColor.SetName("bark");
    const PaintAttribute& same = attribute;
    // The assignment must not free the names before it has copied them.
    attribute = same;
    EXPECT_STREQ(attribute.GetName(), "oak");
    EXPECT_STREQ(attribute.fillColor.GetName(), "bark");
    // The new name points into the old one, so it must be copied before the old one is released.
    attribute.SetName(attribute.GetName() + 1);
    EXPECT_STREQ(attribute.GetName(), "ak");
}

TEST(PaintAttribute, IsNotClonedInPart)
{
    const float lengths[] = {3, 1};
    PaintAttribute attribute;
    attribute.SetName("a long name that no pool of names would hold");
    attribute.SetDash(2, lengths, 2);
    attribute.marks = kAttributeInUse;
    attribute.rgbFactor = 0.5f;
    attribute.fillColor.SetName("bark");
    for (int successes = 0;; ++successes) {
        AllocationFault fault(successes);
        const std::unique_ptr<PaintAttribute> copy(attribute.Clone());
        ASSERT_EQ(copy == nullptr, fault.Struck());
        if (copy) {
            EXPECT_TRUE(copy->Equals(attribute));
            // Equals ignores the marks, so they are compared by themselves.
            EXPECT_EQ(copy->marks, attribute.marks);
            break;
        }
    }
    // The attribute itself is a local variable that the pool does not count, so an element left
    // over would come from a clone.
    EXPECT_EQ(PaintAttribute::Pool().ElementsInUse(), 0u);
}

} // namespace
