/*
 * Shows the deck rules of the current event in a panel that slides in from the left. The
 * visibility toggle is the one point of control: `Show`, the continue button and the escape key
 * all change it, and its handler starts `Slide`. While a slide is running, further changes of the
 * toggle are taken back. `Show` fills in the texts, icons and card lists before the panel moves,
 * and `OnHidden` is called once it has slid out.
 */
#include "collection/builder/EventDeckEditorOverlay.h"

#include <set>

#include "assets/UIResourceManager.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/MurmurHash3.h"
#include "cards/CardTileComponentVisuals.h"
#include "collection/EventTexts.h"
#include "collection/UIDeckUtils.h"
#include "collection/cards/CardFactory.h"
#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardSmall.h"
#include "collection/cards/ShowCardOnHover.h"
#include "config/GameManager.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/WindowUtils.h"

// A rule without entries is left out with its heading.
static void BeginRule(SceneObject& holder, bool hasEntries) {
    // Entries from an earlier `Show` have to go first, or they would pile up.
    WindowUtils::RemoveChildren(holder);
    holder.Parent()->SetActive(hasEntries);
}

DESCRIBE(EventDeckEditorOverlay, _animSeconds, _slidePanel, _bkdOverlay, _deckRulesContainer, _eventNameText,
         _shortDescriptionText, _numCopiesAllowedText, _availabilityText, _allowedAttributeIcons, _allowedRarityIcons,
         _allowedSetIcons, _disallowedMagicaCosts, _whitelistCardHolder, _blacklistCardHolder, _setIconTemplate,
         _costIconTemplate, _visibilityToggle, _continueBtn, _tooltipDeckCard);

void EventDeckEditorOverlay::Created() {
    _tooltipDeckCard->ToggleRootRaycastTarget(false);
    _continueBtn->OnClick.Add(this, [this] { _visibilityToggle->SetOn(false); });
    _visibilityToggle->OnValueChanged.Add(this, [this](bool isOn) {
        // The toggle has already flipped when this runs. During a slide it is set back, silently
        // so that this handler is not called again.
        if (_sliding.IsRunning())
            _visibilityToggle->SetOnSilently(!isOn);
        else
            _sliding = StartRoutine(Slide(isOn));
    });
}

void EventDeckEditorOverlay::Show() {
    Object().SetActive(true);
    // Must come before the toggle is set at the end, as the handler would refuse the change while
    // a slide is running.
    _sliding.Stop();
    _slidePanel->SetAnchoredPosition({-_slidePanel->Width(), _slidePanel->AnchoredPosition().y});
    // Set to off without a slide, so that switching it on below is a real change and starts one.
    _visibilityToggle->SetOnSilently(false);
    _deckRulesContainer->SetActive(true);
    UpdateUi();
    // On a squarish screen only the toggle closes the panel.
    (PlatformUtils::IsAspectSquarish() ? AnimationUtils::PlayFadeOutAnimation : AnimationUtils::PlayFadeInAnimation)(
        _continueBtn->Object(), {.Immediate = true});
    _visibilityToggle->SetOn(true);
}

Routine EventDeckEditorOverlay::Slide(bool isIn) {
    CanvasGroup& controls = *_slidePanel->GetComponent<CanvasGroup>();
    // The controls take no input while the panel moves; they are released after the wait.
    controls.SetInteractable(false);
    AudioPlaybackManager::PlayFxSfxAudio(isIn ? "ui_reward_deckopen" : "Db_selectbuilderswitch", 0);
    if (isIn) {
        _deckRulesContainer->SetActive(true);
        AnimationUtils::PlayFadeInAnimation(*_bkdOverlay);
    } else {
        AnimationUtils::PlayFadeOutAnimation(*_bkdOverlay);
        // Only `Show` brings it back: whoever opens the panel again closes it with the toggle.
        AnimationUtils::PlayFadeOutAnimation(_continueBtn->Object());
    }
    // A panel 400 wide rests at x = -400 when hidden and at 0 when shown; y is kept.
    Tween::AnchoredPosition(*_slidePanel, {isIn ? 0 : -_slidePanel->Width(), _slidePanel->AnchoredPosition().y},
                            {.Seconds = _animSeconds, .Curve = Curve::EaseInOut});
    // Lasts as long as the tween. If `Show` stops the routine here, the lines below are skipped,
    // and the slide it starts next makes the controls usable again.
    co_await WaitSeconds(_animSeconds);

    controls.SetInteractable(true);
    // Sliding out, the rules stay visible until the movement has ended; sliding in, they were
    // already switched on above.
    _deckRulesContainer->SetActive(isIn);
    // Comes last, so the panel is in its final state when the listener runs.
    if (!isIn && OnHidden)
        OnHidden();
}

bool EventDeckEditorOverlay::HandleEscape() {
    // False means that the key was not used: the panel is closed already, or it is still moving
    // and the toggle would only flip back.
    if (!_visibilityToggle->IsOn() || _sliding.IsRunning())
        return false;
    _visibilityToggle->SetOn(false);
    return true;
}

// --- The rules ---

