/*
 * Holds graveyards, played actions and borne items in four lists that are searched by net uid. An
 * item's bearer lives in the item's own ItemTarget, so the bond ends when the item is dropped from
 * ItemBoard. A discard only marks its side dirty, and UpdateDirtyGraveyardUi raises the event
 * later, while a removal from a graveyard raises it at once.
 */
#include "match/board/BoardPiles.h"

#include "base/Lists.h"
#include "cards/Card3D.h"
#include "match/protocol/PlayerService.pb.h"

namespace {

using Cards = BoardPiles::Cards;

Ptr<ClientCard> FindIn(const Cards& cards, int32_t cardNetUid) {
    return Lists::FindIf(cards, [&](const auto& card) { return card->NetUid.Id == cardNetUid; });
}

// Takes the match before erasing, so the caller still holds the card. Duplicates of the uid go
// too; without a match the list stays as it is and null comes back.
Ptr<ClientCard> RemoveFrom(Cards& cards, int32_t cardNetUid) {
    Ptr<ClientCard> first = FindIn(cards, cardNetUid);
    std::erase_if(cards, [&](const auto& card) { return card->NetUid.Id == cardNetUid; });
    return first;
}

// `makeEntry` is asked for an item that is not listed yet.
void SetBearer(Cards& items, int32_t itemNetUid, CardNetUid bearer, FunctionRef<Ptr<ClientCard>()> makeEntry) {
    if (!bearer.IsValid()) {
        RemoveFrom(items, itemNetUid);
        return;
    }
    Ptr<ClientCard> item = FindIn(items, itemNetUid);
    if (!item)
        item = items.emplace_back(makeEntry());
    item->ItemTarget = bearer;
}

}  // namespace

Cards& BoardPiles::Graveyard(PlayerControllerType side) {
    // Any value but Player, Count included, lands on the opponent's pile.
    return side == PlayerControllerType::Player ? PlayerGraveyard : OpponentGraveyard;
}

void BoardPiles::Discard(Ptr<ClientCard> card, PlayerControllerType side) {
    Graveyard(side).push_back(std::move(card));
    SetGraveyardUiDirty(side);
}

Ptr<ClientCard> BoardPiles::FindNonVisualClientCard(int32_t cardNetUid) const {
    for (const Cards* cards : {&PlayerGraveyard, &OpponentGraveyard, &ActionBoard, &ItemBoard}) {
        if (auto card = FindIn(*cards, cardNetUid))
            return card;
    }
    return nullptr;
}

Ptr<ClientCard> BoardPiles::RemoveNonVisualClientCard(int32_t cardNetUid) {
    for (PlayerControllerType side : BothPlayers) {
        if (auto card = RemoveFrom(Graveyard(side), cardNetUid)) {
            OnGraveyardChanged(side);
            return card;
        }
    }
    if (auto action = RemoveFrom(ActionBoard, cardNetUid))
        return action;
    auto item = RemoveFrom(ItemBoard, cardNetUid);
    // Raised once the item has left ItemBoard, so a listener that asks GetItemOwner for it no
    // longer finds this bearer.
    if (item && item->ItemTarget.IsValid())
        OnItemLost(item->ItemTarget);
    return item;
}

void BoardPiles::UpdateDirtyGraveyardUi() {
    for (PlayerControllerType side : BothPlayers) {
        // The flag is cleared before the event, so a listener that marks the same side again is
        // heard at the next call. Three discards on one side raise one event.
        if (std::exchange(_graveyardDirty[side], false))
            OnGraveyardChanged(side);
    }
}

std::vector<int32_t> BoardPiles::GatherValidTargetCemeteryCards(const CcgRpc::CardCommandState& commandState,
                                                                PlayerControllerType side) {
    std::vector<int32_t> uids;
    for (const auto* targets :
         {&commandState.active_ability_targets(), &commandState.attack_targets(), &commandState.play_targets()})
        uids.insert(uids.end(), targets->begin(), targets->end());
    for (const CcgRpc::HistoryCard& card : commandState.display_cards())
        uids.push_back(card.card_net_uid());
    // A uid that is both an attack and a play target stays in twice. Count is tested first because
    // Graveyard would take it for the opponent.
    std::erase_if(uids,
                  [&](int32_t uid) { return side == PlayerControllerType::Count || !FindIn(Graveyard(side), uid); });
    return uids;
}

// ---- Items ----

void BoardPiles::UpdateItemOwner(const Ref<Card3D>& itemCard, const Ref<Card3D>& ownerCard) {
    if (itemCard && itemCard->ClientCard) {
        SetBearer(ItemBoard, itemCard->NetUid().Id, ownerCard ? ownerCard->NetUid() : CardNetUid(),
                  [&] { return itemCard->ClientCard; });
    }
}

void BoardPiles::UpdateItemOwner(const CcgRpc::HistoryCard& itemCard, CardNetUid ownerCard) {
    // Read before SetBearer overwrites it. An item going from bearer 5 to 8 reports 5; a first or
    // unchanged bearer reports nothing.
    const CardNetUid lastOwner = GetItemOwner(CardNetUid(itemCard.card_net_uid()));
    SetBearer(ItemBoard, itemCard.card_net_uid(), ownerCard, [&] { return Make<ClientCard>(itemCard); });
    if (lastOwner.IsValid() && lastOwner != ownerCard)
        OnItemLost(lastOwner);
}

CardNetUid BoardPiles::GetItemOwner(CardNetUid itemNetUid) const {
    Ptr<ClientCard> item = FindIn(ItemBoard, itemNetUid.Id);
    return item ? item->ItemTarget : CardNetUid();
}
