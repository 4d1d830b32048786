// What the player is asked and told while friends agree on a match.
#include "base/JsonValue.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "match/session/ChallengeFlow.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Friends.h"
#include "services/features/matches/Matching.h"
#include "social/ForeignText.h"
#include "social/friends/FriendsChallengeWin.h"
#include "social/friends/FriendsWin.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

// Shared by the question about a challenge and the notice of its end, so both carry the same
// title.
static constexpr const char* DialogTitle = "deckSelect.dialog.title.challenge";

// Falls back to the ouid when the player isn't in the friends list, so a dialog has something to
// show in place of the name.
static std::string NameOf(const std::string& ouid) {
    const Friends::FriendItem* player = ServicesManager::Instance()->Friends->Find(ouid);
    return player ? player->username : ouid;
}

// Connects the panel to the three events of the flow: entering it clears the panel away, a
// question opens a popup, and an ending closes that popup and may give a reason.
void FriendsWin::ListenTo(ChallengeFlow& flow) {
    flow.OnEntered.Add(this, &FriendsWin::HideFriendsPanelAndChatWin);
    flow.OnAsked.Add(
        this, [this](const ChallengeFlow::Question& question) { AskForAnswer(question.FriendOuid, question.Answer); });
    flow.OnEnded.Add(this, [this](const ChallengeFlow::Ending& ending) {
        // The field is set only while the question is open, so this can't close a dialog that has
        // taken over the popup since. The local reference stays valid although hiding clears the
        // field.
        if (Ref<UIPopupWindow> popup = _requestPopup)
            popup->Hide();
        // An ending without a reason still closes the question, but tells the player nothing.
        if (ending.ReasonKey.empty())
            return;
        WinManager::Instance()->Popup()->Show(
            {.TitleText = Localized(DialogTitle),
             .BodyText = ForeignText::Localized(ending.ReasonKey, NameOf(ending.FriendOuid)),
             .ConfirmBtnText = Localized("common.dialog.next"),
             .ClickingBackgroundTriggersHide = true});
    });
}

// A match has no flow of challenges, and the friend would wait for a minute.
void FriendsWin::RefuseChallenge(const std::string&, const std::string& payload) {
    const JsonValue message = JsonValue::Parse(payload);
    // The kind is read from the payload, not from the first parameter. Both a new request and a
    // late acceptance get "busy" as the answer; other kinds are ignored.
    const std::string type = message["type"].AsText();
    if (type == "request" || type == "accept")
        Services().Matching->MatchChallengeRespond(message["ouid"].AsText(), "busy");
}

void FriendsWin::OnPlayMatch(const std::string& ouid) {
    Ref<ChallengeFlow> flow = ChallengeFlow::Instance();
    // A match has no flow of challenges: nobody is challenged from within it.
    if (!flow)
        return;
    // Remembers whom the flow was dealing with when the options opened. If that was A and is now
    // X, the choice isn't left, the phase isn't None, and the challenge to X goes on undisturbed.
    auto begin = [flow, ouid, before = flow->FriendOuid()](bool usesTurnTimers) {
        // Checked once more, because the flow may have ended while the options were open.
        if (!flow)
            return;
        // While the options were open, the player may have accepted another challenge, which stays.
        if (flow->FriendOuid() == before)
            flow->LeaveChoice();
        if (flow->CurrentPhase() == ChallengeFlow::Phase::None)
            flow->ShowPlayWinForChallenge(ouid, usesTurnTimers);
    };
    // Reached in two ways: the window is missing, or it came without its FriendsChallengeWin
    // component. The challenge then goes ahead without turn timers.
    auto beginWithoutOptions = [begin] {
        Log::Error("Friend Challenge settings win did not load. Autoselecting a choice and continuing");
        begin(false);
    };
    auto ask = [begin, beginWithoutOptions](SceneObject& options) {
        if (!options.GetComponent<FriendsChallengeWin>())
            return beginWithoutOptions();
        Ref<UIPopupWindow> popup = WinManager::Instance()->Popup();
        popup->Object().SetActive(true);
        popup->SetTitleText(Localized("social.friendchallenge.options.title"));
        popup->SetConfirmButtonText(Localized("common.dialog.next"));
        popup->SetCancelButtonText(Localized("common.dialog.cancel"));
        // The setting is read at the press and not when the dialog is built, so a change the
        // player makes in the options counts. Cancelling has no callback, so the flow stays as it
        // was.
        popup->SetConfirmCallback([begin] { begin(SettingsManager::Instance()->UseChallengeTurnTimer()); });
        popup->Show({.Object = &options,
                     .ShowCloseBtn = true,
                     .ShowConfirmBtn = true,
                     .ShowCancelBtn = true,
                     .ClickingBackgroundTriggersHide = true});
    };
    WinManager& windows = *WinManager::Instance();
    windows.WhenMissing(windows.ShowWindow("FriendsChallengeWin", ask, {.IsFront = true}), beginWithoutOptions);
}

void FriendsWin::AskForAnswer(const std::string& ouid, std::function<void(bool isAccepted)> answer) {
    // Both callbacks must see the same flag. A bool captured by value would be a separate copy in
    // each, and a yes would be lost.
    auto isAccepted = std::make_shared<bool>(false);
    _requestPopup = WinManager::Instance()->Popup();
    // The answer is given in one place, when the popup hides. Accepting first sets the flag, which
    // gives true; rejecting or closing leaves it false, so the friend gets an answer either way.
    _requestPopup->Show({.TitleText = Localized(DialogTitle),
                         .BodyText = ForeignText::Localized("social.friendchallenge.received.body.label", NameOf(ouid)),
                         .ImageResourcePath = "Common000/Social/Rivals",
                         .ConfirmBtnText = Localized("common.dialog.accept"),
                         .CancelBtnText = Localized("social.friendchallenge.reject.button.label"),
                         .ShowCloseBtn = true,
                         .AwaitsStillHands = true,
                         .AwaitsLonger = true,
                         .ConfirmCallback = [isAccepted] { *isAccepted = true; },
                         .HideCallback = [isAccepted, answer = std::move(answer)] { answer(*isAccepted); }});
    // From here on the end of the flow leaves the popup alone.
    _requestPopup->SetBeginHideCallback(Bound(this, [this] { _requestPopup = nullptr; }));
}
