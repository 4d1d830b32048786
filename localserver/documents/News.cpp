#include <unicode/datefmt.h>

#include <memory>
#include <set>

#include "base/DateTime.h"
#include "base/Format.h"
#include "localserver/LocalBackend.h"
#include "localserver/Texts.h"
#include "services/core/LocalizedLanguage.h"

namespace LocalServer {

// The publisher's news page, with a page behind each entry.

namespace {

// The newest first, which comes out on Mondays, and one every few days before it.
constexpr const char* Entries[] = {"welcome", "event", "arena", "friends"};

// Clients read Polish dates as Russian ones, which only works in digits, with two for each day.
std::string WriteDate(const DateTime& day, const std::string& language) {
    const bool isPolish = language == "pl";
    std::unique_ptr<icu::DateFormat> format(icu::DateFormat::createDateInstance(
        isPolish ? icu::DateFormat::kShort : icu::DateFormat::kLong, isPolish ? "ru" : language.c_str()));
    icu::UnicodeString written;
    std::string text;
    return format->format(static_cast<UDate>(day.ToUnixSeconds()) * 1000, written).toUTF8String(text);
}

DateTime DayOf(size_t index) {
    constexpr int64_t Day = 86'400, FirstMonday = 4 * Day;
    const int64_t sinceMonday = (DateTime::UtcNow().ToUnixSeconds() - FirstMonday) / Day % 7;
    return DateTime::UtcNow().AddDays(-static_cast<double>(sinceMonday) - 4.0 * static_cast<double>(index));
}

std::string WriteEntry(const std::string& language, size_t index) {
    const std::string key = Format("news.{0}", Entries[index]);
    return Format(
        "<div><div></div><div><div><h1><a "
        "href=\"/{0}/news/{1}\">{2}</a></h1><div>{3}</div><p>{4}</p></div></div></div>",
        language, Entries[index], Texts::Get(language, key + ".title"), WriteDate(DayOf(index), language),
        Texts::Get(language, key + ".text"));
}

void Serve(LocalBackend& backend, const std::string& path, const std::string& language, size_t from, size_t to) {
    backend.Handlers().Add("GET", path, [=](const ServerRequest&) {
        std::string page = "<!DOCTYPE html><html><body><div id=\"news-feeds\"><div>";
        for (size_t index = from; index < to; index++)
            page += WriteEntry(language, index);
        return ServerReply{.Body = page + "</div></div></body></html>", .ContentType = "text/html; charset=UTF-8"};
    });
}

const BackendPart news([](LocalBackend& backend) {
    std::set<std::string> languages;
    for (const LanguageRow& row : LanguageRows)
        languages.emplace(row.CultureName.substr(0, 2));
    for (const std::string& language : languages) {
        Serve(backend, "/" + language + "/news", language, 0, std::size(Entries));
        for (size_t index = 0; index < std::size(Entries); index++)
            Serve(backend, "/" + language + "/news/" + Entries[index], language, index, index + 1);
    }
});

}  // namespace

}  // namespace LocalServer
