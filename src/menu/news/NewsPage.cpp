/*
 * Turns the HTML of the news page into entries, with libxml2 for the tree and ICU for written
 * dates. Read parses the text once and calls ReadEntry for each slot, which finds three nodes by
 * XPath, takes their texts and checks the link and the date. A slot that fails stays empty with a
 * warning, and the others are still read. Nodes belong to the document, so it has to outlive each
 * use of them.
 */
#include "menu/news/NewsPage.h"

#include <libxml/HTMLparser.h>
#include <libxml/xpath.h>
#include <unicode/datefmt.h>
#include <memory>

#include "base/DateTime.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/Text.h"
#include "base/TextLimit.h"

namespace {

// Gives a C object an owner that calls its own free function. The lambda has no state, so the
// pointer grows no larger.
template <class T, auto Free>
using Owned = std::unique_ptr<T, decltype([](T* owned) { Free(owned); })>;

// The parser leaves the text to its caller, so it is freed here.
std::string Take(xmlChar* text) {
    // The text is null when an attribute is missing, which gives an empty string. It is copied
    // before it is freed.
    std::string taken = TextLimit::Message(Text::Trim(text ? reinterpret_cast<const char*>(text) : ""));
    xmlFree(text);
    return taken;
}

xmlNode* Select(xmlXPathContext* page, size_t slot, std::string_view tail) {
    // The bracket is left open, so each tail has to begin with "]". XPath counts from 1: slot 0
    // with "]/div[2]/div/p" asks for div[1]/div[2]/div/p below the feed.
    std::string path = Format("//*[@id=\"news-feeds\"]/div/div[{0}{1}", slot + 1, tail);
    Owned<xmlXPathObject, xmlXPathFreeObject> found(xmlXPathEval(reinterpret_cast<const xmlChar*>(path.c_str()), page));
    // Only the first match counts. The node stays valid when `found` is freed, since it is part of
    // the document.
    return found && !xmlXPathNodeSetIsEmpty(found->nodesetval) ? found->nodesetval->nodeTab[0] : nullptr;
}

// Tries the general parser first, then the written styles of the culture in turn. Month and Day
// mean something only when it returns true, as a failed try may have written to them.
bool ReadDate(const std::string& text, const std::string& culture, NewsPage::Entry& entry) {
    if (auto date = DateTime::Parse(text)) {
        entry.Month = date->Month();
        entry.Day = date->Day();
        return true;
    }
    const auto written = icu::UnicodeString::fromUTF8(text);
    for (auto style : {icu::DateFormat::kLong, icu::DateFormat::kShort, icu::DateFormat::kFull}) {
        std::unique_ptr<icu::DateFormat> format(icu::DateFormat::createDateInstance(style, culture.c_str()));
        format->setTimeZone(*icu::TimeZone::getGMT());
        // The writing may differ a little, such as in the kind of a space, but the day has to exist.
        std::unique_ptr<icu::Calendar> day(format->getCalendar()->clone());
        // A strict calendar reports 31 February as an error rather than moving it into March.
        // Clearing removes the present date, which would otherwise fill in fields the text does
        // not give.
        day->setLenient(false);
        day->clear();
        icu::ParsePosition end;
        format->parse(written, *day, end);
        // The position stays 0 when nothing was parsed. ICU's getters do nothing once the status
        // is an error, so one check after them covers both cases.
        UErrorCode status = end.getIndex() > 0 ? U_ZERO_ERROR : U_PARSE_ERROR;
        // ICU counts months from 0, so January comes as 0 and is stored as 1.
        entry.Month = day->get(UCAL_MONTH, status) + 1;
        entry.Day = day->get(UCAL_DATE, status);
        if (U_SUCCESS(status))
            return true;
    }
    return false;
}

std::optional<NewsPage::Entry> ReadEntry(xmlXPathContext* page, const std::string& culture, size_t slot) {
    auto hide = [](const std::string& reason) {
        Log::Warning("MenuNewsWidget LoadNews() " + reason);
        return std::nullopt;
    };
    xmlNode* title = Select(page, slot, "]/div[2]/div/h1/a");
    xmlNode* description = Select(page, slot, "]/div[2]/div/p");
    xmlNode* date = Select(page, slot, "]/div[2]/div/div[1]/text()");
    // The warning tells of each part whether it is missing.
    if (!title || !description || !date)
        return hide(Format("failed to find HtmlNode(s) for newsItemIndex:{0}, title:{1}, desc:{2}, date:{3}", slot,
                           !title, !description, !date));

    NewsPage::Entry entry{.Title = Take(xmlNodeGetContent(title)),
                          .Description = Take(xmlNodeGetContent(description)),
                          .Path = Take(xmlGetProp(title, reinterpret_cast<const xmlChar*>("href")))};
    if (!entry.Path.starts_with('/') || entry.Path.starts_with("//"))
        return hide(
            Format("failed to get link url from titleNode for newsItemIndex:{0}, titleText:{1}", slot, entry.Title));
    if (!ReadDate(Take(xmlNodeGetContent(date)), culture, entry))
        return hide(Format("failed to read the date for newsItemIndex:{0}", slot));
    return entry;
}

// The reader of HTML has no limit of its own, and what walks the tree later recurses.
void LimitDepth(htmlParserCtxt& parser) {
    // The library's own handler has to be kept before it is replaced. It is static because a C
    // callback cannot capture anything.
    static const startElementSAXFunc addElement = parser.sax->startElement;
    parser.sax->startElement = [](void* context, const xmlChar* name, const xmlChar** attributes) {
        constexpr int MostDepth = 200;
        auto* running = static_cast<htmlParserCtxt*>(context);
        int depth = 0;
        // Counts the open nodes above the new element, up to the root. With 200 it is still added;
        // with 201 the parsing stops.
        for (const xmlNode* above = running->node; above; above = above->parent)
            ++depth;
        if (depth > MostDepth)
            xmlStopParser(running);
        else
            addElement(context, name, attributes);
    };
}

}  // namespace

std::vector<std::optional<NewsPage::Entry>> NewsPage::Read(std::string_view html, const std::string& culture,
                                                           size_t slots) {
    std::vector<std::optional<Entry>> entries(slots);
    Owned<htmlParserCtxt, htmlFreeParserCtxt> parser(htmlNewParserCtxt());
    // Has to come before the reading, which calls the handler for each element.
    LimitDepth(*parser);
    Owned<xmlDoc, xmlFreeDoc> document(
        htmlCtxtReadMemory(parser.get(), html.data(), static_cast<int>(html.size()), nullptr, "UTF-8",
                           HTML_PARSE_RECOVER | HTML_PARSE_NONET | HTML_PARSE_NOERROR | HTML_PARSE_NOWARNING));
    if (!document)
        return entries;
    // Declared after the document, so it is freed before the document it points into.
    Owned<xmlXPathContext, xmlXPathFreeContext> page(xmlXPathNewContext(document.get()));
    for (size_t slot = 0; slot < slots; slot++)
        entries[slot] = ReadEntry(page.get(), culture, slot);
    return entries;
}
