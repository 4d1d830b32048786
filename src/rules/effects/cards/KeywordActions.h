/*
 * Declares the configurable card actions that give keywords to cards, copy keywords between cards
 * and remove permanent enchantments. Each is a plain struct whose fields hold its settings, and
 * CARD_ACTION ties it to a second name, which the two giving actions share, as do the two copying
 * ones. Copying runs from the cards that selectors find to the targets in the arguments, and a
 * static entry lets other code copy a list of keywords without building an action first.
 */
#pragma once

#include "config/effects/Enchantment.h"
#include "rules/effects/ActionArguments.h"

namespace CardActions {

struct GiveKeyword : ICardAction {
    CARD_ACTION(GiveKeyword, GainKeyword)

    AttributeType KeywordAttrib = AttributeType::Taunt;
    // In place of `KeywordAttrib`.
    bool RandomKeyword = false;
    LocalizedStringKey DisplayTitle;
    LocalizedStringKey DisplayText;
};

struct GiveRandomKeywords : ICardAction {
    CARD_ACTION(GiveRandomKeywords, GainKeyword)

    ActionValueData NumKeywords;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
    LocalizedStringKey DisplayTitle;
    LocalizedStringKey DisplayText;
};

struct CopyKeyword : ICardAction {
    CARD_ACTION(CopyKeyword, CopyKeywords)

    bool RemoveOnCopy = false;
    AttributeType KeywordAttrib = AttributeType::Taunt;
    CardListSort CopyFromSorting;
    std::vector<Ptr<ICardConditionalExpression>> CopyFromSelectors;

    // Both switches start as false, so a caller of StaticExecute names just the ones it wants to
    // turn on.
    struct Manner {
        bool RemoveOnCopy = false;
        bool SimultaneousFx = false;
    };
    // Copies them to the targets of the arguments, from the cards that the selectors find.
    static void StaticExecute(const std::vector<AttributeType>& keywordsToCopy,
                              const CardActionArguments& actionArguments,
                              const std::vector<Ptr<ICardConditionalExpression>>& copyFromSelectors,
                              const CardListSort& copyFromSorting, const Manner& manner);
};

struct CopyAllKeywords : ICardAction {
    CARD_ACTION(CopyAllKeywords, CopyKeywords)

    bool RemoveOnCopy = false;
    CardListSort CopyFromSorting;
    std::vector<Ptr<ICardConditionalExpression>> CopyFromSelectors;
};

struct RemovePermanentEnchantments : ICardAction {
    CARD_ACTION(RemovePermanentEnchantments, EnchantmentExpire)

    bool SkipLogging = false;
};

}  // namespace CardActions
