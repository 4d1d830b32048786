#pragma once

#include <optional>
#include <string>

// The parts of an address on the web. "ws" and "wss" read as "http" and "https".
struct Url {
    std::string Scheme;
    std::string Host;
    std::string Port;
    // With the query; at least "/".
    std::string Target;
    // All of it. Characters that addresses may not hold are escaped.
    std::string Text;

    // None when something is missing.
    static std::optional<Url> Parse(const std::string& text);
    // Content names the backend of this machine by port 3000. Where another program has that, ./play takes the next
    // free one and names it in CARDCLIENT_PORT.
    static std::string ToBackend(const std::string& address);
    // For a value within a query.
    static std::string Escape(const std::string& value);

    // Whoever answers for one address of an origin answers for all of them.
    std::string Origin() const { return Scheme + "://" + Host + ":" + Port; }
};
