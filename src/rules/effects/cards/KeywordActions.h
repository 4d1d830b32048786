#pragma once

#include "config/effects/Enchantment.h"
#include "rules/effects/ActionArguments.h"

namespace CardActions {

struct GiveKeyword : ICardAction {
    DESCRIBED(GiveKeyword, ICardAction)

    AttributeType KeywordAttrib = AttributeType::Taunt;
    bool RandomKeyword = false;
    LocalizedStringKey DisplayTitle;
    LocalizedStringKey DisplayText;

    CardFxAction GetFxActionType() const override { return CardFxAction::GainKeyword; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct GiveRandomKeywords : ICardAction {
    DESCRIBED(GiveRandomKeywords, ICardAction)

    ActionValueData NumKeywords;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
    LocalizedStringKey DisplayTitle;
    LocalizedStringKey DisplayText;

    CardFxAction GetFxActionType() const override { return CardFxAction::GainKeyword; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct CopyKeyword : ICardAction {
    DESCRIBED(CopyKeyword, ICardAction)

    bool RemoveOnCopy = false;
    AttributeType KeywordAttrib = AttributeType::Taunt;
    CardListSort CopyFromSorting;
    std::vector<Ptr<ICardConditionalExpression>> CopyFromSelectors;

    CardFxAction GetFxActionType() const override { return CardFxAction::CopyKeywords; }
    void Execute(const CardActionArguments& actionArguments) const override;

    // To the targets of the arguments, from the cards that the selectors find.
    static void StaticExecute(const std::vector<AttributeType>& keywordsToCopy,
                              const CardActionArguments& actionArguments,
                              const std::vector<Ptr<ICardConditionalExpression>>& copyFromSelectors,
                              const CardListSort& copyFromSorting, bool removeOnCopy, int32_t assetHash,
                              bool simultaneousFx);
};

struct CopyAllKeywords : ICardAction {
    DESCRIBED(CopyAllKeywords, ICardAction)

    bool RemoveOnCopy = false;
    CardListSort CopyFromSorting;
    std::vector<Ptr<ICardConditionalExpression>> CopyFromSelectors;

    CardFxAction GetFxActionType() const override { return CardFxAction::CopyKeywords; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct RemovePermanentEnchantments : ICardAction {
    DESCRIBED(RemovePermanentEnchantments, ICardAction)

    bool SkipLogging = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::EnchantmentExpire; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

}  // namespace CardActions
