/*
 * Turns match data into the coins on an arena's table, with a shared base for hover, choice,
 * colours, icons and the end animation, and opponent and boss coins on top of it. Button callbacks
 * registered in Created become animator triggers and the OnPressed and OnSubmitted events. The
 * update methods of the derived coins set _canSelect, which decides whether the pointer may float
 * a coin. Coins are reused, so an update from match data restores the plain colour before it
 * paints new attributes.
 */
#include "modes/arena/coins/ArenaMatchCoins.h"

#include "assets/UIResourceManager.h"
#include "audio/AudioPlaybackManager.h"
#include "audio/KeyframeTriggerFuncs.h"
#include "base/Format.h"
#include "base/Log.h"
#include "config/cards/CustomDeck.h"
#include "engine/Transform.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/input/Collider.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Selectable.h"
#include "modes/arena/ArenaUtils.h"

// The first list holds the states that PlayEndAnimation waits for, the second the triggers that
// the coin sets. Both must match the strings used further down.
static const AnimatorNeeds opponentNeeds("arena/OpponentCoin", {"EndWinIdle", "EndNoWinIdle"},
                                         {"StartFloating", "StopFloating", "StartTurnOver", "StartEndWin",
                                          "StartEndNoWin"});
static const AnimatorNeeds bossNeeds("arena/BossCoin", {"BossUnlock", "Idle", "EndWinIdle", "EndNoWinIdle"},
                                     {"StartFloating", "StopFloating", "StartUnlock", "StartEndWin", "StartEndNoWin"});

DESCRIBE(ArenaMatchCoin, Button3d, _selectedFx, _beaten, _attributeColours, AttributeIcons, ColorPositions);

void ArenaMatchCoin::Created() {
    if (!Button3d)
        return;
    Button3d->onClick.Add(this, [this] { OnPressed(); });
    Button3d->onGamepadSubmit.Add(this, [this] { OnSubmitted(); });
    Button3d->onMouseEnter.Add(this, [this] {
        if (_canSelect)
            SetTrigger("StartFloating");
    });
    // A chosen coin keeps floating when the pointer leaves, because its selection effect is still
    // active.
    Button3d->onMouseExit.Add(this, [this] {
        if (_canSelect && !_selectedFx->IsActiveSelf())
            SetTrigger("StopFloating");
    });
    // Selection floats the coin without asking _canSelect, unlike the pointer, and gaining it
    // raises OnPressed just as a click does.
    Button3d->onSelectionChange.Add(this, [this](bool isSelected) {
        SetTrigger(isSelected ? "StartFloating" : "StopFloating");
        if (isSelected)
            OnPressed();
    });
}

void ArenaMatchCoin::SetTrigger(std::string_view name) {
    Ref<Animator> animator = GetComponent<Animator>();
    if (!animator)
        return;
    // StartUnlock and StartTurnOver are not in this list, so setting another trigger leaves them
    // pending.
    for (const char* trigger : {"StartFloating", "StopFloating", "StartEndWin", "StartEndNoWin"})
        animator->ResetTrigger(trigger);
    animator->SetTrigger(name);
}

void ArenaMatchCoin::ToggleSelected(bool isSelected) {
    _selectedFx->SetActive(isSelected);
    if (isSelected)
        AudioPlaybackManager::PlayGenericEvent("ui_button_1");
}

Vector3 ArenaMatchCoin::Place() const {
    return Button3d->Transform().Position();
}

void ArenaMatchCoin::ShowFighter(bool isThere) {
    AvatarImage->Object().SetActive(isThere);
    _beaten->SetActive(!isThere);
}

SpriteRenderer& ArenaMatchCoin::Field() const {
    return *Object().FindChild("Reach/Place/Body/Face/Field")->GetComponent<SpriteRenderer>();
}

void ArenaMatchCoin::TakeColourAway() {
    // The first call remembers the colour, so it must come before ShowAttributes has painted the
    // field. Otherwise an attribute's colour would be kept as the plain one.
    if (!_plainColour)
        _plainColour = Field().Colour();
    Field().SetColour(*_plainColour);
}

void ArenaMatchCoin::ShowAttributes(std::span<const CardSubtype> colors) {
    if (!colors.empty()) {
        // A neutral deck has no colour: Neutral comes after the coloured attributes.
        const size_t first = static_cast<size_t>(colors.front()) - static_cast<size_t>(CardSubtype::Strength);
        // The subtraction is unsigned: a subtype below Strength wraps to a huge index and fails
        // this test, just like one beyond the palette. The field then keeps its present colour.
        if (first < _attributeColours.size())
            Field().SetColour(_attributeColours[first]);
    }
    for (size_t i = 0; i < AttributeIcons.size(); i++) {
        Ref<MeshRenderer> icon = AttributeIcons[i];
        icon->Object().SetActive(i < colors.size());
        if (i >= colors.size())
            continue;
        icon->Transform().SetLocalPosition(GetColorPosition(colors.size(), i));
        // The texture may arrive after the icon is gone, so the callback tests its reference
        // before it touches the material.
        UIResourceManager::Instance()->RequestAttributeTexture(colors[i], [icon](Asset<Texture> texture) {
            if (icon)
                icon->OwnMaterial()->SetTexture("_MainTex", texture);
        });
    }
}

