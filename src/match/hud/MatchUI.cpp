/*
 * Ties the parts of the match's HUD to the board and to each other. Setting up connects menus,
 * speech, piles and turns to their handlers, hands the avatars their counters, and starts loading
 * the mulligan's stage, which arrives later. After that most work happens late in each frame: it
 * collects the areas of raised cards and help boxes, fades the parts they cover, orders questions
 * against cards, and moves the lanes' signs along with the board. Other methods open windows or
 * pass calls on to the panel that does the work.
 */
#include "match/hud/MatchUI.h"

#include "assets/HeldLoad.h"
#include "base/Lists.h"
#include "cards/Card3D.h"
#include "cards/ScreenRects.h"
#include "cards/hangers/CardHangers.h"
#include "config/GameConfiguration.h"
#include "config/GameManager.h"
#include "engine/CoroutineHandler.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/Layers.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/motion/Director.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "match/board/BoardState.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/hud/AlphaStep.h"
#include "match/hud/BoardOverlay.h"
#include "match/hud/LaneTooltip.h"
#include "match/hud/intro/MatchIntroWin.h"
#include "match/hud/mulligan/MulliganCardController.h"
#include "match/hud/mulligan/MulliganController.h"
#include "match/hud/mulligan/MulliganWin.h"
#include "match/hud/players/PlayerInfoPanel.h"
#include "match/hud/prompts/CustomPickWin.h"
#include "match/hud/prompts/DiscardController.h"
#include "match/hud/prompts/DiscardWin.h"
#include "match/hud/prompts/ErrorMessageController.h"
#include "match/hud/spectators/SpectatorUi.h"
#include "match/hud/speech/EmotesWin.h"
#include "match/hud/speech/UserEmotesWin.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/ServicesManager.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/neighbours/FriendsPanel.h"
#include "ui/neighbours/Tutorial.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"

namespace {

constexpr const char* MulliganAnimationStatesPrefabPath_ = "AppBase/UI/Prefabs/3DUI/MulliganCardVisualStates";

// Without services or an account the answer is no, and so it is for limited and anonymous
// accounts.
bool MayHaveFriends() {
    Ref<ServicesManager> services = ServicesManager::Instance();
    Ptr<AuthData> account = services ? services->AuthData() : nullptr;
    return account && !account->isLimitedAccount && !account->isAnonymousAccount;
}

Ptr<LaneDisplayData> FindLaneDisplay(CardLaneType type) {
    const auto& displays = GameManager::Instance().Config->LaneDisplays;
    return Lists::Find(displays, type, [](const auto& display) { return display->LaneType; });
}

bool IsCarried(const Ref<Card3D>& card) {
    return card->Object().Layer() == Layers::MatchDragging;
}

// What the enlarged card covers, and the one that the player carries, or aims from above the hand. Its target may be
// enlarged meanwhile.
std::vector<Rect> AreasOfRaisedCards(const BoardState& board) {
    const Ref<IClientGameZone> hand = board.FindLane(GameZoneName::Hand, PlayerControllerType::Player);
    const std::vector<Ref<Card3D>> cards = hand ? hand->AllCards() : std::vector<Ref<Card3D>>();
    // A card in the hand is in use when it has the half preview or lies on the dragging layer. The
    // first one found is taken.
    const Ref<Card3D> inUse = Lists::FindIf(
        cards, [](const Ref<Card3D>& card) { return card && (card->UseHalfHandPreview || IsCarried(card)); });
    std::vector<Rect> areas;
    // The enlarged card goes first, because LateFrame makes room in the mulligan for the front
    // area alone. Either card may be missing or have no area, so the list holds none, one or two.
    for (const Ref<Card3D>& card : {board.FindEnlargedCard(), inUse}) {
        if (const std::optional<Rect> area = card ? ScreenRects::Of(*card->CardUI->CardBaseMeshRenderer) : std::nullopt)
            areas.push_back(*area);
    }
    return areas;
}

}  // namespace

DESCRIBE(MatchUI, MulliganWinPrefab, DiscardWinPrefab, _emotesWin, _dialogueWin, _cardHangers, _playerTurnWidget,
         _playerTurnWidgetText, MatchIntroWin, UserEmotesWin, SpectatorUi, CancelActionWin, ConnectionIssueIcon,
         ButtonMenuOpen, EndTurnButton, _endTurn, _overlay, APTexts, APCounters, APGainFx, GraveyardButtons,
         GraveyardFx, GraveyardBanishVisuals, DeckBanishVisuals, _friendsBtn, _cardListPicker, _myInfoPanel,
         _urInfoPanel, _deckCountTooltips2d, _deckCountTexts, _yieldsToPreview, _yieldsOnlyToPreview, _detailsOfLog,
         _laneIconTooltips, _laneExtraIconTooltips);

