/*
 * Turns each cheat into a request with a type and the fields it needs, and hands it to the network
 * session. The public functions build on a few helpers: `Request` starts a message, the others
 * fill it in, and `Post` sends it off. Nothing here changes the match directly. `ReloadGameConfig`
 * stands apart: it replaces the client's own configuration over several frames and then asks for
 * the match's state.
 */
#include "devtools/match/CheatUtilities.h"

#include "base/Log.h"
#include "cards/ClientCard.h"
#include "config/GameManager.h"
#include "config/loading/GameConfigurationLoad.h"
#include "engine/CoroutineHandler.h"
#include "match/protocol/CheatService.pb.h"
#include "match/session/GameNetworkManager.h"

namespace {

// The player is set in every request; cheats that concern nobody in particular carry the default
// id.
CcgCheat::CheatRequest Request(CcgCheat::CheatType type, PlayerUniqueId player = {}) {
    CcgCheat::CheatRequest request;
    request.set_type(type);
    request.set_player_unique_id(player.Id);
    return request;
}

// Without a session the request is dropped silently, so callers need not check for one.
void Post(const CcgCheat::CheatRequest& request) {
    if (auto session = GameNetworkManager::Instance())
        session->SendCheat(request);
}

// For cheats that need nothing but their type, or that and a player.
void Send(CcgCheat::CheatType type, PlayerUniqueId player = {}) {
    Post(Request(type, player));
}

// Expects a request that already names its target. Its type tells whether the attribute belongs to
// a card or to a player.
void PostAttribute(CcgCheat::CheatRequest request, AttributeType name, int32_t value) {
    request.set_attribute_name(static_cast<int32_t>(name));
    request.set_attribute_value(value);
    Post(request);
}

// The lane matters for the board alone; hand and deck leave it at 0.
void PostCard(CcgCheat::CheatType type, int32_t cardId, PlayerUniqueId owner, bool isPremium, int32_t laneIndex = 0) {
    auto request = Request(type, owner);
    request.set_card_id(cardId);
    request.set_is_premium(isPremium);
    request.set_lane_index(laneIndex);
    Post(request);
}

Routine ReloadGameConfigRoutine() {
    // Loads into a new object, so the live configuration stays usable during the frames that this
    // takes.
    auto configuration = Make<GameConfiguration>();
    auto load = configuration->LoadGameConfigurationAtRuntime();
    // Gives the frame back between steps, until the load reports that it is done.
    while (!load->Update())
        co_await NextFrame();
    // The load hands back no result here, so a configuration without cards counts as a failed one.
    if (configuration->CardCollection.empty()) {
        Log::Warning("The game's configuration could not be read anew; the old one stays.");
        co_return;
    }
    // Swapped before the request goes out, so that the state sent in answer meets the new
    // configuration.
    GameManager::Instance().Config = configuration;
    CheatUtilities::SendSendFullStateMessage();
}

}  // namespace

void CheatUtilities::SendPause() {
    Send(CcgCheat::PAUSE);
}

void CheatUtilities::SendUnpause() {
    Send(CcgCheat::UNPAUSE);
}

void CheatUtilities::SendSendFullStateMessage() {
    Send(CcgCheat::SEND_FULL_STATE_MESSAGE);
}

void CheatUtilities::SendForceWinMessage(PlayerUniqueId player) {
    Send(CcgCheat::FORCE_WIN, player);
}

void CheatUtilities::SendForceLoseMessage(PlayerUniqueId player) {
    Send(CcgCheat::FORCE_LOSE, player);
}

void CheatUtilities::SendSwitchSidesMessage() {
    Send(CcgCheat::SWITCH_SIDES);
}

void CheatUtilities::SendToggleShowAll() {
    Send(CcgCheat::TOGGLE_SHOW_ALL);
}

void CheatUtilities::SendCrashMessage() {
    Send(CcgCheat::FORCE_CRASH);
}