void EventDeckEditorOverlay::UpdateUi() {
    Ptr<EventDescriptionStruct> event = UIDeckUtils::CurrentEvent();
    // Without an event the panel keeps whatever it showed before.
    if (!event)
        return Log::Warning("EventDeckEditorOverlay.UpdateUi() called but Event service is not ready");
    const auto texts = EventTexts::FindOrWarn(*event, "EventDeckEditorOverlay.UpdateUi");
    _eventNameText->SetText(texts.title);
    _shortDescriptionText->SetText(texts.shortDescription);
    _numCopiesAllowedText->SetText(Localized("events.deckRules.cardCopies.value", event->maxCardTypeCopiesAllowed));
    _availabilityText->SetKey(event->allowUnownedCards ? "events.deckRules.cardAvailability.unowned"
                                                       : "events.deckRules.cardAvailability.owned");
    PopuplateCardList(event->deckRulesCardTypeBlacklists, *_blacklistCardHolder);
    PopuplateCardList(event->deckRulesCardTypeWhitelists, *_whitelistCardHolder);
    ShowAttributesAndRarities(*event);
    ShowSets(*event);
    ShowCosts(*event);
}

void EventDeckEditorOverlay::ShowAttributesAndRarities(const EventDescriptionStruct& event) {
    // The icons are fixed children, matched by their object names, so renaming one breaks its
    // rule. Attributes are listed when forbidden, rarities when allowed, hence the opposite tests.
    for (const Ref<SceneObject>& icon : _allowedAttributeIcons->Children())
        icon->SetActive(!Lists::Contains(event.deckRulesDisallowedAttributes, icon->Name()));
    for (const Ref<SceneObject>& icon : _allowedRarityIcons->Children())
        icon->SetActive(Lists::Contains(event.deckRulesAllowedRarities, icon->Name()));
    _allowedRarityIcons->Parent()->SetActive(!event.deckRulesAllowedRarities.empty());
}

void EventDeckEditorOverlay::ShowSets(const EventDescriptionStruct& event) {
    BeginRule(*_allowedSetIcons, !event.deckRulesAllowedCollections.empty());
    const auto& sets = GameManager::Instance().Config->CardCollection;
    auto isAllowed = [&](const Ptr<CardSet>& set) {
        // The event lists sets by the hash of their name, not by the name itself.
        return Lists::Contains(event.deckRulesAllowedCollections, MurmurHash3::Hash(set->Name));
    };
    // Worked out ahead of the loop, since the first promotional set need not be the allowed one.
    // If only the second of two is allowed, the icon is still made at the first, with its tooltip
    // and sprite, and the second finds the name taken.
    const bool arePromosAllowed =
        std::ranges::any_of(sets, [&](const Ptr<CardSet>& set) { return set->DisplayAsPromo && isAllowed(set); });
    for (const Ptr<CardSet>& set : sets) {
        // The first promotional set stands for all of them.
        const std::string name = set->DisplayAsPromo ? UIDeckUtils::SetNamePromo_ : set->Name;
        if (!(set->DisplayAsPromo ? arePromosAllowed : isAllowed(set)) || _allowedSetIcons->FindChild(name))
            continue;
        Ref<SceneObject> icon = SceneObject::Copy(_setIconTemplate, _allowedSetIcons.Get());
        icon->SetName(name);
        icon->GetComponent<TooltipTrigger>()->SetLocKeys(
            {set->DisplayName.RawKey.empty() ? set->Name : set->DisplayName.RawKey});
        // The sprite may arrive after the icon has been removed by another `Show`, so the callback
        // checks its own reference first.
        StartRoutine(UIResourceManager::Instance()->GetSetIcon(set, [icon](Asset<Sprite> sprite) {
            if (icon)
                icon->GetComponent<Image>()->SetSprite(sprite);
        }));
    }
}

void EventDeckEditorOverlay::ShowCosts(const EventDescriptionStruct& event) {
    BeginRule(*_disallowedMagicaCosts, !event.deckRulesDisallowedCosts.empty());
    // The set sorts the costs and drops duplicates: 7, 3, 3 becomes 3, 7. Costs outside 0 to the
    // event's maximum get no icon.
    for (int32_t cost : std::set(event.deckRulesDisallowedCosts.begin(), event.deckRulesDisallowedCosts.end())) {
        if (cost < 0 || cost > event.maxManaCost)
            continue;
        Ref<SceneObject> icon = SceneObject::Copy(_costIconTemplate, _disallowedMagicaCosts.Get());
        icon->SetName(Format("MagicaCost_{0}", cost));
        icon->GetComponentInChildren<Label>(Inactive::Include)->SetText(std::to_string(cost));
    }
}

void EventDeckEditorOverlay::PopuplateCardList(const std::vector<int32_t>& cardIds, SceneObject& holder) {
    BeginRule(holder, !cardIds.empty());
    for (int32_t id : cardIds) {
        Ptr<Card> card = GameManager::Instance().GetCard(id);
        // An unknown id costs only its own row; the rest of the list is still built.
        if (!card) {
            Log::Warning(Format("EventDeckEditorOverlay.PopuplateCardList() failed to find list card with id:{0}", id));
            continue;
        }
        Ref<DeckCardSmall> row = CardFactory::Instance()->CloneDeckCardSmall(&holder);
        row->ToggleClickable(false);
        row->SetData(card, 1);
        const auto& halves = card->DoubleCardReferences;
        for (size_t i = 0;
             const auto& tile : row->Object().GetComponentsInChildren<CardTileComponentVisuals>(Inactive::Include)) {
            // Each tile of a double card previews its own half: with halves 11 and 12, the first
            // tile shows 11 and the second 12. An ordinary card has no halves, so its tiles fall
            // back to the card's own id.
            tile->Object().AddComponent<ShowCardOnHover>()->SetData(
                i < halves.size() ? halves[i].resourceId : id, false,
                {.TooltipDeckCard = _tooltipDeckCard, .AnchorEdge = RectangleEdge::Right});
            i++;
        }
    }
}
