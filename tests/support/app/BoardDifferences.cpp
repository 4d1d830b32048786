/*
 * Compares the state told by the host with what the board shows, and looks for cards that are
 * badly placed in the scene. From describes both sides as text by the same functions and adds a
 * line wherever the texts differ. StrayCards starts from the card objects instead and checks each
 * against the zone that should hold it. Both return readable lines, and an empty list means that
 * nothing was found.
 */
#include "tests/support/app/BoardDifferences.h"

#include <numeric>
#include <set>

#include "cards/Card3D.h"
#include "cards/text/CardKeywords.h"
#include "engine/Lifecycle.h"
#include "engine/ui/Canvas.h"
#include "match/board/BoardState.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/board/zones/CardHandController.h"
#include "match/hud/MatchUI.h"
#include "match/input/choices/CardRowChoices.h"
#include "match/sequences/SequenceUtils.h"
#include "tests/support/app/BoardPlayer.h"

namespace {

using Models = std::vector<Ptr<ClientCard>>;

// The net id keeps two copies of the same card apart. A card without a BaseCard reads as hidden.
std::string NameOf(const ClientCard& card) {
    return Format("{0}#{1}", card.BaseCard ? card.BaseCard->ResourceId.UniqueName : "hidden", card.NetUid.Id);
}

// True for a card in the opponent's hand that was not revealed. Describe then gives only its net
// id for host and board alike, so that knowledge the player lacks is no difference.
bool IsSecret(const ClientCard& card) {
    return card.GameZoneName == GameZoneName::Hand && !card.IsRevealed &&
           SequenceUtils::SideOf(card.OwnerNetId) == PlayerControllerType::Opponent;
}

// All that a player can read from the card.
std::string Describe(const ClientCard& card) {
    using enum AttributeType;
    std::string text = NameOf(card);
    // The board remembers a card that went back to the opponent's hand, but shows only its back.
    if (!card.BaseCard || IsSecret(card))
        return Format("hidden#{0}", card.NetUid.Id);
    if (card.GameZoneName == GameZoneName::AvatarBoard || card.GameZoneName == GameZoneName::CreatureBoard)
        text += Format(" health {0}", card.CurrentHealth);
    if (card.GameZoneName == GameZoneName::SupportBoard)
        text += Format(" used {0}", card.TotalAbilityUses);
    // Values of 0 are left out below, so an attribute that one side lacks and the other holds as 0
    // reads the same. Wounded is told only for the creature board.
    std::vector<AttributeType> shown = {ManaCost, Attack, MaxHealth, MaxMana, Wounded};
    for (const CardAttributeHangerData& keyword : CardKeywords::AttributeHangersData())
        shown.push_back(keyword.Attr);
    for (AttributeType type : shown) {
        if (card.GetAttributeValue(type) != 0 && !(type == Wounded && card.GameZoneName != GameZoneName::CreatureBoard))
            text += Format(" {0} {1}", type, card.GetAttributeValue(type));
    }
    // The set sorts the links and drops repeated ones, so neither their order nor a duplicate
    // counts as a difference.
    std::set<int32_t> links;
    for (const ClientLinkData& link : card.Links)
        links.insert(link.LinkedCardNetId);
    for (int32_t linked : links)
        text += Format(" linked {0}", linked);
    // The successes of a hunt are added up, and a sum of 0 writes nothing, so a hunt that found
    // nothing yet reads like no hunt.
    for (const ClientHuntState& hunt : card.HuntStatus) {
        if (int32_t found = std::reduce(hunt.HuntSuccesses.begin(), hunt.HuntSuccesses.end()))
            text += Format(" found {0}", found);
    }
    for (const ClientEnchantment& enchantment : card.Enchantments) {
        if (!enchantment.HangerData.TextLocKey.empty())
            text += " " + enchantment.HangerData.TextLocKey;
    }
    if (card.OverrideCard)
        text += " as " + card.OverrideCard->ResourceId.UniqueName;
    return text + (card.Premium ? " premium" : "") + (card.Silenced ? " silenced" : "");
}

// With Counts, the same two cards in swapped places are a difference. With IsFree the texts are
// sorted first, so only the cards themselves matter.
enum class Order { Counts, IsFree };

std::string DescribeAll(const Models& cards, std::string (*describe)(const ClientCard&), Order order = Order::Counts) {
    std::vector<std::string> texts;
    for (const auto& card : cards)
        texts.push_back(describe(*card));
    if (order == Order::IsFree)
        std::ranges::sort(texts);
    return Text::Join(texts, ", ");
}

// A net id of 0 marks a place without a card. Such places are skipped here and empty positions in
// the overload below, so the order of the cards is compared but not the gaps between them.
Models ModelsIn(const CcgRpc::MessageDynamicCardLane& lane) {
    Models models;
    for (const CcgRpc::HistoryCard& card : lane.cards()) {
        if (card.card_net_uid() != 0)
            models.push_back(Make<ClientCard>(card));
    }
    return models;
}

Models ModelsIn(const IClientGameZone& zone) {
    Models models;
    for (int i = 0; i < zone.GetPositionCount(); i++) {
        if (auto card = zone.FindCardAtPosition(i); card && card->ClientCard)
            models.push_back(card->ClientCard);
    }
    return models;
}

// Names and values are parallel lists: if the type stands third among the names, the third value
// is its own. A type that is not listed counts as 0.
int32_t AttributeOf(const CcgRpc::HistoryPlayer& player, AttributeType type) {
    auto name = std::ranges::find(player.attribute_names(), static_cast<int32_t>(type));
    return name == player.attribute_names().end()
               ? 0
               : player.attribute_values(static_cast<int>(name - player.attribute_names().begin()));
}

// Compares the address of the object, so another object that shows the same card is not taken for
// the offered one.
bool IsOffered(const Card3D& card) {
    return std::ranges::any_of(SceneObject::FindAll<CardRowChoice>(), [&](const Ref<CardRowChoice>& choice) {
        return std::ranges::find(choice->Cards(), &card, &Ref<Card3D>::Get) != choice->Cards().end();
    });
}

// Previews, halves of double cards and cards in windows are not the pool's.
bool IsCopy(const Card3D& card, const BoardState& board) {
    // The search upwards starts at the parent, because the card's own object carries a Card3D and
    // would make every card look like a copy.
    const Ref<SceneObject> parent = card.Object().Parent();
    return card.IsMatchLogCard || IsOffered(card) || board.InspectionCard == Ref(&card.Object()) ||
           (parent && (parent->GetComponentInParents<Card3D>(Inactive::Include) ||
                       parent->GetComponentInParents<Canvas>(Inactive::Include)));
}

// Names the bearer as well, so an item that sits on the wrong card is a difference even if both
// sides hold the same items.
std::string BearerOf(const ClientCard& item) {
    return Format("{0} on {1}", NameOf(item), item.ItemTarget.Id);
}

}  // namespace

