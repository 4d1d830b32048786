/*
 * Ends the match, gives a player another avatar, deck or health, summons creatures for a budget,
 * swaps lanes, and sends effects, pointers and dialogue to be shown. The actions work through
 * their list of target players, change the match state first where there is something to change,
 * and then add a history item that tells of it. The order matters where the item describes the
 * player as a whole, as in `IntroduceAgain`. Random choices come from the generator of the match,
 * so an added or dropped draw shifts the ones that follow.
 */
#include "rules/effects/players/MatchFlowActions.h"

#include <algorithm>

#include "base/Lists.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/References.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/cards/PresentationActions.h"
#include "rules/effects/conditions/CollectionTests.h"
#include "rules/effects/players/CardMoveActions.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

using HistoryLoggingUtilities::AddToLog;

namespace PlayerActions {

DESCRIBE(WinGame) {}
DESCRIBE(LoseGame) {}
DESCRIBE(ChangePlayerInfo, AvatarInfoId, NewDeckId, Difficulty, SetNewHp, NewHp);
DESCRIBE(RandomizePlayerAvatar, Avatars);
DESCRIBE(RaiseHorde, ManaSpend);
DESCRIBE(VizozIrov) {}
DESCRIBE(PlayCustomFx, UseSelectorAsSource, IgnoreWhenOnlyEvent, SanitizeRule, SourceSelector, TargetSelector);
DESCRIBE(ToggleDoinkers, DoinkerIdShow, DoinkerIdHide);
DESCRIBE(ShowDialogue, DialogueId, AllowDuplicate);

// ---- The end of the match ----

static void ShowEnd(const PlayerActionArguments& arguments) {
    AddToLog(arguments.TriggerGameState,
             NewHistoryItem(CcgRpc::ACTION_SPECIAL_GAME_END, arguments.CardArguments.SelfCard, arguments.AssetHash));
}

// Some effects keep a player from losing. An action that meets such a player ends there, whoever is left.
static bool IsLossPrevented(const TriggerGameState& gameState, const PlayerState& loser) {
    // This is more than a query: when the loss is prevented, the event below is raised. Call it
    // only when the player is really about to lose.
    if (loser.QueryAttribute(RareAttributeType::BlockMatchEnd).Value < 1)
        return false;
    // The event names the avatar of the player who was spared and, if there is another player,
    // that one's avatar too.
    const PlayerState* other = gameState.FindOtherPlayer(loser.NetId);
    ServerEffectUtilities::TriggerEffectEvent(
        gameState, {EffectTriggerType::WhenMatchEndIsPrevented, gameState.CardCatalog->FindAvatar(loser.NetId),
                    other ? gameState.CardCatalog->FindAvatar(other->NetId) : nullptr, gameState.Players});
    return true;
}

// A player wins by marking everyone else as having lost. With both players of a match as targets,
// the first in the list wins: the second is marked by then and is skipped by the check of
// `ForceLoss`.
void WinGame::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    for (const PlayerState* winner : actionArguments.ValidTargetList) {
        if (winner->ForceLoss)
            continue;
        for (PlayerState* player : gameState.Players) {
            if (player == winner)
                continue;
            // This leaves the whole action, so no end is shown and later winners are not looked
            // at. Marks already set on other players stay.
            if (IsLossPrevented(gameState, *player))
                return;
            player->ForceLoss = true;
        }
        ShowEnd(actionArguments);
    }
}

void LoseGame::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    for (PlayerState* loser : actionArguments.ValidTargetList) {
        // A player already marked is passed over, so the end is not shown a second time for the
        // same loss.
        if (loser->ForceLoss)
            continue;
        if (IsLossPrevented(gameState, *loser))
            return;
        // The mark is set before the end is shown, and only once nothing has prevented the loss.
        loser->ForceLoss = true;
        ShowEnd(actionArguments);
    }
}

// ---- Who a player is ----

