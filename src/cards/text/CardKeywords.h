#pragma once

#include <span>
#include <string>
#include <vector>

#include "cards/ClientCard.h"

struct CardAttributeHangerData {
    AttributeType Attr = AttributeType::None;
    const char* TitleLocKey = "";
    const char* TextLocKey = "";
};

// `Added` and `Removed` compare with the card's definition.
ENUM(GetKeywordListOption, int32_t, Active, Existing, Added, Removed);

// The keywords of cards, in the order in which they are listed everywhere.
namespace CardKeywords {

inline constexpr char KeywordDelimiterKey_[] = "f26e28105fcad6345bb7e0dca4960cd5";

struct LineOptions {
    bool TrailingNewLine = false;
    // For a definition whose text follows in the same line.
    bool TrailingComma = false;
    // Only asked for cards of a match, whose gained and lost keywords have colours.
    bool DontColorize = false;
};

std::span<const CardAttributeHangerData> AttributeHangersData();
// Empty for an attribute that is no keyword.
std::string GetKeywordTitleLocKey(AttributeType attribute);
std::string GetLocalizedCardSubtypeValue(CardSubtype subtype);

std::vector<AttributeType> GetKeywordList(const ClientCard& card, GetKeywordListOption option);
// Gained keywords are green, lost ones grey.
std::string GenerateKeywordStringForClientCard(const ClientCard& card, LineOptions options);
std::string GenerateKeywordStringForCard(const Card& card, LineOptions options);

}  // namespace CardKeywords
