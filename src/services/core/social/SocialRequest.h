#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "base/Format.h"
#include "base/Json.h"
#include "base/Log.h"
#include "engine/net/HttpRequest.h"

// Calls of the account platform's social services. Unlike the rest of the backend these know the client by its session
// token, and answer without a result code.
namespace SocialRequest {

// None after every failure; the log knows why.
using Callback = std::function<void(const std::optional<std::string>& text)>;
// The headers that tell who asks are added to the call.
Ptr<HttpRequest> Send(HttpCall call, Callback callback);

// None without a text, and for a text that is no such record. The log line gets the fault and the text.
template <class Record>
std::optional<Record> Read(const std::optional<std::string>& text,
                           std::string_view logLine = "Http JsonUtility.FromJson exception: {0}\nResponse: {1}") {
    if (!text || text->empty())
        return std::nullopt;
    try {
        return Json::Read<Record>(*text);
    } catch (const Json::Error& error) {
        Log::Info(Format(logLine, error.what(), *text));
        return std::nullopt;
    }
}

}  // namespace SocialRequest