static void IntroduceAgain(const PlayerActionArguments& arguments, const PlayerState& player) {
    // Call this after the changes: the item holds a full description of the player, built from the
    // state at this moment.
    const TriggerGameState& gameState = arguments.TriggerGameState;
    HistoryItemPtr item =
        NewHistoryItem(CcgRpc::ACTION_CHANGE_PLAYER_INFO, arguments.CardArguments.SelfCard, arguments.AssetHash);
    *item->add_match_intro_players() = player.HistoryCreate_FullPlayerDescription(*gameState.CardCatalog);
    HistoryLoggingUtilities::AddWithDeckCounts(gameState, std::move(item));
}

// Falls back to the first preset, with a warning, when the wanted difficulty is missing. Null
// comes back only for a deck without presets.
static const PresetDeck* FindPresetDeck(const CustomDeck& deck, DeckDifficulty difficulty) {
    if (auto preset = Lists::Find(deck.Decks, difficulty, &PresetDeck::Difficulty))
        return &*preset;
    Log::Warning("Failed to find difficulty " + ToString(difficulty));
    return deck.Decks.empty() ? nullptr : &deck.Decks.front();
}

static void ReplaceDeck(const TriggerGameState& gameState, PlayerState& player, const CustomDeck& deck,
                        DeckDifficulty difficulty) {
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    const PresetDeck* preset = FindPresetDeck(deck, difficulty);
    // Leaves before anything is touched, so a player keeps the old cards when the new deck has no
    // preset.
    if (!preset)
        return;
    player.DeckDisplayColors = deck.Colors;
    for (ServerCard* card : catalog.GatherCardsInZone(player.NetId, GameZoneName::Deck))
        catalog.MoveToPurgatory(gameState, card);
    // The old cards are gone from the deck by now. Entries whose card is not known to the game
    // manager are left out, which makes the deck smaller than the preset.
    for (const DeckCardInfo& entry : preset->Cards) {
        if (Ptr<Card> card = GameManager::Instance().GetCard(entry.Id))
            CreateToken::StaticExecuteWithBuffs(
                gameState, {.TokenCard = card.Get(),
                            .GameZoneType = GameZoneType::Deck,
                            .InsertionPosition = catalog.FindInsertionPosition(player.NetId, GameZoneName::Deck, 0,
                                                                               CardInsertionType::Bottom),
                            .NewOwnerNetId = player.NetId,
                            .NumTokensToCreate = entry.Count,
                            .GenerateLog = false});
    }
    // The cards were put in at the bottom entry by entry, so without this they would lie in the
    // order of the preset, copies side by side.
    ShuffleCardsInZone::StaticExecute(nullptr, catalog, player, GameZoneName::Deck);
}

// A reference equal to a default one means that this part of the player stays as it is. The player
// is introduced again in either case, after deck and health have been dealt with, so that the
// description shows the result.
void ChangePlayerInfo::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    for (PlayerState* target : actionArguments.ValidTargetList) {
        if (AvatarInfoId != UniqueResourceReference()) {
            target->AiOpponentReference = AvatarInfoId;
            // Drops a voice that `RandomizePlayerAvatar` may have kept, since it belongs to the
            // former avatar.
            target->VoAvatarOverride.clear();
        }
        if (NewDeckId != UniqueResourceReference()) {
            if (Ptr<CustomDeck> deck = FindById(GameManager::Instance().Config->CustomDecks, NewDeckId.resourceId))
                ReplaceDeck(gameState, *target, *deck, Difficulty);
            else
                Log::Warning("Failed to find deck id " + std::to_string(NewDeckId.resourceId));
        }
        ServerCard* avatar = gameState.CardCatalog->FindAvatar(target->NetId);
        // Health is changed by a difference, not set. With 30 health and a new value of 50 the
        // change is 20; with a new value of 12 it is -18.
        if (SetNewHp && avatar)
            avatar->ModifyCurrentHealth(EvaluateValue(NewHp, actionArguments) - avatar->CurrentHealth, nullptr,
                                        gameState);
        IntroduceAgain(actionArguments, *target);
    }
}

