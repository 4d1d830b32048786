/*
 * Answers the requests of players who want to watch a match or learn who a friend is playing.
 * Connect registers three handlers, which look up the match by the friend's account. The two for
 * watching go on to Invite, which checks the permission and adds the invitation to the answer. A
 * missing match is no failure in any of them.
 */
#include "localserver/matches/Spectators.h"

#include "localserver/social/Presence.h"
#include "localserver/social/Relations.h"

namespace LocalServer {

namespace {

// Two conditions: the relation between the accounts must allow contact, and the watched player
// must allow being watched.
bool MayWatch(LocalBackend& backend, const std::string& own, const std::string& watched) {
    return Relations(backend).MayReach(own, watched) && Presence::AllowsWatching(backend, watched);
}

// Without `gameReadyPlayerClient` in the answer, the client tells the player that the match is over.
JsonValue Invite(LocalBackend& backend, HostedMatch* match, const std::string& watched, const Action& action,
                 HostedMatch::Sight sight) {
    // A player must not watch the own match, which would show the opponent's hand.
    if (!MayWatch(backend, action.Ouid, watched) || (match && match->HasPlayer(action.Ouid)))
        return LocalBackend::Failure(ResultCode::BadParameters);
    const std::string id = action.Body["requestId"].AsText();
    JsonValue answer = JsonValue().Set("requestId", id);
    if (match)
        answer.Set("gameReadyPlayerClient",
                   match->InviteSpectator(watched, {action.Ouid, backend.AccountOf(action.Ouid).nickname, id}, sight));
    return answer;
}

}  // namespace

// The handlers hold copies of the shared pointer, so the matches live at least as long as the
// handlers do.
void Spectators::Connect(LocalBackend& backend, std::shared_ptr<const RunningMatches> matches) {
    auto add = [&backend](std::string_view name, LocalBackend::Handler answer) {
        backend.ForPlayers(EndpointType::Matching, name, std::move(answer));
    };
    add("spectate", [matches](LocalBackend& server, const Action& action) {
        std::string watched = action.Body["friendOuid"].AsText();
        // The friend may also come under the first of the two names that "dualspectate" uses.
        if (watched.empty())
            watched = action.Body["friendOuidA"].AsText();
        return Invite(server, matches->Find(watched), watched, action, HostedMatch::Sight::OneHand);
    });
    // Two friends who play each other.
    add("dualspectate", [matches](LocalBackend& server, const Action& action) {
        const std::string watched = action.Body["friendOuidA"].AsText();
        const std::string opponent = action.Body["friendOuidB"].AsText();
        HostedMatch* match = matches->Find(watched);
        // Checks the second player here and leaves the first to Invite, so both must allow it
        // before both hands are shown. If a match is found, the two must also be opponents in it;
        // otherwise the request is refused.
        if (!MayWatch(server, action.Ouid, opponent) || (match && match->OpponentOf(watched) != opponent))
            return LocalBackend::Failure(ResultCode::BadParameters);
        return Invite(server, match, watched, action, HostedMatch::Sight::BothHands);
    });
    add("requestOpponent", [matches](LocalBackend& server, const Action& action) {
        const std::string other = action.Body["friendOuid"].AsText();
        // Being reachable is enough here. Whether the friend allows watching is not asked, since
        // only the opponent's id is given away, or an empty text without a match.
        if (!Relations(server).MayReach(action.Ouid, other))
            return LocalBackend::Failure(ResultCode::BadParameters);
        const HostedMatch* match = matches->Find(other);
        return JsonValue().Set("opponentOuid", match ? match->OpponentOf(other) : "");
    });
}

}  // namespace LocalServer
