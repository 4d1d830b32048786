/*
 * Splits a text with tags into the text to show and the spans of it that tags change. A reader
 * goes through it from front to back: it shows what precedes a '<', then tries to read a tag
 * there, and shows the bracket as text if that fails. Open spans wait on a stack for their kind
 * until a closing tag or the end of the text sets their end.
 */
#include "engine/draw/MarkedText.h"

#include <algorithm>
#include <array>

#include "base/Lists.h"
#include "base/Text.h"

namespace {

constexpr std::string_view PictureCharacter = "\uFFFC";
// Limits the search for '>', so that a text full of '<' does not have its whole rest searched for
// each of them.
constexpr size_t LongestTag = 200;

enum class TagKind { Span, Break, Uppercase, Verbatim };

struct Tag {
    std::string_view Name;
    TagKind Kind;
    // Only has a meaning for the kind Span.
    TextMark Mark = TextMark::Bold;
    bool HasValue = false;
};

constexpr Tag Tags[] = {
    {"b", TagKind::Span, TextMark::Bold},
    {"i", TagKind::Span, TextMark::Italic},
    {"s", TagKind::Span, TextMark::Strike},
    {"nobr", TagKind::Span, TextMark::Unbroken},
    {"color", TagKind::Span, TextMark::Colour, true},
    {"align", TagKind::Span, TextMark::Centred, true},
    {"sprite name", TagKind::Span, TextMark::Picture, true},
    {"br", TagKind::Break},
    {"uppercase", TagKind::Uppercase},
    {"noparse", TagKind::Verbatim},
};

const Tag* FindTag(std::string_view name) {
    return Lists::FindIf(Tags, [&](const Tag& tag) { return Text::EqualIgnoringCase(tag.Name, name); });
}

std::string_view WithoutQuotes(std::string_view value) {
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"')
        return value.substr(1, value.size() - 2);
    return value;
}

size_t FindClosing(std::string_view text, std::string_view closing) {
    for (size_t at = text.find('<'); at != std::string_view::npos; at = text.find('<', at + 1)) {
        if (Text::EqualIgnoringCase(text.substr(at, closing.size()), closing))
            return at;
    }
    return std::string_view::npos;
}

class MarkupReader {
public:
    // Good for one Read, which uses up the rest and moves the result out. The text must outlive
    // the reader, which only holds a view of it.
    explicit MarkupReader(std::string_view text) : _rest(text) {}

    // For "a<b>b</b>c" the result shows "abc" with a bold span from 1 to 2.
    MarkedText Read() {
        while (!_rest.empty()) {
            size_t start = std::min(_rest.find('<'), _rest.size());
            Show(_rest.substr(0, start));
            _rest.remove_prefix(start);
            if (!_rest.empty() && !ReadTag()) {
                Show("<");
                _rest.remove_prefix(1);
            }
        }
        // Tags that were never closed reach to the end of the text.
        for (const std::vector<size_t>& open : _open) {
            for (size_t span : open)
                _result.Spans[span].End = _result.Shown.size();
        }
        // Has to wait until here: the stacks hold indices into the spans, which erasing would
        // shift.
        std::erase_if(_result.Spans, [](const TextSpan& span) { return span.Start == span.End; });
        return std::move(_result);
    }

private:
    void Show(std::string_view text) {
        if (_uppercase > 0)
            _result.Shown += Text::ToUpper(text);
        else
            _result.Shown += text;
    }