static std::string FindAvatarName(const UniqueResourceReference& avatar) {
    Ptr<AiOpponent> found = FindById(GameManager::Instance().Config->AiOpponents, avatar.resourceId);
    return found ? found->ResourceId.UniqueName : "";
}

// The reference to an AI opponent comes first. Only when it gives no name is the avatar of the
// player's account looked up, and if that is missing too, the name stays empty.
static std::string FindAvatarName(const PlayerState& player) {
    std::string name = FindAvatarName(player.AiOpponentReference);
    const std::string* owned = name.empty() ? player.AccountInventory.Find("avatar") : nullptr;
    return owned ? *owned : name;
}

// Gives each target a random avatar from the list, avoiding the present one where the list allows
// it. A list of one entry hands out that entry even if the player has it already.
void RandomizePlayerAvatar::Execute(const PlayerActionArguments& actionArguments) const {
    if (Avatars.empty())
        return;
    RandomIntegerGenerator& generator = *actionArguments.TriggerGameState.RandomGenerator;
    const auto last = static_cast<int32_t>(Avatars.size()) - 1;
    for (PlayerState* target : actionArguments.ValidTargetList) {
        // This must be read before the reference is replaced below. It serves twice: to notice a
        // draw of the same avatar, and as the voice to keep.
        const std::string previous = FindAvatarName(*target);
        int32_t drawn = generator.GenerateInRange(0, last);
        if (last > 0 && FindAvatarName(Avatars[static_cast<size_t>(drawn)]) == previous) {
            // The second draw covers one place fewer and steps over the drawn one, so the others
            // stay equally likely. With 4 avatars and 2 drawn, the range is 0 to 2: 0 and 1 stand,
            // and 2 becomes 3.
            int32_t other = generator.GenerateInRange(0, last - 1);
            drawn = other < drawn ? other : other + 1;
        }
        target->AiOpponentReference = Avatars[static_cast<size_t>(drawn)];
        // The player goes on speaking with the voice of before.
        if (target->VoAvatarOverride.empty())
            target->VoAvatarOverride = previous;
        IntroduceAgain(actionArguments, *target);
    }
}

// ---- Creatures ----

static const Card* DrawOfCost(const ActionArguments& arguments, int32_t manaCost, CardSubtype subtype) {
    // Builds a reference on the spot that picks at random among the cards matching both
    // conditions, cost and subtype. Null when no card is found.
    auto cost = Make<CollectionConditionals::AttributeValue>();
    cost->AttributeName = AttributeType::ManaCost;
    cost->Is = ComparisonType::EqualTo;
    cost->ValueData = ConditionalValueData(manaCost);
    auto family = Make<CollectionConditionals::Subtype>();
    family->SubtypeName = subtype;
    EditorCardReference reference;
    reference.ReferenceStyle = EditorCardReferenceStyle::RandomFromSelector;
    reference.RandomCreationSelectors = {cost, family};
    return EvaluateReference(reference, arguments, arguments.TriggerGameState.CustomUiCards);
}

// The acting card must be set, because its owner and premium state are read without a check;
// `RaiseHorde::Execute` makes sure of it beforehand.
ServerCard* SummonOfCost(const ActionArguments& arguments, int32_t manaCost, CardSubtype subtype,
                         GameZone::Position position, ServerCard* createAtCard) {
    const CardConditionalArguments& cards = arguments.CardArguments;
    const Card* card = DrawOfCost(arguments, manaCost, subtype);
    if (!card)
        return nullptr;
    int32_t assetHash = arguments.AssetHash;
    // A hash of -1 counts as not given. The card that incited the action then supplies its own for
    // making tokens; without such a card it stays -1.
    if (assetHash == -1 && cards.InciterCard)
        assetHash = cards.InciterCard->FindOverrideOrDefaultAssetHash(CardFxAction::CreateToken);
    const CardList created =
        CreateToken::StaticExecuteWithBuffs(arguments.TriggerGameState, {.Creator = cards.SelfCard,
                                                                         .TokenCard = card,
                                                                         .IsPremium = cards.SelfCard->Premium,
                                                                         .InsertionPosition = position,
                                                                         .NewOwnerNetId = cards.SelfCard->OwnerNetId,
                                                                         .AssetHash = assetHash,
                                                                         .CreateAtCard = createAtCard});
    return created.empty() ? nullptr : created.front();
}

