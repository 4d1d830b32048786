#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/net/ExpectedAnswer.h"
#include "services/core/auth/OrvoLegalDocumentUtilities.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/options/OptionsData.h"
#include "ui/options/SettingsController.h"
#include "ui/windows/UIPopupWindow.h"

class OptionsWin;

// Opens the options and does what the player picks there. Belongs to a screen, and ends with its scene.
class OptionsController {
public:
    using Option = OptionsData::Option;

    // Tells whether the backend has taken the resignation.
    Event<bool> OnArenaResign;
    Event<> OnUserConcedeMatch;

    void ShowWindow(std::vector<Option> options);
    void ToggleWindow(std::vector<Option> options = {});
    bool IsOptionsWinVisible() const;
    bool IsSettingsWinVisible() const { return _settingsController.IsSettingsWinVisible(); }
    bool IsGlossaryWinVisible() const;
    void HideGlossaryWin();

    // Does what the player has picked in the options.
    void HandleOnOption(Option option);
    // Closes the options.
    void HandleOnClose();
    // The same, unless the settings lie over them.
    void HandleOnRequestClose();

    void ShowLegalWin(LegalTextType legalTextType);
    // Asks whether the player wants to give up the run in that arena, "solo" or "versus".
    void HandleOnArenaResignPressed(const std::string& arenaType);
    // Have the backend erase what it keeps about the player, or keep it again, and show whether that worked.
    void EraseGDPRData();
    void EnableGDPRData();
    // Copies the collection to the clipboard, and tells the player whether that worked.
    static void ExportCollection();

    // "en_US" is spoken in "US".
    static std::string GenerateCountryCodeBasedOnCurrentLanguageSetting();

private:
    void ShowSettings();
    void Exit();
    // Closes the options for a question. They come back when the player declines.
    void AskInPlaceOfOptions(UIPopupWindow::Message question);
    void ResignFromArena(const std::string& arenaType);
    void ConfirmConcede();
    void ConfirmRetry();
    void ConfirmErasure();
    void ConfirmLogout();

    Ref<OptionsWin> _optionsWin;
    bool _isActive = false;
    bool _isInitializing = false;
    SettingsController _settingsController;
    // The screen may be gone before the backend answers.
    ExpectedAnswer _resignation;
    std::optional<LoadingScreenRequest> _resigning;
};
