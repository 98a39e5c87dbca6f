#include "App/Geometry/BaseObject.h"
#include "App/Geometry/TagList.h"
#include "App/System/AllocationFault.h"

#include <gtest/gtest.h>

namespace {

class AnyObject : public BaseObject {
public:
    explicit AnyObject(int type) : type(type) {}

    int GetType() const override { return type; }
    void Changed(int) override {}
    int ChildSelectionChanged(int, BaseObject*) override { return 0; }
    void Select(int, int) override {}
    bool IsSelected() const override { return false; }
    bool IsFullySelected() const override { return false; }

private:
    int type;
};

} // namespace

TEST(BaseObject, BelongsToTheFamilyOfItsType)
{
    const struct {
        int type, category;
    } cases[] = {
        {101, 100}, {106, 100}, {107, 0},   {201, 200}, {202, 200}, {203, 0}, {301, 300}, {304, 300}, {305, 0},
        {402, 400}, {405, 400}, {501, 500}, {502, 500}, {503, 0},   {0, 0},   {100, 0},   {300, 0},   {-101, 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(AnyObject(c.type).GetTypeCategory(), c.category) << c.type;
}

TEST(BaseObject, KeepsACopyOfItsName)
{
    AnyObject object(kTypeArtPath);
    char name[] = "Wheel";
    object.SetName(name);
    name[0] = 'w';
    EXPECT_STREQ(object.GetName(), "Wheel");
    {
        AllocationFault fault(0);
        object.SetName("Axle");
        EXPECT_STREQ(object.GetName(), "Wheel");
    }
    object.SetName("");
    EXPECT_EQ(object.GetName(), nullptr);
    object.SetName("Axle");
    object.SetName(nullptr);
    EXPECT_EQ(object.GetName(), nullptr);
}

TEST(TagList, HoldsOneValueForEachKey)
{
    TagList tags;
    tags.ClearTagValues();
    tags.SetTagValue(7, "HBWS");
    tags.SetTagValue(1, "hbws");
    tags.SetTagValue(9, "HBWS");
    tags.SetTagValue(3, "five5");
    EXPECT_EQ(tags.GetTagValue("HBWS"), 9u);
    EXPECT_EQ(tags.GetTagValue("hbws"), 1u);
    EXPECT_EQ(tags.GetTagValue("five5"), 3u);
    EXPECT_EQ(tags.GetTagValue("HBW"), 0u);
    EXPECT_EQ(tags.GetTagValue(nullptr), 0u);

    tags.SetTagValue(0, "hbws"); // from the middle
    EXPECT_EQ(tags.GetTagValue("hbws"), 0u);
    EXPECT_EQ(tags.GetTagValue("five5"), 3u);
    tags.SetTagValue(0, "HBWS");
    tags.SetTagValue(0, "five5");
    EXPECT_TRUE(tags.IsEmpty());
}

TEST(TagList, RefusesWhatItCannotKeep)
{
    TagList tags;
    tags.SetTagValue(1, "longer");
    tags.SetTagValue(1, nullptr);
    tags.SetTagValue(0, "none");
    EXPECT_TRUE(tags.IsEmpty());
    EXPECT_EQ(tags.GetTagValue("longer"), 0u);

    AllocationFault fault(0);
    tags.SetTagValue(1, "HBWS");
    EXPECT_TRUE(tags.IsEmpty());
}