namespace {

// The magica of one `RaiseHorde`, spent on creatures for the owner of the acting card.
struct Horde {
    // Only a reference, so a `Horde` must not outlive the arguments of the call that made it.
    const PlayerActionArguments& Arguments;
    // The costs for which there are creatures, the lowest first.
    std::vector<int32_t> Costs;

    // False when some of it cannot be spent. The places of the target are counted, though the owner gets the creatures.
    bool Spend(int32_t mana, PlayerUniqueId target) const;

private:
    // Both searches in here need `Costs` in ascending order.
    int32_t ChooseCost(int32_t mana, PlayerUniqueId target) const;
    bool SummonFor(int32_t cost) const;
};

bool Horde::Spend(int32_t mana, PlayerUniqueId target) const {
    // Each round costs at least 1, so the loop ends. It stops early when there is no free place,
    // no creature is cheap enough, or a summon fails; what was summoned until then stays.
    while (mana > 0) {
        int32_t cost = ChooseCost(mana, target);
        if (cost < 1 || !SummonFor(cost))
            return false;
        mana -= cost;
    }
    return true;
}

// 0 for none.
int32_t Horde::ChooseCost(int32_t mana, PlayerUniqueId target) const {
    // Counted anew for each creature, because the summons before may have filled places.
    const int32_t freePlaces =
        Arguments.TriggerGameState.CardCatalog->GetEmptySlotsInZone(GameZoneName::CreatureBoard, target);
    if (freePlaces < 1)
        return 0;
    // The last place takes the best one.
    int32_t chosen = freePlaces > 1 ? Arguments.TriggerGameState.RandomGenerator->GenerateInRange(1, mana) : mana;
    // With several places free the amount is a random one from 1 to the whole rest, and it is
    // taken as it is if there are creatures of that cost.
    if (std::ranges::binary_search(Costs, chosen))
        return chosen;
    // Finds the first cost above the budget. If that is the very first one, even the cheapest
    // creature is too dear.
    auto firstTooDear = std::ranges::upper_bound(Costs, mana);
    if (firstTooDear == Costs.begin())
        return 0;
    // With costs 2, 3 and 5 and 4 magica left, `firstTooDear` points at 5. While more places are
    // free the cheapest, 2, is taken, which leaves magica for further creatures; the last place
    // takes 3, the dearest that can be paid.
    return freePlaces > 1 ? Costs.front() : firstTooDear[-1];
}

bool Horde::SummonFor(int32_t cost) const {
    const CardConditionalArguments& cards = Arguments.CardArguments;
    // Uses the lane the player selected, which is why `RaiseHorde::Execute` insists on a valid
    // lane decision.
    const InsertPosition place{.Type = InsertPosition::LaneChoiceType::Selected, .UseOtherLaneIfFull = true};
    const GameZone::Position position = place.EvaluateValue(
        cards, cards.SelfCard->OwnerNetId, GameZoneName::CreatureBoard, *Arguments.TriggerGameState.RandomGenerator);
    // A default position means there is no room. It is tested first, so no card is drawn in vain.
    return position != GameZone::Position() &&
           SummonOfCost(Arguments, cost, CardSubtype::Fiend, position, nullptr) != nullptr;
}

}  // namespace

