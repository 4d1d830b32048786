/*
 * Turns token requests and card templates into real cards, and supplies the new card for a
 * transformation. CreateToken resolves a card or its failure card, and a Maker then creates the
 * tokens one by one through ExecuteCreateTokenAtPosition. Templates build their stats as an
 * enchantment and ask the catalog for the card directly. Both ways meet in FinishTokenCreation,
 * which applies a buff and writes the history before the enters-board triggers run.
 * Transformations share the token path under their own history type, without those triggers and
 * without splitting double cards.
 */
#include "rules/effects/players/CreationActions.h"

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/DiscardUtilities.h"
#include "rules/effects/References.h"
#include "rules/effects/cards/MoveActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

// A card that is not overridden gives the invalid id, so a copy of it is created with no other
// card to show.
static UniqueResourceId FindShownCard(const ServerCard& card) {
    return card.IsCardOverridden() ? card.GetCardResourceId() : UniqueResourceId::GetInvalid();
}

// Starts from the configured card with the same id and adds what the live card has gained: its
// override and its permanent enchantments. Owner, zone and position are not filled in, so the
// caller has to set them before creating anything.
TokenCreation TokenCreation::CopyOf(const ServerCard& card) {
    return {.TokenCard = GameManager::Instance().GetCard(card.CardId).Get(),
            .PostCreationOverrideId = FindShownCard(card),
            .PermanentEnchantments = EnchantmentUtilities::GetPermanentEnchantmentsCopy(&card)};
}

// Expresses base stats as an enchantment that sets the values instead of adding to them. With 3,
// 3, 3 a card printed with cost 5, attack 2 and health 6 gets 3 for all three.
static Ptr<EnchantmentInstance> MakeBaseStats(int32_t manaCost, int32_t attack, int32_t health, bool expiresOnChange) {
    using enum EnchantmentAttributeModificationType;
    auto stats = Make<Enchantment>();
    stats->PermanentExpiresOnChange = expiresOnChange;
    stats->AttributeModifications = {{Set, AttributeType::ManaCost, manaCost},
                                     {Set, AttributeType::Attack, attack},
                                     {Set, AttributeType::MaxHealth, health}};
    return Make<EnchantmentInstance>(stats, 1, 0, nullptr);
}