    // False when what stands here is no tag.
    bool ReadTag() {
        size_t end = _rest.substr(0, LongestTag).find('>');
        if (end == std::string_view::npos)
            return false;
        std::string_view inside = _rest.substr(1, end - 1);
        bool isClosing = inside.starts_with('/');
        if (isClosing)
            inside.remove_prefix(1);
        size_t equals = inside.find('=');
        const Tag* tag = FindTag(Text::Trim(inside.substr(0, equals)));
        bool hasValue = equals != std::string_view::npos;
        // A value must be there exactly when an opening tag wants one. So "<b=1>", "<color>" and
        // "</color=red>" all stay visible as text.
        if (!tag || hasValue != (tag->HasValue && !isClosing))
            return false;
        std::string_view value = hasValue ? WithoutQuotes(Text::Trim(inside.substr(equals + 1))) : std::string_view();
        // Open may still refuse the value, so the tag is only taken off the rest after it has
        // agreed.
        if (!isClosing && !Open(*tag, value))
            return false;
        _rest.remove_prefix(end + 1);
        if (isClosing)
            Close(*tag);
        else if (tag->Kind == TagKind::Verbatim)
            ShowVerbatim();
        return true;
    }

    bool Open(const Tag& tag, std::string_view value) {
        switch (tag.Kind) {
            case TagKind::Span:
                return OpenSpan(tag.Mark, value);
            case TagKind::Break:
                Show("\n");
                return true;
            case TagKind::Uppercase:
                ++_uppercase;
                return true;
            case TagKind::Verbatim:
                return true;
        }
        return false;
    }

    bool OpenSpan(TextMark mark, std::string_view value) {
        size_t start = _result.Shown.size();
        TextSpan span{.Mark = mark, .Start = start, .End = start};
        // This check and the next leave before anything is stored, so that a refused tag leaves no
        // span behind.
        if (mark == TextMark::Colour && !(span.Colour = ::Colour::Parse(value)))
            return false;
        if (mark == TextMark::Centred && !Text::EqualIgnoringCase(value, "center"))
            return false;
        if (mark == TextMark::Strike)
            span.Colour = CurrentColour();
        if (mark == TextMark::Picture)
            span.Name = value;
        // Pushed before the span itself, so the size is the index that the span is about to get.
        OpenOf(mark).push_back(_result.Spans.size());
        _result.Spans.push_back(std::move(span));
        // A picture wraps no text and is closed at once. Its span covers the three bytes of the
        // character, so it is not erased as empty.
        if (mark == TextMark::Picture) {
            Show(PictureCharacter);
            CloseSpan(mark);
        }
        return true;
    }

    // The innermost open tag of the kind; one too many is swallowed.
    void Close(const Tag& tag) {
        // Counts nested tags, so the inner closing tag leaves the outer in force. Stopping at 0
        // keeps a stray closing tag from cancelling a later opening one.
        if (tag.Kind == TagKind::Uppercase)
            _uppercase = std::max(0, _uppercase - 1);
        if (tag.Kind == TagKind::Span && !OpenOf(tag.Mark).empty())
            CloseSpan(tag.Mark);
    }

    void CloseSpan(TextMark mark) {
        _result.Spans[OpenOf(mark).back()].End = _result.Shown.size();
        OpenOf(mark).pop_back();
    }

    void ShowVerbatim() {
        constexpr std::string_view Closing = "</noparse>";
        size_t end = FindClosing(_rest, Closing);
        Show(_rest.substr(0, end));
        // Without a closing tag the whole rest is shown as it stands and reading ends.
        _rest.remove_prefix(end == std::string_view::npos ? _rest.size() : end + Closing.size());
    }

    std::optional<::Colour> CurrentColour() {
        const std::vector<size_t>& colours = OpenOf(TextMark::Colour);
        return colours.empty() ? std::nullopt : _result.Spans[colours.back()].Colour;
    }

    std::vector<size_t>& OpenOf(TextMark mark) { return _open[static_cast<size_t>(mark)]; }

    std::string_view _rest;
    MarkedText _result;
    // Apart for each kind, so that strangers can't make the client search through a million of them.
    std::array<std::vector<size_t>, static_cast<size_t>(TextMark::Picture) + 1> _open;
    int _uppercase = 0;
};

}  // namespace

MarkedText MarkedText::Parse(std::string_view text) {
    return MarkupReader(text).Read();
}
