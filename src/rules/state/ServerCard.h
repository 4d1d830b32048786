#pragma once

#include <array>
#include <bitset>
#include <optional>

#include "base/FunctionRef.h"
#include "base/OrderedMap.h"
#include "config/cards/Card.h"
#include "config/match/CardLaneType.h"
#include "config/match/GameZone.h"
#include "match/protocol/Messages.h"
#include "rules/state/CardRecords.h"
#include "rules/state/EnchantmentInstance.h"
#include "rules/state/EnchantmentUtilities.h"
#include "rules/state/TriggerListeners.h"

class HistoryLog;
class ServerCardCatalog;
struct GameZone;
struct ICardLane;

// Why enchantments are tested for their end.
ENUM(CullEnchantmentReason, int32_t, StartOfTurn, EndOfTurn, EndOfFight, OnAttack, OnIncomingDamage, EndOfProphecy,
     EndOfTurnAfterNotAttacking, StartOfSourcesTurn, AfterRuneBreak);

// One card of a match: what it is now, whose it is, where it lies, and what enchants it.
//
// Who owns what: the catalog of the match owns its cards, the host owns the players. Both keep their addresses and stay
// until the match ends; a card that leaves play moves to another zone. So cards, players and the lists and records of
// the rules refer to them by plain pointers, and nobody else deletes them. Content (cards, effects, auras) outlives the
// match and is never changed by it, so plain pointers to content may be kept, too. One thread runs a match; several
// matches may run side by side, so no class of the rules keeps anything for all of them.
class ServerCard {
public:
    static constexpr int32_t InvalidPositionIndex = -1;
    // Keeps hidden cards from being revealed.
    static constexpr bool DisableRevealTech_ = false;
    static constexpr size_t NumAttributes = static_cast<size_t>(AttributeType::CountOf);

    // The permanent enchantments are copied.
    ServerCard(CardInstanceId instanceId, CardNetUid cardNetUid, int32_t cardId, PlayerUniqueId ownerNetworkId,
               const GameZone& currentZone, int32_t currentLaneIndex, const EnchantmentList& permanentEnchantments);
    ServerCard(const ServerCard&) = delete;

    // ---- What it is: ServerCard.cpp ----

    CardAttributeQueryResult QueryAttribute(AttributeType name) const;
    CardAttributeQueryResult QueryAttribute(RareAttributeType name) const;
    bool Has(AttributeType name) const { return Value(name) > 0; }
    // Keeps values at 0 or more. Numbers outside the list of attributes change nothing.
    void SetAttribute(AttributeType name, int32_t value);
    void SetRareAttribute(RareAttributeType name, int32_t value);
    void SetRareAttributes(const std::vector<RareAttributeDefault>& attributes);

    bool HasSubtype(CardSubtype subtype) const;
    std::vector<CardSubtype> GatherCreatureSubtypes() const;
    std::vector<CardSubtype> GatherAttributeSubtypes() const;

    const std::string& GetCardName() const;
    UniqueResourceId GetCardResourceId() const;
    // Shows another card than it was created as.
    bool IsCardOverridden() const;
    int32_t GetNumTriggeredEffectsOnDefinition() const;
    bool CanAffordCard(int32_t availableMana) const;
    GameZoneName FindGameZoneName(GameZoneType zoneType) const;
    // By colour; cards without one come last. Strength with Intelligence is meant to rank like Intelligence alone.
    int32_t FindColorRank() const;
    // Negative when this card comes first.
    int32_t DetermineSortOrder(const ServerCard& other) const;
    // None for a card without definition.
    const Card* GetCard() const { return _card; }

    // From then on the listeners know which events the card answers.
    void ReportTriggersTo(TriggerListeners& listeners);
    // Builds everything that follows from the card's content and its enchantments anew.
    void RecalculateEnchantments();
    void ResetInstanceProperties();
    void ResetRareAttributes();
    void ResetHuntStatus();
    // Appends the keywords printed on the card; with a base card, only those that it has, too.
    void BuildStartingKeywordEnchantmentList(EnchantmentList& addToList, const Card* baseCardToEnchant) const;
    // Limits (Max and Min) stay behind all others. Recalculates nothing.
    void AddEnchantmentWithSorting(Ptr<EnchantmentInstance> instance);

