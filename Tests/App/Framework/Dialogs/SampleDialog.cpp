/*
 * Supplies the dialog that the control and dialog tests work on, and the fixture that makes it
 * possible. The fixture swaps in the sample resources first, then registers the window classes
 * that the templates need and loads the thumb pictures from the new module. The dialog itself only
 * fills its fields and records what happens to it.
 */
#include "Tests/App/Framework/Dialogs/SampleDialog.h"

#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Controls/BitmapTable.h"
#include "App/Framework/Controls/GrowBoxControl.h"
#include "App/Framework/Controls/Slider.h"
#include "Resources/ResourceIds.h"

SampleDialog::SampleDialog(SampleTemplate id, SampleRecord& record)
    : Dialog(application, id == kSamplePalette),
      id(id),
      record(record)
{
    modal = !IsFloating();
    defaultItem = kSampleOk;
}

int SampleDialog::PaletteIndex() const
{
    return IsFloating() ? kMovePalette : Dialog::PaletteIndex();
}

bool SampleDialog::OnCreate()
{
    Field(kSampleLength).flags |= kFieldHasUnit;
    Field(kSampleLength).SetPrecision(2);
    Field(kSampleLength).SetPointValue(72);
    Field(kSampleCount).flags |= kFieldInteger;
    Field(kSampleCount).SetValue(3);
    // False makes the dialog refuse to open.
    return record.canBeCreated;
}

bool SampleDialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    record.hits.push_back(item);
    // Cancel returns false, so a modal dialog stays open after Esc.
    return item == kSampleOk && ValidateFocusedField();
}

SampleFixture::SampleFixture()
{
    // The new module is in place before the old one is freed.
    FreeLibrary(std::exchange(app.resourceModule, LoadLibraryA("SampleDialogs.dll")));
    RegisterSliderClass();
    RegisterGrowBoxClass();
    LoadBitmapTable(app.resourceModule, kDataBitmapTable);
}

SampleFixture::~SampleFixture()
{
    if (Window* palette = app.FindPalette(kMovePalette)) // while the record exists
        app.RemoveWindow(palette);
    UnregisterClassA(kSliderClass);
    UnregisterClassA(kGrowBoxClass);
}

SampleDialog& SampleFixture::OpenPalette()
{
    auto* palette = new SampleDialog(kSamplePalette, record);
    if (!RunDialog(palette))
        throw std::runtime_error("the sample palette does not open");
    palette->Show();
    Run();
    return *palette;
}