void RaiseHorde::Execute(const PlayerActionArguments& actionArguments) const {
    if (!actionArguments.CardArguments.LaneDecision.IsValid())
        return Log::Error("Raise Horde action couldn't find a selected lane.");
    if (!actionArguments.CardArguments.SelfCard)
        return Log::Error("Raise Horde action has no acting card.");
    Horde horde{actionArguments, {}};
    // A card is drawn only to see whether there is one. That it takes a random number of the match is meant.
    for (int32_t cost = 1; cost <= ManaSpend; cost++) {
        if (DrawOfCost(actionArguments, cost, CardSubtype::Fiend))
            horde.Costs.push_back(cost);
    }
    // Each target brings the full budget again: with 10 magica and two targets, up to 20 are
    // spent, all on creatures for the owner of the acting card.
    for (const PlayerState* target : actionArguments.ValidTargetList) {
        if (!horde.Spend(ManaSpend, target->NetId))
            Log::Warning("Raise Horde action has unspent mana and no space for Player " + target->Name);
    }
}

// The lanes are swapped before the creatures are gathered, so the item lists the board as it is
// afterwards. Each creature found there also counts once toward quests for changed lanes.
void VizozIrov::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    for (const PlayerState* target : actionArguments.ValidTargetList) {
        HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_GRAND_BALL, self, actionArguments.AssetHash);
        ServerCardCatalog::SwapCreatureCardLanes(gameState, target->NetId);
        for (ServerCard* card : gameState.CardCatalog->GatherCardsInZone(target->NetId, GameZoneName::CreatureBoard)) {
            AddMinimalCard(*item, *card, *gameState.CardCatalog).set_card_id(card->CardId);
            ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::ChangeLaneCount, gameState, self, card, 1);
        }
        AddToLog(gameState, std::move(item));
    }
}

// ---- What is only shown ----

void PlayCustomFx::Execute(const PlayerActionArguments& actionArguments) const {
    // Nothing but the log would show the effect, so without one the selectors need not run.
    if (!actionArguments.TriggerGameState.Log)
        return;
    // Gathered once, so that source and targets are chosen from the same cards.
    const CardList cards = actionArguments.TriggerGameState.CardCatalog->GatherDynamicCardList();
    const ServerCard* source = UseSelectorAsSource
                                   ? CardConditionals::FindFirstSelected(SourceSelector, cards, actionArguments)
                                   : actionArguments.CardArguments.SelfCard;
    CardActions::PlayCustomFx::StaticExecute(
        actionArguments, source,
        CardConditionals::EvaluateSelectorsOnServerCardList(TargetSelector, cards, actionArguments), SanitizeRule,
        IgnoreWhenOnlyEvent);
}

// One item per player carries both ids. Nothing is noted in the player state, so repeated calls
// send the item again.
void ToggleDoinkers::Execute(const PlayerActionArguments& actionArguments) const {
    for (const PlayerState* target : actionArguments.ValidTargetList) {
        HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_DOINKER, target->NetId);
        item->mutable_doinker_information()->set_doinker_id_show(DoinkerIdShow.resourceId);
        item->mutable_doinker_information()->set_doinker_id_hide(DoinkerIdHide.resourceId);
        AddToLog(actionArguments.TriggerGameState, std::move(item));
    }
}

void ShowDialogue::Execute(const PlayerActionArguments& actionArguments) const {
    const int32_t dialogue = DialogueId.resourceId;
    for (PlayerState* target : actionArguments.ValidTargetList) {
        std::vector<int32_t>& shown = target->ShownDialogues;
        // The list belongs to the player, so a dialogue one player has seen is still shown to
        // another. When duplicates are allowed the id is added again on each showing, and one
        // entry is enough to hold back a later action that forbids them.
        if (!AllowDuplicate && Lists::Contains(shown, dialogue))
            continue;
        shown.push_back(dialogue);
        HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_DIALOGUE, target->NetId);
        item->set_dialogue_id(dialogue);
        AddToLog(actionArguments.TriggerGameState, std::move(item));
    }
}

}  // namespace PlayerActions
