#pragma once

#include <functional>
#include <optional>
#include <string>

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

// None without a text, and for a text that is no such record.
template <class Record>
std::optional<Record> Read(const std::optional<std::string>& text) {
    if (!text || text->empty())
        return std::nullopt;
    try {
        return Json::Read<Record>(*text);
    } catch (const Json::Error& error) {
        Log::Warning(std::string("Unreadable answer of a social service: ") + error.what());
        return std::nullopt;
    }
}

}  // namespace SocialRequest
