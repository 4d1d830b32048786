/*
 * Shows gems being gained or lost on a card or a card back, then runs the function that the caller
 * handed in. Both public ways to show meet in Play, which queues the function, starts the animator
 * and starts a routine that waits for the end or for a press. Complete empties the queue, and is
 * reached from that routine, from Disabled and from the engine's quit event. Whichever comes first
 * runs the functions, and the later ones find the queue empty.
 */
#include "collection/popups/CraftingResultWin.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/cards/CardBacks.h"
#include "config/GameManager.h"
#include "engine/Engine.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Label.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/ClickOrTouchTrigger.h"

DESCRIBE(CraftingResultWin, _deckCard, _amountText, _resultAnimator, _inputDetector);

static const AnimatorNeeds resultNeeds("collection/CraftingResult", {"Default", "Done"}, {"gain_gems", "lose_gems"});

void CraftingResultWin::Created() {
    _inputDetector->OnClickOrTouch.Add(this, [this] { _skipAnimation = true; });
    _deckCard->ToggleInteractability(false);
    // The request leaves only after the animation, so whoever quits during it sends it now.
    Engine::OnBeforeQuit->Add(this, &CraftingResultWin::Complete);
}

void CraftingResultWin::Show(int32_t cardId, bool isPremium, int32_t gemDelta, std::function<void()> onComplete) {
    Ptr<Card> card = GameManager::Instance().GetCard(cardId);
    // An unknown card must not hold back the request, so the caller's function runs at once and
    // nothing is shown.
    if (!card) {
        Log::Error(Format("CradftingResultWin.Show() got null card from cardId:{0}", cardId));
        return onComplete();
    }
    Object().SetActive(true);
    DeckCardContextHandler::SetContext(*_deckCard, card, isPremium);
    Play(gemDelta, std::move(onComplete));
}

void CraftingResultWin::ShowForTrapExtras(int32_t gemsEarned, std::function<void()> onComplete) {
    Object().SetActive(true);
    _deckCard->ShowCardBack(CardBacks::Selected());
    Play(gemsEarned, std::move(onComplete));
}

void CraftingResultWin::Play(int32_t gemDelta, std::function<void()> onComplete) {
    _onComplete.push_back(std::move(onComplete));
    // Cleared for each showing; a press left over from the one before would end this one
    // immediately.
    _skipAnimation = false;
    _inputDetector->SetEnabled(true);
    // Only the plus has to be added, as a negative number brings its own sign: 50 gives "+50" and
    // -50 gives "-50".
    _amountText->SetText(Format("{0}{1}", gemDelta > 0 ? "+" : "", gemDelta));
    _resultAnimator->Play("Default");
    _resultAnimator->SetTrigger(gemDelta > 0 ? "gain_gems" : "lose_gems");
    AnimationUtils::PlayFadeInAnimation(Object());
    StartRoutine(ShowToTheEnd());
}

Routine CraftingResultWin::ShowToTheEnd() {
    co_await WaitUntil([this] { return _skipAnimation || IsDone(); });
    if (_skipAnimation)
        StopAnimation();
    Complete();
}

void CraftingResultWin::Complete() {
    // During destruction the object is left alone, but the queued functions below still run, so no
    // request is dropped.
    if (!IsDestroyed())
        Object().SetActive(false);
    // The queue is emptied before the first function runs. A function that leads back into
    // Complete, or queues another showing, therefore neither repeats a call nor changes the list
    // being walked.
    for (const auto& onComplete : std::exchange(_onComplete, {}))
        onComplete();
}

bool CraftingResultWin::IsDone() const {
    // One layer outside "Done" keeps the window open, so the slowest layer sets the length of the
    // showing.
    for (int layer = 0; layer < _resultAnimator->LayerCount(); layer++) {
        if (!_resultAnimator->IsIn("Done", layer))
            return false;
    }
    return true;
}

void CraftingResultWin::StopAnimation() {
    for (int layer = 0; layer < _resultAnimator->LayerCount(); layer++) {
        // The sounds are found through the events of the clips still playing, so this has to
        // happen before StopPlayback.
        for (const Ptr<AnimationClip>& clip : _resultAnimator->PlayingClips(layer)) {
            for (const AnimationEvent& event : clip->Events)
                AudioPlaybackManager::StopEvent(event.Text);
        }
    }
    _resultAnimator->StopPlayback();
    // A trigger that was set but not yet used up could otherwise steer the next showing, for
    // example a loss played as a gain.
    for (const std::string& trigger : resultNeeds.Triggers)
        _resultAnimator->ResetTrigger(trigger);
}
