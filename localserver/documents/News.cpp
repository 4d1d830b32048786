#include <unicode/datefmt.h>

#include <memory>

#include "base/DateTime.h"
#include "base/Format.h"
#include "localserver/LocalBackend.h"
#include "localserver/Texts.h"

namespace LocalServer {

// The publisher's news page, with a page behind each entry.

namespace {

// The newest first, one every few days.
constexpr const char* Entries[] = {"welcome", "event", "arena", "friends"};

// Clients read Polish dates as Russian ones, which only works in digits.
std::string WriteDate(const DateTime& day, const std::string& language) {
    auto style = language == "pl" ? icu::DateFormat::kShort : icu::DateFormat::kLong;
    std::unique_ptr<icu::DateFormat> format(icu::DateFormat::createDateInstance(style, language.c_str()));
    icu::UnicodeString written;
    std::string text;
    return format->format(static_cast<UDate>(day.ToUnixSeconds()) * 1000, written).toUTF8String(text);
}

std::string WriteEntry(const std::string& language, size_t index) {
    const std::string key = Format("news.{0}", Entries[index]);
    return Format(
        "<div><div></div><div><div><h1><a "
        "href=\"/{0}/news/{1}\">{2}</a></h1><div>{3}</div><p>{4}</p></div></div></div>",
        language, Entries[index], Texts::Get(language, key + ".title"),
        WriteDate(DateTime::UtcNow().AddDays(-4.0 * static_cast<double>(index)), language),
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
    for (const std::string language : {"en", "de", "es", "fr", "it", "pl", "pt", "ru"}) {
        Serve(backend, "/" + language + "/news", language, 0, std::size(Entries));
        for (size_t index = 0; index < std::size(Entries); index++)
            Serve(backend, "/" + language + "/news/" + Entries[index], language, index, index + 1);
    }
});

}  // namespace

}  // namespace LocalServer
