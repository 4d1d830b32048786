/*
 * Runs the options window and acts on the option that the player picks. ShowWindow and
 * ToggleWindow open it, its events come back to HandleOnOption and the close handlers, and two
 * flags tell whether it is loading or open. Choices with consequences first ask in a popup, and
 * the confirm callback then calls the match, the arena or the profile. Answers from services can
 * arrive long after the window has closed, so those callbacks check what is still there before
 * they act.
 */
#include "ui/options/OptionsController.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "engine/device/Browser.h"
#include "services/core/ServicesManager.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/Arena.h"
#include "services/features/progress/Profile.h"
#include "ui/PlatformUtils.h"
#include "ui/WebPages.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/loading/LoadingForCallback.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/neighbours/AccountWindows.h"
#include "ui/neighbours/RunningMatch.h"
#include "ui/neighbours/Tutorial.h"
#include "ui/options/OptionsWin.h"
#include "ui/ranks/Ranks.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/WinManager.h"

namespace {

using ImageType = UIPopupWindow::GenericImageType;

constexpr const char* ShortPrivacyPath = "/data/static/mobile-combined-pp.txt";

// Escape leads one step back; the close button and the background lead out.
void Show(UIPopupWindow::Message message) {
    // Overwrites what the caller set: a message that the background can't dismiss isn't cancelled
    // by Escape either.
    message.EscapeCancels = message.ClickingBackgroundTriggersHide;
    WinManager::Instance()->Popup()->Show(message);
}

// None where the program does without it.
template <class T>
Ref<T> Service(Ref<T> ServicesManager::* service) {
    // Takes a pointer to a member, as in Service(&ServicesManager::Arena). The result is null both
    // without a manager and with an empty member, so callers need a single check.
    auto services = ServicesManager::Instance();
    return services ? (*services).*service : nullptr;
}

bool IsVersusArenaLegend() {
    auto profile = Service(&ServicesManager::Profile);
    // Either rank is enough: the current one or the one already seen. Without a profile the answer
    // is false.
    return profile && std::ranges::any_of(profile->ProfileDescription().ratings, [](const ProfileRating& rating) {
               return rating.ratingMode == RankLadders::RANKED_VS_ARENA &&
                      (rating.rankSeen == RankLadders::TopTier || rating.rank == RankLadders::TopTier);
           });
}

// Silent while the same is asked already, and when the client starts anew meanwhile.
Profile::OptionalAnswer Tell(void (*showResult)(bool ok)) {
    // Captures only a plain function pointer, so the answer may come when the controller no longer
    // exists.
    return [showResult](const auto& answer) {
        if (answer && WinManager::IsPopupWinAvailable())
            showResult(answer->resultCode == ResultCode::Ok);
    };
}

// The success action waits for the confirm button and is left out after a failure, where the
// button merely closes the message.
void TellResult(bool ok, const char* successKey, const char* failureKey, std::function<void()> onSuccess = {}) {
    Show({.TitleText = Localized(ok ? "common.dialog.ok" : "error.generic.title"),
          .BodyText = Localized(ok ? successKey : failureKey),
          .ConfirmBtnText = Localized("common.dialog.ok"),
          .ConfirmCallback = ok ? std::move(onSuccess) : nullptr});
}

// The client starts anew, because it still shows what has just been erased.
void ShowEraseDataResult(bool ok) {
    TellResult(ok, "options.privacy.erasure.success", "options.privacy.erasure.failure",
               &ServicesManager::RebootApplication);
}

void ShowEnableDataResult(bool ok) {
    TellResult(ok, "options.privacy.reenable.success", "options.privacy.reenable.failure");
}

}  // namespace

// --- The window ---

void OptionsController::ShowWindow(std::vector<Option> options) {
    // Stays set until the window is there or turns out to be missing. Meanwhile ToggleWindow
    // ignores presses, which would otherwise ask for the window a second time.
    _isInitializing = true;
    auto show = [this, options = std::move(options)](SceneObject& window) {
        _isActive = true;
        _isInitializing = false;
        AudioPlaybackManager::PlayGenericEvent("ui_button_settings");
        // The handlers are added only when the window is first taken over. Adding them at each
        // opening would carry out one press several times.
        if (!_optionsWin) {
            _optionsWin = window.GetComponent<OptionsWin>();
            _optionsWin->OnOption.Add([this](Option option) { HandleOnOption(option); });
            _optionsWin->OnClose.Add([this] { HandleOnClose(); });
            _optionsWin->OnRequestClose.Add([this] { HandleOnRequestClose(); });
        }
        // Outside the condition, because a window that is opened again may need other options than
        // last time.
        _optionsWin->SetOptions(options);
    };
    WinManager& windows = *WinManager::Instance();
    // Without this reset a window that failed to load would leave ToggleWindow without effect from
    // then on.
    windows.WhenMissing(windows.ShowWindow("OptionsWin", show, {.IsFront = true}), [this] { _isInitializing = false; });
}

