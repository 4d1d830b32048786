/*
 * Writes server cards as protocol records and finds the asset hashes for their effects. A full
 * card starts from the minimal one, whose position comes partly from the catalog, and then gains
 * its attributes, links, hangers, enchantments and hunts. For an enchanted double card, temporary
 * cards are made for the halves and sent through the same full description. The asset lookups
 * share one search, which tries the card's own relations before the configured defaults, and
 * ValidateFxAssetHash tells whether a hash leads to a usable definition.
 */
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/state/ServerCardCatalog.h"

namespace {

constexpr int32_t NoAsset = CardFxRelationData::InvalidAssetHash_;

// The card's own entry comes before the one that holds for all cards.
template <class Matches>
int32_t FindAssetHash(const Card* card, Matches matches) {
    auto findIn = [&](const std::vector<CardFxRelationData>& relations) { return Lists::FindIf(relations, matches); };
    const CardFxRelationData* relation = card ? findIn(card->CardFxRelations) : nullptr;
    // Reached without a card as well as when the card has no matching relation. An own relation
    // that matches ends the search even if its hash is NoAsset, so a card can switch a default
    // off.
    if (!relation)
        relation = findIn(GameManager::Instance().Config->CardFxDefaults);
    return relation ? relation->AssetHash : NoAsset;
}

// One with a text comes once for each stack, because clients count equal texts.
void AddEnchantments(CcgRpc::HistoryCard& record, const EnchantmentList& list, CcgRpc::EnchantmentType type) {
    for (const Ptr<EnchantmentInstance>& instance : list) {
        // With 3 stacks, an enchantment with a text gives three equal entries and one without
        // gives a single entry. With a text and 0 stacks it gives none.
        const bool isTold = !instance->Enchantment->DisplayText.RawKey.empty();
        for (int32_t told = 0; told < (isTold ? instance->Stacks : 1); told++)
            *record.add_enchantments() = ServerCard::HistoryCreate_Enchantment(*instance, type);
    }
}

// The halves of a double card, each with the enchantments that it would keep.
void AddComponentCards(CcgRpc::HistoryCard& record, const ServerCard& doubleCard, const ServerCardCatalog& catalog) {
    // Only the Enchantments list counts here. A double card that has nothing but permanent or
    // starting keyword enchantments is sent without components.
    if (doubleCard.Enchantments.empty() || !doubleCard.GetCard())
        return;
    for (const UniqueResourceReference& reference : doubleCard.GetCard()->DoubleCardReferences) {
        Ptr<Card> half = GameManager::Instance().GetCard(reference.resourceId);
        if (!half) {
            Log::Error(Format("{0} failed to find split card {1}", doubleCard.GetCardName(), reference.resourceId));
            // Goes on to the next reference, so one half that cannot be found does not keep the
            // other from being told.
            continue;
        }
        std::unique_ptr<ServerCard> component = catalog.CreateFakeComponentCard(doubleCard, reference.resourceId);
        if (!component)
            continue;
        for (const Ptr<EnchantmentInstance>& instance : doubleCard.Enchantments) {
            // Whether an enchantment is kept is judged against each half, so the same one may go
            // to both, to one or to neither. The component gets its own copy of the instance,
            // which keeps work on the temporary card away from the real card's instances.
            if (EnchantmentUtilities::ShouldDistributeOnSplit(*instance->Enchantment, *half))
                component->Enchantments.push_back(Make<EnchantmentInstance>(*instance));
        }
        // Has to run after the last enchantment is added and before the component is described.
        // That description comes back to AddComponentCards for the half, and stops there when the
        // half has no enchantments or no double card references of its own.
        component->RecalculateEnchantments();
        *record.add_componentcards() = component->HistoryCreate_FullStateCard(catalog);
    }
}

}  // namespace