namespace PlayerActions {

DESCRIBE(CreateToken, CardReference, CreateInZoneType, NumTokens, FillLane, SanitizeRule, InsertPosition,
         RareAttributes, TokenBuff, FailureCard, MergeTokenMessages, RevealToken);
DESCRIBE(CreateCardFromTemplate, CardReference, CreateInZoneType, ManaCost, Attack, Health, InsertPosition,
         SanitizeRule);

// ---- Making cards ----

static bool IsHandFull(const TriggerGameState& gameState, PlayerUniqueId playerId) {
    const PlayerState* player = gameState.FindPlayer(playerId);
    // A player who cannot be found counts as having room. With a hand size of 10, 9 cards are not
    // full, while 10 or more are.
    return player && gameState.CardCatalog->FindCardCount(GameZoneName::Hand, playerId) >= player->FindHandSize();
}

// A double card that is made in a hand becomes its two cards at once, as a drawn one does.
static CardList SplitDoubleCards(const TriggerGameState& gameState, CardSpan created) {
    CardList cards;
    for (ServerCard* card : created) {
        CardList halves;
        if (card->HasSubtype(CardSubtype::Double) && card->CurrentGameZoneName == GameZoneName::Hand)
            halves = CardActions::SplitDoubleCard::StaticExecute(gameState, *card, gameState.Log);
        // A card that was not split stays in the result as itself. Otherwise its halves take its
        // place, so the caller goes on working with those.
        if (halves.empty())
            cards.push_back(card);
        cards.insert(cards.end(), halves.begin(), halves.end());
    }
    return cards;
}

// Creates the requested number of cards at one position, finishes them as a batch and discards the
// surplus last. The result is empty if there is no token card, and may hold fewer cards than
// requested if the catalog does not make them all.
CardList ExecuteCreateTokenAtPosition(const TriggerGameState& gameState, const TokenCreation& creation,
                                      CcgRpc::HistoryType historyType) {
    if (!creation.TokenCard)
        return {};
    const bool transformed = historyType == CcgRpc::ACTION_TRANSFORM_CARD;
    const GameZoneName zoneName = creation.TokenCard->FindGameZoneName(creation.GameZoneType);
    const CardCreation each{.CardId = creation.TokenCard->ResourceId.Id,
                            .Owner = creation.NewOwnerNetId,
                            .IsPremium = creation.IsPremium,
                            .Creator = creation.Creator,
                            .PermanentEnchantments = creation.PermanentEnchantments,
                            .ShownCard = creation.PostCreationOverrideId,
                            .IsTransformed = transformed};
    CardList created, overflow;
    for (int32_t i = 0; i < creation.NumTokensToCreate; i++) {
        // Asked before the card is made, because afterwards the new card would count against its
        // own limit. With a hand size of 10 and 9 cards held, the first of two tokens fits and the
        // second is too many.
        bool isTooMany =
            creation.ObeyHandLimit && zoneName == GameZoneName::Hand && IsHandFull(gameState, creation.NewOwnerNetId);
        // A surplus card is created as well, since it has to exist before it can be logged and
        // discarded.
        ServerCard* card =
            gameState.CardCatalog->CreateTokenAtPosition(gameState, each, zoneName, creation.InsertionPosition);
        if (!card)
            continue;
        created.push_back(card);
        // Surplus cards are about to leave the hand, so they do not take on the reveal state.
        if (isTooMany)
            overflow.push_back(card);
        else if (!ServerCard::DisableRevealTech_)
            card->IsRevealed = creation.RevealState;
    }
    FinishTokenCreation(gameState, created, creation, historyType);
    // Comes after finishing, so the creation is recorded before the discard of the same cards.
    DiscardUtilities::DiscardFromFullHand(gameState, overflow);
    // The list still includes the surplus cards that were just discarded. A transformed card is
    // returned whole, even if it is a double card in a hand.
    return transformed ? created : SplitDoubleCards(gameState, created);
}

void FinishTokenCreation(const TriggerGameState& gameState, CardSpan createdTokens, const TokenCreation& creation,
                         CcgRpc::HistoryType historyType) {
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    for (ServerCard* card : createdTokens) {
        // The buff is the same for the whole batch, so without one there is nothing to do for the
        // other cards either.
        if (!creation.TokenBuff)
            break;
        // Each card gets an enchantment instance of its own, tied to that card, while the buff
        // definition behind it is shared.
        card->AddEnchantmentWithSorting(Make<EnchantmentInstance>(creation.TokenBuff, 1, 0, card));
        card->RecalculateEnchantmentsWithTriggers(gameState, nullptr);
        // Must follow the recalculation, or the buff would be missing from the stored power. A
        // card with 2 attack and a buff of +1 arrives with 3.
        card->PowerOnArrival = card->QueryAttribute(AttributeType::Attack).Value;
    }
    // Checked only after the buffs, so a creation that is not logged still gets them.
    if (!creation.GenerateLog || !gameState.Log || createdTokens.empty())
        return;
    HistoryItemPtr item = NewHistoryItem(historyType, creation.AssetHash);
    item->set_sanitize_rule(static_cast<CcgRpc::SanitizeRule>(creation.SanitizeRule));
    item->set_acting_player_instance_id(creation.NewOwnerNetId.Id);
    if (creation.CreateAtCard)
        item->set_target_card_net_uid(creation.CreateAtCard->NetUid.Id);
    // One item describes the whole batch, with the buffs already in effect.
    for (const ServerCard* card : createdTokens)
        AddFullCard(*item, *card, catalog);
    HistoryLoggingUtilities::AddWithDeckCounts(gameState, std::move(item));
}

// ---- CreateToken ----

CardList CreateToken::StaticExecuteWithBuffs(const TriggerGameState& gameState, const TokenCreation& creation) {
    CardList created = ExecuteCreateTokenAtPosition(gameState, creation, CcgRpc::ACTION_CREATE_TOKEN);
    if (creation.GameZoneType == GameZoneType::Board) {
        // The whole batch exists and has been logged before the first trigger runs, so an effect
        // that answers to the first card also meets the others.
        for (ServerCard* card : created)
            ServerEffectUtilities::TriggerWhenCardEntersBoard(gameState, *card);
    }
    return created;
}

// Makes the tokens of one action, one after the other.
class CreateToken::Maker {
public:
    Maker(const CreateToken& action, const PlayerActionArguments& arguments, const Card& tokenCard);

