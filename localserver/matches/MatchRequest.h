#pragma once

#include <optional>
#include <string_view>

#include "base/JsonValue.h"
#include "config/match/MatchMode.h"

namespace LocalServer {

// What a client sends when it wants a match.
class MatchRequest {
public:
    // None when the type or the mode is no member of its enumeration.
    static std::optional<MatchRequest> Read(const JsonValue& sent);

    MatchType Type = MatchType::Solo;
    MatchMode Mode = MatchMode::None;
    // Nothing has been sent yet.
    bool IsEmpty() const { return _sent.IsNull(); }
    // The rest of it: "deckId", "aiDifficulty", "campaignData" ...
    const JsonValue& operator[](std::string_view name) const { return _sent[name]; }

private:
    JsonValue _sent;
};

}  // namespace LocalServer
