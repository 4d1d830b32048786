#pragma once

#include <vector>

#include "cards/Card3D.h"

// The card objects of one match, so that none has to be built while it plays.
class MatchCardPool final : public Record {
public:
    // Builds as many as the hands and lanes can hold at the start.
    void Initialize(Ref<Camera> facingCamera);
    // Inactive and unbound. None when the template is missing.
    Ref<Card3D> GetLaneCard(GameZoneName zoneName);
    void ReturnCard(const Ref<Card3D>& card);
    // Destroys the idle cards.
    void Flush();
    size_t IdleCount(CardPrefabType type) const;

private:
    using Stack = std::vector<Ref<Card3D>>;

    Ref<Card3D> CreateCard3DInstance(CardPrefabType type) const;
    Ref<Card3D> PopCard(Stack& stack, CardPrefabType type) const;
    void Fill(Stack& stack, CardPrefabType type, int32_t count) const;

    Stack _defaultCards;
    Stack _supportCards;
    Ref<Camera> _facingCamera;
};