    void SetOrderOfPlay(int32_t index) { OrderOfPlayIndex = index; }
    void ClearOrderOfPlay() { OrderOfPlayIndex = 0; }

    // ---- What changes it: ServerCardEnchantments.cpp ----

    // With its immediate effects on health and keywords. The caller recalculates.
    void AddEnchantment(const TriggerGameState& gameState, Ptr<EnchantmentInstance> instance, ServerCard* actingCard);
    void AddCover(const TriggerGameState& gameState, ServerCard* actingCard, const CoverRules& rules);
    void RemoveCover(const TriggerGameState& gameState);
    void Freeze(bool permanentFreeze, const TriggerGameState& gameState, ServerCard* actingCard, FreezeType freezeType);
    void AddWard(const TriggerGameState& gameState, ServerCard* actingCard);
    // The caller recalculates.
    void AddMaxManaBuff(const TriggerGameState& gameState, int32_t amount);
    void Silence(const TriggerGameState& gameState, ServerCard* actingCard);

    // For every card at the start and end of each turn.
    void OnStartTurn(PlayerUniqueId activePlayerNetId, const TriggerGameState& gameState);
    void OnEndTurn(PlayerUniqueId activePlayerNetId, const TriggerGameState& gameState);
    // `EndOfTurn` also counts the turn for what lasts several.
    void CullExpiredEnchantments(CullEnchantmentReason cullReason, const TriggerGameState& gameState);
    void LogExpiredEnchantments(const TriggerGameState& gameState);

    // For items: give what they have to a creature, renew it, take it back. The caller recalculates after the first.
    void SetItemTarget(ServerCard& targetCard, const ServerCardCatalog& cardCatalog);
    // True when an attribute of the creature changed.
    bool RefreshItemTarget(const TriggerGameState& gameState, AttributeType newAttribute, int32_t newValue);
    void RemoveItemTarget(const TriggerGameState& gameState, ServerCard* actingCard, bool skipRecalcAndLogging = false);
    // Adds what the owner's avatar gives to each buff. The caller recalculates.
    void HandleBonusBuffs(const EnchantmentInstance& instance, const ServerCardCatalog& cardCatalog);
    void CopyMechanicsIconsToEnchantment(::Enchantment& enchantment) const;

    // Recalculates, then tells who must know: deaths, slays, changed attributes. True when an attribute changed.
    bool RecalculateEnchantmentsWithTriggers(const TriggerGameState& gameState, ServerCard* actingCard);

    // ---- Health, death and fighting: ServerCardCombat.cpp ----

    // Answers the change that was really made.
    int32_t ModifyCurrentHealth(int32_t modification, ServerCard* actingCard, const TriggerGameState& gameState,
                                const HealthChangeRules& rules = {});
    void SetAvatarHealthPreGame(int32_t newHealth);
    void FireHealingBlockedTrigger(const TriggerGameState& gameState);
    // True when it was not dying before, and can die.
    bool Kill(const TriggerGameState& gameState, ServerCard* actingCard);
    // Damage from a lethal card is damage like any other for it.
    bool SurvivesLethal() const;
    bool IsDyingFromHealthLoss() const;
    bool IsDying() const { return MarkedForDeath || IsDyingFromHealthLoss(); }
    bool ShouldBeDiscarded(const ServerCardCatalog& cardCatalog) const;

