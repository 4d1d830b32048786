/*
 * Draws the player and card sections of the match window and turns presses and edits into cheat
 * messages. What it shows comes from the last player states, the board and the tapped card. An
 * edit is sent out and not written back to them, so a field follows only when newer data arrives.
 * The card chooser and the player switch are drawn first, because the card and the player they
 * settle are what the buttons below them send.
 */
#include <algorithm>

#include "base/Log.h"
#include "base/Text.h"
#include "cards/Card3D.h"
#include "cards/ClientCard.h"
#include "config/GameManager.h"
#include "devtools/ToolControls.h"
#include "devtools/match/CheatUtilities.h"
#include "devtools/match/DebugRuntime.h"
#include "engine/input/Keyboard.h"
#include "match/board/BoardState.h"
#include "match/board/players/MatchPlayerData.h"
#include "match/session/GameNetworkManager.h"

using namespace DebugFields;
using namespace ToolControls;

// Searches the card lists of the sets in turn, so a card that stands in none of them ends with
// "BAD". The card must not be null. The open chooser calls this for each card that fits, in each
// pass.
static std::string CardDebugName(const Ptr<Card>& card) {
    const auto& sets = GameManager::Instance().Config->CardCollection;
    auto set = std::ranges::find_if(sets, [&](const auto& set) { return std::ranges::count(set->Cards, card) > 0; });
    return Format("{0}\n({1})\n{2}", card->Name, card->ResourceId.UniqueName, set == sets.end() ? "BAD" : (*set)->Name);
}

static std::string PlayerDebugName(const Ptr<MatchPlayerData>& player, bool isLocal) {
    // A side with no player data yet gets an empty caption, so its button is still drawn and can
    // be pressed.
    if (!player)
        return "";
    return Format("{0}\n{1} {2}", player->Name, isLocal ? "local" : "opponent", player->isAIPlayer ? "AI" : "human");
}

static PlayerUniqueId LocalPlayer() {
    return GameNetworkManager::Instance()->GetLocalPlayerNetId();
}

// --- Players ---

void DebugRuntime::DrawPlayerAttributesSection() {
    // The foldout is tested last, so its button appears only once both the player states and the
    // board are there. DrawPlayerSwitch uses both without a test of its own and relies on this
    // line.
    if (!_lastPlayerStatesUpdate || !_boardState ||
        !DrawFoldoutButton("Player Attributes", _displayState.playerAttributeSection))
        return;
    DrawCardChooser();
    {
        Gui::Column box(Boxed);
        // With no card chosen the reference is 0, and this sends the same message as the button
        // that clears.
        if (Gui::Button("Set Random Card"))
            CheatUtilities::SendRandomCardMessage(_cardReference);
        if (Gui::Button("Clear Random Card"))
            CheatUtilities::SendRandomCardMessage(0);
    }
    DrawSplitter();
    // Enter gives the card to the local player, whichever player the switch below shows. The
    // buttons in DrawPlayer go to the shown player instead.
    if (_cardReference != 0 && (Keyboard::WentDown(Key::Return) || Keyboard::WentDown(Key::KeypadEnter)))
        CheatUtilities::SendAddCardToHandMessage(_cardReference, LocalPlayer(), _givePremium);

    DrawPlayerSwitch();
    Gui::Column box(Boxed);
    // Draws the first state whose uid is that of the chosen player. When the last update holds
    // none, the box stays empty.
    for (const CcgRpc::FullPlayerState& state : _lastPlayerStatesUpdate->player_states()) {
        if (state.player().player_uid() == _playerReference.Id)
            return DrawPlayer(state);
    }
}

