/*
 * Replaces the dynamic tags in a card's text with what they come to for the card and its owner.
 * Resolve looks at how a text begins and passes it to the method for that tag; other text goes to
 * ResolvePlain, which hands the inside of each bracket back to Resolve and finally tries the
 * result as a localisation key. One TagResolver serves one text, and its nested calls share a step
 * counter, so that texts leading to each other come to an end.
 */
#include "cards/text/CardTextTags.h"

#include "base/Format.h"
#include "base/Log.h"
#include "base/Text.h"
#include "cards/CardSurroundings.h"
#include "cards/text/TagValues.h"
#include "ui/localisation/LocalizationManager.h"

namespace DynamicTextUtilities {
namespace {

constexpr size_t Nowhere = std::string_view::npos;
constexpr std::string_view IfChunk_ = "if:", VarChunk_ = "var:", AddChunk_ = "add:", WaxChunk_ = "wax:",
                           WaneChunk_ = "wane:", InvadeKeywordCount_ = "invade:", IsEntity_ = "IsEntity";

// `open` has to be the index of an opening bracket. Inner pairs are counted, so for "[a[b]c]" from
// 0 the answer is 6 and not 4.
size_t FindMatchingClose(std::string_view text, size_t open) {
    int depth = 0;
    for (size_t at = open; at < text.size(); at++) {
        depth += (text[at] == '[') - (text[at] == ']');
        if (depth == 0)
            return at;
    }
    Log::Error(Format("Failed matching open/close brace {0}", text));
    return Nowhere;
}

std::string WithoutColours(std::string text) {
    for (std::string_view tag : {"<color", "</color"}) {
        // The search goes on from the same index because the erased part has pulled the next text
        // there. A tag that is never closed takes the rest of the text with it.
        for (size_t at = text.find(tag); at != Nowhere; at = text.find(tag, at)) {
            size_t end = text.find('>', at);
            text.erase(at, end == Nowhere ? Nowhere : end - at + 1);
        }
    }
    return text;
}

// Resolves one text, with all that it leads to.
class TagResolver {
public:
    explicit TagResolver(const CardTextContext& context) : _context(context) {}

    std::string Resolve(std::string_view text) {
        // The 200th call logs the warning; later ones return their text as it is without logging
        // again.
        if (--_stepsLeft == 0)
            Log::Warning(Format("A card's text leads back to itself and is cut short at {0}", text));
        if (_stepsLeft <= 0)
            return std::string(text);
        if (text.starts_with(IfChunk_))
            return ResolveIf(text);
        if (text.starts_with(AddChunk_) || text.starts_with(VarChunk_) || text.starts_with(InvadeKeywordCount_))
            return ResolveValue(text);
        if (text.starts_with(WaxChunk_) || text.starts_with(WaneChunk_))
            return ResolvePhase(text);
        return ResolvePlain(std::string(text));
    }

private:
    std::string ResolvePlain(std::string text) {
        // Searches from the start again each time, as the replacement may bring new brackets.
        // Outer brackets go first, so a condition is decided before the tags in its branches are
        // read. The step check ends the loop when replacements come back unresolved with their
        // brackets.
        for (size_t open = text.find('['); open != Nowhere && _stepsLeft > 0; open = text.find('[')) {
            size_t close = FindMatchingClose(text, open);
            if (close == Nowhere)
                break;
            text.replace(open, close - open + 1, Resolve(text.substr(open + 1, close - open - 1)));
        }
        std::string ofKey;
        // A text found under a key may have tags of its own and so runs through Resolve again.
        return LocalizationManager::TryGetText(text, ofKey) ? Resolve(FixupStringTags(ofKey)) : text;
    }

    std::string ResolveIf(std::string_view text) {
        size_t comma = text.find(',');
        if (comma == Nowhere)
            return Unreadable("failed to parse condition ", text);
        size_t end = comma + 1;
        // Finds the comma between the two branches and jumps over brackets: "if:1>2,A [var:3,0],B"
        // splits into "A [var:3,0]" and "B". Everything after that comma is the second branch,
        // further commas included.
        for (; end < text.size() && text[end] != ','; end++) {
            if (text[end] == '[' && (end = FindMatchingClose(text, end)) == Nowhere)
                return Unreadable("Failed to parse if/then ", text);
        }
        if (EvaluateConditional(text.substr(IfChunk_.size(), comma - IfChunk_.size())))
            return Resolve(text.substr(comma + 1, end - comma - 1));
        // Without a second branch, a condition that fails leaves nothing.
        return end < text.size() ? Resolve(text.substr(end + 1)) : "";
    }

