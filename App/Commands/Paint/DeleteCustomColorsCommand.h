#pragma once

#include "App/Art/Paint/CCDict.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Commands/NamedCommand.h"
#include "App/Commands/Paint/NameList.h"
#include "App/Commands/Workspace.h"

#include <memory>
#include <optional>

// By names, inks and order.
bool HaveSameColors(const CCDict& dictionary, const CCDict& other);

// Has the paint attributes follow a change of the custom colours, which its maker has made in the dictionary
// already. Undo takes back both. Colours that are gone become a light gray fill, no stroke and a black shade. It is
// refused when the dictionary has the same colours as before.
class DeleteCustomColorsCommand : public NamedCommand {
public:
    // `before` is a copy of the dictionary from before the change. The last two, and the document, may be null.
    DeleteCustomColorsCommand(DocumentWindow* document, PaintAttributeTable& table, std::unique_ptr<CCDict> before,
                              CCDict& dictionary, std::unique_ptr<CCDict> removed, std::unique_ptr<NameList> changed);

    int Do() override;
    int Undo() override;
    int Redo() override;

private:
    enum Outcome { kUnchanged, kChanged, kNoMemory };

    int KeepChangedColors();
    int UpdateAttributes();
    void UpdatePalette();
    Outcome UpdateColor(ColorValue& color, ColorSlot slot) const;
    void ExchangeAttributes();
    void Show() const;

    DocumentWindow* const document;
    PaintAttributeTable& table;
    CCDict& dictionary;
    const std::unique_ptr<CCDict> otherColors; // those that the dictionary has not got at present
    const std::unique_ptr<CCDict> removed;
    const std::unique_ptr<NameList> changed;
    OwningList<ColorValue> changedColors; // what the entries of that list point to, from Do on

    // The attributes that have followed, as the table has not got them at present.
    OwningList<PaintAttribute> otherAttributes;
    IntList indexes;
    std::optional<PaintAttribute> oldPaletteMaterial;
};
