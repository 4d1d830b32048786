/*
 * Asks for a name and password and hands them to the callback in Entered, which also marks the
 * dialog as open. LoginHandler sets the dialog, GuiPass draws it, and the fields edit the kept
 * credentials directly.
 */
#include "services/core/dialogs/DefaultLoginHandler.h"

#include <utility>

#include "base/ClassWide.h"
#include "services/core/dialogs/DialogBox.h"

DESCRIBE(DefaultLoginHandler) {}

namespace {

struct LoginDialog {
    std::string Title;
    std::string Description;
    // None while no dialog is shown.
    DefaultLoginHandler::Entered Entered;
};
ClassWide<LoginDialog> loginDialog;
// Kept, so that the fields are filled in when the player is asked again.
ClassWide<UsernameAndPassword> credentials;

}  // namespace

void DefaultLoginHandler::LoginHandler(const std::string& titleText, const std::string& descriptionText,
                                       Entered callback) {
    *loginDialog = {titleText, descriptionText, std::move(callback)};
}

bool DefaultLoginHandler::IsActive() {
    return loginDialog->Entered != nullptr;
}

void DefaultLoginHandler::GuiPass() {
    if (!IsActive())
        return;
    DialogBox box({300, 160});
    box.Text("DEFAULT LOGIN HANDLER");
    box.Text(loginDialog->Title);
    box.Text(loginDialog->Description);
    box.Field("Username: ", credentials->username);
    box.Field("Password: ", credentials->password, true);
    bool isClicked = box.Button("Okay");
    // Entered is emptied before the callback runs, so the callback can open the login again. The
    // exchanged function lives until the call is over, even if a new one is set meanwhile.
    if (isClicked)
        std::exchange(loginDialog->Entered, nullptr)(*credentials);
}
