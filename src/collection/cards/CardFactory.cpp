/*
 * Makes the card objects of the menus: bare 3D cards from FXFactory, and widgets or rows copied
 * from templates chosen by platform. It also lends out one shared hover card and plays the reveal
 * effects. Bare cards depend on FXFactory, so IsReady should be asked first.
 */
#include "collection/cards/CardFactory.h"

#include "cards/Card3D.h"
#include "cards/effects/CardEffects.h"
#include "cards/effects/FXFactory.h"
#include "engine/content/ObjectTemplate.h"
#include "ui/PlatformUtils.h"
#include "ui/windows/UiHideOnOcclude.h"

DESCRIBE(CardFactory, _deckCardTemplate, _deckCardTemplate_Mobile, _deckCardSmallTemplate,
         _deckCardSmallTemplate_Mobile);

bool CardFactory::IsReady() const {
    // An existing FXFactory is not enough; it must have finished loading too.
    return FXFactory::Instance() && !FXFactory::Instance()->IsLoading();
}

Ref<Card3D> CardFactory::CloneCard() const {
    Ref<SceneObject> card = FXFactory::Instance()->GetCardInstance(CardPrefabType::Default, nullptr);
    return card ? card->GetComponent<Card3D>() : nullptr;
}

Ref<DeckCard> CardFactory::CloneDeckCard(SceneObject* parent, bool isEnabled) const {
    // Widgets choose by the size of the controls, rows further below by the layout, so a device
    // may get the mobile form of one and not of the other.
    const auto& form = PlatformUtils::HasLargeControls() ? _deckCardTemplate_Mobile : _deckCardTemplate;
    auto widget = SceneObject::Copy(form, parent)->GetComponent<DeckCard>();
    widget->SetEnabled(isEnabled);
    return widget;
}

Ref<DeckCardSmall> CardFactory::CloneDeckCardSmall(SceneObject* parent) const {
    const auto& form = PlatformUtils::IsMobileLayout() ? _deckCardSmallTemplate_Mobile : _deckCardSmallTemplate;
    return SceneObject::Copy(form, parent)->GetComponent<DeckCardSmall>();
}

Ref<DeckCard> CardFactory::GetSharedHoverCard() {
    // Made on first use and again if the widget is gone. It takes no pointer hits, so a preview
    // under the pointer cannot disturb the hover that called for it.
    if (!_sharedHoverCard) {
        _sharedHoverCard = CloneDeckCard();
        _sharedHoverCard->ToggleDisplay(false);
        _sharedHoverCard->ToggleRootRaycastTarget(false);
        _sharedHoverCard->Object().AddComponent<UiHideOnOcclude>();
    }
    return _sharedHoverCard;
}

void CardFactory::PlayPackOpenRevealFx(Ref<Card3D> card, std::function<void()> onFxFinished, bool useRewardReveal) {
    if (card)
        StartRoutine(Reveal(card, std::move(onFxFinished), useRewardReveal));
}

Routine CardFactory::Reveal(Ref<Card3D> card, std::function<void()> onFxFinished, bool useRewardReveal) {
    // Remembered now, because the card is put back under this parent once the effect has played.
    Ref<SceneObject> parent = card->Object().Parent();
    if (card->ClientCard && card->ClientCard->BaseCard)
        co_await CardEffects::Get().Play(
            card, useRewardReveal ? CardFxAction::RewardCardReveal : CardFxAction::PackOpenCardReveal);
    // The card may have been destroyed during the wait. The callback below runs even so, and also
    // when the card had no data and no effect was played, so callers can rely on it to go on.
    if (card)
        card->Object().SetParent(parent.Get(), Placement::KeepWorld);
    if (onFxFinished)
        onFxFinished();
}

Routine CardFactory::LoadPackOpenRevealFx() {
    return CardEffects::Get().Preload(CardFxAction::PackOpenCardReveal);
}