std::vector<std::string> BoardDifferences::From(const CcgRpc::FullGameState& state, BoardState& board) {
    std::vector<std::string> lines;
    // Collected over all players and compared once after the loop, because the board keeps the
    // items of both sides in one list.
    Models items;
    for (const CcgRpc::FullPlayerState& playerState : state.player_states()) {
        const CcgRpc::HistoryPlayer& player = playerState.player();
        const PlayerControllerType side = SequenceUtils::SideOf(player.player_uid());
        // Writes nothing when both are equal. It captures the side, so it has to be made anew for
        // each player.
        auto compare = [&](auto what, const auto& told, const auto& shown) {
            if (told != shown)
                lines.push_back(Format("{0} of the {1}:\n  host:  {2}\n  board: {3}", what, side, told, shown));
        };
        for (const CcgRpc::NetDynamicGameZone& zone : playerState.dynamic_game_zones()) {
            const auto name = static_cast<GameZoneName>(zone.zone_name());
            for (int i = 0; i < zone.lanes_size(); i++) {
                const Models told = ModelsIn(zone.lanes(i));
                // A lane of the board is compared with its order. Only a zone for which the board
                // finds no lane gets to the cases below: the cemetery by names in any order, items
                // later, and other zones not at all.
                if (auto shown = board.FindLane(name, side, static_cast<ClientGameZonePosition>(i)))
                    compare(name, DescribeAll(told, Describe), DescribeAll(ModelsIn(*shown), Describe));
                else if (name == GameZoneName::Cemetery)
                    compare(name, DescribeAll(told, NameOf, Order::IsFree),
                            DescribeAll(board.Piles.Graveyard(side), NameOf, Order::IsFree));
                else if (name == GameZoneName::ItemBoard)
                    items.insert(items.end(), told.begin(), told.end());
            }
        }
        compare("Deck", player.deck_card_count(), board.MatchUI->DeckCount(side));
        // Skipped during the mulligan. The board's value may fall below 0, and is then compared as
        // 0.
        if (!state.during_mulligan())
            compare("Mana", AttributeOf(player, AttributeType::Mana), std::max(0, board.FindAvatarZone(side)->GetAP()));
    }

    Models borne;
    for (const auto& item : board.Piles.ItemBoard) {
        // The bearer is written into a copy, so that the comparison leaves the board's own cards
        // unchanged.
        borne.push_back(Make<ClientCard>(*item));
        borne.back()->ItemTarget = board.Piles.GetItemOwner(item->NetUid);
    }
    const std::string told = DescribeAll(items, BearerOf, Order::IsFree),
                      shown = DescribeAll(borne, BearerOf, Order::IsFree);
    if (told != shown)
        lines.push_back(Format("Items:\n  host:  {0}\n  board: {1}", told, shown));
    return lines;
}

