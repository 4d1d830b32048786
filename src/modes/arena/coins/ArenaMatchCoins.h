#pragma once

#include <functional>
#include <optional>
#include <span>

#include "base/Math.h"
#include "config/cards/CardSubtype.h"
#include "engine/Event.h"
#include "modes/arena/coins/ArenaCoins.h"
#include "services/features/matches/Arena.h"
#include "ui/display/Button3d.h"

class SpriteRenderer;

struct CoinEndOptions {
    bool IsWin = false;
    float DelaySeconds = 0;
    // Called once the coin has hidden itself.
    std::function<void()> OnAnimComplete = {};
};

// The coin of one match. It floats under the pointer, and stays up while it is chosen.
class ArenaMatchCoin : public ArenaPortraitCoin {
    DESCRIBED(ArenaMatchCoin, ArenaPortraitCoin)

public:
    // The coin was clicked, or reached with the gamepad.
    Event<> OnPressed;
    Event<> OnSubmitted;

    int32_t OrderIndex() const { return _orderIndex; }
    virtual void ToggleSelected(bool isSelected);
    Ref<Selectable> GetSelectable() const { return Button3d->GetSelectable(); }
    Vector3 Place() const;
    void Hide() { Object().SetActive(false); }
    float GetEndWinAnimDuration() const;
    RoutineHandle StartEndAnimation(CoinEndOptions options);

protected:
    void Created() override;
    // First resets the triggers of floating and of the end, which the animator may not have used yet.
    void SetTrigger(std::string_view name);
    // The coin stays for the next run, whose opponent may have no colour to show.
    void TakeColourAway();
    // Icons beyond them are hidden. The first colours the coin, unless it is neutral.
    void ShowAttributes(std::span<const CardSubtype> colors);
    // Shows the opponent, or the star that takes a beaten opponent's place.
    void ShowFighter(bool isThere);

    Ref<::Button3d> Button3d;
    // The star of a beaten opponent.
    Ref<SceneObject> _beaten;
    int32_t _orderIndex = 0;
    bool _canSelect = false;

private:
    SpriteRenderer& Field() const;
    Vector3 GetColorPosition(size_t colorCount, size_t colorIndex) const;
    Routine PlayEndAnimation(CoinEndOptions options);

    Ref<SceneObject> _selectedFx;
    // One for each attribute, from Strength on.
    std::vector<Colour> _attributeColours;
    // As the template has it.
    std::optional<Colour> _plainColour;
    std::vector<Ref<MeshRenderer>> AttributeIcons;
    // Where the icons lie for one attribute, for two, and for three.
    std::vector<std::vector<Vector3>> ColorPositions;
};

class ArenaOpponentCoin : public ArenaMatchCoin {
    DESCRIBED(ArenaOpponentCoin, ArenaMatchCoin)

public:
    // Sounds while a coin is chosen. Whoever clears the table stops it.
    static constexpr const char* SelectedLoop = "Coin_Hover_Lp";

    void UpdateWithMatchData(const ArenaClientMatch& matchData);
    void UpdateWithUnkownOpponent(bool isMatchSeeking);
    // Shows a beaten opponent, or hides the coin.
    void UpdateForVersusArena(bool isUserWin);

    void ToggleSelected(bool isSelected) override;
    void AllowClicks(bool isAllowed);
    void ForceDisabled() { Button3d->SetDisabledOverride(true); }
    // Turns the coin over, to show the star after a win.
    void TurnOver() { SetTrigger("StartTurnOver"); }

private:
    void ShowLosses(int32_t losses);

    Ref<SceneObject> LossIndicatorContainer;
    // May be left out.
    Ref<SceneObject> MatchSeekText;
};

class ArenaBossCoin : public ArenaMatchCoin {
    DESCRIBED(ArenaBossCoin, ArenaMatchCoin)

public:
    void Show(const ArenaClientMatch& matchData, bool isLocked);
    void ToggleAvatarImage(bool isVisible) { ShowFighter(isVisible); }
    // Switches the coin off and on unless the lock is as the template has it, which ends the coin's routines.
    void ToggleLockedIndicator(bool isVisible);
    void ToggleAttributeIcons(bool isVisible) { _attributeHolder->SetActive(isVisible); }
    void HideAttributeIcons() { ShowAttributes({}); }
    void StartUnlockAnimation(std::function<void()> onAnimComplete) {
        StartRoutine(PlayUnlockAnimation(std::move(onAnimComplete)));
    }

private:
    void Created() override;
    Routine PlayUnlockAnimation(std::function<void()> onAnimComplete);

    std::vector<Ref<SceneObject>> LockIndicators;
    Ref<SceneObject> _attributeHolder;
    // Switched on by the animations of the unlock and of the end.
    std::vector<Ref<SceneObject>> _bursts;

    bool _isLockDefaultOn = false;
};
