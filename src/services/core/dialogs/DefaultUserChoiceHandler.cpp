/*
 * Asks the player to pick one of two buttons and hands the choice and the language to a callback.
 * The legal and the profile question are both turned into a plain choice by UserChoiceHandler, so
 * all three share one choiceDialog, and a new question takes the place of the one shown. GuiPass
 * draws it while Selected is set.
 */
#include "services/core/dialogs/DefaultUserChoiceHandler.h"

#include <utility>

#include "base/ClassWide.h"
#include "services/core/dialogs/DialogBox.h"

DESCRIBE(DefaultUserChoiceHandler) {}

namespace {

struct ChoiceDialog {
    std::string Title;
    std::string Description;
    std::string FirstButton;
    std::string SecondButton;
    // None while no dialog is shown.
    DefaultUserChoiceHandler::Selected Selected;
};
ClassWide<ChoiceDialog> choiceDialog;
// The player's choice of a language, kept from one question to the next.
ClassWide<std::string> language{"en"};

}  // namespace

void DefaultUserChoiceHandler::UserChoiceHandler(const std::string& titleText, const std::string& descriptionText,
                                                 const std::string& firstOptionText,
                                                 const std::string& secondOptionText, Selected selectionCallback) {
    *choiceDialog = {titleText, descriptionText, firstOptionText, secondOptionText, std::move(selectionCallback)};
}

// The name and address of the document take the places of title and description. Accept is the
// first button, so only Option_1 becomes true; the language is dropped.
void DefaultUserChoiceHandler::LegalChoiceHandler(const std::string& docName, const std::string& docUrl,
                                                  std::function<void(bool)> selectionCallback) {
    UserChoiceHandler(docName, docUrl, "Accept", "Decline",
                      [selectionCallback = std::move(selectionCallback)](UserChoice choice, const std::string&) {
                          selectionCallback(choice == UserChoice::Option_1);
                      });
}

// The nicknames label the buttons: Option_1 stands for profile1, Option_2 for profile2. The
// callback gets the choice and not the profile, so the caller has to keep the same order.
void DefaultUserChoiceHandler::ProfileChoiceHandler(const std::string& titleText, const std::string& descriptionText,
                                                    const ProfileForOuidResponse& profile1,
                                                    const ProfileForOuidResponse& profile2,
                                                    std::function<void(UserChoice)> selectionCallback) {
    UserChoiceHandler(titleText, descriptionText, profile1.profile.nickname, profile2.profile.nickname,
                      [selectionCallback = std::move(selectionCallback)](UserChoice choice, const std::string&) {
                          selectionCallback(choice);
                      });
}

bool DefaultUserChoiceHandler::IsActive() {
    return choiceDialog->Selected != nullptr;
}

void DefaultUserChoiceHandler::GuiPass() {
    if (!IsActive())
        return;
    DialogBox box({300, 160});
    box.Text("DEFAULT CHOICE HANDLER");
    box.Text(choiceDialog->Title);
    box.Text(choiceDialog->Description);
    box.Field("Language", *language);
    // A negative number means that neither button was clicked; 0 is the first button.
    int clicked = box.Buttons(choiceDialog->FirstButton, choiceDialog->SecondButton);
    // Selected is emptied before it is called, which closes this dialog and lets the callback ask
    // the next question at once.
    if (clicked >= 0)
        std::exchange(choiceDialog->Selected, nullptr)(clicked == 0 ? UserChoice::Option_1 : UserChoice::Option_2,
                                                       *language);
}