// The options count only for opening; a call that closes the window ignores them.
void OptionsController::ToggleWindow(std::vector<Option> options) {
    if (_isInitializing)
        return;
    if (_isActive)
        HandleOnClose();
    else
        ShowWindow(std::move(options));
}

void OptionsController::HandleOnClose() {
    if (_optionsWin)
        AnimationUtils::PlayStandardOutAnimation(_optionsWin->Object());
    // Falls at once, while the closing animation may still run. IsOptionsWinVisible asks the
    // object instead, so the two can differ for a moment.
    _isActive = false;
}

void OptionsController::HandleOnRequestClose() {
    // While the settings window is visible the request is ignored, so that one press doesn't close
    // the options beneath it as well.
    if (_isActive && !IsSettingsWinVisible())
        HandleOnClose();
}

bool OptionsController::IsOptionsWinVisible() const {
    return _optionsWin && _optionsWin->Object().IsActive();
}

bool OptionsController::IsGlossaryWinVisible() const {
    return Tutorial::Get().IsGlossaryWinVisible();
}

void OptionsController::HideGlossaryWin() {
    Tutorial::Get().HideGlossaryWin();
}

std::string OptionsController::GenerateCountryCodeBasedOnCurrentLanguageSetting() {
    // Drops the language and the separator: a name in the form "de-DE" gives "DE". A name shorter
    // than three characters would throw.
    return std::string(ToString(LocalizationManager::CurrentLanguage())).substr(3);
}

// --- The options ---

void OptionsController::HandleOnOption(Option option) {
    switch (option) {
        case Option::ExportCollection:
            return ExportCollection();
        case Option::Settings:
            return ShowSettings();
        case Option::Forum:
            // In demo mode the press does nothing, so visitors don't leave the client for a
            // browser.
            if (!SettingsManager::Instance()->DemoMode())
                Browser::Open(WebPages::Get().Forum);
            return;
        case Option::Glossary:
            return Tutorial::Get().ShowGlossaryWindow();
        case Option::Exit:
            return Exit();
        case Option::Concede:
            return ConfirmConcede();
        case Option::Eula:
            return ShowLegalWin(LegalTextType::EULA);
        case Option::ToS:
            return ShowLegalWin(LegalTextType::TOS);
        case Option::Privacy:
            return ShowLegalWin(LegalTextType::PRIVACY);
        case Option::ShortPrivacy:
            // The address is put together here and shown directly. The other legal documents go
            // through ShowLegalWin, which has to ask for the address by country.
            return AccountWindows::Get().ShowLegalText(WebPages::Get().ShortPrivacy + ShortPrivacyPath, true);
        case Option::Conduct:
            return ShowLegalWin(LegalTextType::CONDUCT);
        case Option::Credits:
            WinManager::Instance()->ShowWindow("CreditsWin", {}, {.IsFront = true});
            return;
        case Option::SoloArenaResign:
            return HandleOnArenaResignPressed("solo");
        case Option::VersusArenaResign:
            return HandleOnArenaResignPressed("versus");
        case Option::Retry:
            return ConfirmRetry();
        case Option::Leave:
            // Stops the match without a question, unlike Concede and Retry.
            return RunningMatch::Get().StopMatch();
        case Option::GDPRErasure:
            return ConfirmErasure();
        case Option::Logout:
            return ConfirmLogout();
        // An option without a case of its own is ignored, and the window stays open.
        default:
            return;
    }
}

void OptionsController::ExportCollection() {
    auto collection = Service(&ServicesManager::Inventory);
    // A missing inventory is reported like a failed export, so the player gets a message in either
    // case.
    bool ok = collection && collection->ExportCollectionToClipboard();
    Notices::Insist(
        ok ? "deck.import.collection.confirmation.title" : "deck.import.title.error.export.failed",
        Localized(ok ? "deck.import.collection.confirmation.text" : "deck.import.text.error.failed.to.read.clipboard"));
}

