#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "localserver/matches/HostedMatch.h"

namespace LocalServer {

// The matches that the backend hosts. They end with it.
class RunningMatches {
public:
    explicit RunningMatches(LocalBackend& backend) : _backend(backend) {}

    bool HasAny() const { return !_matches.empty(); }
    // The one that the account plays now, or none.
    HostedMatch* Find(const std::string& ouid) const;
    // Gives up the matches that these players are still in.
    void Start(const std::array<HostedMatch::Player, 2>& players);
    // Plays them on, and applies the results.
    void Update();
    // Whether a match has ended while the player was away. True once.
    bool TakeMissedEnd(const std::string& ouid);

private:
    LocalBackend& _backend;
    std::shared_ptr<TcpNetworkServer> _door;
    std::vector<std::unique_ptr<HostedMatch>> _matches;
};

}  // namespace LocalServer