    // As many as are left to make, then more if the action fills lanes.
    void MakeFor(PlayerUniqueId player);

private:
    int32_t ChooseLane(PlayerUniqueId player) const;
    int32_t CountFreePlaces(PlayerUniqueId player, int32_t lane) const;
    // False means that no token was made, which ends the work for that player.
    bool MakeOne(PlayerUniqueId player, int32_t lane);

    // This and the arguments are held by reference, so a Maker must not outlive the Execute call
    // that builds it.
    const CreateToken& _action;
    const PlayerActionArguments& _arguments;
    const GameZoneName _zoneName;
    // Reused for every token. After the constructor, only the owner and the insertion position
    // change.
    TokenCreation _creation;
    // For all players together.
    int32_t _numLeft;
};

CreateToken::Maker::Maker(const CreateToken& action, const PlayerActionArguments& arguments, const Card& tokenCard)
    : _action(action), _arguments(arguments), _zoneName(tokenCard.FindGameZoneName(action.CreateInZoneType)) {
    ServerCard* self = arguments.CardArguments.SelfCard;
    // If the reference leads to a live card, the tokens start as copies with its enchantments and
    // override. The assignments below then replace the fields that belong to this action.
    if (const ServerCard* source =
            GetReferenceServerCard(action.CardReference, arguments, arguments.TriggerGameState.CustomUiCards))
        _creation = TokenCreation::CopyOf(*source);
    _creation.Creator = self;
    _creation.TokenCard = &tokenCard;
    // Follows the acting card, even when the token copies another one. Without an acting card the
    // token is not premium.
    _creation.IsPremium = self && self->Premium;
    _creation.GameZoneType = action.CreateInZoneType;
    _creation.TokenBuff = action.TokenBuff;
    _creation.AssetHash = arguments.AssetHash;
    _creation.RevealState = action.RevealToken;
    _creation.CreateAtCard = self;
    _creation.SanitizeRule = action.SanitizeRule;
    _numLeft = EvaluateValue(action.NumTokens, arguments);
    if (_zoneName == GameZoneName::None)
        Log::Error(Format("CreateToken failed with card {0} in zone {1}.", tokenCard.Name, action.CreateInZoneType));
}

// Makes the outstanding tokens for one player and then fills the lane if asked to. A player who is
// reached with _numLeft at 0 gets only the filling.
void CreateToken::Maker::MakeFor(PlayerUniqueId player) {
    int32_t lane = ChooseLane(player);
    while (_numLeft > 0) {
        // What could not be made stays in _numLeft for the next player, and this player's lane is
        // not filled. With 3 tokens and room for 2, the next player starts with 1.
        if (!MakeOne(player, lane))
            return;
        // The next token may need another lane, as the last one took a place and its triggers may
        // have changed the board. After the final token nothing is chosen, so no random number is
        // spent and the filling below uses the lane of that token.
        if (--_numLeft > 0)
            lane = ChooseLane(player);
    }
    // Counted now: effects that answer may empty the lane again and again.
    for (int32_t free = _action.FillLane ? CountFreePlaces(player, lane) : 0; free > 0; free--) {
        if (!MakeOne(player, lane))
            return;
    }
}

int32_t CreateToken::Maker::ChooseLane(PlayerUniqueId player) const {
    // The choice receives the random generator, so asking twice may give two answers and disturb
    // later random results. A negative lane means none, and MakeOne and CountFreePlaces both
    // refuse it.
    return _action.InsertPosition
        .EvaluateValue(_arguments.CardArguments, player, _zoneName, *_arguments.TriggerGameState.RandomGenerator)
        .LaneIndex;
}

int32_t CreateToken::Maker::CountFreePlaces(PlayerUniqueId player, int32_t lane) const {
    const GameZone* zone = _arguments.TriggerGameState.CardCatalog->FindGameZone(player, _zoneName);
    // The lane has to be checked before the cast below, which would turn -1 into an index far
    // beyond the list.
    if (!zone || lane < 0)
        return 0;
    const ICardLane& cards = *zone->LaneList[static_cast<size_t>(lane)];
    return cards.GetCapacity() - cards.FindCardCount();
}

bool CreateToken::Maker::MakeOne(PlayerUniqueId player, int32_t lane) {
    const TriggerGameState& gameState = _arguments.TriggerGameState;
    if (lane < 0)
        return false;
    _creation.NewOwnerNetId = player;
    // Looked up anew for each token, because earlier tokens and the effects they set off may have
    // shifted the places.
    _creation.InsertionPosition =
        gameState.CardCatalog->FindInsertionPosition(player, _zoneName, lane, _action.InsertPosition.InsertionType);
    // A default Position means that the lane has no place left for the token.
    if (_creation.InsertionPosition == GameZone::Position())
        return false;
    const CardList created = StaticExecuteWithBuffs(gameState, _creation);
    // Tokens are made in separate calls, so the log is asked after each one to merge what it can.
    if (_action.MergeTokenMessages && gameState.Log)
        gameState.Log->AttemptInstantItemMerge();
    // Reaches the cards only after their enters-board triggers have run. If a double card was
    // split, its halves get the attributes.
    for (ServerCard* card : created)
        card->SetRareAttributes(_action.RareAttributes);
    return !created.empty();
}

// The card that a reference points at, else the one that acts.
static ServerCard* FindCardToCreateAt(const EditorCardReference& reference, const ActionArguments& arguments) {
    // No custom cards are passed along, unlike in the Maker's lookup of the card to copy.
    ServerCard* referenced = GetReferenceServerCard(reference, arguments, nullptr);
    return referenced ? referenced : arguments.CardArguments.SelfCard;
}

// Gives each target one card whose cost, attack and health all equal the power, so a power of 4
// makes a 4/4 for 4 mana. The action's NumTokens and FillLane play no part here.
static void CreateFailureCards(const CreateToken& action, const PlayerActionArguments& arguments, const Card& card,
                               int32_t power) {
    for (const PlayerState* player : arguments.ValidTargetList)
        CreateCardFromTemplate::StaticExecute(arguments.TriggerGameState, player->NetId, arguments.CardArguments,
                                              {.TokenCard = &card,
                                               .InZoneType = action.CreateInZoneType,
                                               .InsertPosition = action.InsertPosition,
                                               .ManaCost = power,
                                               .Attack = power,
                                               .Health = power,
                                               .AssetHash = arguments.AssetHash,
                                               .CreateAtCard = FindCardToCreateAt(action.CardReference, arguments),
                                               .SanitizeRule = action.SanitizeRule});
}

void CreateToken::Execute(const PlayerActionArguments& actionArguments) const {
    const Card* tokenCard =
        EvaluateReference(CardReference, actionArguments, actionArguments.TriggerGameState.CustomUiCards);
    // The failure card steps in only when the reference yields no card. If that gives none either,
    // nothing happens.
    if (!tokenCard) {
        tokenCard = FindFailureCard(FailureCard);
        if (!tokenCard)
            return;
        // Without a power of its own, the card comes as it is printed.
        if (int32_t power = EvaluateValue(FailureCard.Power, actionArguments))
            return CreateFailureCards(*this, actionArguments, *tokenCard, power);
    }
    // Built once outside the loop, because the targets share its count of tokens still to make.
    Maker maker(*this, actionArguments, *tokenCard);
    for (const PlayerState* player : actionArguments.ValidTargetList)
        maker.MakeFor(player->NetId);
}

// ---- CreateCardFromTemplate ----

void CreateCardFromTemplate::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const Card* tokenCard = EvaluateReference(CardReference, actionArguments, gameState.CustomUiCards);
    if (!tokenCard)
        return;
    // The amounts are evaluated once for all targets, so triggers set off by the first card cannot
    // change the stats of the next.
    Template cardTemplate{.TokenCard = tokenCard,
                          .InZoneType = CreateInZoneType,
                          .InsertPosition = InsertPosition,
                          .ManaCost = EvaluateValue(ManaCost, actionArguments),
                          .Attack = EvaluateValue(Attack, actionArguments),
                          .Health = EvaluateValue(Health, actionArguments),
                          .AssetHash = actionArguments.AssetHash,
                          .CreateAtCard = FindCardToCreateAt(CardReference, actionArguments),
                          .SanitizeRule = SanitizeRule};
    for (const PlayerState* player : actionArguments.ValidTargetList)
        StaticExecute(gameState, player->NetId, actionArguments.CardArguments, cardTemplate);
}

