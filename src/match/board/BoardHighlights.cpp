/*
 * Turns the last request of `ChangeHighlightState` and the commands on offer into a glow for each
 * card. Requests only mark the state dirty; `UpdateHighlightedCards` does the work, once for
 * however many changes came before it. It builds a `Glows`, which first gathers the uids on offer
 * and then sets card after card. While a lane has to give up a card, the usual glows are put out
 * and the listeners of `OnDiscardHighlights` take over.
 */
#include "match/board/BoardHighlights.h"

#include "cards/Card3D.h"
#include "match/board/BoardState.h"
#include "match/board/CommandStates.h"
#include "match/session/GameNetworkManager.h"

namespace {

using HighlightType = BoardHighlights::HighlightType;

// Unlike `Card3D::IsInHand`, false for a prophecy that waits.
bool IsInHand(const Card3D& card) {
    return card.ClientCard && card.ClientCard->GameZoneName == GameZoneName::Hand;
}

// Which targets of the source's command glow.
std::vector<const CardUids*> GlowingTargets(HighlightType type, const CcgRpc::CardCommandState& command) {
    // The lists are handed out by address, so they live no longer than `command`. Types that aim
    // at no card, such as `LaneTargets`, give an empty result, and `AreTargetsShown` relies on
    // that.
    switch (type) {
        case HighlightType::PlayTargets:
            return {&command.play_targets()};
        case HighlightType::AttackTargets:
            return {&command.attack_targets()};
        case HighlightType::AbilityTargets:
            return {&command.active_ability_targets()};
        case HighlightType::EquipTargets:
        case HighlightType::EquipAndLaneTargets:
            return {&command.equip_targets()};
        case HighlightType::CardAndLaneTargets:
        case HighlightType::TargetHover:
        case HighlightType::TargetHoverInvalid:
            return {&command.play_targets(), &command.attack_targets(), &command.active_ability_targets(),
                    &command.equip_targets()};
        default:
            return {};
    }
}

// What one highlight type makes of each card.
class Glows {
public:
    // `commands` is none while the player may not act.
    Glows(HighlightType type, CardNetUid source, CardNetUid destination, const CcgRpc::CardCommandList* commands)
        : _type(type), _source(source), _destination(destination) {
        // Without commands both lists stay empty, so each type that sets glows finds nothing on
        // offer.
        if (commands)
            Read(*commands);
    }

    void Show(Card3D& card) const {
        using enum CardGlowState;
        bool isOffered = IsOffered(card);
        bool isSource = card.ClientCard && card.NetUid() == _source;
        bool isDestination = card.ClientCard && card.NetUid() == _destination;
        switch (_type) {
            case HighlightType::None:
            case HighlightType::HandTarget:
                break;
            case HighlightType::Usable:
                return ShowUsable(card);
            // A hovered card that lies in the hand matches neither branch and keeps the glow it
            // had.
            case HighlightType::UsableHover:
                // While the pointer rests on one card, a new offer may come. The other cards must show it, too.
                if (!isSource)
                    ShowUsable(card);
                else if (!IsInHand(card))
                    card.SetGlowState(isOffered ? UsableHover : None);
                break;
            case HighlightType::GamepadSelectedCard:
                if (isSource)
                    card.SetGlowState(isOffered ? TargetableHover : TargetableHoverInvalid);
                else if (card.ClientCard)
                    ShowUsable(card);
                break;
            default:
                // Being the destination counts only for an offered card. With `TargetHover`,
                // source 5, destination 9 and offers 7 and 9, card 7 becomes `Targetable`, card 9
                // `TargetableHover`, and the others, the source among them, `None`.
                card.SetGlowState(!isOffered ? None : isDestination ? DestinationGlow() : Targetable);
        }
    }

private:
    bool IsOffered(const Card3D& card) const { return Includes(_offered, card.NetUid()); }

    void Read(const CcgRpc::CardCommandList& commands) {
        bool showsUsable = _type == HighlightType::Usable || _type == HighlightType::UsableHover ||
                           _type == HighlightType::GamepadSelectedCard;
        // The usable types offer the card of each valid command. The target types skip this and
        // offer only what the source's own command can reach, added below.
        for (const CcgRpc::CardCommandState& command : commands.valid_commands()) {
            if (showsUsable)
                _offered.push_back(command.card_net_uid());
            if (Has(command, CardCommand::StrongHint))
                _strongHints.push_back(command.card_net_uid());
        }
        // A source without a valid command adds no targets, so with a target type all cards go
        // dark.
        const auto* command = CardCommandStateUtilities::FindCardCommandState(commands.valid_commands(), _source.Id);
        if (!command)
            return;
        for (const CardUids* targets : GlowingTargets(_type, *command))
            _offered.insert(_offered.end(), targets->begin(), targets->end());
    }