// Describes the card as it is now, without hiding anything from any recipient. Fields that are set
// only under a condition stay unset otherwise, so their absence carries meaning too.
CcgRpc::HistoryCard ServerCard::HistoryCreate_FullStateCard(const ServerCardCatalog& cardCatalog) const {
    CcgRpc::HistoryCard record = HistoryCreate_MinimalCard(cardCatalog);
    record.set_hashealthdebuff(HasHealthDebuff);
    record.set_haspowerdebuff(HasPowerDebuff);
    record.set_hascostdebuff(HasCostDebuff);
    record.set_isrevealed(IsRevealed);
    record.set_is_full_state(true);
    record.set_silenced(Silenced);
    record.set_card_id(CardId);
    record.set_current_health(CurrentHealth);
    record.set_use_current_health(true);
    record.set_is_premium(Premium);
    record.set_total_ability_uses(TotalAbilityUse);
    record.set_creator_card_id(CreatorCardId);
    record.set_grants_auras(!Auras.empty());
    // True for a card without auras, since all_of holds for an empty list, so it means something
    // only together with grants_auras. With two auras, both must hide their effects for this to be
    // true.
    record.set_hideaurastatusfx(std::ranges::all_of(Auras, &Aura::HideStatusFx));
    // Sent only when the card data in use differs from CardId. If CardId is 100 and _card has the
    // id 250, the record carries 100 as card_id and 250 as the override.
    if (_card && _card->ResourceId.Id != CardId)
        record.set_override_card_id(_card->ResourceId.Id);
    // The catalog is asked only for a valid target. If the bearer is not found there, the field
    // stays unset and the stale id is not sent.
    if (const ServerCard* bearer = ItemTarget.IsValid() ? cardCatalog.FindDynamicCard(ItemTarget) : nullptr)
        record.set_item_owner_net_uid(bearer->NetUid.Id);

    // Counted beforehand so that both lists get their room at once instead of growing during the
    // loop.
    const auto attributeCount = static_cast<int>(std::ranges::count(_validAttributes, true));
    record.mutable_affected_attribute_name()->Reserve(attributeCount);
    record.mutable_affected_attribute_value()->Reserve(attributeCount);
    // The index itself is sent as the attribute's name, so the order of both arrays must match the
    // numbers that the clients know. Validity decides, not the value: if 2 and 5 are valid with
    // values 0 and 4, the lists become 2, 5 and 0, 4.
    for (size_t i = 0; i < NumAttributes; ++i) {
        if (!_validAttributes[i])
            continue;
        record.add_affected_attribute_name(static_cast<int32_t>(i));
        record.add_affected_attribute_value(_attributes[i]);
    }
    for (const auto& [name, value] : RareAttributes) {
        record.add_affected_rare_attribute_name(static_cast<int32_t>(name));
        record.add_affected_rare_attribute_value(value);
    }
    for (const auto& [name, value] : BaseOverrideAttributes) {
        record.add_base_override_attribute_name(static_cast<int32_t>(name));
        record.add_base_override_attribute_value(value);
    }
    for (const LinkedCard& link : LinkedCards)
        *record.add_links() = HistoryCreate_Link(link);
    for (const ServerCardHanger& hanger : Hangers)
        *record.add_hangers() = HistoryCreate_Hanger(hanger);
    // The three lists end up in one field of the record, and the type given with each is what
    // still tells them apart.
    AddEnchantments(record, PermanentEnchantments, CcgRpc::PERMANENT);
    AddEnchantments(record, StartingKeywordEnchantments, CcgRpc::STARTING_KEYWORD);
    AddEnchantments(record, Enchantments, CcgRpc::STANDARD);
    for (const HuntState& hunt : HuntStatus)
        *record.add_hunt_states() = HistoryCreate_TreasureHunt(hunt);
    AddComponentCards(record, *this, cardCatalog);
    return record;
}

CcgRpc::HistoryCard ServerCard::HistoryCreate_MinimalCard(const ServerCardCatalog& cardCatalog) const {
    CcgRpc::HistoryCard record;
    record.set_card_net_uid(NetUid.Id);
    *record.mutable_current_position() = HistoryCreate_CurrentPosition(cardCatalog);
    record.set_previous_game_zone_type(static_cast<int32_t>(PreviousGameZoneType));
    return record;
}

// Tells of one rare attribute only. The value is the caller's and is not compared with the card's
// own RareAttributes. Unlike the minimal card, this record leaves the previous zone type unset.
CcgRpc::HistoryCard ServerCard::HistoryCreate_RareAttributeCard(const ServerCardCatalog& cardCatalog,
                                                                RareAttributeType type, int32_t value) const {
    CcgRpc::HistoryCard record;
    record.set_card_net_uid(NetUid.Id);
    *record.mutable_current_position() = HistoryCreate_CurrentPosition(cardCatalog);
    record.add_affected_rare_attribute_name(static_cast<int32_t>(type));
    record.add_affected_rare_attribute_value(value);
    return record;
}

