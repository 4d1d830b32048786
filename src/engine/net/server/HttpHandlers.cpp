/*
 * Turns the target of a request into a path and parameters, and finds the handler that answers it.
 * SetTarget decodes the path at once, while the query keeps its escapes until Parameter has split
 * it. Answer compares the decoded path with the rows.
 */
#include "engine/net/server/HttpHandlers.h"

#include <charconv>
#include <utility>

#include "base/Log.h"
#include "base/Text.h"

// What is no valid escape stays as it is.
static std::string Unescape(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); i++) {
        // Unsigned: a sign is no digit.
        unsigned char code = 0;
        // Both digits must be read: "%41" becomes "A", "%4g" stays.
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(text.data() + i + 1, text.data() + i + 3, code, 16).ptr == text.data() + i + 3) {
            plain += static_cast<char>(code);
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

void ServerRequest::SetTarget(std::string_view target) {
    size_t mark = target.find('?');
    Path = Unescape(target.substr(0, mark));
    Query = mark == std::string_view::npos ? "" : target.substr(mark + 1);
}

std::string ServerRequest::Parameter(std::string_view name) const {
    // Split before decoding, so an escaped "&" or "=" stays part of its value. The first part with
    // the name counts.
    for (const std::string& part : Text::Split(Query, '&')) {
        size_t mark = part.find('=');
        if (Unescape(part.substr(0, mark)) == name)
            return mark == std::string::npos ? "" : Unescape(part.substr(mark + 1));
    }
    return {};
}

void HttpHandlers::Add(std::string method, std::string path, Handler handler) {
    _rows.push_back({std::move(method), std::move(path), std::move(handler)});
}

std::set<std::string> HttpHandlers::Paths() const {
    std::set<std::string> paths;
    for (const Row& row : _rows)
        paths.insert(row.Path);
    return paths;
}

static bool Fits(std::string_view pattern, std::string_view path) {
    if (pattern.ends_with('*'))
        return path.starts_with(pattern.substr(0, pattern.size() - 1));
    return path == pattern;
}

ServerReply HttpHandlers::Answer(const ServerRequest& request) const {
    if (!Admit(request))
        return {.Status = 403};
    for (auto row = _rows.rbegin(); row != _rows.rend(); ++row) {
        // A known path with another method ends as 404 too.
        if (row->Method != request.Method || !Fits(row->Path, request.Path))
            continue;
        // A copy is called, because Add may move the rows while the handler runs.
        try {
            // The handler may add others.
            return Handler(row->Handle)(request);
        } catch (...) {
            Log::CurrentException(request.Path);
            return {.Status = 500};
        }
    }
    return {.Status = 404};
}
