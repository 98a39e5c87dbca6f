/*
 * Checks a typed object name against those in the scene before a dialog takes it over.
 */
#include "App/Dialog/Solids/NameField.h"

#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Scene/Objects/Scene3D.h"
#include "Resources/StringIds.h"

bool AcceptNameField(Dialog& dialog, int item, Scene3D& scene, const Object3D* named, std::string& name)
{
    if (!dialog.IsFocusedField(item))
        return true;
    DialogItem& field = *dialog.GetItem(item);
    const std::string text = field.GetText();
    // Text equal to the present name skips the lookup, so a name left as it was passes even when
    // another object bears it too.
    const Object3D* const bearer = text == name ? nullptr : scene.FindByName(text.c_str());
    if (!text.empty() && (!bearer || bearer == named)) {
        name = text;
        return true;
    }
    if (text == name) // an object from a file may have none
        return true;
    field.SetText(name);
    ErrorAlert(text.empty() ? kErrorObjectNameEmpty : kErrorObjectNameTaken);
    dialog.FocusItem(item, true);
    return false;
}
