#include "devtools/match/CheatUtilities.h"

#include "base/ClassWide.h"
#include "base/Log.h"
#include "cards/ClientCard.h"
#include "config/GameManager.h"
#include "config/loading/GameConfigurationLoad.h"
#include "engine/CoroutineHandler.h"
#include "match/session/GameNetworkManager.h"

namespace {

CcgCheat::CheatRequest Request(CcgCheat::CheatType type, PlayerUniqueId player = {}) {
    CcgCheat::CheatRequest request;
    request.set_type(type);
    request.set_player_unique_id(player.Id);
    return request;
}

void Post(const CcgCheat::CheatRequest& request) {
    if (auto session = GameNetworkManager::Instance())
        session->SendCheat(request);
}

void PostAttribute(CcgCheat::CheatRequest request, AttributeType name, int32_t value) {
    request.set_attribute_name(static_cast<int32_t>(name));
    request.set_attribute_value(value);
    Post(request);
}

Routine ReloadGameConfigRoutine() {
    auto configuration = Make<GameConfiguration>();
    GameConfigurationLoad load(configuration);
    while (!load.Update())
        co_await NextFrame();
    if (configuration->CardCollection.empty()) {
        Log::Warning("The game's configuration could not be read anew; the old one stays.");
        co_return;
    }
    GameManager::Instance().Config = configuration;
    CheatUtilities::Send(CcgCheat::SEND_FULL_STATE_MESSAGE);
}

}  // namespace

void CheatUtilities::Send(CcgCheat::CheatType type, PlayerUniqueId player) {
    Post(Request(type, player));
}

void CheatUtilities::SendAttributeChangedMessage(const ClientCard& card, AttributeType name, int32_t value) {
    auto request = Request(CcgCheat::SET_CARD_ATTRIBUTE, card.OwnerNetId);
    request.set_card_id(card.CardId);
    request.set_card_net_id(card.NetUid.Id);
    PostAttribute(request, name, value);
}

void CheatUtilities::SendPlayerAttributeChangedMessage(AttributeType name, int32_t value, PlayerUniqueId player) {
    PostAttribute(Request(CcgCheat::SET_PLAYER_ATTRIBUTE, player), name, value);
}

void CheatUtilities::SendAddCardMessage(CcgCheat::CheatType type, int32_t cardId, PlayerUniqueId owner, bool isPremium,
                                        int32_t laneIndex) {
    auto request = Request(type, owner);
    request.set_card_id(cardId);
    request.set_is_premium(isPremium);
    request.set_lane_index(laneIndex);
    Post(request);
}

void CheatUtilities::SendKillCardMessage(CardNetUid card) {
    auto request = Request(CcgCheat::KILL_CARD);
    request.set_card_net_id(card.Id);
    Post(request);
}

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

void CheatUtilities::ReloadGameConfig() {
    static ClassWide<RoutineHandle> reloading;
    if (auto session = GameNetworkManager::Instance(); session && session->IsHostingMatch())
        Log::Warning("The game's configuration is not read anew: the match that this client hosts needs its rules.");
    else if (!reloading->IsRunning())
        *reloading = CoroutineHandler::Start(ReloadGameConfigRoutine());
}
