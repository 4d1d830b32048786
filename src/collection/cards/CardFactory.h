#pragma once

#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardSmall.h"
#include "engine/Singleton.h"

// Where the menus get their cards. Outlives all scenes.
class CardFactory : public Singleton<CardFactory> {
    DESCRIBED(CardFactory, Component)

public:
    bool IsReady() const;

    // A bare card for the world; none before the factory is ready.
    Ref<Card3D> CloneCard() const;
    Ref<DeckCard> CloneDeckCard(SceneObject* parent = nullptr, bool isEnabled = true) const;
    Ref<DeckCardSmall> CloneDeckCardSmall(SceneObject* parent = nullptr) const;
    // One widget for all previews; whoever shows it takes it below a parent of their own.
    Ref<DeckCard> GetSharedHoverCard();

    // Turns a card over with the effect for packs or for rewards. Without a card nothing is called.
    void PlayPackOpenRevealFx(Ref<Card3D> card, std::function<void()> onFxFinished, bool useRewardReveal);
    static Routine LoadPackOpenRevealFx();

private:
    void OnRegistration() override { Object().KeepOverSceneChanges(); }
    static Routine Reveal(Ref<Card3D> card, std::function<void()> onFxFinished, bool useRewardReveal);

    Asset<ObjectTemplate> _deckCardTemplate;
    Asset<ObjectTemplate> _deckCardTemplate_Mobile;
    Asset<ObjectTemplate> _deckCardSmallTemplate;
    Asset<ObjectTemplate> _deckCardSmallTemplate_Mobile;

    Ref<DeckCard> _sharedHoverCard;
};