// Rows are indexed by the count less one: with two colours, the second icon reads
// ColorPositions[1][1]. The count must be at least 1, which ShowAttributes ensures by asking only
// for indexes below it. A pair without a place is logged and gets a default Vector3.
Vector3 ArenaMatchCoin::GetColorPosition(size_t colorCount, size_t colorIndex) const {
    if (colorCount <= ColorPositions.size() && colorIndex < ColorPositions[colorCount - 1].size())
        return ColorPositions[colorCount - 1][colorIndex];
    Log::Error(
        Format("{0}.GetColorPosition() invalid colorCount:{1}, colorIndex:{2} combination for determining position",
               GetClass().Name(), colorCount, colorIndex));
    return {};
}

// Covers the win clip alone. The DelaySeconds of CoinEndOptions come on top.
float ArenaMatchCoin::GetEndWinAnimDuration() const {
    Ref<Animator> animator = GetComponent<Animator>();
    return animator ? animator->ClipLength("_EndWin") : 0;
}

RoutineHandle ArenaMatchCoin::StartEndAnimation(CoinEndOptions options) {
    if (GetComponent<Animator>())
        return StartRoutine(PlayEndAnimation(std::move(options)));
    // The callback still runs here, at once, so that a caller waiting for it can go on. The coin
    // is not hidden in this case, and the returned handle is empty.
    Log::Error(Format("{0}.StartEndAnimation() called with null animator, exit early", GetClass().Name()));
    if (options.OnAnimComplete)
        options.OnAnimComplete();
    return {};
}

Routine ArenaMatchCoin::PlayEndAnimation(CoinEndOptions options) {
    // A pointer on the coin would reset the trigger that is set below.
    _canSelect = false;
    co_await WaitSeconds(options.DelaySeconds);
    SetTrigger(options.IsWin ? "StartEndWin" : "StartEndNoWin");
    // The idle state follows the clip, so reaching it means that the animation has played out.
    co_await GetComponent<Animator>()->WaitUntilIn(options.IsWin ? "EndWinIdle" : "EndNoWinIdle");
    // Switching the object off ends its routines, so nothing after this line may wait.
    Hide();
    if (options.OnAnimComplete)
        options.OnAnimComplete();
}

// --- Opponents ---

DESCRIBE(ArenaOpponentCoin, LossIndicatorContainer, MatchSeekText);

void ArenaOpponentCoin::UpdateWithMatchData(const ArenaClientMatch& matchData) {
    Object().SetActive(true);
    _orderIndex = matchData.orderIndex;
    // One win settles the match. From then on the coin cannot be chosen and shows the star,
    // without losses or attribute icons.
    const bool isOpen = matchData.wins < 1;
    _canSelect = isOpen;
    Button3d->SetDisabledOverride(!isOpen);
    ShowLosses(isOpen ? matchData.losses : 0);
    TakeColourAway();
    if (Ptr<CustomDeck> deck = ArenaUtils::GetMatchDataDeck(matchData))
        ShowAttributes(isOpen ? deck->Colors : std::vector<CardSubtype>());
    ShowFighter(isOpen);
    LoadAvatarImage(isOpen ? ArenaUtils::GetAvatarImage(matchData) : "");
    if (MatchSeekText)
        MatchSeekText->SetActive(false);
}

void ArenaOpponentCoin::ShowLosses(int32_t losses) {
    // Where the markers lie for one loss, for two, and for three.
    constexpr float Places[][3] = {{0}, {0.5f, -0.5f}, {1.25f, 0, -1.25f}};
    LossIndicatorContainer->SetActive(losses > 0);
    // A negative number counts as no loss.
    const auto count = static_cast<size_t>(std::max(losses, 0));
    const std::vector<Ref<SceneObject>> markers = LossIndicatorContainer->Children();
    for (size_t i = 0; i < markers.size(); i++) {
        markers[i]->SetActive(i < count);
        // Two losses put the markers at 0.5 and -0.5. Beyond three the table has no row, so the
        // markers are switched on but keep their places.
        if (i < count && count <= std::size(Places))
            markers[i]->Transform().SetLocalPosition({Places[count - 1][i], -0.269f, 0});
    }
}

