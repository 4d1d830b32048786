#include "services/core/dialogs/DefaultLoginHandler.h"

#include <utility>

#include "base/ClassWide.h"
#include "services/core/dialogs/DialogBox.h"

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
    if (!IsActive())
        return;
    DialogBox box({300, 160});
    box.Text("DEFAULT LOGIN HANDLER");
    box.Text(dialog->Title);
    box.Text(dialog->Description);
    box.Field("Username: ", credentials->username);
    box.Field("Password: ", credentials->password, true);
    bool isClicked = box.Button("Okay");
    if (isClicked)
        std::exchange(dialog->Entered, nullptr)(*credentials);
}