void DebugRuntime::DrawCardChooser() {
    Gui::Column box(Boxed);
    // The filter is kept in lower case, so only the card's name has to be converted when the two
    // are compared.
    if (auto typed = DrawTextField("Card Filter", _cardNameFilter))
        _cardNameFilter = Text::ToLower(*typed);
    // Null is tested because the card looked up by reference is passed in too, not only cards of
    // the list. An empty filter is found at position 0 of every name, so it fits every card.
    auto fits = [this](const Ptr<Card>& card) {
        return card && Text::ToLower(card->Name).find(_cardNameFilter) != std::string::npos;
    };
    const std::vector<Ptr<Card>> cards = GameManager::Instance().GetCollectionCardList();
    // Once a filter is typed, a choice that does not fit gives way to the first card that does. If
    // "dra" is typed while a card named "Goblin" is chosen, the first name containing "dra" takes
    // over. When nothing fits, the old choice stays.
    if (!_cardNameFilter.empty() && !fits(GameManager::Instance().GetCard(_cardReference))) {
        if (auto first = std::ranges::find_if(cards, fits); first != cards.end())
            _cardReference = (*first)->ResourceId.Id;
    }
    Ptr<Card> chosen = GameManager::Instance().GetCard(_cardReference);
    if (!DrawFoldoutButton(chosen ? CardDebugName(chosen) : "<Choose Card>", _showCardSelector))
        return;
    // The loop runs on after a press, so the other entries are still drawn in this pass, and the
    // list is gone from the next one.
    for (const Ptr<Card>& card : cards) {
        if (fits(card) && Gui::Button(CardDebugName(card))) {
            _cardReference = card->ResourceId.Id;
            _showCardSelector = false;
        }
    }
}

void DebugRuntime::DrawPlayerSwitch() {
    if (!_playerReference.IsValid())
        _playerReference = LocalPlayer();
    PlayerControllerType side = GameNetworkManager::Instance()->GetPlayerControllerType(_playerReference);
    if (!Gui::Button(PlayerDebugName(_boardState->FindMatchPlayerData(side), side == PlayerControllerType::Player)))
        return;
    // Takes the first player with another uid, so in a match of two each press swaps them. With
    // only one state nothing changes.
    for (const CcgRpc::FullPlayerState& state : _lastPlayerStatesUpdate->player_states()) {
        if (state.player().player_uid() != _playerReference.Id) {
            _playerReference = PlayerUniqueId(state.player().player_uid());
            return;
        }
    }
}

void DebugRuntime::DrawPlayer(const CcgRpc::FullPlayerState& state) {
    // For messages that need nothing but the player. The others, which also carry a card, are
    // written out below.
    auto cheatButton = [this](const char* text, void (*send)(PlayerUniqueId)) {
        if (Gui::Button(text))
            send(_playerReference);
    };
    // The results of these two fields are dropped, so they only display.
    DrawIntField("Player Uid", _playerReference.Id);
    DrawBoolField("Is Local", _playerReference == LocalPlayer());
    cheatButton("Draw Card (From Deck)", &CheatUtilities::SendDrawACardMessage);
    // The group is opened whether or not a card is chosen, so the controls below keep their places
    // when these buttons come and go.
    if (Gui::Column place; _cardReference != 0) {
        _givePremium = DrawBoolField("Premium", _givePremium).value_or(_givePremium);
        if (Gui::Button("Draw Card (Selected)"))
            CheatUtilities::SendAddCardToHandMessage(_cardReference, _playerReference, _givePremium);
        if (Gui::Button("Put Card On Deck"))
            CheatUtilities::SendAddCardToDeckMessage(_cardReference, _playerReference, _givePremium);
        if (Gui::Button("Put Card On Board (Left)"))
            CheatUtilities::SendAddCardToBoardMessage(_cardReference, _playerReference, _givePremium, 0);
        if (Gui::Button("Put Card On Board (Right)"))
            CheatUtilities::SendAddCardToBoardMessage(_cardReference, _playerReference, _givePremium, 1);
    }
    cheatButton("DiscardHand", &CheatUtilities::SendDiscardHandMessage);
    cheatButton("DiscardDeck", &CheatUtilities::SendDiscardDeckMessage);
    cheatButton("EmptyDiscard", &CheatUtilities::SendEmptyDiscardMessage);
    DrawLanes(state);

    const CcgRpc::HistoryPlayer& player = state.player();
    // Names and values are two lists matched by position. The shorter one sets the end, so 5 names
    // with 4 values give 4 fields.
    for (int i = 0; i < std::min(player.attribute_names_size(), player.attribute_values_size()); i++) {
        auto name = static_cast<AttributeType>(player.attribute_names(i));
        if (auto value = DrawIntArrowField(ToString(name), player.attribute_values(i)))
            CheatUtilities::SendPlayerAttributeChangedMessage(name, *value, _playerReference);
    }
}