// Joins two sources: lane and index come from the catalog, while owner and zone come from the
// card's own fields. Both must be up to date when this runs, or the record mixes an old place with
// a new one.
CcgRpc::CardPosition ServerCard::HistoryCreate_CurrentPosition(const ServerCardCatalog& cardCatalog) const {
    GameZone::Position position = cardCatalog.FindCardPosition(*this);
    CcgRpc::CardPosition record;
    record.set_owning_player_uid(OwnerNetId.Id);
    record.set_game_zone_name(static_cast<int32_t>(CurrentGameZoneName));
    record.set_game_zone_type(static_cast<int32_t>(CurrentGameZoneType));
    record.set_lane_index(position.LaneIndex);
    record.set_position_index(position.CardIndex);
    return record;
}

CcgRpc::Enchantment ServerCard::HistoryCreate_Enchantment(const EnchantmentInstance& instance,
                                                          CcgRpc::EnchantmentType type) {
    // The number of stacks is not passed on. Clients learn it only from how often AddEnchantments
    // repeats the record.
    return instance.Enchantment->CreateHistoryRecord(type, instance.SourceCardId);
}

CcgRpc::CardLink ServerCard::HistoryCreate_Link(const LinkedCard& link) {
    CcgRpc::CardLink record;
    record.set_linked_to_card_uid(link.LinkedToNetId.Id);
    record.set_link_owner_net_id(link.LinkOwnerNetId.Id);
    record.set_hidden_from_oppponent(link.HiddenFromOpponent);
    record.set_hidden_from_owner(link.HiddenFromOwner);
    return record;
}

CcgRpc::Hanger ServerCard::HistoryCreate_Hanger(const ServerCardHanger& hanger) {
    CcgRpc::Hanger record;
    record.set_title_loc_key(hanger.HangerText.DisplayTitle.RawKey);
    record.set_text_loc_key(hanger.HangerText.DisplayText.RawKey);
    record.set_image_source_reference(hanger.SourceCardReference.resourceId);
    return record;
}

CcgRpc::TreasureHuntState ServerCard::HistoryCreate_TreasureHunt(const HuntState& huntState) {
    CcgRpc::TreasureHuntState record;
    record.set_hunt_type(static_cast<int32_t>(huntState.HuntType));
    record.mutable_hunt_progress()->Add(huntState.HuntSuccesses.begin(), huntState.HuntSuccesses.end());
    record.set_complete(huntState.HuntComplete);
    return record;
}

int32_t ServerCard::FindOverrideOrDefaultAssetHash(CardFxAction fxAction) const {
    return FindOverrideOrDefaultAssetHash(this, fxAction);
}

// May be called without a card. A null card, or one without card data, goes straight to the
// configured defaults, and NoAsset is returned if those have no match either.
int32_t ServerCard::FindOverrideOrDefaultAssetHash(const ServerCard* possibleCard, CardFxAction fxAction) {
    return FindAssetHash(possibleCard ? possibleCard->GetCard() : nullptr,
                         [&](const CardFxRelationData& relation) { return relation.FXAction == fxAction; });
}

// Both the action and the trigger type must match, so a relation for another trigger is passed
// over. The configured defaults are searched here as well when the card has no such relation.
int32_t ServerCard::FindOverrideAssetHash(EffectTriggerType triggerType) const {
    return FindAssetHash(_card, [&](const CardFxRelationData& relation) {
        return relation.FXAction == CardFxAction::TriggeredEffect && relation.EffectTriggerType == triggerType;
    });
}

// Takes the result of the lookups above as it is: NoAsset is turned down before the config is
// asked. A hash that is not in the lookup, or whose definition is an empty string, fails too.
bool ServerCard::ValidateFxAssetHash(int32_t assetHash) {
    if (assetHash == NoAsset)
        return false;
    const std::string* definition = GameManager::Instance().Config->CardFxDefinitionLookups.Find(assetHash);
    return definition && !definition->empty();
}