// --- Setting up ---

void MatchUI::Initialize(BoardState& boardState) {
    _boardState = &boardState;
    ListenToMenus();
    ListenToSpeech();
    ListenToPiles();
    ListenToTurns();
    // Each avatar gets the widgets of its own side, which are looked up by that side, so it can
    // update its points without knowing the HUD.
    boardState.OnAvatarZoneCreated.Add(this, [this](PlayerInfoController& avatar) {
        const PlayerControllerType side = avatar.PlayerControllerType();
        avatar.APText = APTexts[side];
        avatar.APCounter = APCounters[side];
        avatar.ApFx = APGainFx[side];
    });
    _cardHangersController.Initialize(_cardHangers);
    boardState.OnCardRefreshed.Add(this,
                                   [this](Card3D& card) { _cardHangersController.RefreshInMatch(card, *_boardState); });
    // Only the boxes tell of a creature's items, so the card itself isn't refreshed when one goes.
    boardState.Piles.OnItemLost.Add(this, [this](CardNetUid bearer) {
        // The enlarged card is refreshed whichever it is, since it may be showing the bearer.
        // Either of the two may be null.
        for (const Ref<Card3D>& card : {_boardState->FindCardByNetUid(bearer.Id), _boardState->FindEnlargedCard()}) {
            if (card)
                _cardHangersController.RefreshInMatch(*card, *_boardState);
        }
    });
    HideCancelActionWin();
    EnableLaneTooltips();

    // Speech and the help beside cards are drawn over it.
    Ref<SceneObject> discardWin = SceneObject::Copy(DiscardWinPrefab, Object().Parent().Get());
    discardWin->SetSiblingIndex(_emotesWin->Object().SiblingIndex());
    DiscardController = Object().AddComponent<::DiscardController>();
    DiscardController->Initialize(discardWin->GetComponent<DiscardWin>());
    // This goes on after set-up has returned. MulliganController stays null until the stage has
    // been loaded, and for good if that fails, so its users must check it.
    CoroutineHandler::Start(InitLoadProcess());
}

void MatchUI::ListenToMenus() {
    _friendsBtn->Object().SetActive(MayHaveFriends());
    _friendsBtn->OnClick.Add(this, [] { FriendsPanel::Get().ToggleFriendsPanel(); });
    FriendsPanel::Get().OpenInMatch();

    Ref<UiInputController> input = WinManager::Instance()->GetUiInputController();
    input->OnEnter.Add(this, [] { FriendsPanel::Get().ToggleChatWin(); });
    input->OnOptions.Add(this, &MatchUI::OpenOptions);
    input->OnGamepadOptions.Add(this, &MatchUI::OpenOptions);
    ButtonMenuOpen->OnClick.Add(this, &MatchUI::OpenOptions);
    // Conceding goes the way of an emote, through the same OnUserEmote as the buttons of the
    // emotes window.
    _optionsController.OnUserConcedeMatch.Add(this, [this] { OnUserEmote(UserEmoteType::Concede); });
}

void MatchUI::ListenToSpeech() {
    EmotesController = std::make_unique<::EmotesController>(_emotesWin);
    DialogueController = std::make_unique<MatchDialogueController>(_dialogueWin);
    UserEmotesWin->OnUserEmotePressed.Add(this, [this](UserEmoteType emote) { OnUserEmote(emote); });
    UserEmotesWin->OnMuteOpponentPressed.Add(this, [this](bool mutes) { EmotesController->SetOpponentMute(mutes); });
}

Routine MatchUI::InitLoadProcess() {
    HeldLoad load(AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(MulliganAnimationStatesPrefabPath_));
    // After the wait this object may be gone, and a plain this couldn't tell. No member may be
    // touched before the check below.
    const Ref<MatchUI> self = this;
    if (load.Operation)
        co_await load.Operation;
    // The match may have been left meanwhile.
    if (!self)
        co_return;
    // Set before the stage is looked at, so it tells that loading has ended, not that there is a
    // mulligan.
    _loadComplete = true;
    Asset<ObjectTemplate> stage = load.Operation ? load.Operation->GetAsset<ObjectTemplate>() : nullptr;
    if (!stage)
        co_return;
    Ref<SceneObject> window = SceneObject::Copy(MulliganWinPrefab, &WinManager::Instance()->GetRoot("MulliganWin"));
    MulliganController = Object().AddComponent<::MulliganController>();
    MulliganController->Initialize(window->GetComponent<MulliganWin>(),
                                   SceneObject::Copy(stage)->GetComponent<MulliganCardController>());
    // The controller is made late, so it takes its times from the values that are kept here.
    MulliganController->SetMulliganTimeLength(_mulliganClock.Length, _mulliganClock.InitialTimeAllowed);
}

