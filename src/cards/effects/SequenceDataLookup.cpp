/*
 * Finds effect definitions in the game configuration by hash, by name or by action. An action
 * leads to a relation, taken from the card or from the defaults, whose definition name is then
 * looked up.
 */
#include "cards/effects/SequenceDataLookup.h"

#include "base/Lists.h"
#include "base/Text.h"
#include "config/GameManager.h"

namespace SequenceDataLookup {

static const GameConfiguration& Config() {
    return *GameManager::Instance().Config;
}

template <class Fits>
static Ptr<CardFxDefinition> FindDefinition(Fits fits) {
    const auto& all = Config().CardFxDefinitions;
    // The list may hold null entries, which are skipped before their name is read.
    return Lists::FindIf(all, [&](const auto& definition) { return definition && fits(definition->Name); });
}

Ptr<CardFxDefinition> GetCardFxDefinition(int32_t assetHash) {
    const std::string* wanted = Config().CardFxDefinitionLookups.Find(assetHash);
    // The invalid hash, an unknown one and one with an empty name all answer none.
    if (assetHash == CardFxRelationData::InvalidAssetHash_ || !wanted || wanted->empty())
        return nullptr;
    return FindDefinition([&](const std::string& name) { return name == *wanted; });
}

Ptr<CardFxDefinition> FindFxDefinitionByName(std::string_view wanted) {
    return FindDefinition([&](const std::string& name) { return Text::EqualIgnoringCase(name, wanted); });
}

Ptr<CardFxDefinition> FindDefaultFxDefinition(CardFxAction action) {
    const auto* relation = Lists::Find(Config().CardFxDefaults, action, &CardFxRelationData::FXAction);
    return relation ? FindFxDefinitionByName(relation->CardFxDefinition) : nullptr;
}

Ptr<CardFxDefinition> FindOverrideOrDefaultFxDefinition(const Card* card, CardFxAction action) {
    const auto* relation = card ? Lists::Find(card->CardFxRelations, action, &CardFxRelationData::FXAction) : nullptr;
    // The default steps in when the card has no relation for the action. A relation whose name
    // matches no definition answers none instead.
    return relation ? FindFxDefinitionByName(relation->CardFxDefinition) : FindDefaultFxDefinition(action);
}

}  // namespace SequenceDataLookup
