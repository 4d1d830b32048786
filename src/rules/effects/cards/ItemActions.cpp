#include "rules/effects/cards/ItemActions.h"

#include "rules/NotBuilt.h"

namespace CardActions {

DESCRIBE(Equip) {}

DESCRIBE(EquipItem) {
    FIELD(TargetForItem);
    FIELD(MakeCopy);
}

DESCRIBE(EquipItemToSelectedCreature) {
    FIELD(EquipToCreatureSelectors);
}

DESCRIBE(EquipNewItem) {
    FIELD(ItemReference);
    FIELD(EvalPerTarget);
    FIELD(RareAttributes);
    FIELD(OverrideItemStats);
    FIELD(OverridePower);
    FIELD(OverrideHealth);
}

DESCRIBE(CopyItems) {
    FIELD(RemoveOnCopy);
    FIELD(CopyFromSelectors);
}

DESCRIBE(UpdateItemEnchants) {
    FIELD(SanitizeRule);
}

void Equip::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Equip.Execute");
}

void Equip::StaticExecute(const TriggerGameState& gameState, ServerCard& itemCard, ServerCard& target,
                          int32_t assetHash) {
    NotBuilt("CardActions.Equip.StaticExecute");
}

void EquipItem::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.EquipItem.Execute");
}

void EquipItem::StaticExecute(const CardActionArguments& actionArguments, ServerCard& creatureTarget, int32_t assetHash,
                              bool makeCopy) {
    NotBuilt("CardActions.EquipItem.StaticExecute");
}

void EquipItemToSelectedCreature::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.EquipItemToSelectedCreature.Execute");
}

void EquipNewItem::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.EquipNewItem.Execute");
}

ServerCard* EquipNewItem::StaticExecute(const TriggerGameState& gameState, ServerCard* creator, const Card& itemCard,
                                        bool isPremium, ServerCard& targetCard, const EnchantmentList& permEnchants,
                                        int32_t assetHash, ServerCard* createAtCard) {
    return NotBuilt<ServerCard*>("CardActions.EquipNewItem.StaticExecute");
}

void CopyItems::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.CopyItems.Execute");
}

void UpdateItemEnchants::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.UpdateItemEnchants.Execute");
}

}  // namespace CardActions