void MatchUI::SetMatchPlayerData(const Ptr<MatchPlayerData>& myData, const Ptr<MatchPlayerData>& urData) {
    // Either side may come alone; a null leaves that panel as it is.
    if (myData)
        _myInfoPanel->SetData(*myData);
    if (urData)
        _urInfoPanel->SetData(*urData);
}

Ref<PlayerInfoPanel> MatchUI::FindPlayerInfoPanel(PlayerControllerType ownerType) const {
    // Every side other than the player's gets the opponent's panel.
    return ownerType == PlayerControllerType::Player ? _myInfoPanel : _urInfoPanel;
}

void MatchUI::OpenOptions() {
    if (_optionsController.IsSettingsWinVisible())
        return;
    using enum OptionsData::OptionSet;
    bool isStory = SettingsManager::Instance()->LastRetryMatchRequestData->Request.matchMode == MatchMode::Campaign;
    OptionsData::OptionSet set = isStory ? MATCH_RETRY_OPTIONS : MATCH_OPTIONS;
    // Checked last, so a spectator gets the spectators' options whatever the kind of match in the
    // last request.
    if (GameNetworkManager::Instance()->IsSpectating())
        set = MATCH_SPECTATE_OPTIONS;
    _optionsController.ToggleWindow(OptionsData::GetOptionSet(set));
}

void MatchUI::LateFrame() {
    // The cards are kept apart from the list of covers. Both they and the help boxes hide parts of
    // the HUD, but the error line keeps clear of the cards alone.
    const std::vector<Rect> cards = _boardState ? AreasOfRaisedCards(*_boardState) : std::vector<Rect>();
    std::vector<Rect> covers = cards;
    if (const std::optional<Rect> boxes = _cardHangers->CoveredArea())
        covers.push_back(*boxes);
    // Called without a board too, so that parts which were hidden can still come back.
    YieldTo(covers);
    if (!_boardState)
        return;
    LayQuestionsOverCards();
    FollowLaneSigns();
    if (const Ref<ErrorMessageController>& line = ErrorMessageController::Instance())
        line->KeepClearOf(cards, _boardState->CurrentCustomUI);
    // A raised card comes before the help boxes: their area counts here only when no card is
    // raised.
    if (MulliganController)
        MulliganController->MakeRoomFor(cards.empty() ? _cardHangers->CoveredArea() : cards.front());
}

void MatchUI::YieldTo(const std::vector<Rect>& covers) {
    const Ref<IClientGameZone> hand =
        _boardState ? _boardState->FindLane(GameZoneName::Hand, PlayerControllerType::Player) : nullptr;
    // Only the player's own hand is searched, and one carried card is enough.
    const bool isCarrying = hand && std::ranges::any_of(hand->AllCards(), &IsCarried);
    // Controls stay in reach of a carried card: it goes back when one is pressed.
    auto yield = [&](CanvasGroup& part, float usual, bool isControl) {
        // Overlapping one of the covers is enough to hide a part. While a card is carried, a
        // control counts as free even when it is covered.
        const bool isInTheWay = !(isCarrying && isControl) && std::ranges::any_of(covers, [&](const Rect& cover) {
            return ScreenRects::Overlap(cover, ScreenRects::Of(Rectangle::Of(part)));
        });
        // One call is one frame's step, so each part must be handled once a frame. A full fade
        // takes a tenth of a second, and it turns around midway if the cover goes away.
        StepTowardsAlpha(part, isInTheWay ? 0 : usual);
        // A part that has faded lets presses through to the card over it.
        part.SetBlocksPointer(part.Alpha() > 0);
    };
    // These parts lie on the canvas, which isn't darkened along with the board, so they are hidden instead.
    const float usual = IsBoardDarkened() ? 0 : 1;
    // A part with a button anywhere in its tree counts as a control. All of them are hidden on a
    // darkened board, even those that nothing covers.
    for (const Ref<CanvasGroup>& part : _yieldsToPreview)
        yield(*part, usual, static_cast<bool>(part->Object().GetComponentInChildren<Button>()));
    // These stay visible on a darkened board, and all count as controls.
    for (const Ref<CanvasGroup>& part : _yieldsOnlyToPreview)
        yield(*part, 1, true);
}

