/*
 * Brings the services' questions with two answers to the player. While the first sign-on window
 * exists it asks them, otherwise a notice with two buttons does. Both ways end in the same
 * callback, with the choice and a language code.
 */
#include "app/prompts/UserChoiceHandler.h"

#include "app/prompts/AccountLinkingConflictWin.h"
#include "app/prompts/FirstTimeSignOnChoiceWin.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(UserChoiceHandler, _firstTimeSignOnWin);

void UserChoiceHandler::AddTo(ServiceHandlers& handlers) {
    // Holds a bare `this`, so the handler must live as long as the services may ask.
    handlers.UserChoice = [this](const auto&... question) { OnUserChoice(question...); };
    handlers.ProfileChoice = &AccountLinkingConflictWin::ProfileChoiceHandler;
}

void UserChoiceHandler::OnUserChoice(const std::string& titleKey, const std::string& descriptionKey,
                                     const std::string& firstOptionKey, const std::string& secondOptionKey,
                                     std::function<void(UserChoice, const std::string&)> selectionCallback) {
    // The window has no place for the title, which is dropped here.
    if (_firstTimeSignOnWin)
        return _firstTimeSignOnWin->Ask(descriptionKey, firstOptionKey, secondOptionKey, selectionCallback);
    // Makes the callback for each button. The language is read now, when the question is put,
    // while the window reads it at the answer.
    auto select = [=, language = LocalizationManager::CurrentLanguageCode()](UserChoice choice) {
        return [=] { selectionCallback(choice, language); };
    };
    Notices::Ask({.TitleText = Localized(titleKey),
                  .TopBodyText = Localized(descriptionKey),
                  .ImageType = UIPopupWindow::GenericImageType::NoImage,
                  .ConfirmBtnText = Localized(firstOptionKey),
                  .CancelBtnText = Localized(secondOptionKey),
                  .ConfirmCallback = select(UserChoice::Option_1),
                  .CancelCallback = select(UserChoice::Option_2)});
}

void UserChoiceHandler::DestroyFirstTimeSignOnWin() {
    // The component sits on the window's object, so destroying that object removes both. Later
    // questions go to the notice.
    if (_firstTimeSignOnWin)
        SceneObject::Destroy(&_firstTimeSignOnWin->Object());
}
