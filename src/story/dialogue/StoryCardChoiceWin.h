#pragma once

#include <array>
#include <functional>
#include <vector>

#include "engine/Component.h"
#include "services/features/progress/StoryPlace.h"

class CinematicPlayer;
class DeckCard;
class LocalizeScrivenTelvo;
class TimelineAudioAssetReceiptHelper;

// One of the two rewards to choose from: a card, or gold.
class StoryCardChoiceSide : public Component {
    DESCRIBED(StoryCardChoiceSide, Component)

public:
    Event<> OnPressed;
    Event<> OnCardPressed;

    // False when it has neither.
    bool TryUpdateChoiceUi(const GatedStoryDialogueOption& option);
    bool OffersSameCardAs(const StoryCardChoiceSide& other) const;
    Ref<Selectable> GetSelectable() const;

private:
    void Created() override;

    Ref<LocalizeScrivenTelvo> _text;
    // The sign below it, which looks like a button.
    Ref<Button> _plate;
    Ref<DeckCard> _deckCard;
    Ref<Button> _goldContainer;
    Ref<Label> _goldText;
};

// Lets the player of a linear story choose one of two rewards, and tells what came of it.
class StoryCardChoiceWin : public Component {
    DESCRIBED(StoryCardChoiceWin, Component)

public:
    // What is told after the choice of each side; may be none.
    using Narrations = std::array<Ptr<CinematicData>, 2>;
    // False, and it stays hidden, for a line that does not offer two rewards.
    bool TryShow(const StoryPlace& place, const StoryDialogueData& line, Narrations narrations,
                 std::function<void(int32_t side)> onChosen);
    void Hide();
    void SetBackgroundAlpha(float alpha);

private:
    void Created() override;
    void FirstFrame() override;

    static bool OffersBoth(const StoryPlace& place, const StoryDialogueData& line);
    void OnChoiceMade(int32_t side);
    void OnFinished();

    std::vector<Ref<StoryCardChoiceSide>> _sides;
    // By side.
    std::vector<Ref<Director>> _resultAnimations;
    Ref<CinematicPlayer> _cinematicPlayer;
    Ref<Image> _backgroundImage;
    Ref<SceneObject> _inputBlocker;

    Narrations _narrations;
    std::function<void(int32_t side)> _onChosen;
    std::optional<int32_t> _lastChoice;
    Ptr<TimelineAudioAssetReceiptHelper> _sounds;
};
