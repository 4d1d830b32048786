/*
 * Plays the items that change cards where they lie, from healing and damage to buffs, silence,
 * cover and links. Many sequences just hand the item to PlayCardFx; others add a step around it,
 * such as a flash on the actor, a keyword display or a rebuilt card. Link items change the card
 * models before any effect plays, while silence rebuilds its cards after the effect.
 */
#include <algorithm>

#include "cards/Card3D.h"
#include "match/board/BoardState.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"

using namespace SequenceFxUtils;
using namespace SequenceUtils;

// --- The item's effect on each of its cards, and nothing else ---

#define EFFECT_SEQUENCE(T, historyType) ONE_STEP_SEQUENCE(T, historyType, PlayCardFx(board, data))

// These have no step before or after the effect. A type that needs one takes SEQUENCE and a body
// of its own, as the damage items do.
EFFECT_SEQUENCE(SequenceCardHeal, ACTION_HEAL)
EFFECT_SEQUENCE(SequenceCardFreeze, ACTION_FREEZE)
EFFECT_SEQUENCE(SequenceCardDebuff, ACTION_DEBUFF)
EFFECT_SEQUENCE(SequenceCopyKeywords, ACTION_COPY_KEYWORDS)
EFFECT_SEQUENCE(SequenceStealKeywords, ACTION_STEAL_KEYWORDS)
EFFECT_SEQUENCE(SequenceCopyItems, ACTION_COPY_ITEMS)
EFFECT_SEQUENCE(SequenceStealItems, ACTION_STEAL_ITEMS)
EFFECT_SEQUENCE(SequenceChangeCard, ACTION_CHANGE_CARD)
EFFECT_SEQUENCE(SequenceTreasureHunt, ACTION_TREASURE_HUNT)

// --- Damage ---

static void FlashOnActor(const MatchLogAnimationData& data, const BoardState& board, UIGameMechanicTypes mechanic) {
    auto actor = board.FindCardByNetUid(data.ActionData->actor_card_net_uid());
    if (actor && mechanic != UIGameMechanicTypes::Invalid)
        actor->ShowMechanicFx(mechanic);
}

// Only the shared default is swapped for the attack default, found by comparing the definitions.
// An effect of the card's own stays after a blow, and so does a null.
static Ptr<CardFxDefinition> FindDamageEffect(const MatchLogAnimationData& data) {
    using SequenceDataLookup::FindDefaultFxDefinition;
    Ptr<CardFxDefinition> effect = FindFxDefinition(data);
    // After a blow, the usual bolt would look like a second one.
    const bool isPlainBlow = data.FollowsBlow && effect && effect == FindDefaultFxDefinition(CardFxAction::Damage);
    return isPlainBlow ? FindDefaultFxDefinition(CardFxAction::Attack) : effect;
}

SEQUENCE(SequenceCardDamage, ACTION_DAMAGE) {
    // The mechanic is read from the header, but the flashing card is the actor of ActionData.
    FlashOnActor(*data, *board, UIGameMechanicTypes(data->HeaderContext->mechanic_type()));
    co_await PlayCardFx(board, data, FindDamageEffect(*data));
}

SEQUENCE(SequenceDrain, ACTION_DRAIN) {
    FlashOnActor(*data, *board, UIGameMechanicTypes::Drain);
    co_await PlayCardFx(board, data);
}

// --- Buffs and keywords ---

MERGED_SEQUENCE(SequenceCardBuff, ACTION_BUFF) {
    co_await PlayGainKeywords(data, board, KeywordGain::WithBuff);
    co_await PlayCardFx(board, data);
}

MERGED_SEQUENCE(SequenceCardBuffSimultaneous, ACTION_BUFF_SIMULTANEOUS) {
    co_await PlayGainKeywordsSimultaneous(data, board, KeywordGain::WithBuff);
    co_await PlayCardFx(board, data);
}

ONE_STEP_SEQUENCE(SequenceGainKeywords, ACTION_GAIN_KEYWORDS, PlayGainKeywords(data, board, KeywordGain::Alone))
ONE_STEP_SEQUENCE(SequenceGainKeywordsSimultaneous, ACTION_GAIN_KEYWORDS_SIMULTANEOUS,
                  PlayGainKeywordsSimultaneous(data, board, KeywordGain::Alone))

// --- Silence and cover ---

SEQUENCE(SequenceCardSilence, ACTION_SILENCE) {
    // Awaited first, so the card keeps its old look until the effect has run.
    co_await PlayCardFx(board, data);
    // Building the card anew removes each attribute that its new record doesn't carry.
    for (const CcgRpc::HistoryCard& record : data->ActionData->affected_cards_array()) {
        if (auto card = board->FindCardByNetUid(record.card_net_uid()))
            card->SetCardAndRefreshVisuals(CreateClientCard(record), board);
    }
    co_await NextFrame();
}

SEQUENCE(SequenceCover, ACTION_COVER) {
    for (const CcgRpc::HistoryCard& record : data->ActionData->affected_cards_array()) {
        if (auto card = board->FindCardByNetUid(record.card_net_uid())) {
            // Only this attribute changes on the existing model; the redraw must follow it to show
            // the cover.
            card->ClientCard->SetAttribute(AttributeType::Cover, 1);
            card->RefreshAllVisuals(board);
        }
    }
    co_await NextFrame();
}

// --- Links, which both cards know ---

static void AddLink(const BoardState& board, int32_t from, int32_t to) {
    // Doesn't look for an existing entry, so linking the same pair twice stores two.
    if (auto card = FindModel(board, from))
        card->Links.push_back({to});
}

static void RemoveLink(const BoardState& board, int32_t from, int32_t to) {
    auto card = FindModel(board, from);
    if (!card)
        return;
    // Erases the first match only: removing 4 from {4, 7, 4} leaves {7, 4}.
    if (auto link = std::ranges::find(card->Links, to, &ClientLinkData::LinkedCardNetId); link != card->Links.end())
        card->Links.erase(link);
}

static void ChangeLinks(const BoardState& board, const CcgRpc::HistoryItem& action, decltype(&AddLink) change) {
    // Writes both directions. With actor 10 and affected cards 21 and 22 the calls are 10 to 21,
    // 21 to 10, 10 to 22 and 22 to 10.
    for (const CcgRpc::HistoryCard& record : action.affected_cards_array()) {
        change(board, action.actor_card_net_uid(), record.card_net_uid());
        change(board, record.card_net_uid(), action.actor_card_net_uid());
    }
}

SEQUENCE(SequenceLink, ACTION_LINK) {
    ChangeLinks(*board, *data->ActionData, &AddLink);
    co_await PlayCardFx(board, data);
}

SEQUENCE(SequenceRemoveLink, ACTION_REMOVE_LINK) {
    ChangeLinks(*board, *data->ActionData, &RemoveLink);
    // An item without an asset of its own plays no effect and just updates the attributes.
    if (data->ActionData->asset_hash() != CardFxRelationData::InvalidAssetHash_)
        co_await PlayCardFx(board, data);
    else
        UpdateModifiedAttributesMultiple(*board, *data);
}
