/*
 * Keeps idle card objects in two stacks, one for support cards and one for the others, so that a
 * match can take and return them instead of building new ones. Initialize fills the stacks from
 * the game configuration, GetLaneCard pops a card and builds one if its stack is empty, and
 * ReturnCard resets it and pushes it back. FXFactory must have loaded its card templates before,
 * since without a template no card is built. Cards come out inactive; showing them is up to the
 * caller.
 */
#include "cards/MatchCardPool.h"

#include "cards/effects/FXFactory.h"
#include "config/GameManager.h"
#include "rules/effects/players/PlayerStateActions.h"

// Adds up the values of those start actions that set the hand size; other actions count as
// nothing.
static int32_t StartingHandSize(const GameProperties& properties) {
    int32_t size = 0;
    for (const auto& start : properties.GameStartActions) {
        auto setting = start.Action.As<PlayerActions::SetAttribute>();
        if (setting && setting->AttributeName == AttributeType::HandSize)
            size += setting->Value;
    }
    return size;
}

static int32_t CapacityOf(const GameConfiguration& config, GameZoneName name) {
    auto zone = std::ranges::find(config.Zones, name, &GameZone::Name);
    if (zone == config.Zones.end())
        return 0;
    int32_t capacity = 0;
    // Lanes without a limit answer a negative capacity, and count as 0.
    for (const auto& lane : (*zone)->LaneList)
        capacity += std::max(lane->GetCapacity(), 0);
    return capacity;
}

void MatchCardPool::Initialize(Ref<Camera> facingCamera) {
    _facingCamera = facingCamera;
    const GameConfiguration& config = *GameManager::Instance().Config;
    int32_t players = config.Properties->NumPlayers;
    // One more than the starting hand. With a start of 4, lanes for 6 creatures and 2 players, 2 *
    // (5 + 6) = 22 default cards are built.
    const int32_t inHand = StartingHandSize(*config.Properties) + 1;
    const int32_t inLanes = CapacityOf(config, GameZoneName::CreatureBoard);
    Fill(_defaultCards, CardPrefabType::Default, players * (inHand + inLanes));
    Fill(_supportCards, CardPrefabType::Support, players * CapacityOf(config, GameZoneName::SupportBoard));
}

Ref<Card3D> MatchCardPool::GetLaneCard(GameZoneName zoneName) {
    bool isSupport = zoneName == GameZoneName::SupportBoard;
    Ref<Card3D> card =
        isSupport ? PopCard(_supportCards, CardPrefabType::Support) : PopCard(_defaultCards, CardPrefabType::Default);
    if (!card)
        return nullptr;
    if (!isSupport) {
        card->SetLayoutStyle(zoneName == GameZoneName::CreatureBoard ? CardVisualLayoutType::Board
                                                                     : CardVisualLayoutType::Default);
    }
    card->SetGameboardScalingActive(true);
    return card;
}

void MatchCardPool::ReturnCard(const Ref<Card3D>& returned) {
    // Handlers of the reset may clear the caller's reference.
    Ref<Card3D> card = returned;
    card->ResetState();
    card->Object().SetActive(false);
    card->Object().SetParent(nullptr, Placement::KeepLocal);
    card->Transform().SetRotation(Quaternion::Identity);
    // The stack follows from the zone type the card reports after its reset, not from where it was
    // taken.
    Stack& stack = card->GetVisualZoneType() == GameZoneName::SupportBoard ? _supportCards : _defaultCards;
    // A card returned twice is stored once; otherwise two later callers would get the same object.
    if (std::ranges::find(stack, card) == stack.end())
        stack.push_back(card);
}

void MatchCardPool::Flush() {
    for (Stack* stack : {&_defaultCards, &_supportCards}) {
        // The stack is emptied before its cards are destroyed, so the list being walked is no
        // longer the member and cannot change underneath the loop.
        for (const Ref<Card3D>& card : std::exchange(*stack, {})) {
            if (card)
                SceneObject::Destroy(&card->Object());
        }
    }
}

size_t MatchCardPool::IdleCount(CardPrefabType type) const {
    return (type == CardPrefabType::Support ? _supportCards : _defaultCards).size();
}

Ref<Card3D> MatchCardPool::CreateCard3DInstance(CardPrefabType type) const {
    Ref<FXFactory> factory = FXFactory::Instance();
    Ref<SceneObject> object = factory ? factory->GetCardInstance(type, nullptr) : nullptr;
    if (!object)
        return nullptr;
    Ref<Card3D> card = object->GetComponent<Card3D>();
    card->SetFacingCamera(_facingCamera);
    object->SetActive(false);
    return card;
}

Ref<Card3D> MatchCardPool::PopCard(Stack& stack, CardPrefabType type) const {
    // Entries that have become null go first, so that an empty stack really means there is nothing
    // to reuse.
    std::erase(stack, nullptr);
    if (stack.empty())
        return CreateCard3DInstance(type);
    Ref<Card3D> card = stack.back();
    stack.pop_back();
    return card;
}

void MatchCardPool::Fill(Stack& stack, CardPrefabType type, int32_t count) const {
    for (int32_t i = 0; i < count; i++) {
        if (Ref<Card3D> card = CreateCard3DInstance(type))
            stack.push_back(card);
    }
}
