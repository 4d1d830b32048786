/*
 * Turns effects that mainly show something into history items for the log in the trigger's game
 * state. The Execute methods unpack the arguments of the running effect and hand them to a
 * StaticExecute, which takes plain values. The log pointer may be null, and then nothing is
 * written and no card is touched. SetPremiumState and SetRevealedState also change a flag on the
 * cards, and their items list the cards whose flag really flipped.
 */
#include "rules/effects/cards/PresentationActions.h"

#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/References.h"
#include "rules/effects/Selectors.h"
#include "rules/history/HistoryLog.h"
#include "rules/state/ServerCardCatalog.h"

namespace CardActions {

DESCRIBE(TriggerIconFx, Type);
DESCRIBE(PlayCustomFx, UseSelectorAsSource, IgnoreWhenOnlyEvent, SanitizeRule, Selector);
DESCRIBE(PlaySuccessVO) {}
DESCRIBE(PlayFailureVO) {}
DESCRIBE(SetLogMessageSourceCard) {}
DESCRIBE(SetPremiumState, Premium);
DESCRIBE(SetRevealedState, Reveal);
DESCRIBE(ProcessDiscards) {}

// Says something about one card and nothing else.
static void AddNote(HistoryLog* log, CcgRpc::HistoryType type, const ServerCard* card,
                    UIGameMechanicTypes mechanicType = UIGameMechanicTypes::Generic) {
    // The icon and voice actions below pass the log on unchecked, so a missing one is dealt with
    // here for all of them.
    if (!log)
        return;
    HistoryItemPtr item = NewHistoryItem(type, card);
    // The voice actions leave this at its default, so their items carry Generic; TriggerIconFx
    // passes the type from its content.
    item->set_mechanic_type(static_cast<int32_t>(mechanicType));
    log->AddInstant(std::move(item));
}

void TriggerIconFx::Execute(const CardActionArguments& actionArguments) const {
    StaticExecute(actionArguments.TriggerGameState.Log, actionArguments.CardArguments.SelfCard, Type);
}

void TriggerIconFx::StaticExecute(HistoryLog* log, const ServerCard* serverCard, UIGameMechanicTypes mechanicType) {
    AddNote(log, CcgRpc::ACTION_MECHANICS_ICON_SUCCESS, serverCard, mechanicType);
}

void PlaySuccessVO::Execute(const CardActionArguments& actionArguments) const {
    StaticExecute(actionArguments.TriggerGameState.Log, actionArguments.CardArguments.SelfCard);
}

void PlaySuccessVO::StaticExecute(HistoryLog* log, const ServerCard* serverCard) {
    AddNote(log, CcgRpc::ACTION_SUCCESS_VO, serverCard);
}

void PlayFailureVO::Execute(const CardActionArguments& actionArguments) const {
    StaticExecute(actionArguments.TriggerGameState.Log, actionArguments.CardArguments.SelfCard);
}

void PlayFailureVO::StaticExecute(HistoryLog* log, const ServerCard* serverCard) {
    AddNote(log, CcgRpc::ACTION_FAILURE_VO, serverCard);
}

// ---- PlayCustomFx ----

void PlayCustomFx::Execute(const CardActionArguments& actionArguments) const {
    const ServerCardCatalog& catalog = *actionArguments.TriggerGameState.CardCatalog;
    // The selector runs over the dynamic cards of the whole catalog, not over the targets, and the
    // first match becomes the source. With the flag off, Selector has no influence and the effect
    // comes from the card that runs it.
    const ServerCard* source = UseSelectorAsSource ? CardConditionals::FindFirstSelected(
                                                         Selector, catalog.GatherDynamicCardList(), actionArguments)
                                                   : actionArguments.CardArguments.SelfCard;
    StaticExecute(actionArguments, source, actionArguments.ValidTargetList, SanitizeRule, IgnoreWhenOnlyEvent);
}

void PlayCustomFx::StaticExecute(const ActionArguments& actionArguments, const ServerCard* source, CardSpan targets,
                                 ::SanitizeRule sanitizeRule, bool ignoreWhenOnlyEvent) {
    HistoryLog* log = actionArguments.TriggerGameState.Log;
    if (!log)
        return;
    const ServerCardCatalog& catalog = *actionArguments.TriggerGameState.CardCatalog;
    const TriggerConditionalArguments& trigger = actionArguments.TriggerArguments;
    // This depends on the order of the enumerators: ShowHiddenInfoToAll and those declared after
    // it count as showing hidden cards. A new enumerator has to be placed on the proper side of
    // it.
    bool showsHidden = sanitizeRule >= ::SanitizeRule::ShowHiddenInfoToAll;

    // Players who may see the hidden cards must also know where the effect comes from.
    if (showsHidden && source) {
        // Logged ahead of the effect item, so a client that reads the items in order has the full
        // source card before the effect refers to it.
        HistoryItemPtr refresh = NewHistoryItem(CcgRpc::ACTION_FULL_CARD_REFRESH);
        refresh->set_sanitize_rule(static_cast<CcgRpc::SanitizeRule>(sanitizeRule));
        AddFullCard(*refresh, *source, catalog);
        log->AddInstant(std::move(refresh));
    }
    // The flag changes nothing but the type of the item. Whether other events took place isn't
    // checked here; the item is logged in both cases.
    HistoryItemPtr item =
        NewHistoryItem(ignoreWhenOnlyEvent ? CcgRpc::ACTION_POSSIBLE_CUSTOM_FX : CcgRpc::ACTION_PLAY_CUSTOM_FX, source,
                       actionArguments.AssetHash);
    // A negative index means that no lane is acting. Index 0 is a real lane and sets the flag to
    // true, while -1 sets it to false but is still written below, so a reader must look at the
    // flag before the index.
    item->set_use_acting_lane(trigger.ActingLaneIndex >= 0);
    item->set_acting_lane_index(trigger.ActingLaneIndex);
    item->set_acting_lane_type(trigger.ActingLaneType);
    item->set_sanitize_rule(static_cast<CcgRpc::SanitizeRule>(sanitizeRule));
    // This is the owner of the card that runs the effect, even when Selector has picked another
    // card as the source. Without a self card the field stays unset.
    if (const ServerCard* self = actionArguments.CardArguments.SelfCard)
        item->set_acting_player_instance_id(self->OwnerNetId.Id);
    // The rule decides how much of each target is written: the full card when hidden cards are
    // shown, else the minimal form. An empty target list still leads to an item, because an effect
    // may have a source alone.
    for (const ServerCard* target : targets) {
        if (showsHidden)
            AddFullCard(*item, *target, catalog);
        else
            AddMinimalCard(*item, *target, catalog);
    }
    log->AddInstant(std::move(item));
}

// ---- SetLogMessageSourceCard ----

void SetLogMessageSourceCard::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const ServerCard* self = actionArguments.CardArguments.SelfCard;
    // Without a self card, or when no giver is found for this action, nothing is logged.
    if (const ServerCard* source = self ? FindGiver(*self, *this, *gameState.CardCatalog) : nullptr)
        StaticExecute(source->NetUid, gameState.Log);
}