std::vector<std::string> BoardDifferences::StrayCards(const BoardState& board) {
    constexpr float Near = 1;
    // Whoever attacks hovers while a question interrupts the attack.
    const bool mayHover = !BoardPlayer::Input().IsValidCardCommand(CardCommand::EndTurn);
    std::vector<std::string> lines;
    for (SceneObject* root : Lifecycle::SceneRoots()) {
        for (const Ref<Card3D>& card : root->GetComponentsInChildren<Card3D>(Inactive::Include)) {
            if (!card->ClientCard || IsCopy(*card, board))
                continue;
            const std::string name = NameOf(*card->ClientCard);
            const Ref<IClientGameZone> zone = board.FindGameZoneWithCard(card);
            // Finding a zone is not enough: under this net id the zone must hold this very object,
            // not another one for the same card.
            if (!zone || zone->FindCard(card->NetUid().Id) != card) {
                lines.push_back(name + " is in no zone");
                continue;
            }
            // Cards of the mulligan belong to the hand but are laid out for the choice, so the
            // checks of place and side do not apply to them.
            if (auto hand = zone.As<CardHandController>(); hand && hand->IsMulliganCard(card))
                continue;
            // Only the first problem of a card is told, so one that cannot be seen is not also
            // reported as misplaced. In a hand, a secret card must have its up axis pointing down
            // and any other card must not. The place may be off by up to Near.
            if (!card->Object().IsActive())
                lines.push_back(name + " cannot be seen");
            else if (card->Transform().WorldScale().x < 0.5f)
                lines.push_back(name + " was left shrunk");
            else if (card->Animating())
                lines.push_back(name + " still counts as moving");
            else if (IsSecret(*card->ClientCard) != (card->Transform().Up().y < 0) && card->IsInHand())
                lines.push_back(name + " shows the wrong side");
            else if (!(mayHover && card->Attacking) &&
                     Distance(card->Transform().Position(), zone->FindCardPosition(card->NetUid().Id)) > Near)
                lines.push_back(Format("{0} is not at its place in the {1}", name, zone->GameZoneName()));
        }
    }
    return lines;
}
