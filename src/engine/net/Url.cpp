/*
 * Splits addresses with libcurl's parser, points local ones to the backend's actual port, and
 * escapes query values.
 */
#include "engine/net/Url.h"

#include <cstdlib>
#include <memory>

#include <curl/curl.h>

#include "base/Text.h"

std::optional<Url> Url::Parse(const std::string& text) {
    std::string known = text.starts_with("ws:") || text.starts_with("wss:") ? "http" + text.substr(2) : text;
    std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), &curl_url_cleanup);
    if (curl_url_set(parts.get(), CURLUPART_URL, known.c_str(), CURLU_URLENCODE | CURLU_ALLOW_SPACE) != CURLUE_OK)
        return std::nullopt;

    auto part = [&](CURLUPart which) {
        char* found = nullptr;
        curl_url_get(parts.get(), which, &found, CURLU_DEFAULT_PORT);
        std::string copy = found ? found : "";
        curl_free(found);
        return copy;
    };
    Url url{::Text::ToLower(part(CURLUPART_SCHEME)), ::Text::ToLower(part(CURLUPART_HOST)), part(CURLUPART_PORT),
            part(CURLUPART_PATH), part(CURLUPART_URL)};
    if (std::string query = part(CURLUPART_QUERY); !query.empty())
        url.Target += "?" + query;
    return url;
}

std::string Url::ToBackend(const std::string& address) {
    constexpr std::string_view Usual = "http://127.0.0.1:3000/";
    const char* port = std::getenv("CARDCLIENT_PORT");
    if (!port || !address.starts_with(Usual))
        return address;
    return "http://127.0.0.1:" + std::string(port) + "/" + address.substr(Usual.size());
}

std::string Url::Escape(const std::string& value) {
    std::unique_ptr<char, decltype(&curl_free)> escaped(
        curl_easy_escape(nullptr, value.data(), static_cast<int>(value.size())), &curl_free);
    // A failed escape gives null, which becomes an empty text.
    return escaped ? escaped.get() : "";
}