    void ShowUsable(Card3D& card) const {
        using enum CardGlowState;
        // A strong hint wins over the plain offer, but only in the hand. The same card on the
        // board gets `Usable`.
        if (IsInHand(card) && Includes(_strongHints, card.NetUid()))
            card.SetGlowState(StrongHint);
        else if (IsOffered(card))
            card.SetGlowState(IsInHand(card) ? UsableInHand : Usable);
        else
            card.SetGlowState(None);
        card.ToggleCardGlowAttacking(false);
    }

    CardGlowState DestinationGlow() const {
        if (_type == HighlightType::TargetHoverInvalid)
            return CardGlowState::TargetableHoverInvalid;
        bool followsPointer = _type == HighlightType::TargetHover || _type == HighlightType::CardAndLaneTargets;
        return followsPointer ? CardGlowState::TargetableHover : CardGlowState::Targetable;
    }

    HighlightType _type;
    CardNetUid _source;
    CardNetUid _destination;
    std::vector<int32_t> _offered;
    std::vector<int32_t> _strongHints;
};

}  // namespace

BoardHighlights::BoardHighlights(BoardState& board) : _board(&board) {}

void BoardHighlights::ChangeHighlightState(HighlightType type, CardNetUid source, CardNetUid destination) {
    HighlightState& state = _highlightState;
    // A repeated request leaves the flag alone, so a caller may make it every frame without
    // causing new work.
    if (state.Type == type && state.TargetSource == source && state.TargetDestination == destination)
        return;
    state.Type = type;
    state.TargetSource = source;
    state.TargetDestination = destination;
    state.Dirty = true;
}

bool BoardHighlights::AreTargetsShown() const {
    // An empty command will do, since only the number of lists counts and not what they hold. The
    // answer is therefore true even if the source has no target at the moment.
    return !GlowingTargets(_highlightState.Type, CcgRpc::CardCommandState::default_instance()).empty();
}

void BoardHighlights::UpdateCardHighlightData() {
    // With `None` the glows must stay as they are, so new commands don't mark the state. The `|=`
    // keeps a mark that was set before.
    _highlightState.Dirty |= _highlightState.Type != HighlightType::None;
}

void BoardHighlights::UpdateFloatingCards(const CcgRpc::FloatingCards& floatingCards) {
    // Replaces the whole set, so a card that is no longer listed stops floating. The second flag
    // is needed because `ShowGlows` otherwise leaves the floating state of the cards alone.
    _highlightState.FloatingCards.assign(floatingCards.card_net_uids().begin(), floatingCards.card_net_uids().end());
    _highlightState.Dirty = _highlightState.ForceFloatingTest = true;
}

void BoardHighlights::UpdateHighlightedCards() {
    // The flag is cleared before the work. If a listener of the events below asks for another
    // highlight, its mark survives and the next call handles it.
    if (!std::exchange(_highlightState.Dirty, false))
        return;
    for (const auto& zone : _board->ClientGameZones)
        zone->SetLaneSelectionGlowActive(false);

    // Returns before `ShowGlows`, so a pending floating test stays set until a later update gets
    // that far.
    if (_board->IsDiscardUI) {
        for (const Ref<Card3D>& card : _board->GatherAllCards())
            card->SetGlowState(CardGlowState::None);
        return OnDiscardHighlights();
    }
    const auto session = GameNetworkManager::Instance();
    // Trouble with the connection counts as not being able to act: the commands are withheld, and
    // the glows of usable cards and targets go out.
    const bool canAct = _board->CommandOffer.CanPlayerTakeAction() && !(session && session->IsHavingConnectionIssues());
    const CcgRpc::CardCommandList* commands = canAct ? _board->CommandOffer.CommandList() : nullptr;
    if (commands && !commands->is_mulligan_phase())
        OnCommandsShown(*commands);
    ShowGlows(commands);
}

void BoardHighlights::ShowGlows(const CcgRpc::CardCommandList* commands) {
    HighlightState& state = _highlightState;
    const bool testsFloating = std::exchange(state.ForceFloatingTest, false);
    // Built once for all cards, after `OnCommandsShown` has run, so it already sees a highlight
    // that a listener changed there.
    const Glows glows(state.Type, state.TargetSource, state.TargetDestination, commands);
    for (const Ref<Card3D>& card : _board->GatherAllCards()) {
        if (testsFloating)
            card->SetCardFloatingState(Includes(state.FloatingCards, card->NetUid()));
        glows.Show(*card);
    }
    // The card under the pointer is hidden by its enlarged copy, which has to glow in its place.
    const Ref<Card3D> enlarged = _board->FindEnlargedCard();
    if (enlarged && IsInHand(*enlarged) && state.Type == HighlightType::Usable)
        glows.Show(*enlarged);
}

void BoardHighlights::ClearHalfHandCards() {
    if (auto hand = _board->FindLane(GameZoneName::Hand, PlayerControllerType::Player)) {
        for (const Ref<Card3D>& card : hand->AllCards())
            card->UseHalfHandPreview = false;
    }
}