void OptionsController::ShowSettings() {
    // The window is handed to the settings controller once it is there; this controller keeps no
    // reference to it.
    WinManager::Instance()->ShowWindow("SettingsWin",
                                       [this](SceneObject& window) { _settingsController.ShowSettingsWindow(window); },
                                       {.IsFront = true});
}

void OptionsController::Exit() {
    if (!SettingsManager::Instance()->DemoMode())
        SettingsManager::Instance()->ShowQuitConfirmationPopup();
    else if (auto profile = Service(&ServicesManager::Profile))
        // The next visitor begins anew.
        profile->DoE3Reset([](const HTTPUtils::BaseResult&) {});
    // The press came from the open window, so this closes it. It doesn't wait for the reset or for
    // the answer to the quit question.
    ToggleWindow();
}

// Closes the options and asks a question in their place; cancelling opens them again as they were.
// The options window must have been shown before, since its options are read here.
void OptionsController::AskInPlaceOfOptions(UIPopupWindow::Message question) {
    // Set for all such questions, whatever the caller gave. Through Show, the background flag also
    // lets Escape cancel and so leads back to the options.
    question.ShowCloseBtn = question.ClickingBackgroundTriggersHide = question.AwaitsStillHands = true;
    // The options are copied now, so the way back doesn't depend on what the window holds later.
    question.CancelCallback = [this, options = _optionsWin->GetOptions()] { ShowWindow(options); };
    ToggleWindow();
    Show(std::move(question));
}

void OptionsController::ConfirmConcede() {
    AskInPlaceOfOptions({.TitleText = Localized("concedeMatch.confirm.title"),
                         .BodyText = Localized("concedeMatch.confirm.message"),
                         .ImageType = ImageType::Concede,
                         .ConfirmBtnText = Localized("options.buttons.concede"),
                         .CancelBtnText = Localized("common.dialog.cancel"),
                         .ConfirmCallback = [this] {
                             // Listeners hear of the concession before the exit is requested,
                             // while the match has not yet been told to end.
                             OnUserConcedeMatch();
                             RunningMatch::Get().PlayerExitGameRequested();
                         }});
}

void OptionsController::ConfirmRetry() {
    const bool hasGamepad = PlatformUtils::IsGamepadAllowed();
    AskInPlaceOfOptions(
        {.TitleText = Localized("retryMatch.confirm.title"),
         .TopBodyText = Localized("retryMatch.confirm.message"),
         .ImageType = ImageType::NoImage,
         .ConfirmBtnText = Localized(hasGamepad ? "common.dialog.ok.gamepad" : "common.dialog.ok"),
         .CancelBtnText = Localized(hasGamepad ? "common.dialog.cancel.gamepad" : "common.dialog.cancel"),
         .ConfirmCallback = [] {
             // The exit request is the same as for conceding. This mark is what tells a retry
             // apart, so it has to be set first. The request data must exist by then.
             SettingsManager::Instance()->LastRetryMatchRequestData->IsRetryRequested = true;
             RunningMatch::Get().PlayerExitGameRequested();
         }});
}

void OptionsController::HandleOnArenaResignPressed(const std::string& arenaType) {
    // Without a handler nobody would learn the result, so the question isn't even asked.
    if (!Service(&ServicesManager::Arena) || !OnArenaResign.HasHandlers())
        return;
    // Only the versus arena has the special warning: "solo" gets the ordinary message whatever the
    // player's rank.
    bool isLegend = arenaType == "versus" && IsVersusArenaLegend();
    Show({.TitleText = Localized("adventure.resign.confirm.title"),
          .TopBodyText =
              Localized(isLegend ? "adventure.resign.confirm.legendmessage" : "adventure.resign.confirm.message"),
          .ImageType = ImageType::ResignFromArena,
          .ConfirmBtnText = Localized("common.dialog.yes"),
          .CancelBtnText = Localized("common.dialog.no"),
          .ShowCloseBtn = true,
          .ClickingBackgroundTriggersHide = true,
          .AwaitsStillHands = true,
          .AwaitsLonger = true,
          .ConfirmCallback = [this, arenaType] {
              // The options close before the request, so the loading screen doesn't come up over
              // an open window.
              HandleOnClose();
              ResignFromArena(arenaType);
          }});
}

