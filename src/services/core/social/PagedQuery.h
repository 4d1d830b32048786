#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/ExpectedAnswer.h"
#include "services/core/social/SocialRequest.h"

// Reads a list of the friends service page by page; one at a time.
class PagedQuery {
public:
    static constexpr int MaximumQueryPageCount_ = 20;

    // The texts of all pages. None when one of them is missing: whoever stands on it would seem to be gone. Also none
    // while another query runs.
    using Pages = std::optional<std::vector<std::string>>;
    using Callback = std::function<void(const Pages& pages)>;
    void IssueQuery(int maximumPageCount, const std::string& url, const std::string& queryString, Callback callback);
    bool IsRunning() const { return _answer.IsExpecting(); }
    // Ends the query, whose callback gets none.
    void Abort() { _answer.GiveUp(); }

private:
    struct Progress {
        std::string Url;
        int PagesLeft;
        Callback Answer;
        std::vector<std::string> Texts = {};
    };
    void RequestPage(const std::string& queryString, Progress progress);

    ExpectedAnswer _answer;
};

// All items of the pages; none when a page is without its list.
template <class TResponse>
std::optional<std::vector<typename TResponse::Item>> DecodeQueryResults(const PagedQuery::Pages& pages) {
    if (!pages)
        return std::nullopt;
    constexpr std::string_view LogLine = "JsonUtility.FromJson exception: {0}\nResponse: {1}";
    std::vector<typename TResponse::Item> items;
    for (const std::string& text : *pages) {
        auto page = SocialRequest::Read<TResponse>(text, LogLine);
        if (page && !page->GetList())
            Log::Info(Format(LogLine, "a page without its list", text));
        if (!page || !page->GetList())
            return std::nullopt;
        for (auto& item : *page->GetList()) {
            item.TakeIn();
            items.push_back(std::move(item));
        }
    }
    return items;
}
