#include "config/looks/CardFxDefinition.h"

DESCRIBE(CardFxAssetLaneVariant) {
    FIELD(LaneType);
    FIELD(Asset);
    FIELD(OpponentAsset);
    FIELD(RevealedOpponentAsset);
    FIELD(AssetEditorGuid);
    FIELD(OpponentEditorGuid);
    FIELD(RevealedEditorGuid);
    FIELD(SupressExtras);
}

DESCRIBE(CardFxAssetVariant) {
    FIELD(Asset);
    FIELD(OpponentAsset);
    FIELD(RevealedOpponentAsset);
    FIELD(AssetEditorGuid);
    FIELD(OpponentEditorGuid);
    FIELD(RevealedEditorGuid);
    FIELD(SupressExtras);
    FIELD(UseSubtype);
    FIELD(SubtypeTest);
    FIELD(ValidSubtype);
    FIELD(UseAttribute);
    FIELD(AttributeTest);
    FIELD(ValidAttribute);
    FIELD(UseRarity);
    FIELD(RarityTest);
    FIELD(ValidRarity);
    FIELD(UsePowerful);
    FIELD(PowerfulTest);
    FIELD(IsPowerful);
    FIELD(UseLevel);
    FIELD(CardLevel);
    FIELD(UseGameZone);
    FIELD(GameZoneTest);
    FIELD(ValidGameZone);
    FIELD(UseMoveZone);
    FIELD(MoveFromZone);
    FIELD(MoveToZone);
    FIELD(UsePosition);
    FIELD(PositionTest);
    FIELD(ValidPosition);
    FIELD(UseAngleToTarget);
    FIELD(AngleToTargetTest);
    FIELD(AngleToTargetMin);
    FIELD(AngleToTargetMax);
    FIELD(LaneVariants);
}

DESCRIBE(CardFxDefinitionUiFx) {
    FIELD(Type);
    FIELD(AudioEvent);
    FIELD(OwnerRequirement);
}

DESCRIBE(CardFxDefinition) {
    FIELD(Name);
    FIELD(MainParticleSystem);
    FIELD(OpponentParticleSystem);
    FIELD(RevealedOpponentAsset);
    FIELD(MainEditorGuid);
    FIELD(OpponentEditorGuid);
    FIELD(RevealedEditorGuid);
    FIELD(MainVariants);
    FIELD(MainLaneVariants);
    FIELD(UiFx);
    FIELD(PlaySummonVO);
    FIELD(PlayDeathVO);
    FIELD(SeparateIfGrouped);
    FIELD(UseDeadCardPosition);
    FIELD(AllowCachingOnLowMemDevices);
    FIELD(PlayNext);
    FIELD(RepeatableNext);
    FIELD(RevealedCardTest);
}

DESCRIBE(CardFxRelationData) {
    FIELD(AssetHash);
    FIELD(FXAction);
    FIELD(EffectTriggerType);
    FIELD(CardFxDefinition);
}

bool CardFxDefinition::IsEmpty() const {
    return MainParticleSystem.empty() && OpponentParticleSystem.empty() && MainVariants.empty() &&
           MainLaneVariants.empty() && UiFx.empty();
}

std::vector<std::string> CardFxDefinition::GetAllPrefabReferences() const {
    std::vector<std::string> paths{MainParticleSystem, OpponentParticleSystem};
    for (const CardFxAssetVariant& variant : MainVariants)
        paths.insert(paths.end(), {variant.Asset, variant.OpponentAsset});
    for (const CardFxAssetLaneVariant& variant : MainLaneVariants)
        paths.insert(paths.end(), {variant.Asset, variant.OpponentAsset});
    return paths;
}
