/*
 * Owns the running matches, from the invitations to the removal of those that can go. Start ends
 * what the players were still in and invites them to a new match; Update must then be called again
 * and again to move matches on and apply their results. Pointers from Find belong to the list and
 * become invalid when Update removes the match.
 */
#include "localserver/matches/RunningMatches.h"

#include <algorithm>

#include "base/Log.h"
#include "localserver/matches/MatchResults.h"
#include "match/protocol/TcpNetworkServer.h"

namespace LocalServer {

HostedMatch* RunningMatches::Find(const std::string& ouid) const {
    auto match = std::ranges::find_if(
        _matches, [&](const auto& candidate) { return !candidate->IsOver() && candidate->HasPlayer(ouid); });
    return match == _matches.end() ? nullptr : match->get();
}

void RunningMatches::Start(const std::array<HostedMatch::Player, 2>& players) {
    for (const HostedMatch::Player& player : players) {
        if (HostedMatch* before = Find(player.Ouid))
            before->Concede(player.Ouid);
    }
    // Opened with the first match and shared by all later ones. Port 0 lets the system pick a free
    // port.
    if (!_door)
        _door = std::make_shared<TcpNetworkServer>("127.0.0.1", 0);
    _matches.push_back(std::make_unique<HostedMatch>(_door, players));
    for (const HostedMatch::Player& player : players) {
        // A seat without an account has nobody to invite.
        if (player.Ouid.empty())
            continue;
        Account& account = _backend.ChangeAccount(player.Ouid);
        account.isLastMatchDecided = false;
        account.lastMatchResult.clear();
        _backend.Push(player.Ouid, "matchready", _matches.back()->InvitePlayer(player.Ouid).Write());
    }
}

void RunningMatches::Update() {
    for (const auto& match : _matches) {
        // Caught for each match, so that one failure does not stop the loop.
        try {
            match->Update();
            if (match->TakeResult())
                MatchResults::Apply(_backend, *match);
        } catch (const std::exception& failure) {
            Log::Error("Match " + match->Id() + " failed; the others go on: " + failure.what());
        }
    }
    std::erase_if(_matches, [this](const auto& match) {
        if (!match->CanGo())
            return false;
        // The match is about to be destroyed, so its note of who missed the end moves to the
        // accounts, where TakeMissedEnd looks first.
        for (const std::string& ouid : match->MissedBy())
            _backend.ChangeAccount(ouid).missedEnd = true;
        return true;
    });
}

bool RunningMatches::TakeMissedEnd(const std::string& ouid) {
    bool hasMissed = _backend.AccountOf(ouid).missedEnd;
    if (hasMissed)
        _backend.ChangeAccount(ouid).missedEnd = false;
    for (const auto& match : _matches)
        hasMissed |= match->TakeMissedBy(ouid);
    return hasMissed;
}

}  // namespace LocalServer