// Over the HUD, but for the corner's buttons: the options and the friends stay in reach.
Ref<SceneObject> MatchUI::OpenQuestion(const Asset<ObjectTemplate>& window) {
    const int corner = ButtonMenuOpen->Object().Parent()->SiblingIndex();
    Ref<SceneObject> question = SceneObject::Copy(window, &Object());
    // The question takes the place of the corner's buttons and pushes them one further. With the
    // corner at 7 the question gets 7 and the buttons 8, so they are drawn later and stay on top.
    question->SetSiblingIndex(corner);
    // One about the leftmost creature reaches the log, whose entries would cover its buttons.
    if (question->GetComponent<DiscardWin>()) {
        question->SetParent(&*_detailsOfLog->Parent(), Placement::KeepLocal);
        question->SetSiblingIndex(_detailsOfLog->SiblingIndex());
    }
    return question;
}

void MatchUI::LayQuestionsOverCards() {
    // The enlarged card lies over the HUD, but below questions and windows. Only a lesson's text may stand beside it,
    // because it may speak about that card.
    constexpr int OverHud = 1, BelowHud = -1;
    const bool isCovered = UiInputController::IsCovered(Object()) && !Tutorial::Get().IsConfirmTextboxVisible();
    // An open cancel window lowers the card in any case. The exception for a lesson's text applies
    // only to other things that cover the HUD.
    _boardState->OrthoInputCamera->SetOrder(CancelActionWin->IsShowing() || isCovered ? BelowHud : OverHud);
    // A finger's card stands across from it, where the question may be. The same finger can't answer meanwhile.
    if (PlatformUtils::IsMobileLayout())
        CancelActionWin->MakeWayFor(_boardState->FindEnlargedCard().Get());
    // A question about creatures stands below the one that asks, perhaps over the hand. On phones only the buttons of a
    // choice among cards lie there.
    _boardState->IsQuestionOverHand =
        PlatformUtils::IsMobileLayout() ? IsBoardDarkened() : CancelActionWin->IsBesideCard();
}

// True while the mulligan is on stage or a choice among cards is open. A minimised choice doesn't
// count, so the parts hidden by YieldTo return while the player looks at the board.
bool MatchUI::IsBoardDarkened() const {
    if (MulliganController && MulliganController->IsOnStage())
        return true;
    const Ref<SceneObject> choice = _boardState ? _boardState->CurrentCustomUI : nullptr;
    const Ref<CustomPickWin> window = choice ? choice->GetComponent<CustomPickWin>() : nullptr;
    return window && !window->IsMinimized();
}

// --- Lanes ---

void MatchUI::SetCardLaneTooltips() {
    using enum ClientGameZonePosition;
    // The left lane is needed, and without it the signs stay as they are. The right one may be
    // missing, on a board with a single lane.
    auto left = _boardState->FindLane(GameZoneName::CreatureBoard, PlayerControllerType::Player, Left);
    auto right = _boardState->FindLane(GameZoneName::CreatureBoard, PlayerControllerType::Player, Right);
    if (!left)
        return;
    const Ptr<LaneDisplayData> leftRules = FindLaneDisplay(left->LaneType());
    const Ptr<LaneDisplayData> rightRules = right ? FindLaneDisplay(right->LaneType()) : nullptr;
    // Missing rules are only reported. The signs are still set below, and one without rules is
    // switched off.
    if (!leftRules)
        Log::Warning("Left lane display data was null. Expect a missing lane icon");
    if (!leftRules && !rightRules)
        Log::Warning("Right lane display data was null in addtion to left lane data. Expect missing lane icons");
    // Kept for both signs: when there is no right lane, or no rules for it, the second sign shows
    // the left lane's rules together with its extra type.
    const CardLaneType leftExtraType = left->ExtraLaneType();
    SetLaneTooltips(0, leftRules, leftExtraType);
    // A single lane has its signs on both halves.
    SetLaneTooltips(1, rightRules ? rightRules : leftRules, rightRules ? right->ExtraLaneType() : leftExtraType);
}

// Sets both signs of one lane, where 0 is the left and 1 the right. The extra sign needs the
// lane's main rules as well as an extra type, so a lane without rules shows neither.
void MatchUI::SetLaneTooltips(size_t lane, const Ptr<LaneDisplayData>& display, CardLaneType extraType) {
    auto set = [](LaneTooltipTrigger& trigger, const Ptr<LaneDisplayData>& data) {
        // Null is stored too, and doesn't just switch the sign off: EnableLaneTooltips asks the
        // tooltip for its data, and old rules would bring the sign back.
        trigger.laneTooltip->SetData(data);
        trigger.Object().SetActive(static_cast<bool>(data));
    };
    set(*_laneIconTooltips[lane], display);
    set(*_laneExtraIconTooltips[lane],
        display && extraType != CardLaneType::None ? FindLaneDisplay(extraType) : nullptr);
}

