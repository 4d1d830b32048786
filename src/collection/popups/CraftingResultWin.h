#pragma once

#include "collection/cards/DeckCard.h"

class ClickOrTouchTrigger;

// A card turns into gems, or gems into a card. Any press skips it; each showing completes exactly once.
class CraftingResultWin : public Component {
    DESCRIBED(CraftingResultWin, Component)

public:
    void Show(int32_t cardId, bool isPremium, int32_t gemDelta, std::function<void()> onComplete);
    // Shows the player's card back in place of a card.
    void ShowForTrapExtras(int32_t gemsEarned, std::function<void()> onComplete);
    bool IsShown() const { return Object().IsActiveSelf(); }

private:
    void Created() override;
    // The player may leave the screen before the end.
    void Disabled() override { Complete(); }
    void Play(int32_t gemDelta, std::function<void()> onComplete);
    Routine ShowToTheEnd();
    void Complete();
    bool IsDone() const;
    void StopAnimation();

    Ref<DeckCard> _deckCard;
    Ref<Label> _amountText;
    Ref<Animator> _resultAnimator;
    Ref<ClickOrTouchTrigger> _inputDetector;

    bool _skipAnimation = false;
    // More than one if another result came during the first.
    std::vector<std::function<void()>> _onComplete;
};