    bool IsSleeping() const;
    bool CardMeetsBasicAttackCriteria(bool ignoreSleeping = false) const;
    bool CanCardAttack(bool ignoreSleeping = false) const;
    bool HasConsumedAllActionsForThisTurn() const;
    bool CanCardCounterAttack() const;
    bool HasPotentialActivatedAbility() const;
    bool HasConsumedAllAbilityUsesForThisTurn() const;
    // A card without uses left leaves the board. Never true with unlimited uses.
    bool HasConsumedAllUses() const;
    void IncrementActionCount() { ActionCountThisTurn++; }
    void IncrementAbilityUseCount();
    void IncrementActivationCount() { NumTimesActivated++; }
    void ResetNumTurns() { NumTurns = 0; }

    // The effects may be none.
    bool CanBeExplicitlyTargetedByCard(const ServerCard& opponentCard, const std::vector<Ptr<Effect>>* effects,
                                       bool isDamageOnlySpell) const;
    bool CanTakeDamageFromCard(const ServerCard* actingCard, bool actingCardWoundedState) const;
    bool ProtectedByCover() const;
    bool CanBeExplicitlyTargetedByOpponentAttack(const ServerCard* attackingCard) const;
    bool CanIgnoreMustBeAttackedFirst() const;
    bool CanIgnoreEnemyKeywords(const ServerCard* otherCard) const;
    bool CanBeAttackedFromAnyLane() const;
    bool MustBeAttackedFirst() const;
    bool GuardsBothLanes() const;

    // ---- Moving and becoming another card: ServerCardZones.cpp ----

    // The card's side of a move; the catalog does the rest.
    void ChangeZone(const GameZone& newZone, int32_t newLaneIndex, PlayerState& newZoneOwner, CardNetUid cardNetUid,
                    bool transformed);
    void ChangeLane(const GameZone& zone, int32_t newLaneIndex);
    void UpdateLaneTypes(const ICardLane& lane);
    void ChangeCard(int32_t newCardId);
    // Shows another card and keeps its `CardId`.
    void OverrideCardType(int32_t cardId);
    // Makes this card the copy that another one leaves in the discard pile.
    void FinishCemeteryCreation(ServerCard& originalCard);

    // ---- What it remembers: ServerCardJournals.cpp ----

    void AddToJournal(CardJournal type);
    // Over all owners, or of one.
    int32_t QueryTurnJournalCount(CardJournal type) const;
    int32_t QueryGameJournalCount(CardJournal type) const;
    int32_t QueryTurnJournalCount(PlayerUniqueId playerId, CardJournal type) const;
    int32_t QueryGameJournalCount(PlayerUniqueId playerId, CardJournal type) const;
    // As content asks for it. An invalid player stands for all.
    int32_t QueryJournalCount(CardJournalTimeFrame timeWindow, CardJournal type, PlayerUniqueId playerId) const;

    // Hangs one end on this card, the source, and one on the other; none links nothing.
    void CreateLink(ServerCard* otherCard, LinkType linkType, const LinkRules& rules = {});
    bool HasLinkType(LinkType linkType, LinkedCard::LinkRole linkRole) const;
    CardNetUid GetFirstLinkedCard(LinkType linkType, LinkedCard::LinkRole linkRole) const;
    std::vector<CardNetUid> GetLinkedCards(LinkType linkType, LinkedCard::LinkRole linkRole) const;
    bool IsLinkedTo(const ServerCard* card, LinkType linkType, LinkedCard::LinkRole role) const;
    void RemoveLinks(ServerCardCatalog& cardCatalog, LinkBreakReasons reason, HistoryLog* log);
    void RemoveLinksByType(ServerCardCatalog& cardCatalog, LinkType linkType, LinkedCard::LinkRole linkRole,
                           LinkBreakReasons reason, HistoryLog* log);

    // Begins the hunt when the card has none of that type. Valid until another hunt begins.
    HuntState& GetHuntStatus(TreasureHuntType huntType);
    bool HasTreasureHunts() const;
    bool HasActiveTreasureHunts() const;
    void AddHanger(ServerCardHanger hanger) { Hangers.push_back(std::move(hanger)); }

    // ---- How the clients hear of it: ServerCardHistory.cpp ----

