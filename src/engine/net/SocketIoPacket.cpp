/*
 * Translates between packets and their text form, a numeric prefix followed by optional JSON. One
 * table serves both directions, so Read and Write agree on the prefixes.
 */
#include "engine/net/SocketIoPacket.h"

#include <algorithm>

#include "base/Lists.h"

namespace {

using Kind = SocketIoPacket::Kind;

struct Prefix {
    Kind What;
    std::string_view Text;
};
// No prefix begins another one, so the order does not matter for Read.
constexpr Prefix Prefixes[] = {
    {Kind::Open, "0"},     {Kind::Close, "1"},       {Kind::Ping, "2"},   {Kind::Pong, "3"},
    {Kind::Connect, "40"}, {Kind::Disconnect, "41"}, {Kind::Event, "42"}, {Kind::Error, "44"},
};

// Between the kind and its content may stand a namespace and the number of an expected receipt.
std::string_view SkipToContent(std::string_view text) {
    // "/chat,[1]" leaves "[1]". Without a comma all of the text is namespace and nothing is left.
    if (text.starts_with('/'))
        text.remove_prefix(std::min(text.find(','), text.size() - 1) + 1);
    // A receipt number goes too: 12["a"] leaves ["a"].
    text.remove_prefix(std::min(text.find_first_not_of("0123456789"), text.size()));
    return text;
}

}  // namespace

SocketIoPacket SocketIoPacket::Read(std::string_view text) {
    const Prefix* prefix = Lists::FindIf(Prefixes, [&](const Prefix& known) { return text.starts_with(known.Text); });
    if (!prefix)
        return {};
    // Whatever follows the digit is ignored, so "3probe" is a Pong.
    if (prefix->What == Kind::Ping || prefix->What == Kind::Pong)
        return {prefix->What};

    std::string_view content = SkipToContent(text.substr(prefix->Text.size()));
    if (content.empty())
        return {prefix->What};
    try {
        return {prefix->What, JsonValue::Parse(content)};
    } catch (const Json::Error&) {
        return {};
    }
}

std::string SocketIoPacket::Write() const {
    // What must be a kind from the table; Other has no prefix.
    return std::string(Lists::Find(Prefixes, What, &Prefix::What)->Text) + (Content.IsNull() ? "" : Content.Write());
}

SocketIoPacket SocketIoPacket::MakeEvent(std::string_view name, std::initializer_list<std::string_view> texts) {
    // The name comes first: "push" with "x" is written as 42["push","x"].
    JsonValue::List content{std::string(name)};
    for (std::string_view text : texts)
        content.push_back(std::string(text));
    return {Kind::Event, std::move(content)};
}