void ArenaOpponentCoin::UpdateWithUnkownOpponent(bool isMatchSeeking) {
    Object().SetActive(true);
    ShowFighter(true);
    ShowLosses(0);
    ShowAttributes({});
    if (MatchSeekText)
        MatchSeekText->SetActive(isMatchSeeking);
    // Here floating is the sign of a search, so it is triggered directly and _canSelect plays no
    // part.
    SetTrigger(isMatchSeeking ? "StartFloating" : "StopFloating");
}

void ArenaOpponentCoin::UpdateForVersusArena(bool isUserWin) {
    Object().SetActive(isUserWin);
    // The qualified call passes over the override, so the selection effect goes off without a
    // StopFloating trigger.
    ArenaMatchCoin::ToggleSelected(false);
    ShowFighter(false);
    ShowAttributes({});
    ShowLosses(0);
}

void ArenaOpponentCoin::ToggleSelected(bool isSelected) {
    ArenaMatchCoin::ToggleSelected(isSelected);
    SetTrigger(isSelected ? "StartFloating" : "StopFloating");
    if (!isSelected)
        return;
    // Deselecting leaves the loop running, so it is stopped first. Otherwise it would sound twice
    // when one coin is chosen straight after another.
    AudioPlaybackManager::StopEvent(SelectedLoop);
    AudioPlaybackManager::PlayGenericEvent(SelectedLoop);
}

void ArenaOpponentCoin::AllowClicks(bool isAllowed) {
    // This works on the collider, apart from the button's disabled override, so lifting one block
    // does not lift the other.
    Button3d->GetComponent<Collider>()->SetEnabled(isAllowed);
}

// --- The boss ---

DESCRIBE(ArenaBossCoin, LockIndicators, _attributeHolder, _bursts);

void ArenaBossCoin::Created() {
    ArenaMatchCoin::Created();
    // Records the template's state, so it has to be read before ToggleLockedIndicator first
    // changes the indicators.
    _isLockDefaultOn = !LockIndicators.empty() && LockIndicators.front()->IsActiveSelf();
    // Keyframes of the coin's animations send a number: 1 shows the attribute icons, and any other
    // value hides them.
    if (auto keyframes = GetComponent<KeyframeTriggerFuncs>())
        keyframes->OnReceiveIntValue.Add(this, [this](int32_t value) { ToggleAttributeIcons(value == 1); });
}

void ArenaBossCoin::Show(const ArenaClientMatch& matchData, bool isLocked) {
    Object().SetActive(true);
    _orderIndex = matchData.orderIndex;
    _canSelect = matchData.canSelect && !isLocked;
    // Those of an earlier unlock would burst again whenever the table comes back.
    for (const Ref<SceneObject>& burst : _bursts)
        burst->SetActive(false);
    TakeColourAway();
    // A beaten boss has left the coin. The next one comes with its picture.
    _beaten->SetActive(false);
    LoadAvatarImage(ArenaUtils::GetAvatarImage(matchData));
    // A locked boss shows no icons, and its coin keeps the plain colour because no attributes are
    // passed on.
    if (isLocked)
        return HideAttributeIcons();
    if (Ptr<CustomDeck> deck = ArenaUtils::GetMatchDataDeck(matchData))
        return ShowAttributes(deck->Colors);
    Log::Error(Format(
        "ArenaBossCoin.Show() got null CustomDeck. featuredMatchTypeHash:{0}, scenarioTypeHash:{1}, deckTypeHash:{2}",
        matchData.featuredMatchTypeHash, matchData.scenarioTypeHash, matchData.deckTypeHash));
    HideAttributeIcons();
}

void ArenaBossCoin::ToggleLockedIndicator(bool isVisible) {
    // If the template has the lock on, showing it needs no restart, but hiding it does. The
    // indicators then change while the coin is off. As this ends the coin's routines, a call
    // during PlayUnlockAnimation would lose its callback.
    const bool restartsAnimator = isVisible != _isLockDefaultOn;
    if (restartsAnimator)
        Object().SetActive(false);
    for (const Ref<SceneObject>& indicator : LockIndicators)
        indicator->SetActive(isVisible);
    if (restartsAnimator)
        Object().SetActive(true);
}

Routine ArenaBossCoin::PlayUnlockAnimation(std::function<void()> onAnimComplete) {
    Ref<Animator> animator = GetComponent<Animator>();
    SetTrigger("StartUnlock");
    // Both waits are needed. Just after the trigger the animator has not yet entered BossUnlock,
    // so waiting only for it to leave that state would end at once.
    co_await animator->WaitUntilIn("BossUnlock");
    co_await animator->WaitWhileIn("BossUnlock");
    if (onAnimComplete)
        onAnimComplete();
}
