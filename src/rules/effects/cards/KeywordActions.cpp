/*
 * Gives keywords to cards, copies or steals them from other cards, and clears permanent
 * enchantments. Giving and taking both work through enchantments, which set a keyword to 1 or 0 or
 * add an amount, followed by a recalculation of the card. All copying runs through
 * CopyKeyword::StaticExecute: it selects and sorts the sources, notes what they have, grants that
 * to the targets and then shows or strips the sources. History entries are filled on the way and
 * logged at the end.
 */
#include "rules/effects/cards/KeywordActions.h"

#include <algorithm>

#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/Selectors.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

using enum EnchantmentAttributeModificationType;
using EnchantmentUtilities::CreateKeywordEnchantment;

namespace CardActions {

DESCRIBE(GiveKeyword, KeywordAttrib, RandomKeyword, DisplayTitle, DisplayText);
DESCRIBE(GiveRandomKeywords, NumKeywords, SanitizeRule, DisplayTitle, DisplayText);
DESCRIBE(CopyKeyword, RemoveOnCopy, KeywordAttrib, CopyFromSorting, CopyFromSelectors);
DESCRIBE(CopyAllKeywords, RemoveOnCopy, CopyFromSorting, CopyFromSelectors);
DESCRIBE(RemovePermanentEnchantments, SkipLogging);

// ---- Giving ----

static void AddKeyword(const CardActionArguments& arguments, ServerCard& target, AttributeType keyword) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    ServerCard* self = arguments.CardArguments.SelfCard;
    target.AddEnchantment(
        gameState,
        Make<EnchantmentInstance>(CreateKeywordEnchantment(keyword, Set, 1), 1,
                                  self ? self->CardId : UniqueResourceId::InvalidResourceId_, &target),
        self);
    // Done at once for each keyword, so that the next draw for the same card no longer offers the
    // one just given.
    target.RecalculateEnchantmentsWithTriggers(gameState, self);
}

// None when the card has all keywords that it can have.
static std::optional<AttributeType> DrawKeyword(const TriggerGameState& gameState, const ServerCard& target) {
    // Worked out from the card as it is now, so the pool shrinks as the card gains keywords.
    std::vector<AttributeType> pool = EnchantmentUtilities::GetPossibleNewKeywords(target, gameState);
    if (pool.empty())
        return {};
    return DrawOne(pool, *gameState.RandomGenerator);
}

// Does nothing unless the action has both a title and a text.
template <class Action>
static bool AddHangerTo(const Action& action, const ServerCard* self, ServerCard& target) {
    if (action.DisplayTitle.RawKey.empty() || action.DisplayText.RawKey.empty())
        return false;
    // The hanger goes away with the card's stay on the board. Its source falls back to 0 when
    // there is no acting card.
    target.AddHanger({.HangerText = {action.DisplayTitle.RawKey, action.DisplayText.RawKey},
                      .RemoveOnDiscard = true,
                      .RemoveOnLeavingBoard = true,
                      .SourceCardReference = {self ? self->CardId : 0}});
    return true;
}

void GiveKeyword::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    // A fixed attribute that is no keyword ends the action before anything is changed or logged.
    if (!RandomKeyword && !EnchantmentUtilities::IsKeywordEnchantment(KeywordAttrib))
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_GAIN_KEYWORDS, actionArguments.AssetHash);
    for (ServerCard* target : actionArguments.ValidTargetList) {
        // A fixed keyword is always there, while a random draw may come up empty. The card then
        // gets neither keyword nor hanger.
        if (const auto keyword = RandomKeyword ? DrawKeyword(gameState, *target) : KeywordAttrib) {
            // Effects that answer the keyword find its text there.
            AddHangerTo(*this, actionArguments.CardArguments.SelfCard, *target);
            AddKeyword(actionArguments, *target, *keyword);
        }
        // Cards that gained nothing are shown as well.
        if (gameState.Log)
            AddFullCard(*item, *target, *gameState.CardCatalog);
    }
    HistoryLoggingUtilities::AddToLog(gameState, std::move(item));
}