    CcgRpc::HistoryCard HistoryCreate_FullStateCard(const ServerCardCatalog& cardCatalog) const;
    // Only tells who and where the card is.
    CcgRpc::HistoryCard HistoryCreate_MinimalCard(const ServerCardCatalog& cardCatalog) const;
    CcgRpc::HistoryCard HistoryCreate_RareAttributeCard(const ServerCardCatalog& cardCatalog, RareAttributeType type,
                                                        int32_t value) const;
    CcgRpc::CardPosition HistoryCreate_CurrentPosition(const ServerCardCatalog& cardCatalog) const;
    static CcgRpc::Enchantment HistoryCreate_Enchantment(const EnchantmentInstance& instance,
                                                         CcgRpc::EnchantmentType type);
    static CcgRpc::CardLink HistoryCreate_Link(const LinkedCard& link);
    static CcgRpc::Hanger HistoryCreate_Hanger(const ServerCardHanger& hanger);
    static CcgRpc::TreasureHuntState HistoryCreate_TreasureHunt(const HuntState& huntState);

    // The visual effect of the card for an action, else the usual one, else -1.
    int32_t FindOverrideOrDefaultAssetHash(CardFxAction fxAction) const;
    static int32_t FindOverrideOrDefaultAssetHash(const ServerCard* possibleCard, CardFxAction fxAction);
    int32_t FindOverrideAssetHash(EffectTriggerType triggerType) const;
    static bool ValidateFxAssetHash(int32_t assetHash);

    // ---- State ----

    CardInstanceId InstanceId;
    // As the clients know it; a card that leaves a hidden zone gets a new one.
    CardNetUid NetUid;
    int32_t OrderOfPlayIndex = 0;
    int32_t CardId = 0;
    int32_t CreatorCardId = 0;
    PlayerUniqueId OwnerNetId;
    PlayerUniqueId OriginalOwnerNetId;
    // For a copy in the discard pile: the card that left it there.
    CardInstanceId PreviousInstanceId;
    bool IsToken = false;
    bool StartedInDeck = false;
    bool Premium = false;

    GameZoneType CurrentGameZoneType = GameZoneType();
    GameZoneName CurrentGameZoneName = GameZoneName::None;
    GameZoneType PreviousGameZoneType = GameZoneType();
    bool IsInDynamicZone = false;
    CardLaneType CurrentLaneType = CardLaneType::None;
    CardLaneType CurrentExtraLaneType = CardLaneType::None;
    int32_t CurrentLaneIndex = 0;
    // Its last lane on a board.
    int32_t BoardLaneIndex = 0;
    // When it came to the board, before anything there changed it.
    int32_t PowerOnArrival = 0;

    // Turns begun since it came into its kind of zone, or to its owner.
    int32_t NumTurns = 0;
    // Where it came to the board; once it has left, where it was last.
    int32_t SummonLaneIndex = 0;
    int32_t ActionCountThisTurn = 0;
    int32_t AbilityUseCountThisTurn = 0;
    int32_t TotalAbilityUse = 0;
    int32_t NumTimesActivated = 0;

    int32_t CurrentHealth = 0;
    // Of an avatar, since its runes were looked at. What it regains meanwhile saves none of them.
    std::optional<int32_t> LowestHealth;
    bool HasHealthDebuff = false;
    bool HasPowerDebuff = false;
    bool HasCostDebuff = false;
    bool MarkedForDeath = false;
    ServerCard* KilledByCard = nullptr;
    ServerCard* LastDamagedByCard = nullptr;
    bool Sacrificed = false;
    bool AttackWasCancelled = false;
    bool IsResolvingBetray = false;
    bool IsPreparingBetray = false;
    // Both players know it although it lies hidden.
    bool IsRevealed = false;
    bool Silenced = false;
    bool TransformedInHand = false;
    // The creature that carries this item.
    CardInstanceId ItemTarget;