void SetLogMessageSourceCard::StaticExecute(CardNetUid grantingSourceCardNetId, HistoryLog* log) {
    // Callers may hand in an id that names no card, and an item with such an id would point at
    // nothing.
    if (!log || !grantingSourceCardNetId.IsValid())
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_SET_LOG_SOURCE_CARD);
    item->set_actor_card_net_uid(grantingSourceCardNetId.Id);
    log->AddInstant(std::move(item));
}

// ---- SetPremiumState, SetRevealedState ----

void SetPremiumState::Execute(const CardActionArguments& actionArguments) const {
    StaticExecute(actionArguments.TriggerGameState, actionArguments.ValidTargetList,
                  actionArguments.CardArguments.SelfCard, actionArguments.AssetHash, Premium);
}

void SetPremiumState::StaticExecute(const TriggerGameState& gameState, CardSpan targetCards, ServerCard* actingCard,
                                    int32_t assetHash, bool premiumState) {
    if (!gameState.Log)
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_CHANGE_PREMIUM, actingCard, assetHash);
    for (ServerCard* target : targetCards) {
        // The exchange stores the new state and gives back the old one, so the flag is set on each
        // target but an unchanged card isn't listed. With three targets of which one is premium
        // already, setting premium lists two. The card is added after the change, so the item
        // shows its new state.
        if (std::exchange(target->Premium, premiumState) != premiumState)
            AddFullCard(*item, *target, *gameState.CardCatalog);
    }
    // When no card changed, the item is dropped.
    if (item->affected_cards_array_size() > 0)
        gameState.Log->AddInstant(std::move(item));
}

void SetRevealedState::Execute(const CardActionArguments& actionArguments) const {
    StaticExecute(actionArguments.TriggerGameState, actionArguments.ValidTargetList,
                  actionArguments.CardArguments.SelfCard, actionArguments.AssetHash, Reveal);
}

void SetRevealedState::StaticExecute(const TriggerGameState& gameState, CardSpan targetCards, ServerCard* actingCard,
                                     int32_t assetHash, bool revealState) {
    const ServerCardCatalog& cardCatalog = *gameState.CardCatalog;
    // An empty target list or the global switch also ends the action before a flag is changed.
    if (!gameState.Log || targetCards.empty() || ServerCard::DisableRevealTech_)
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_REVEAL_HIDDEN, actingCard, assetHash);
    // Used for targets and for linked halves alike. A half that is also a target is listed once,
    // since the second call finds its flag already changed.
    auto change = [&](ServerCard& card) {
        if (std::exchange(card.IsRevealed, revealState) != revealState)
            AddFullCard(*item, card, cardCatalog);
    };
    for (ServerCard* target : targetCards) {
        change(*target);
        // Hiding affects the named targets alone; their other halves keep the state they have.
        if (!revealState)
            continue;
        // A player who knows one half of a double card knows the other one, too.
        for (CardNetUid half : target->GetLinkedCards(LinkType::SharedDoubleCard, LinkedCard::LinkRole::Source)) {
            // A link holds an id, not a card. A half that the catalog can't find is skipped.
            if (ServerCard* card = cardCatalog.FindDynamicCard(half))
                change(*card);
        }
    }
    // Logged even if no flag flipped and the item lists no card, unlike a premium change.
    gameState.Log->AddInstant(std::move(item));
}

}  // namespace CardActions