void GiveRandomKeywords::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_GAIN_KEYWORDS, actionArguments.AssetHash);
    item->set_sanitize_rule(static_cast<CcgRpc::SanitizeRule>(SanitizeRule));
    item->set_acting_player_instance_id(self ? self->OwnerNetId.Id : 0);

    // Evaluated once, so all targets are promised the same number.
    const int32_t wanted = EvaluateValue(NumKeywords, actionArguments);
    for (ServerCard* target : actionArguments.ValidTargetList) {
        int32_t given = 0;
        // Each pass draws from what the card still lacks. If 3 are wanted and 2 are left, given
        // ends at 2. A number of 0 or less gives nothing.
        for (; given < wanted; given++) {
            const auto keyword = DrawKeyword(gameState, *target);
            if (!keyword)
                break;
            AddKeyword(actionArguments, *target, *keyword);
        }
        // Quests count only keywords that a hanger tells of.
        if (given > 0 && AddHangerTo(*this, self, *target))
            ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::RandomKeywordCount, gameState, self, target,
                                                        given);
        // The opponent knows the card, so that there is nothing to hide.
        if (target->IsRevealed && item->sanitize_rule() == CcgRpc::REMOVE_OPPONENT)
            item->set_sanitize_rule(CcgRpc::DEFAULT);
        if (gameState.Log)
            AddFullCard(*item, *target, *gameState.CardCatalog);
    }
    HistoryLoggingUtilities::AddToLog(gameState, std::move(item));
}

// ---- Copying ----

namespace {

// One finding on one source. An amount that several sources have appears once for each of them.
struct KeywordToCopy {
    AttributeType Attribute;
    // How much the targets get; 1 for a keyword that a card has or has not.
    int32_t Amount;
};

// Callers take any value below 1 as not having the keyword.
int32_t KeywordValue(const ServerCard& card, AttributeType keyword) {
    return card.QueryAttribute(keyword).Value;
}

// Amounts add up over all sources. Anything else comes from the first source that has it.
std::vector<KeywordToCopy> CollectKeywords(std::vector<AttributeType> wanted, const CardList& sources) {
    std::vector<KeywordToCopy> collected;
    for (const ServerCard* source : sources) {
        // The predicate collects while it filters. A plain keyword is dropped from the wanted ones
        // when first found, so later sources can't add it twice. An amount stays wanted: sources
        // with 2 and 3 leave two findings, which together give each target 5.
        std::erase_if(wanted, [&](AttributeType keyword) {
            int32_t value = KeywordValue(*source, keyword);
            if (value < 1)
                return false;
            bool isAmount = EnchantmentUtilities::IsIntegerKeywordEnchantment(keyword);
            collected.push_back({keyword, isAmount ? value : 1});
            return !isAmount;
        });
    }
    return collected;
}

// Shown like a comparison of health that fails.
void ReportNothingToCopy(const CardActionArguments& arguments) {
    using enum CardFxAction;
    const ServerCard* self = arguments.CardArguments.SelfCard;
    HistoryItemPtr item =
        NewHistoryItem(CcgRpc::CONDITION_MORE_HEALTH_THAN_OPPONENT_FAILURE, self,
                       self ? self->FindOverrideOrDefaultAssetHash(ConditionMoreHealthThanOpponentFailure) : -1);
    // No card is named as target here, so the player is what tells the client whose attempt came
    // to nothing.
    if (const PlayerState* player = arguments.PlayerArguments.SelfPlayerState)
        item->set_acting_player_instance_id(player->NetId.Id);
    HistoryLoggingUtilities::AddToLog(arguments.TriggerGameState, std::move(item));
}

void GrantKeywords(const std::vector<KeywordToCopy>& keywords, const CardActionArguments& arguments,
                   CcgRpc::HistoryItem& gainItem) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    ServerCard* self = arguments.CardArguments.SelfCard;
    for (ServerCard* target : arguments.ValidTargetList) {
        for (const KeywordToCopy& keyword : keywords) {
            bool isAmount = EnchantmentUtilities::IsIntegerKeywordEnchantment(keyword.Attribute);
            // Amounts are added to what the target has: with 1 of its own and findings of 2 and 3
            // it ends at 6. A plain keyword is set, so a target that already has it stays at 1.
            Ptr<Enchantment> grant = CreateKeywordEnchantment(keyword.Attribute, isAmount ? Add : Set, keyword.Amount);
            target->AddEnchantment(gameState, Make<EnchantmentInstance>(grant, 1, self, target), self);
        }
        // Once per target, after all keywords are on it, so that triggers answer the whole gift.
        target->RecalculateEnchantmentsWithTriggers(gameState, self);
        if (gameState.Log)
            AddFullCard(gainItem, *target, *gameState.CardCatalog);
    }
}

