/*
 * Sorts the keywords into a fixed list at compile time and answers questions about a card's
 * keywords by walking it, so that lists and lines share one order. The value printed on the
 * definition is set against the current value in the match, and the two decide whether a keyword
 * counts as printed, gained or lost. Lines are then built from single words, coloured and
 * numbered, with an ending chosen by the caller.
 */
#include "cards/text/CardKeywords.h"

#include "base/Format.h"
#include "base/Text.h"
#include "config/cards/Keywords.h"
#include "rules/state/EnchantmentUtilities.h"
#include "ui/localisation/LocalizationManager.h"

namespace {

// Places count from 1, so place 3 fills index 2, and keywords with place 0 are left out. The
// places must run up to their own count without a gap: a higher one would write outside the array,
// which a constant expression does not allow.
constexpr auto Listed = [] {
    std::array<CardAttributeHangerData,
               std::ranges::count_if(Keywords, [](const Keyword& keyword) { return keyword.Words.Place > 0; })>
        listed{};
    for (const Keyword& keyword : Keywords) {
        if (const KeywordWords& words = keyword.Words; words.Place > 0)
            listed[words.Place - 1] = {keyword.Attr, words.TitleLocKey, words.TextLocKey};
    }
    return listed;
}();
// With places 1, 2 and 2 the third slot keeps its default None, and the build stops here.
static_assert(std::ranges::count(Listed, AttributeType::None, &CardAttributeHangerData::Attr) == 0,
              "Two keywords have the same place");

constexpr char Printed[] = "#E9E0CD", Gained[] = "#00FF00", Lost[] = "#808080";

// Statuses stand in the table for their hangers only, and count as 0 here.
int32_t PrintedValue(const Card& card, AttributeType keyword) {
    if (!EnchantmentUtilities::IsExtendedKeywordEnchantment(keyword))
        return 0;
    return EnchantmentUtilities::IsIntegerKeywordEnchantment(keyword) ? card.GetIntegerAttribute(keyword)
                                                                      : card.GetBoolAttribute(keyword);
}

// Leaves out the same attributes as PrintedValue, so that the two can be compared.
int32_t CurrentValue(const ClientCard& card, AttributeType keyword) {
    return EnchantmentUtilities::IsExtendedKeywordEnchantment(keyword) ? card.GetAttributeValue(keyword) : 0;
}

// Without a colour the title stays plain.
std::string Word(const CardAttributeHangerData& keyword, int32_t value, const char* colour) {
    std::string word = Localized(keyword.TitleLocKey);
    if (colour)
        word = Format("<b><color={0}>{1}</color></b>", colour, word);
    // An integer keyword shows its number from 2 on: 1 gives the bare word, 3 gives the word and
    // "3". The number stays outside the colour.
    bool hasNumber = value >= 2 && EnchantmentUtilities::IsIntegerKeywordEnchantment(keyword.Attr);
    return hasNumber ? Format("{0} {1}", word, value) : word;
}

std::string Line(const std::vector<std::string>& words, std::string_view end) {
    // No words give no ending either, so a card without keywords leaves no lone comma or line
    // break.
    if (words.empty())
        return {};
    return Text::Join(words, Localized(CardKeywords::KeywordDelimiterKey_)).append(end);
}

}  // namespace

std::span<const CardAttributeHangerData> CardKeywords::AttributeHangersData() {
    return Listed;
}

std::string CardKeywords::GetKeywordTitleLocKey(AttributeType attribute) {
    auto found = std::ranges::find(Listed, attribute, &CardAttributeHangerData::Attr);
    return found == std::end(Listed) ? "" : found->TitleLocKey;
}

std::string CardKeywords::GetLocalizedCardSubtypeValue(CardSubtype subtype) {
    return Localized(SubtypeUtils::GetSubtypeLocalizationKey(subtype));
}

std::vector<AttributeType> CardKeywords::GetKeywordList(const ClientCard& card, GetKeywordListOption option) {
    std::vector<AttributeType> found;
    if (!card.BaseCard)
        return found;
    for (const CardAttributeHangerData& keyword : Listed) {
        bool has = CurrentValue(card, keyword.Attr) > 0;
        // Silence makes the printed keywords count as absent. What a silenced card still has is
        // therefore Added, and nothing on it is Removed.
        bool isPrinted = !card.Silenced && PrintedValue(*card.BaseCard, keyword.Attr) > 0;
        bool fits = option == GetKeywordListOption::Added     ? has && !isPrinted
                    : option == GetKeywordListOption::Removed ? !has && isPrinted
                                                              : has;
        if (fits)
            found.push_back(keyword.Attr);
    }
    return found;
}

std::string CardKeywords::GenerateKeywordStringForClientCard(const ClientCard& card, LineOptions options) {
    std::vector<std::string> words;
    for (const CardAttributeHangerData& keyword : Listed) {
        int32_t value = CurrentValue(card, keyword.Attr);
        bool isPrinted = card.BaseCard && PrintedValue(*card.BaseCard, keyword.Attr) > 0;
        // A printed keyword whose value has fallen to 0 stays in the line as lost, but not on a
        // silenced card.
        if (value <= 0 && (!isPrinted || card.Silenced))
            continue;
        // Printed 2 and now 0 is grey; printed 2 and now 3 keeps the printed colour; not printed
        // and now 1 is green.
        const char* colour = value <= 0 ? Lost : isPrinted ? Printed : Gained;
        words.push_back(Word(keyword, value, options.DontColorize ? nullptr : colour));
    }
    return Line(words, options.TrailingNewLine ? "\n" : "");
}

std::string CardKeywords::GenerateKeywordStringForCard(const Card& card, LineOptions options) {
    std::vector<std::string> words;
    for (const CardAttributeHangerData& keyword : Listed) {
        if (int32_t value = PrintedValue(card, keyword.Attr); value > 0)
            words.push_back(Word(keyword, value, Printed));
    }
    // A new line wins over the comma. With neither, the line ends in a space, unlike that of a
    // card in a match.
    return Line(words, options.TrailingNewLine ? "\n" : options.TrailingComma ? Localized(KeywordDelimiterKey_) : " ");
}