    OrderedMap<RareAttributeType, int32_t> RareAttributes;
    // What permanent enchantments made of the printed values.
    OrderedMap<AttributeType, int32_t> BaseOverrideAttributes;
    std::vector<ServerCardHanger> Hangers;
    std::vector<LinkedCard> LinkedCards;
    std::vector<HuntState> HuntStatus;

    // Applied in this order.
    EnchantmentList PermanentEnchantments;
    EnchantmentList StartingKeywordEnchantments;
    EnchantmentList Enchantments;
    // Those of `Enchantments` that auras placed.
    EnchantmentList AuraEnchantments;

    // Follow from content and enchantments.
    std::vector<const TriggeredEffect*> TriggeredEffects;
    std::vector<const Aura*> Auras;
    std::vector<CardSubtype> AddedCreatureSubtypes;
    std::vector<CardSubtype> NewColorSubtypes;
    // None when silenced.
    const ::ActivatedAbility* ActivatedAbility = nullptr;
    const ::AttackCardRequirements* AttackRequirements = nullptr;
    const ::StrongHintRequirements* StrongHintRequirements = nullptr;

private:
    using Journal = std::array<int32_t, static_cast<size_t>(CardJournal::CountOf)>;
    using JournalByOwner = OrderedMap<PlayerUniqueId, Journal>;

    void SetDefinition(int32_t cardId);
    // After the card became another one.
    void ResetToDefinition();
    bool CountsAsAllCreatures() const;
    void AppendPrintedSubtypes(std::vector<CardSubtype>& subtypes, bool (*isWanted)(CardSubtype)) const;
    // 0 for none.
    int32_t Value(AttributeType name) const { return _attributes[static_cast<size_t>(name)]; }

    void BreakLinks(const ServerCardCatalog& cardCatalog, HistoryLog* log,
                    FunctionRef<bool(const LinkedCard& link)> breaks);
    // Steps of a change of zone.
    void RecordArrival(PlayerState& owner, bool ownerChanged, bool transformed);
    void ShedOnZoneChange();

    void RebuildAttributesFromCard();
    void RebuildEffectsFromCard();
    void RebuildAurasFromCard();
    void RebuildActivatedAbilityFromCard();
    void RebuildSpecialRequirementsFromCard();
    void RecordBaseOverrides();
    void ReportTriggers();
    void ApplyEnchantmentEffects(EnchantmentInstance& instance, bool permanent);
    void ModifyAttributeFromEnchantment(EnchantmentInstance& instance, bool permanent);
    void LimitAttributes();
    bool RemoveBlockedFreezes();
    void UpdateWounded();

    void AddWithoutSource(const EnchantmentAttributeModification& modification);
    void UncoverGuard(const ::Enchantment& newEnchantment);
    void ChangeHealthAtOnce(const EnchantmentInstance& instance);
    // The acting card may slay it.
    void BeginToDie(const TriggerGameState& gameState, ServerCard* actingCard);
    void DropItems(const TriggerGameState& gameState, const ServerCard* actingCard);
    static bool IsExpired(const EnchantmentInstance& instance, CullEnchantmentReason reason,
                          const TriggerGameState& gameState);
    // Brings what the creature has of this item up to the item's numbers.
    void RenewItemBonus(ServerCard& target) const;
    void AddItemEnchantmentsToTarget(ServerCard& target, const EnchantmentList& newEnchantments,
                                     const std::vector<AttributeType>& keywords) const;

    std::array<int32_t, NumAttributes> _attributes{};
    std::array<bool, NumAttributes> _validAttributes{};
    // Since it was made or last left play.
    bool _hasHadHealth = false;
    JournalByOwner _turnJournal;
    JournalByOwner _gameJournal;
    const CardDefinition* _definition = nullptr;
    const Card* _card = nullptr;
    const Card* _originalCard = nullptr;
    std::bitset<static_cast<size_t>(CardSubtype::CountOf)> _printedSubtypes;
    // None for a card that is only shown.
    TriggerListeners* _listeners = nullptr;
    TriggerListeners::Types _reportedTriggers;
};