void DebugRuntime::DrawLanes(const CcgRpc::FullPlayerState& state) {
    Gui::Column place;
    if (!DrawFoldoutButton("Game Zone Properties", _displayState.showZoneSpecific))
        return;
    Gui::Column box(Boxed);
    static const std::vector<std::string> Types = NamesOf<CardLaneType>();
    for (const CcgRpc::NetDynamicGameZone& zone : state.dynamic_game_zones()) {
        if (zone.zone_name() != static_cast<int32_t>(GameZoneName::CreatureBoard))
            continue;
        // The message holds both types of a lane, so a change of one sends the other along as last
        // reported. If lane 0 has types 3 and 1, choosing 2 in the second list sends 0, 3, 2.
        for (int i = 0; i < zone.lanes_size(); i++) {
            int32_t type = zone.lanes(i).lane_type(), extra = zone.lanes(i).extra_lane_type();
            LaneTypeSelect& lists = _zoneLanes[i];
            if (auto chosen =
                    lists.type.Draw(Format("Lane {0} Type 1: {1}", i, static_cast<CardLaneType>(type)), Types, type))
                CheatUtilities::SendChangeLaneTypeMessage(i, *chosen, extra);
            if (auto chosen = lists.extraType.Draw(Format("Lane {0} Type 2: {1}", i, static_cast<CardLaneType>(extra)),
                                                   Types, extra))
                CheatUtilities::SendChangeLaneTypeMessage(i, type, *chosen);
        }
    }
}

// --- The card that was tapped ---

void DebugRuntime::DrawCardAttributeSection() {
    if (!DrawFoldoutButton("Card Attributes", _displayState.cardAttributeSection) || !_selectedCard)
        return;
    // The board may have given the card a newer model.
    if (Ref<Card3D> shown = _boardState ? _boardState->FindCardByNetUid(_selectedCard->NetUid.Id) : nullptr;
        shown && shown->ClientCard)
        _selectedCard = shown->ClientCard;
    // Bound only after the model may have been swapped above, since a reference taken earlier
    // could point to a released card.
    const ClientCard& card = *_selectedCard;
    Ptr<Card> definition = card.BaseCard ? card.BaseCard : GameManager::Instance().GetCard(card.CardId);
    if (!definition)
        return;
    DrawCard(card, *definition);
    DrawSplitter();
}

void DebugRuntime::DrawCard(const ClientCard& card, const Card& definition) {
    Gui::Column box(Boxed);
    DrawTextField("Name", definition.Name);
    DrawTextField("ID", std::to_string(card.CardId));
    DrawTextField("OwnerID", ToString(card.OwnerNetId));
    DrawTextField("NetUid", ToString(card.NetUid));
    // The definition decides which attributes are listed, while the values come from the card in
    // play.
    for (const Ptr<Attribute>& attribute : definition.EntityAttributes) {
        // Generic because the two kinds of field answer with different optional types. An empty
        // answer means there is nothing to send.
        auto change = [&](auto value) {
            if (!value)
                return;
            Log::Info(Format("Attribute value change: {0} : {1}", attribute->Name, *value));
            CheatUtilities::SendAttributeChangedMessage(card, attribute->Name, *value);
        };
        int32_t value = card.GetAttributeValue(attribute->Name);
        if (attribute.As<BoolAttribute>())
            change(DrawBoolField(ToString(attribute->Name), value != 0));
        else
            change(DrawIntArrowField(ToString(attribute->Name), value));
    }
}