// Sends one resignation at a time and reports its result through OnArenaResign. A further attempt
// while one is pending is answered with false and sends nothing.
void OptionsController::ResignFromArena(const std::string& arenaType) {
    auto arena = Service(&ServicesManager::Arena);
    if (!arena)
        return;
    // The first one still goes on behind a loading screen that the player has left.
    if (_resignation.IsExpecting())
        return OnArenaResign(false);
    // Belongs to this attempt. Both callbacks test it before they touch a member, so one that
    // comes too late changes nothing.
    const ExpectedAnswer::Ticket ticket = _resignation.Expect();
    _resigning.emplace("OptionsController", LoadingScreenOptions{.HasClearBg = true});
    // Going back removes only the loading screen. The resignation stays pending, and its answer is
    // still reported: a player who leaves and tries again gets false for the second attempt, then
    // the real result of the first.
    _resigning->SetWayBack([this, ticket] {
        if (ticket)
            _resigning.reset();
    });
    arena->Resign(arenaType, [this, ticket](bool success) {
        if (!ticket)
            return;
        // The attempt and its loading screen end before the handlers run, so a handler can open
        // windows or start another resignation.
        _resignation.GiveUp();
        _resigning.reset();
        OnArenaResign(success);
    });
}

// The options stay open behind this question, so cancelling needs no callback to bring them back.
void OptionsController::ConfirmLogout() {
    Show({.TitleText = Localized("options.buttons.logout.title"),
          .BodyText = Localized("logout.confirm.message"),
          .ConfirmBtnText = Localized("common.dialog.ok"),
          .CancelBtnText = Localized("common.dialog.cancel"),
          .AwaitsStillHands = true,
          .ConfirmCallback = &ServicesManager::LogOutOfApplication});
}

// --- Legal matters ---

static Routine FetchAndShow(LegalTextType legalTextType) {
    auto services = ServicesManager::Instance();
    // The country is passed on only for a full account with sign-on data. Everyone else asks with
    // an empty country.
    const bool isKnown = services && services->AuthData() && OrvoAuthUtilities::IsFullAccount();
    Answer<std::string> address;
    // The address may be answered at once, as AccountWindows does by default, or later. The
    // variable lives in the routine, so it lasts through the wait.
    AccountWindows::Get().GetLegalDocument(isKnown ? services->AuthData()->orvoCountry : "", legalTextType, address);
    co_await RoutineWait(address);
    // Only the privacy document asks for the ESRB part. An empty address falls through to the
    // error message.
    if (!address.Value().empty())
        co_return AccountWindows::Get().ShowLegalText(address.Value(), legalTextType == LegalTextType::PRIVACY);
    Show({.TitleText = Localized("legalDocs.error.title"),
          .TopBodyText = Localized("Error.Accounts.GeneralError", 0),
          .ConfirmBtnText = Localized("common.dialog.ok"),
          .ClickingBackgroundTriggersHide = true});
}

void OptionsController::ShowLegalWin(LegalTextType legalTextType) {
    // The routine belongs to the window manager and uses nothing of this controller, so it can
    // finish after the options have closed.
    WinManager::Instance()->StartRoutine(FetchAndShow(legalTextType));
}

// The first button doesn't erase: players press there without reading.
void OptionsController::ConfirmErasure() {
    // The roles are swapped: the confirm button says no and opts in, the cancel button says yes
    // and erases. Whatever triggers CancelCallback therefore counts as consent to erase, which
    // matters when the closing flags are changed.
    Show({.BodyText = Localized("options.privacy.erasure.confirm.title") + "\n\n" +
                      Localized("options.privacy.erasure.confirm.body"),
          .ImageType = ImageType::NoImage,
          .ConfirmBtnText = Localized("common.dialog.no"),
          .CancelBtnText = Localized("common.dialog.yes"),
          .CancelOnlyCloses = true,
          .AwaitsStillHands = true,
          .AwaitsLonger = true,
          .ConfirmCallback = [this] { EnableGDPRData(); },
          .CancelCallback = [this] { EraseGDPRData(); }});
}

void OptionsController::EraseGDPRData() {
    auto profile = Service(&ServicesManager::Profile);
    if (!profile)
        return;
    // The client starts anew afterwards, which would end a match begun meanwhile.
    profile->RequestOptOut(
        [tell = Tell(&ShowEraseDataResult), waiting = LoadingForCallback("OptionsController")](const auto& answer) {
            // Ends the loading screen for an empty answer too. The result comes after it, because
            // tell may stay silent and the player would otherwise be left waiting.
            waiting.End();
            tell(answer);
        });
}

// Shows no loading screen, unlike the erasure, since no restart follows and the player can go on
// meanwhile.
void OptionsController::EnableGDPRData() {
    if (auto profile = Service(&ServicesManager::Profile))
        profile->RequestOptIn(Tell(&ShowEnableDataResult));
}
