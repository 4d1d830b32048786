#pragma once

#include <vector>

#include "engine/Asset.h"
#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "services/features/collection/InventoryDeck.h"
#include "services/features/matches/Arena.h"
#include "ui/input/QuorrinEvents.h"
#include "ui/windows/UiGamepadInputProcessor.h"

class DeckCard;
class DeckCardsOverview;
class DeckMagicaCostsWidget;
class QuorrinWindow;

// The player picks the cards of a run, one of each offer, until the backend offers no more.
class ArenaDraftWin : public Component, public IPageRightHandler {
    DESCRIBED(ArenaDraftWin, Component)

public:
    Event<> OnDraftError;
    // The window has hidden itself, behind a blackout.
    Event<> OnDraftComplete;

    void Show(ArenaType arenaType);
    void Hide() { Object().SetActive(false); }
    // The part of the screen that the deck takes.
    float GetRightPanelWidth() const;

    // None while nothing is offered.
    const Ref<DeckCard>& GetRightMostCardChoice() const { return _rightMostCardChoice; }
    DeckCardsOverview& GetDraftedCards() const { return *_deckCardsOverview; }

    void OnPageRight(UiEvent& event) override;

private:
    void Created() override;
    void EachFrame() override;

    void GetDraftStateAndUpdateUI(bool playNewCardFx);
    void ReportMissingRun();
    void CommentOnPick(size_t drafted, bool isPrizePick);
    void Celebrate(bool hasLegendary, bool isPrizePick);
    void ShowDeck(const ArenaClientInstance& run, const Ptr<InventoryDeck>& deck, int32_t targetSize,
                  bool playNewCardFx);
    void ShowChoices(const std::vector<int32_t>& offered, const InventoryDeck& deck);
    DeckCard& ChoiceAt(size_t index);
    void LinkChoices();

    void HandleChoice(DeckCard& choice, bool isRightClick);
    Routine Pick(int32_t cardId);
    Routine Close();

    void HandleMagicaToggled(bool isOn);
    void CloseMagicaWidgetAtOnce();

    Ref<QuorrinWindow> _quorrinWindow;
    Ref<SceneObject> _picksRemainingTitle;
    Ref<SceneObject> _prizeTitle;
    Ref<Label> _picksRemainingText;
    Ref<SceneObject> _cardChoiceContainer;
    Asset<ObjectTemplate> _deckCardTemplate;
    float _cardChoiceHeight = 500;
    // An effect that is shown with legendary cards and prizes.
    Ref<SceneObject> _celebration;
    Ref<DeckCardsOverview> _deckCardsOverview;
    float _deckCardListTooltipWidth = 265;
    Ref<DeckMagicaCostsWidget> _magicaCostsWidget;
    // Templates without these two always show the widget.
    Ref<Toggle> _magicaWidgetToggle;
    Ref<SceneObject> _toggleBkdImage;
    float _magicaWidgetAnimateSeconds = 0.25f;

    ArenaType _arenaType = ArenaType::Unknown;
    std::vector<Ref<DeckCard>> _deckCardDraftChoices;
    Ref<DeckCard> _rightMostCardChoice;
    // The card that was picked last. With a gamepad, the selection stays at its place.
    Ref<SceneObject> _lastDraftedCard;
    Tween _magicaWidgetTween;
    // The art of all choices appears together, when the last has loaded.
    bool _cardsDirty = false;
};

// Leads the gamepad from the choices into the deck, and back.
class ArenaDraftWinGamepadInput : public UiGamepadInputProcessor {
    DESCRIBED(ArenaDraftWinGamepadInput, UiGamepadInputProcessor)

public:
    void ProcessInput() override;

private:
    Ref<SceneObject> _previousSelection;
};
