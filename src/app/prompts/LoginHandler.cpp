/*
 * Passes the request for credentials to the assigned login window. Without one, a notice appears
 * instead, and confirming it answers with empty credentials.
 */
#include "app/prompts/LoginHandler.h"

#include "app/prompts/LoginWin.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(LoginHandler, _loginWin);

void LoginHandler::OnLogin(const std::string& titleText, const std::string& descriptionText,
                           std::function<void(const UsernameAndPassword&)> callback) {
    // The window gets neither the title nor the description, which only the notice shows.
    if (_loginWin)
        return _loginWin->Ask(std::move(callback));
    Notices::Insist({.TitleText = titleText,
                     .TopBodyText = descriptionText,
                     .BodyText = "Can't login without login window assigned.",
                     .ImageType = UIPopupWindow::GenericImageType::NoImage,
                     .ConfirmCallback = [callback] { callback({}); }});
}
