#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

#include "base/JsonValue.h"

// The texts that a Socket.IO client and server exchange. Two revisions are in use: in 3 the client sends the pings, and
// the server connects it unasked; in 4 it is the other way round.
struct SocketIoPacket {
    enum class Kind : uint8_t { Open, Close, Ping, Pong, Connect, Disconnect, Event, Error, Other };

    Kind What = Kind::Other;
    // Of Open and Connect an object, of Error a text or object, of an Event a list: its name and what it carries.
    JsonValue Content = {};

    // What is none of these, or cannot be read, is Other.
    static SocketIoPacket Read(std::string_view text);
    std::string Write() const;

    static SocketIoPacket MakeEvent(std::string_view name, std::initializer_list<std::string_view> texts);
};