// The signs move while the board opens, and when a lane gets a second type.
void MatchUI::FollowLaneSigns() {
    auto follow = [this](const std::vector<Ref<LaneTooltipTrigger>>& triggers, IconPositionType icon) {
        // The index is cast to a position on the board, so the lists must be in the order of
        // ClientGameZonePosition.
        for (size_t lane = 0; lane < triggers.size(); lane++) {
            // Signs that are switched off keep their old place until they are active again. For
            // the others the board's x and z become canvas units: a sign at x 2 and z 1.5 lands at
            // 80 and 60.
            if (triggers[lane]->Object().IsActive())
                Rectangle::Of(*triggers[lane])
                    .SetAnchoredPosition(_overlay->PlaceOf(
                        _boardState->LaneTypes.GetLaneIconPosition(static_cast<ClientGameZonePosition>(lane), icon)));
        }
    };
    follow(_laneIconTooltips, IconPositionType::Default);
    follow(_laneExtraIconTooltips, IconPositionType::Extra);
}

std::vector<Ref<LaneTooltipTrigger>> MatchUI::AllLaneTooltips() const {
    std::vector<Ref<LaneTooltipTrigger>> all = _laneIconTooltips;
    all.insert(all.end(), _laneExtraIconTooltips.begin(), _laneExtraIconTooltips.end());
    return all;
}

// The tooltips keep their data, so EnableLaneTooltips can bring back the same signs.
void MatchUI::DisableLaneTooltips() {
    for (const Ref<LaneTooltipTrigger>& trigger : AllLaneTooltips()) {
        // Hidden by name, because a tooltip is moved out to the canvas when it is shown and
        // doesn't vanish with its sign.
        trigger->laneTooltip->Hide();
        trigger->Object().SetActive(false);
    }
}

void MatchUI::EnableLaneTooltips() {
    // A sign without rules stays off. During set-up this switches off the signs of tooltips that
    // have no data yet.
    for (const Ref<LaneTooltipTrigger>& trigger : AllLaneTooltips())
        trigger->Object().SetActive(trigger->laneTooltip->HasData());
}

// --- Speech, watchers and help ---

void MatchUI::ToggleUserEmotesWin() {
    // The window itself is asked for its state, so one that was closed in another way opens at the
    // first press.
    UserEmotesWin->EmoteUi_Show(!UserEmotesWin->EmoteUi_IsShowing());
}

void MatchUI::ToggleOpponentEmotesWin() {
    UserEmotesWin->MuteUi_Show(!UserEmotesWin->MuteUi_IsShowing());
}

void MatchUI::OnBoardPress() {
    DialogueController->TryCancelActiveDialogues();
    SpectatorUi->HideKickMenu();
}

void MatchUI::SetSpectators(std::vector<SpectatorInfo> spectators) {
    SpectatorUi->SetSpectators(std::move(spectators));
}

bool MatchUI::HasSpectators() const {
    return SpectatorUi->HasSpectators();
}

void MatchUI::ShowCardHangers(Card3D& card3d, BoardState& boardState, int32_t componentCardIndex) {
    // No rectangle is given here, but the index of a component card is; the other overload passes
    // a rectangle and index 0.
    _cardHangersController.ShowInMatch(card3d, &boardState, nullptr, componentCardIndex);
}

void MatchUI::ShowCardHangers(Card3D& card3d, Rectangle& rectTransform, BoardState& boardState) {
    _cardHangersController.ShowInMatch(card3d, &boardState, &rectTransform, 0);
}

void MatchUI::ShowCancelActionWin(::CancelActionWin::CancelLayout layoutStyle, bool showCancel,
                                  std::function<void()> onCancel) {
    CancelActionWin->Show(layoutStyle, showCancel, std::move(onCancel));
}

void MatchUI::HideCancelActionWin() {
    // Also called during set-up, so a match starts without the window.
    CancelActionWin->Hide();
}

void MatchUI::SetReconnectVisibility(PlayerControllerType ownerType, bool isVisible) {
    // The side is resolved by FindPlayerInfoPanel, so anything but the player's side marks the
    // opponent's panel.
    FindPlayerInfoPanel(ownerType)->SetReconnectVisibility(isVisible);
}