// Makes a single card whose stats come from the template and not from the printed card. Returns
// null if there is no place for it or the catalog makes none. The template must have a TokenCard,
// which is used without a check.
ServerCard* CreateCardFromTemplate::StaticExecute(const TriggerGameState& gameState, PlayerUniqueId playerId,
                                                  const CardConditionalArguments& cardArguments,
                                                  const Template& cardTemplate) {
    const ServerCard* self = cardArguments.SelfCard;
    const GameZoneName zoneName = cardTemplate.TokenCard->FindGameZoneName(cardTemplate.InZoneType);
    // Only the lane of this position is passed on. The catalog gets the insertion type as well and
    // finds the exact place from that.
    GameZone::Position position =
        cardTemplate.InsertPosition.EvaluateValue(cardArguments, playerId, zoneName, *gameState.RandomGenerator);
    if (position == GameZone::Position())
        return nullptr;

    // The base stats head the list, and the extras follow in the order of the template.
    EnchantmentList enchantments = {MakeBaseStats(cardTemplate.ManaCost, cardTemplate.Attack, cardTemplate.Health,
                                                  cardTemplate.RemoveBaseStatsOnChange)};
    for (const Ptr<const Enchantment>& extra : cardTemplate.ExtraEnchantments)
        enchantments.push_back(Make<EnchantmentInstance>(extra, 1, 0, nullptr));
    ServerCard* card =
        gameState.CardCatalog->CreateToken(gameState,
                                           {.CardId = cardTemplate.TokenCard->ResourceId.Id,
                                            .Owner = playerId,
                                            .IsPremium = self && self->Premium,
                                            .Creator = self,
                                            .PermanentEnchantments = std::move(enchantments)},
                                           zoneName, position.LaneIndex, cardTemplate.InsertPosition.InsertionType);
    if (!card)
        return nullptr;
    // Runs before the card is logged and before its triggers, so both see what the callback
    // changed.
    if (cardTemplate.OnCardCreated)
        cardTemplate.OnCardCreated(*card);
    FinishTokenCreation(gameState, OneCard(card),
                        {.NewOwnerNetId = playerId,
                         .AssetHash = cardTemplate.AssetHash,
                         .CreateAtCard = cardTemplate.CreateAtCard,
                         .GenerateLog = cardTemplate.GenerateLog,
                         .SanitizeRule = cardTemplate.SanitizeRule},
                        CcgRpc::ACTION_CREATE_TOKEN);
    // Comes last, so the history already holds the creation when effects that answer to it add
    // their own items.
    if (cardTemplate.InZoneType == GameZoneType::Board)
        ServerEffectUtilities::TriggerWhenCardEntersBoard(gameState, *card);
    return card;
}

}  // namespace PlayerActions

