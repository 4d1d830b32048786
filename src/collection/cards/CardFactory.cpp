#include "collection/cards/CardFactory.h"

#include "cards/Card3D.h"
#include "cards/effects/FXFactory.h"
#include "cards/effects/SequenceDataLookup.h"
#include "engine/content/ObjectTemplate.h"
#include "match/board/effects/VisualDirector.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/windows/UiHideOnOcclude.h"

DESCRIBE(CardFactory) {
    FIELDS(_deckCardTemplate, _deckCardTemplate_Mobile, _deckCardSmallTemplate);
}

bool CardFactory::IsReady() const {
    return FXFactory::Instance() && !FXFactory::Instance()->IsLoading();
}

Ref<Card3D> CardFactory::CloneCard() const {
    Ref<SceneObject> card = FXFactory::Instance()->GetCardInstance(CardPrefabType::Default, nullptr);
    return card ? card->GetComponent<Card3D>() : nullptr;
}

Ref<DeckCard> CardFactory::CloneDeckCard(bool enabled, SceneObject* parent) const {
    const auto& form = PlatformUtils::HasLargeControls() ? _deckCardTemplate_Mobile : _deckCardTemplate;
    auto widget = SceneObject::Copy(form, parent)->GetComponent<DeckCard>();
    widget->SetEnabled(enabled);
    return widget;
}

Ref<DeckCardSmall> CardFactory::CloneDeckCardSmall(SceneObject* parent) const {
    return SceneObject::Copy(_deckCardSmallTemplate, parent)->GetComponent<DeckCardSmall>();
}

Ref<DeckCard> CardFactory::GetSharedHoverCard() {
    if (!_sharedHoverCard) {
        _sharedHoverCard = CloneDeckCard(true);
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
    Ref<SceneObject> parent = card->Object().Parent();
    Ptr<CardFxDefinition> definition = SequenceDataLookup::FindDefaultFxDefinition(
        useRewardReveal ? CardFxAction::RewardCardReveal : CardFxAction::PackOpenCardReveal);
    if (definition && card->ClientCard && card->ClientCard->BaseCard) {
        auto effect =
            SequenceDataLookup::InstantiateDefinitionAssetAsync(nullptr, card->ClientCard, nullptr, definition);
        co_await effect;
        if (Ref<VisualDirector> director = effect->Visual) {
            AnimationUtils::SetLayerRecursive(director->Object(), "3DUI");
            director->SetData(card);
            director->Play();
            co_await VisualDirector::WaitForComplete(director);
        }
    }
    if (card)
        card->Object().SetParent(parent.Get(), Placement::KeepWorld);
    if (onFxFinished)
        onFxFinished();
}

Routine CardFactory::LoadPackOpenRevealFx() {
    if (auto definition = SequenceDataLookup::FindDefaultFxDefinition(CardFxAction::PackOpenCardReveal))
        co_await SequenceDataLookup::PreloadDefinitionAssetAsync(definition, true);
}
