/*
 * Lists the fields of the card effect types for their field descriptions and answers two questions
 * about a whole definition: whether it has anything to show, and which template paths it names.
 * Both answers read the main and opponent templates and the two variant lists of the definition.
 * Neither puts the main path in place of an empty opponent path.
 */
#include "config/looks/CardFxDefinition.h"

DESCRIBE(CardFxAssetLaneVariant, LaneType, Asset, OpponentAsset, RevealedOpponentAsset, AssetEditorGuid,
         OpponentEditorGuid, RevealedEditorGuid, SupressExtras);
DESCRIBE(CardFxAssetVariant, Asset, OpponentAsset, RevealedOpponentAsset, AssetEditorGuid, OpponentEditorGuid,
         RevealedEditorGuid, SupressExtras, UseSubtype, SubtypeTest, ValidSubtype, UseAttribute, AttributeTest,
         ValidAttribute, UseRarity, RarityTest, ValidRarity, UsePowerful, PowerfulTest, IsPowerful, UseLevel, CardLevel,
         UseGameZone, GameZoneTest, ValidGameZone, UseMoveZone, MoveFromZone, MoveToZone, UsePosition, PositionTest,
         ValidPosition, UseAngleToTarget, AngleToTargetTest, AngleToTargetMin, AngleToTargetMax, LaneVariants);
DESCRIBE(CardFxDefinitionUiFx, Type, AudioEvent, OwnerRequirement);
DESCRIBE(CardFxDefinition, Name, MainParticleSystem, OpponentParticleSystem, RevealedOpponentAsset, MainEditorGuid,
         OpponentEditorGuid, RevealedEditorGuid, MainVariants, MainLaneVariants, UiFx, PlaySummonVO, PlayDeathVO,
         SeparateIfGrouped, UseDeadCardPosition, AllowCachingOnLowMemDevices, PlayNext, RepeatableNext,
         RevealedCardTest);
DESCRIBE(CardFxRelationData, AssetHash, FXAction, EffectTriggerType, CardFxDefinition);

// A list with one entry is enough to be not empty, even if that entry's paths are. The voice flags
// and `PlayNext` do not count.
bool CardFxDefinition::IsEmpty() const {
    return MainParticleSystem.empty() && OpponentParticleSystem.empty() && MainVariants.empty() &&
           MainLaneVariants.empty() && UiFx.empty();
}

std::vector<std::string> CardFxDefinition::GetAllPrefabReferences() const {
    // The two main paths come first, then two for each variant, so one variant and one lane
    // variant give six paths. Duplicates stay in.
    std::vector<std::string> paths{MainParticleSystem, OpponentParticleSystem};
    for (const CardFxAssetVariant& variant : MainVariants)
        paths.insert(paths.end(), {variant.Asset, variant.OpponentAsset});
    for (const CardFxAssetLaneVariant& variant : MainLaneVariants)
        paths.insert(paths.end(), {variant.Asset, variant.OpponentAsset});
    return paths;
}