namespace CardTransformUtilities {

// Creates the card that a transformation results in, as a copy, a failure card or the card already
// given. The creation data is taken by value, so the changes made here do not reach the caller.
CardList CompleteTransformationAtPosition(const TriggerGameState& gameState, TokenCreation creation,
                                          const ServerCard* copyingCard, const FailureCard* failureCard,
                                          int32_t failurePowerValue) {
    // With no card to create at, FinishTokenCreation leaves the target card of the history item
    // unset.
    creation.Creator = creation.CreateAtCard = nullptr;
    // With the limit on, a transformation in a full hand would count the new card as surplus and
    // discard it.
    creation.ObeyHandLimit = false;
    if (!creation.TokenCard && failureCard) {
        creation.TokenCard = FindFailureCard(*failureCard);
        // A power of 0 leaves the failure card as printed. A power of 4 sets cost, attack and
        // health to 4 and replaces the enchantments given in the creation data.
        if (failurePowerValue != 0)
            creation.PermanentEnchantments = {
                MakeBaseStats(failurePowerValue, failurePowerValue, failurePowerValue, false)};
    } else if (copyingCard) {
        // Reached only if the failure card was not needed, so that card never takes on the
        // enchantments, override or reveal state of the copied one.
        creation.PermanentEnchantments = EnchantmentUtilities::GetPermanentEnchantmentsCopy(copyingCard);
        creation.PostCreationOverrideId = FindShownCard(*copyingCard);
        creation.RevealState = copyingCard->IsRevealed;
    }
    // If there is still no token card at this point, the call returns an empty list.
    return PlayerActions::ExecuteCreateTokenAtPosition(gameState, creation, CcgRpc::ACTION_TRANSFORM_CARD);
}

}  // namespace CardTransformUtilities
