#include "localserver/matches/MatchRequest.h"

namespace LocalServer {

// A missing field counts as the first member of the enumeration.
template <class Enumeration>
static bool ReadMember(const JsonValue& sent, Enumeration& member) {
    const int64_t number = sent.AsInt();
    member = static_cast<Enumeration>(number);
    return (sent.IsNull() || sent == JsonValue(number)) && DescribeEnum(member).FindMember(number);
}

std::optional<MatchRequest> MatchRequest::Read(const JsonValue& sent) {
    MatchRequest request;
    if (!ReadMember(sent["matchType"], request.Type) || !ReadMember(sent["matchMode"], request.Mode))
        return std::nullopt;
    request._sent = sent;
    return request;
}

}  // namespace LocalServer
