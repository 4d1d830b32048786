/*
 * Fetches a list page by page and hands over the raw texts together. `IssueQuery` refuses or sends
 * the first request; each answer then calls `RequestPage` for the next one and passes the
 * collected `Progress` along, until the keys run out, the page limit is reached, a page fails or
 * the query is given up. The callback gets its result at that end, not page by page.
 */
#include "services/core/social/PagedQuery.h"

#include <algorithm>
#include <utility>

#include "base/Fields.h"
#include "base/Format.h"

struct NextStartKeysResponse {
    DESCRIBED(NextStartKeysResponse)

    struct Response {
        DESCRIBED(Response)

        std::string next_start_keys;
    };
    Response response;
};

DESCRIBE(NextStartKeysResponse::Response, next_start_keys);
DESCRIBE(NextStartKeysResponse, response);

// Empty on the last page; none for one that is missing or cannot be read.
static std::optional<std::string> NextStartKeysOf(const std::optional<std::string>& page) {
    auto keys = SocialRequest::Read<NextStartKeysResponse>(page, "JsonUtility.FromJson exception: {0}\nResponse:{1}");
    return keys ? std::optional(std::move(keys->response.next_start_keys)) : std::nullopt;
}

void PagedQuery::IssueQuery(int maximumPageCount, const std::string& url, const std::string& queryString,
                            Callback callback) {
    if (_answer.IsExpecting()) {
        Log::Info("Friends Query Rejected. An http request is currently in flight.");
        return callback(std::nullopt);
    }
    if (maximumPageCount <= 0) {
        Log::Info(Format("Friends Query Rejected, {0} pages requested.", maximumPageCount));
        return callback(std::nullopt);
    }
    RequestPage(queryString, {url, std::min(maximumPageCount, MaximumQueryPageCount_), std::move(callback)});
}

void PagedQuery::RequestPage(const std::string& queryString, Progress progress) {
    // Put together before `progress` moves into the callback below.
    std::string address = progress.Url + queryString;
    auto answered = [this, progress = std::move(progress),
                     ticket = _answer.Expect()](const std::optional<std::string>& text) mutable {
        // A query that was given up asks for no further page and leaves `_answer` alone, which may
        // serve a newer query by now.
        if (!ticket)
            return progress.Answer(std::nullopt);
        const std::optional<std::string> nextStartKeys = NextStartKeysOf(text);
        if (nextStartKeys)
            progress.Texts.push_back(*text);
        // With 2 pages left, the first answer counts down to 1 and goes on; the second reaches 0
        // and ends as a success, even when more keys came.
        if (nextStartKeys && !nextStartKeys->empty() && --progress.PagesLeft > 0)
            return RequestPage("?start_keys=" + *nextStartKeys, std::move(progress));
        // Comes before the callback, so that the callback may issue the next query without being
        // rejected.
        _answer.GiveUp();
        progress.Answer(nextStartKeys ? Pages(std::move(progress.Texts)) : std::nullopt);
    };
    _answer.Keep(SocialRequest::Send({.Url = address}, std::move(answered)));
}
