#pragma once

#include <functional>
#include <vector>

#include "engine/SceneObject.h"
#include "services/features/matches/EventDescription.h"
#include "ui/windows/EscapableWindow.h"

class DeckCard;
class LocalizeScrivenTelvo;

// The rules of an event, on a panel that slides in beside the deck that is built for it.
class EventDeckEditorOverlay : public EscapableWindow {
    DESCRIBED(EventDeckEditorOverlay, EscapableWindow)

public:
    // Called each time that the panel has slid away.
    std::function<void()> OnHidden;

    void Show();

    bool HandleEscape() override;
    // While the panel is away, its window covers nothing.
    Ref<SceneObject> EscapeFace() const override { return _bkdOverlay; }

private:
    void Created() override;
    Routine Slide(bool isIn);

    void UpdateUi();
    void ShowAttributesAndRarities(const EventDescriptionStruct& event);
    void ShowSets(const EventDescriptionStruct& event);
    void ShowCosts(const EventDescriptionStruct& event);
    // A row for each card that the event allows or forbids by name.
    void PopuplateCardList(const std::vector<int32_t>& cardIds, SceneObject& holder);

    float _animSeconds = 0.5f;
    Ref<Rectangle> _slidePanel;
    Ref<SceneObject> _bkdOverlay;
    Ref<SceneObject> _deckRulesContainer;
    Ref<Label> _eventNameText;
    Ref<Label> _shortDescriptionText;
    Ref<Label> _numCopiesAllowedText;
    Ref<LocalizeScrivenTelvo> _availabilityText;
    // Each holds the entries of one rule, and its parent the heading too. The icons of attributes and rarities are
    // named like them; those of sets and costs are made from templates.
    Ref<SceneObject> _allowedAttributeIcons;
    Ref<SceneObject> _allowedRarityIcons;
    Ref<SceneObject> _allowedSetIcons;
    Ref<SceneObject> _disallowedMagicaCosts;
    Ref<SceneObject> _whitelistCardHolder;
    Ref<SceneObject> _blacklistCardHolder;
    Asset<ObjectTemplate> _setIconTemplate;
    Asset<ObjectTemplate> _costIconTemplate;
    Ref<Toggle> _visibilityToggle;
    Ref<Button> _continueBtn;
    Ref<DeckCard> _tooltipDeckCard;

    RoutineHandle _sliding;
};
