/*
 * Keeps the values that a match holds for one player: attributes in a list searched by name, rare
 * attributes and action levels in maps. SetAttribute is the one way by which these methods write a
 * plain attribute, so ModifyAttribute shares its floor of 0. Lookups that find nothing return an
 * empty result, and a missing action level reads as 0.
 */
#include "rules/state/PlayerState.h"

#include <algorithm>

#include "base/Lists.h"
#include "config/GameManager.h"

template <class Attributes>
static auto FindAttribute(Attributes& attributes, AttributeType name) {
    return Lists::Find(attributes, name, &PlayerAttribute::Name);
}

std::optional<PlayerAttribute> PlayerState::GetAttribute(AttributeType name) const {
    const PlayerAttribute* attribute = FindAttribute(Attributes, name);
    return attribute ? std::optional(*attribute) : std::nullopt;
}

PlayerAttributeQueryResult PlayerState::QueryAttribute(AttributeType name) const {
    const PlayerAttribute* attribute = FindAttribute(Attributes, name);
    return attribute ? PlayerAttributeQueryResult{attribute->Value, true} : PlayerAttributeQueryResult();
}

void PlayerState::SetAttribute(AttributeType name, int32_t value) {
    value = std::max(value, 0);
    if (PlayerAttribute* attribute = FindAttribute(Attributes, name))
        attribute->Value = value;
    else
        Attributes.push_back({name, value});
}

// From 2, an addend of -5 stores 0, and the 3 beyond are lost.
void PlayerState::ModifyAttribute(AttributeType name, int32_t addend) {
    SetAttribute(name, QueryAttribute(name).Value + addend);
}

CardAttributeQueryResult PlayerState::QueryAttribute(RareAttributeType name) const {
    const int32_t* value = RareAttributes.Find(name);
    return value ? CardAttributeQueryResult{*value, true} : CardAttributeQueryResult();
}

void PlayerState::SetRareAttribute(RareAttributeType name, int32_t value) {
    RareAttributes[name] = value;
}

int32_t PlayerState::GetActionLevel(int32_t cardId) const {
    const int32_t* level = ActionLevels.Find(cardId);
    return level ? *level : 0;
}

void PlayerState::IncrementActionLevel(int32_t cardId) {
    Ptr<Card> card = GameManager::Instance().GetCard(cardId);
    // With three entries, the level goes from 0 to 1 to 2 and stays there. For an unknown card
    // nothing is stored.
    int32_t next = GetActionLevel(cardId) + 1;
    if (card && next < static_cast<int32_t>(card->ActionPlayInformation.size()))
        ActionLevels[cardId] = next;
}
