/*
 * Serves a news page for each language, and one more page for each entry. Nothing is stored: a
 * request works out the current week from the clock, and the number of a week decides both its
 * entry and its date. The four entries therefore keep returning in turn, with the newest on top.
 */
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

// One of them comes out each Monday, in turn.
constexpr const char* Entries[] = {"welcome", "friends", "arena", "event"};
// Unix time starts on a Thursday, so the first Monday comes four days later, on 5 January 1970.
constexpr int64_t Day = 86'400, Week = 7 * Day, FirstMonday = 4 * Day;

// Clients read Polish dates as Russian ones, which only works in digits, with two for each day.
std::string WriteDate(const DateTime& day, const std::string& language) {
    const bool isPolish = language == "pl";
    std::unique_ptr<icu::DateFormat> format(icu::DateFormat::createDateInstance(
        isPolish ? icu::DateFormat::kShort : icu::DateFormat::kLong, isPolish ? "ru" : language.c_str()));
    // Midnight in GMT would fall on Sunday in a time zone further west.
    format->setTimeZone(*icu::TimeZone::getGMT());
    icu::UnicodeString written;
    std::string text;
    // ICU counts in milliseconds.
    return format->format(static_cast<UDate>(day.ToUnixSeconds()) * 1000, written).toUTF8String(text);
}

const char* EntryOf(int64_t week) {
    // Week 10 leaves 2 when divided by 4, which is "arena".
    return Entries[week % std::ssize(Entries)];
}

std::string WriteEntry(const std::string& language, int64_t week) {
    const std::string key = Format("news.{0}", EntryOf(week));
    const DateTime monday = DateTime::FromUnixSeconds(static_cast<double>(FirstMonday + week * Week));
    // The link has to match the path under which the entry's own page is added below.
    return Format(
        "<div><div></div><div><div><h1><a "
        "href=\"/{0}/news/{1}\">{2}</a></h1><div>{3}</div><p>{4}</p></div></div></div>",
        language, EntryOf(week), Texts::Get(language, key + ".title"), WriteDate(monday, language),
        Texts::Get(language, key + ".text"));
}

// All entries, or the one that is named.
void Serve(LocalBackend& backend, const std::string& path, const std::string& language, std::string_view only = {}) {
    // The handler outlives this call and copies what it uses. Of the name it copies just the view,
    // so that must point to lasting text, such as the literals in Entries.
    backend.Handlers().Add("GET", path, [=](const ServerRequest&) {
        std::string page = "<!DOCTYPE html><html><body><div id=\"news-feeds\"><div>";
        const int64_t newest = (DateTime::UtcNow().ToUnixSeconds() - FirstMonday) / Week;
        // Four weeks in a row hold each entry once: 10, 9, 8 and 7 give arena, friends, welcome
        // and event. A named page thus finds exactly one.
        for (int64_t week = newest; week > newest - std::ssize(Entries); week--) {
            if (only.empty() || only == EntryOf(week))
                page += WriteEntry(language, week);
        }
        return ServerReply{.Body = page + "</div></div></body></html>", .ContentType = "text/html; charset=UTF-8"};
    });
}

const BackendPart news([](LocalBackend& backend) {
    // A set, because cultures that differ only in their region share the first two letters and
    // need one page.
    std::set<std::string> languages;
    for (const LanguageRow& row : LanguageRows)
        languages.emplace(row.CultureName.substr(0, 2));
    for (const std::string& language : languages) {
        Serve(backend, "/" + language + "/news", language);
        for (const char* entry : Entries)
            Serve(backend, "/" + language + "/news/" + entry, language, entry);
    }
});

}  // namespace

}  // namespace LocalServer
