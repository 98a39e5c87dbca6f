#pragma once

#include "App/Framework/Controls/NumericEditControl.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "Tests/App/Framework/Dialogs/SampleItems.h"
#include "Tests/App/Framework/FrameworkFixture.h"

// What outlives a modal dialog.
struct SampleRecord {
    std::vector<int> hits;
    int deletions = 0;
    int helpRequests = 0;
    bool canBeCreated = true;
};

// One control of every kind: the fields hold a length of two decimals, a whole number and a text. OK ends it.
class SampleDialog : public Dialog {
public:
    SampleDialog(SampleTemplate id, SampleRecord& record);
    ~SampleDialog() override { ++record.deletions; }

    uint16_t GetResourceId() const override { return id; }
    int PaletteIndex() const override;
    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool Help() override { return ++record.helpRequests; }

    NumericEditControl& Field(int item) const { return ItemAs<NumericEditControl>(item); }
    PixelPoint Middle(int item) const { return MiddleOf(GetItem(item)->window); }

private:
    SampleTemplate id;
    SampleRecord& record;
};

// The application has the sample templates among its resources.
class SampleFixture : public FrameworkFixture {
protected:
    SampleFixture();
    ~SampleFixture() override;

    SampleDialog& OpenPalette();
    std::vector<int> TakeHits() { return std::exchange(record.hits, {}); }

    SampleRecord record;
};