    std::string ResolveValue(std::string_view text) const {
        std::string_view rest = text.substr(text.find(':') + 1);
        // The invade tag has a number only, so all of the rest is read as that. The other two need
        // a comma, and without one the text comes back unchanged.
        size_t comma = text.starts_with(InvadeKeywordCount_) ? rest.size() : rest.find(',');
        if (comma == Nowhere)
            return std::string(text);
        auto tag = Text::ToInt(Text::Trim(rest.substr(0, comma)));
        // "add:12,3" gives tag 12 and modifier 3. For var the modifier is 0, whatever follows the
        // comma.
        auto modifier = text.starts_with(AddChunk_) ? Text::ToInt(Text::Trim(rest.substr(comma + 1))) : 0;
        if (!tag || !modifier)
            return Unreadable("Malformed tag found in dynamic text. ", text);
        TagText value = EvaluateTextTagString(_context, *tag, *modifier);
        return value.IsVarying ? Format("<b><color=#00FF00>{0}</color></b>", value.Text) : value.Text;
    }

    // The moon waxes in the owner's odd turns, and already in the opponent's turn before them.
    std::string ResolvePhase(std::string_view text) const {
        std::string shown(text.substr(text.find(':') + 1));
        const ClientPlayerState* owner = _context.PlayerState;
        // With no known owner, or with the override above 0, both the wax and the wane text appear
        // in plain form.
        if (!owner || owner->GetAttribute(AttributeType::WaxWaneOverride) > 0)
            return shown;
        // In the owner's turn a count of 3 stays 3, which is odd, so the moon waxes. In the
        // opponent's turn a count of 2 becomes 3 and it waxes as well.
        bool waxes = (owner->GetAttribute(AttributeType::TurnCount) + !owner->IsMyTurn) % 2 != 0;
        if (waxes == text.starts_with(WaxChunk_))
            return shown;
        // Colours inside the text would show through the grey, so they are removed first.
        return Format("<color=#808080>{0}</color>", WithoutColours(shown));
    }

    // What cannot be read holds, so that the player misses no text. Only a limit that cannot be read counts as 0.
    bool EvaluateConditional(std::string_view condition) const {
        if (size_t bar = condition.find('|'); bar != Nowhere) {
            // Evaluates both sides in any case, so that each logs its mistakes.
            bool left = EvaluateConditional(condition.substr(0, bar));
            return EvaluateConditional(condition.substr(bar + 1)) || left;
        }
        // Without a card of a match this does not hold.
        if (condition.starts_with(IsEntity_))
            return _context.ClientCard && _context.ClientCard->IsEntity();

        // Cuts "12>3" into the digits "12", the sign ">" and the rest "3". The sign reaches up to
        // the next letter or digit, so "12>-3" has the unknown sign ">-" and holds.
        auto sign = std::ranges::find_if_not(condition, [](unsigned char c) { return std::isdigit(c); });
        auto rest = std::find_if(sign, condition.end(), [](unsigned char c) { return std::isalnum(c); });
        std::string_view comparison(sign, rest), second(rest, condition.end());
        auto tag = Text::ToInt({condition.begin(), sign});
        if (!tag) {
            Unreadable("Failed to parse 1st value ", condition);
            return true;
        }
        // "null" stands for -1, so "12=null" holds if tag 12 has the value -1.
        auto limit = second.starts_with("null") ? -1 : Text::ToInt(second);
        if (!limit)
            Unreadable("Failed to parse 2nd value ", condition);
        if (comparison != "<" && comparison != ">" && comparison != "=") {
            Unreadable("Unknown comparison found in dynamic text ", condition);
            return true;
        }
        auto order = EvaluateTextTag(_context, *tag) <=> limit.value_or(0);
        return comparison == (order < 0 ? "<" : order > 0 ? ">" : "=");
    }

    // Logs the text and gives it back, so that callers can show it as it was written.
    static std::string Unreadable(std::string warning, std::string_view text) {
        Log::Warning(std::move(warning.append(text)));
        return std::string(text);
    }

    // Only a reference: the context has to outlive the resolver, which here lives for a single
    // call.
    const CardTextContext& _context;
    int _stepsLeft = 200;
};

}  // namespace

std::string ParseStringDynamicTags(const std::string& text, const CardTextContext& context) {
    // A plain comma would end the first branch of a condition, so texts write it as an entity. It
    // may become a comma only after all tags are resolved.
    return text.empty() ? text : Text::Replace(TagResolver(context).Resolve(text), "&#44;", ",");
}

// Takes the context as a copy, because the player state in it is overwritten, with null if the
// surroundings or the card are missing. `owner` keeps hold of the state until the parsing is done,
// as the context has only a bare pointer.
std::string ParseStringDynamicTags_FindPlayerStateFromBoardState(const std::string& text, CardTextContext context) {
    bool hasOwner = context.Surroundings && context.ClientCard;
    Ptr<ClientPlayerState> owner = hasOwner ? context.Surroundings->FindOwnerPlayerState(*context.ClientCard) : nullptr;
    context.PlayerState = owner.Get();
    return ParseStringDynamicTags(text, context);
}

// A localisation key wins over the description stored in the card. The dynamic tags are still in
// the result.
std::string GetFixedUpCardDescription(const Card& card) {
    const std::string& key = card.DescriptionKey.RawKey;
    return FixupStringTags(key.empty() ? card.Description : Localized(key));
}

std::string GetCardName(const Card& card) {
    return card.NameKey.RawKey.empty() ? card.Name : Localized(card.NameKey.RawKey);
}

}  // namespace DynamicTextUtilities
