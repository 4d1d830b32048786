#include "cards/effects/SequenceDataLookup.h"

#include <algorithm>

#include "base/Text.h"
#include "config/GameManager.h"

namespace SequenceDataLookup {

static const GameConfiguration& Config() {
    return *GameManager::Instance().Config;
}

template <class Fits>
static Ptr<CardFxDefinition> FindDefinition(Fits fits) {
    const auto& all = Config().CardFxDefinitions;
    auto found =
        std::ranges::find_if(all, [&](const auto& definition) { return definition && fits(definition->Name); });
    return found == all.end() ? nullptr : *found;
}

static const CardFxRelationData* FindRelation(const std::vector<CardFxRelationData>& relations, CardFxAction action) {
    auto found = std::ranges::find(relations, action, &CardFxRelationData::FXAction);
    return found == relations.end() ? nullptr : &*found;
}

Ptr<CardFxDefinition> GetCardFxDefinition(int32_t assetHash) {
    const std::string* wanted = Config().CardFxDefinitionLookups.Find(assetHash);
    if (assetHash == CardFxRelationData::InvalidAssetHash_ || !wanted || wanted->empty())
        return nullptr;
    return FindDefinition([&](const std::string& name) { return name == *wanted; });
}

Ptr<CardFxDefinition> FindFxDefinitionByName(std::string_view wanted) {
    return FindDefinition([&](const std::string& name) { return Text::EqualIgnoringCase(name, wanted); });
}

Ptr<CardFxDefinition> FindDefaultFxDefinition(CardFxAction action) {
    const auto* relation = FindRelation(Config().CardFxDefaults, action);
    return relation ? FindFxDefinitionByName(relation->CardFxDefinition) : nullptr;
}

Ptr<CardFxDefinition> FindOverrideOrDefaultFxDefinition(const Card* card, CardFxAction action) {
    const auto* relation = card ? FindRelation(card->CardFxRelations, action) : nullptr;
    return relation ? FindFxDefinitionByName(relation->CardFxDefinition) : FindDefaultFxDefinition(action);
}

}  // namespace SequenceDataLookup