void CheatUtilities::SendToggleAIMessage() {
    Send(CcgCheat::TOGGLE_AI);
}

void CheatUtilities::SendToggleAIAttackingMessage() {
    Send(CcgCheat::TOGGLE_AI_ATTACKING);
}

void CheatUtilities::SendAIDecidesMessage() {
    Send(CcgCheat::GIVE_AI_DECISION);
}

void CheatUtilities::SendDrawACardMessage(PlayerUniqueId owner) {
    Send(CcgCheat::DRAW_CARD, owner);
}

void CheatUtilities::SendDiscardHandMessage(PlayerUniqueId owner) {
    Send(CcgCheat::DISCARD_HAND, owner);
}

void CheatUtilities::SendDiscardDeckMessage(PlayerUniqueId owner) {
    Send(CcgCheat::DISCARD_DECK, owner);
}

void CheatUtilities::SendEmptyDiscardMessage(PlayerUniqueId owner) {
    Send(CcgCheat::EMPTY_DISCARD, owner);
}

// Reads the owner and both ids from the card at the time of the call; the card itself is not
// changed here.
void CheatUtilities::SendAttributeChangedMessage(const ClientCard& card, AttributeType name, int32_t value) {
    auto request = Request(CcgCheat::SET_CARD_ATTRIBUTE, card.OwnerNetId);
    request.set_card_id(card.CardId);
    request.set_card_net_id(card.NetUid.Id);
    PostAttribute(request, name, value);
}

// Carries no card ids: the player in the request is the whole target.
void CheatUtilities::SendPlayerAttributeChangedMessage(AttributeType name, int32_t value, PlayerUniqueId player) {
    PostAttribute(Request(CcgCheat::SET_PLAYER_ATTRIBUTE, player), name, value);
}

void CheatUtilities::SendAddCardToHandMessage(int32_t cardId, PlayerUniqueId owner, bool isPremium) {
    PostCard(CcgCheat::ADD_CARD_TO_HAND, cardId, owner, isPremium);
}

void CheatUtilities::SendAddCardToDeckMessage(int32_t cardId, PlayerUniqueId owner, bool isPremium) {
    PostCard(CcgCheat::ADD_CARD_TO_DECK, cardId, owner, isPremium);
}

void CheatUtilities::SendAddCardToBoardMessage(int32_t cardId, PlayerUniqueId owner, bool isPremium,
                                               int32_t laneIndex) {
    PostCard(CcgCheat::ADD_CARD_TO_BOARD, cardId, owner, isPremium, laneIndex);
}

// The net id alone picks the card, so the owner keeps its default.
void CheatUtilities::SendKillCardMessage(CardNetUid card) {
    auto request = Request(CcgCheat::KILL_CARD);
    request.set_card_net_id(card.Id);
    Post(request);
}

// All three values go out together, so a caller who changes one must pass the present values of
// the others.
void CheatUtilities::SendChangeLaneTypeMessage(int32_t laneIndex, int32_t laneType, int32_t extraLaneType) {
    auto request = Request(CcgCheat::SET_LANE_TYPE);
    request.set_lane_index(laneIndex);
    request.set_lane_type(laneType);
    request.set_lane_extra_type(extraLaneType);
    Post(request);
}

void CheatUtilities::SendRandomCardMessage(int32_t cardId) {
    auto request = Request(CcgCheat::SET_RANDOM_CARD);
    request.set_card_id(cardId);
    Post(request);
}

// Returns before the new configuration is in place, as the routine needs at least the load's own
// time. With no session the reload still runs, and its closing request is then dropped in `Post`.
void CheatUtilities::ReloadGameConfig() {
    if (auto session = GameNetworkManager::Instance(); session && session->IsHostingMatch())
        Log::Warning("The game's configuration is not read anew: the match that this client hosts needs its rules.");
    else
        CoroutineHandler::Start(ReloadGameConfigRoutine());
}
