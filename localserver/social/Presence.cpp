/*
 * Takes in what a client posts about its player and describes it to others until it expires.
 * Answer reduces a post to known fields and puts it into the backend's Presences, one entry for
 * each player. Describe fits an entry to the one who reads it, and AllowsWatching looks only at
 * its two flags. A block is looked up at each reading, so it takes effect without a new post.
 */
#include "localserver/social/Presence.h"

#include "base/DateTime.h"
#include "base/Text.h"
#include "localserver/social/Relations.h"
#include "services/core/social/Presence.h"

namespace LocalServer {

namespace {

// Longer text is cut, not refused, which bounds what one post can make the backend keep and hand
// to friends.
std::string ShortText(const JsonValue& value) {
    constexpr size_t MostCharacters = 64;
    return std::string(Text::First(value.AsText(), MostCharacters));
}

// What the player's friends read; none for anything else.
std::optional<JsonValue> ReadState(const std::string& text) {
    // The state is built anew from these five fields, so anything else a client sends is dropped
    // here. Text that cannot be parsed ends up as BadParameters in Answer, and the entry from the
    // last post stays as it was.
    try {
        const JsonValue sent = JsonValue::Parse(text);
        return JsonValue()
            .Set("Status", sent["Status"].AsInt())
            .Set("DoNotDisturb", sent["DoNotDisturb"].AsBool())
            .Set("DisallowSpectators", sent["DisallowSpectators"].AsBool())
            .Set("BuildSetId", sent["BuildSetId"].AsInt())
            .Set("MatchId", ShortText(sent["MatchId"]));
    } catch (const Json::Error&) {
        return std::nullopt;
    }
}

JsonValue Answer(LocalBackend& backend, const Action& action) {
    constexpr int SecondsToExpire = 60;
    JsonValue answer = JsonValue().Set("message", "ok").Set("code", 0);
    // A player who reads the own presence is both the one described and the reader.
    if (action.Request.Method == "GET")
        return answer.Set("response", Presence::Describe(backend, action.Ouid, action.Ouid));
    auto state = ReadState(action.Body["custom_data"].AsText());
    if (!state)
        return LocalBackend::Failure(ResultCode::BadParameters);
    // Each post replaces the whole entry and starts its 60 seconds afresh. Posted at second 1000,
    // it expires at 1060: Describe still says online at 1059, but offline at 1060. With two posts
    // a minute, a single late one does not make the player vanish.
    backend.Presences[action.Ouid] = {.Info = JsonValue()
                                                  .Set("product_id", ShortText(action.Body["product_id"]))
                                                  .Set("player_status", ShortText(action.Body["player_status"]))
                                                  .Set("platform", ShortText(action.Request.Header("x-platform")))
                                                  .Set("last_activity_timestamp", DateTime::UtcNow().ToIsoText()),
                                      .State = std::move(*state),
                                      .Expires = DateTime::UtcNow().ToUnixSeconds() + SecondsToExpire};
    return answer.Set("response", JsonValue().Set("time_to_expire", SecondsToExpire));
}

const BackendPart presence([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Beam, "presence/v1/presence", &Answer);
});

}  // namespace

JsonValue Presence::Describe(LocalBackend& backend, const std::string& ouid, const std::string& reader) {
    const auto posted = backend.Presences.find(ouid);
    if (posted == backend.Presences.end() || posted->second.Expires <= DateTime::UtcNow().ToUnixSeconds())
        return JsonValue().Set("status", "offline").Set("status_info", JsonValue::List());
    // Taken by value, because the changes below are meant for this reader alone and must not stay
    // in Presences.
    auto [info, state, expires] = posted->second;
    if (Relations(backend).Has(Relations::Kind::Blocked, ouid, reader))
        state.Set("DisallowSpectators", true);
    // The player's client tells the mode only, after which friends would look for a profile of the opponent.
    using enum ::Presence::UserPresence;
    // The leading colons are needed: inside LocalServer, plain Presence means this backend's own
    // namespace.
    const auto status = static_cast<::Presence::UserPresence>(state["Status"].AsInt());
    if (::Presence::IsInMPMatch({.Status = status}) && backend.HasFoundNobody(ouid))
        state.Set("Status", static_cast<int64_t>(inmatch));
    // The state travels as JSON text within the JSON, just as clients post it, so it can be
    // written only after the last change to it.
    info.Set("custom_data", state.Write());
    return JsonValue().Set("status", "online").Set("status_info", JsonValue::List{info});
}

// The last post counts here even after it has expired, so a player who forbade watching does not
// allow it by falling silent.
bool Presence::AllowsWatching(const LocalBackend& backend, const std::string& ouid) {
    const auto posted = backend.Presences.find(ouid);
    return posted != backend.Presences.end() && !posted->second.State["DisallowSpectators"].AsBool() &&
           !posted->second.State["DoNotDisturb"].AsBool();
}

}  // namespace LocalServer