// Shows every source that has one of the keywords, and takes them from it if asked to.
void ReleaseKeywords(const std::vector<KeywordToCopy>& keywords, const CardActionArguments& arguments,
                     const CardList& sources, bool remove, CcgRpc::HistoryItem& copyItem) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    ServerCard* self = arguments.CardArguments.SelfCard;
    for (ServerCard* source : sources) {
        bool isGiving = false;
        for (const KeywordToCopy& keyword : keywords) {
            // Read from the card as it is now. The grants have already happened, so a source that
            // is also a target is judged with what it just received.
            if (KeywordValue(*source, keyword.Attribute) < 1)
                continue;
            isGiving = true;
            // Setting to 0 takes away the whole amount, whatever its size. An amount found on
            // several sources comes up more than once in the list, and setting it to 0 again
            // changes nothing.
            if (remove)
                source->AddEnchantment(
                    gameState,
                    Make<EnchantmentInstance>(CreateKeywordEnchantment(keyword.Attribute, Set, 0), 1, self, source),
                    self);
        }
        // A selected card that had none of the keywords is left out of the entry.
        if (!isGiving)
            continue;
        if (remove)
            source->RecalculateEnchantmentsWithTriggers(gameState, self);
        // A source that lost keywords has changed and is sent in full. One that was merely copied
        // from needs no more than a minimal card.
        if (gameState.Log)
            (remove ? AddFullCard : AddMinimalCard)(copyItem, *source, *gameState.CardCatalog);
    }
}

}  // namespace

void CopyKeyword::Execute(const CardActionArguments& actionArguments) const {
    StaticExecute({KeywordAttrib}, actionArguments, CopyFromSelectors, CopyFromSorting, {.RemoveOnCopy = RemoveOnCopy});
}

// The same path as for a single keyword, with the standard keywords as the list. SimultaneousFx
// changes the type of the gain entry, not what is given.
void CopyAllKeywords::Execute(const CardActionArguments& actionArguments) const {
    CopyKeyword::StaticExecute(EnchantmentUtilities::GetStandardKeywords(), actionArguments, CopyFromSelectors,
                               CopyFromSorting, {.RemoveOnCopy = RemoveOnCopy, .SimultaneousFx = true});
}

void CopyKeyword::StaticExecute(const std::vector<AttributeType>& keywordsToCopy,
                                const CardActionArguments& actionArguments,
                                const std::vector<Ptr<ICardConditionalExpression>>& copyFromSelectors,
                                const CardListSort& copyFromSorting, const Manner& manner) {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    std::vector<AttributeType> wanted;
    // Attributes that are no keywords are dropped silently. If none is left, the action ends
    // without the report of a failed copy.
    std::ranges::copy_if(keywordsToCopy, std::back_inserter(wanted), EnchantmentUtilities::IsKeywordEnchantment);
    if (wanted.empty())
        return;
    // Starts from the gathered cards without naming a zone, so the selectors have to narrow them
    // down.
    CardList sources = CardConditionals::EvaluateSelectorsOnServerCardList(
        copyFromSelectors, gameState.CardCatalog->GatherCardList(), actionArguments);
    // Must come before collecting, which takes a plain keyword from the first source in this
    // order.
    SortList(sources, copyFromSorting, actionArguments);
    // The findings are fixed before any card changes, so neither the grants nor the removal can
    // alter what is handed out.
    const std::vector<KeywordToCopy> keywords = CollectKeywords(std::move(wanted), sources);
    if (keywords.empty())
        return ReportNothingToCopy(actionArguments);

    HistoryItemPtr copyItem = NewHistoryItem(
        manner.RemoveOnCopy ? CcgRpc::ACTION_STEAL_KEYWORDS : CcgRpc::ACTION_COPY_KEYWORDS, actionArguments.AssetHash);
    HistoryItemPtr gainItem = NewHistoryItem(
        manner.SimultaneousFx ? CcgRpc::ACTION_GAIN_KEYWORDS_SIMULTANEOUS : CcgRpc::ACTION_GAIN_KEYWORDS,
        ServerCard::FindOverrideOrDefaultAssetHash(actionArguments.CardArguments.SelfCard, CardFxAction::GainKeyword));
    // Granting comes first: the targets have their keywords before a source loses any.
    GrantKeywords(keywords, actionArguments, *gainItem);
    ReleaseKeywords(keywords, actionArguments, sources, manner.RemoveOnCopy, *copyItem);
    if (gameState.Log) {
        // What was taken or copied is logged before what was gained.
        gameState.Log->AddInstant(std::move(copyItem));
        gameState.Log->AddInstant(std::move(gainItem));
    }
}

// ---- RemovePermanentEnchantments ----

void RemovePermanentEnchantments::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    for (ServerCard* target : actionArguments.ValidTargetList) {
        target->PermanentEnchantments.clear();
        // The plain recalculation, without the triggers that giving and copying set off. It must
        // follow the clearing, or the card would keep the values of the enchantments just removed.
        target->RecalculateEnchantments();
    }
    if (!SkipLogging)
        HistoryLoggingUtilities::LogFullCardRefresh(gameState, actionArguments.ValidTargetList, ClientLog::Tells);
}

}  // namespace CardActions
