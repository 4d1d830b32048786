#include "services/core/dialogs/DefaultLoginHandler.h"

#include <utility>

#include "base/ClassWide.h"
#include "services/core/dialogs/DialogGui.h"

DESCRIBE(DefaultLoginHandler) {}

namespace {

struct Dialog {
    std::string Title;
    std::string Description;
    // None: no dialog.
    DefaultLoginHandler::Entered Entered;
};
ClassWide<Dialog> dialog;
// Stay filled in from one prompt to the next.
ClassWide<UsernameAndPassword> credentials;

}  // namespace

void DefaultLoginHandler::LoginHandler(const std::string& titleText, const std::string& descriptionText,
                                       Entered callback) {
    *dialog = {titleText, descriptionText, std::move(callback)};
}

bool DefaultLoginHandler::IsActive() {
    return dialog->Entered != nullptr;
}

void DefaultLoginHandler::GuiPass() {
    DialogGui* gui = DialogGui::Current;
    if (!gui || !IsActive())
        return;
    gui->BeginBox({300, 160});
    gui->Text("DEFAULT LOGIN HANDLER");
    gui->Text(dialog->Title);
    gui->Text(dialog->Description);
    gui->Field("Username: ", credentials->username);
    gui->Field("Password: ", credentials->password, true);
    bool isClicked = gui->Button("Okay");
    gui->EndBox();
    if (isClicked)
        std::exchange(dialog->Entered, nullptr)(*credentials);
}
