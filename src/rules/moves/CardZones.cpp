/*
 * Defines the changes of a card's zone, lane and type, each of which only passes its name to
 * NotBuilt and leaves the card's fields alone.
 */
#include "rules/state/ServerCard.h"

#include "rules/NotBuilt.h"

void ServerCard::ChangeZone(const GameZone& newZone, CardLaneType newLaneType, CardLaneType newExtraLaneType,
                            PlayerState& newZoneOwner, int32_t newLaneIndex, CardNetUid cardNetUid, bool transformed) {
    NotBuilt("ServerCard.ChangeZone");
}

void ServerCard::ChangeLane(CardLaneType newLaneType, CardLaneType newExtraLaneType, int32_t newLaneIndex) {
    NotBuilt("ServerCard.ChangeLane");
}

void ServerCard::UpdateLaneTypes(CardLaneType newLaneType, CardLaneType newExtraLaneType) {
    NotBuilt("ServerCard.UpdateLaneTypes");
}

void ServerCard::ChangeCard(int32_t newCardId) {
    NotBuilt("ServerCard.ChangeCard");
}

// CreateCardAtPosition calls this for each card it makes, before the card leaves purgatory.
void ServerCard::OverrideCardType(int32_t cardId) {
    NotBuilt("ServerCard.OverrideCardType");
}

void ServerCard::FinishCemeteryCreation(ServerCard& originalCard) {
    NotBuilt("ServerCard.FinishCemeteryCreation");
}
