#include "cards/text/CardKeywords.h"

#include "base/Format.h"
#include "base/Text.h"
#include "rules/state/EnchantmentUtilities.h"
#include "ui/localisation/LocalizationManager.h"

namespace {

using enum AttributeType;

constexpr CardAttributeHangerData Keywords[] = {
    {Prophecy, "enum.brisel.enums.Keywords.Prophecy", "enum.brisel.enums.Keywords.Prophecy.Description"},
    {Betray, "Betray.title", "Betray.description"},
    {Mobilize, "Mobilize.title", "Mobilize.description"},
    {Breakthrough, "enum.brisel.enums.Keywords.Breakthrough", "enum.brisel.enums.Keywords.Breakthrough.Description"},
    {Charge, "enum.brisel.enums.Keywords.Charge", "enum.brisel.enums.Keywords.Charge.Description"},
    {Cover, "enum.brisel.enums.Statuses.Cover", "enum.brisel.enums.Statuses.Cover.Description"},
    {Drain, "enum.brisel.enums.Keywords.Drain", "enum.brisel.enums.Keywords.Drain.Description"},
    {Freeze, "enum.brisel.enums.Statuses.Shackle", "enum.brisel.enums.Statuses.Shackle.Description"},
    {Rally, "gameterm.Rally", "gameterm.Rally.description"},
    {Regenerate, "enum.brisel.enums.Keywords.Regenerate", "enum.brisel.enums.Keywords.Regenerate.Description"},
    {Taunt, "enum.brisel.enums.Keywords.Guard", "enum.brisel.enums.Keywords.Guard.Description"},
    {Deathtouch, "gameterm.Lethal", "gameterm.Lethal.Description"},
    {Ward, "enum.brisel.enums.Keywords.Ward", "enum.brisel.enums.Keywords.Ward.Description"},
    {Reanimated, "gameterm.Reanimated", "gameterm.Reanimated.description"},
    {Indestructible, "gameterm.Indestructible", "gameterm.Indestructible.Description"},
};

constexpr char Printed[] = "#E9E0CD", Gained[] = "#00FF00", Lost[] = "#808080";

// Statuses stand in the table for their hangers only, and count as 0 here.
int32_t PrintedValue(const Card& card, AttributeType keyword) {
    if (!EnchantmentUtilities::IsExtendedKeywordEnchantment(keyword))
        return 0;
    return EnchantmentUtilities::IsIntegerKeywordEnchantment(keyword) ? card.GetIntegerAttribute(keyword)
                                                                      : card.GetBoolAttribute(keyword);
}

int32_t CurrentValue(const ClientCard& card, AttributeType keyword) {
    return EnchantmentUtilities::IsExtendedKeywordEnchantment(keyword) ? card.GetAttributeValue(keyword) : 0;
}

// Without a colour the title stays plain.
std::string Word(const CardAttributeHangerData& keyword, int32_t value, const char* colour) {
    std::string word = Localized(keyword.TitleLocKey);
    if (colour)
        word = Format("<b><color={0}>{1}</color></b>", colour, word);
    bool hasNumber = value >= 2 && EnchantmentUtilities::IsIntegerKeywordEnchantment(keyword.Attr);
    return hasNumber ? Format("{0} {1}", word, value) : word;
}

std::string Line(const std::vector<std::string>& words, std::string_view end) {
    if (words.empty())
        return {};
    return Text::Join(words, Localized(CardKeywords::KeywordDelimiterKey_)).append(end);
}

}  // namespace

std::span<const CardAttributeHangerData> CardKeywords::AttributeHangersData() {
    return Keywords;
}

std::string CardKeywords::GetKeywordTitleLocKey(AttributeType attribute) {
    auto found = std::ranges::find(Keywords, attribute, &CardAttributeHangerData::Attr);
    return found == std::end(Keywords) ? "" : found->TitleLocKey;
}

std::string CardKeywords::GetLocalizedCardSubtypeValue(CardSubtype subtype) {
    return Localized(SubtypeUtils::GetSubtypeLocalizationKey(subtype));
}

std::vector<AttributeType> CardKeywords::GetKeywordList(const ClientCard& card, GetKeywordListOption option) {
    std::vector<AttributeType> found;
    if (!card.BaseCard)
        return found;
    for (const CardAttributeHangerData& keyword : Keywords) {
        bool has = CurrentValue(card, keyword.Attr) > 0;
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
    for (const CardAttributeHangerData& keyword : Keywords) {
        int32_t value = CurrentValue(card, keyword.Attr);
        bool isPrinted = card.BaseCard && PrintedValue(*card.BaseCard, keyword.Attr) > 0;
        if (value <= 0 && (!isPrinted || card.Silenced))
            continue;
        const char* colour = value <= 0 ? Lost : isPrinted ? Printed : Gained;
        words.push_back(Word(keyword, value, options.DontColorize ? nullptr : colour));
    }
    return Line(words, options.TrailingNewLine ? "\n" : "");
}

std::string CardKeywords::GenerateKeywordStringForCard(const Card& card, LineOptions options) {
    std::vector<std::string> words;
    for (const CardAttributeHangerData& keyword : Keywords) {
        if (int32_t value = PrintedValue(card, keyword.Attr); value > 0)
            words.push_back(Word(keyword, value, Printed));
    }
    return Line(words, options.TrailingNewLine ? "\n" : options.TrailingComma ? Localized(KeywordDelimiterKey_) : " ");
}
