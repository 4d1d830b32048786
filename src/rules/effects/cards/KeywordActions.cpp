#include "rules/effects/cards/KeywordActions.h"

#include "rules/NotBuilt.h"

namespace CardActions {

DESCRIBE(GiveKeyword) {
    FIELD(KeywordAttrib);
    FIELD(RandomKeyword);
    FIELD(DisplayTitle);
    FIELD(DisplayText);
}

DESCRIBE(GiveRandomKeywords) {
    FIELD(NumKeywords);
    FIELD(SanitizeRule);
    FIELD(DisplayTitle);
    FIELD(DisplayText);
}

DESCRIBE(CopyKeyword) {
    FIELD(RemoveOnCopy);
    FIELD(KeywordAttrib);
    FIELD(CopyFromSorting);
    FIELD(CopyFromSelectors);
}

DESCRIBE(CopyAllKeywords) {
    FIELD(RemoveOnCopy);
    FIELD(CopyFromSorting);
    FIELD(CopyFromSelectors);
}

DESCRIBE(RemovePermanentEnchantments) {
    FIELD(SkipLogging);
}

void GiveKeyword::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.GiveKeyword.Execute");
}

void GiveRandomKeywords::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.GiveRandomKeywords.Execute");
}

void CopyKeyword::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.CopyKeyword.Execute");
}

void CopyKeyword::StaticExecute(const std::vector<AttributeType>& keywordsToCopy,
                                const CardActionArguments& actionArguments,
                                const std::vector<Ptr<ICardConditionalExpression>>& copyFromSelectors,
                                const CardListSort& copyFromSorting, bool removeOnCopy, int32_t assetHash,
                                bool simultaneousFx) {
    NotBuilt("CardActions.CopyKeyword.StaticExecute");
}

void CopyAllKeywords::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.CopyAllKeywords.Execute");
}

void RemovePermanentEnchantments::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.RemovePermanentEnchantments.Execute");
}

}  // namespace CardActions
