#include "app/prompts/UserChoiceHandler.h"

#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(UserChoiceHandler) {}

static std::string Text(const std::string& key) {
    return LocalizationManager::GetText(key);
}

void UserChoiceHandler::OnUserChoice(const std::string& titleKey, const std::string& descriptionKey,
                                     const std::string& firstOptionKey, const std::string& secondOptionKey,
                                     std::function<void(UserChoice, const std::string&)> selectionCallback) {
    auto select = [=, language = LocalizationManager::CurrentLanguageCode()](UserChoice choice) {
        return [=] { selectionCallback(choice, language); };
    };
    WinManager::Instance()->Popup()->Show({.TitleText = Text(titleKey),
                                           .TopBodyText = Text(descriptionKey),
                                           .ImageType = UIPopupWindow::GenericImageType::NoImage,
                                           .ConfirmBtnText = Text(firstOptionKey),
                                           .CancelBtnText = Text(secondOptionKey),
                                           .ConfirmCallback = select(UserChoice::Option_1),
                                           .CancelCallback = select(UserChoice::Option_2)});
}
