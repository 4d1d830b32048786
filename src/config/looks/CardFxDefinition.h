#pragma once

#include "base/Fields.h"
#include "config/cards/AttributeType.h"
#include "config/cards/CardRarity.h"
#include "config/cards/CardSubtype.h"
#include "config/effects/CardFxAction.h"
#include "config/effects/EffectTriggerType.h"
#include "config/effects/Roles.h"
#include "config/match/CardLaneType.h"
#include "config/match/GameZoneName.h"

// Which card of an effect a variant looks at.
ENUM(CardFxVariantTestType, int32_t, Source, Target);
// Which card must be revealed for the opponent's revealed template.
ENUM(CardFxRevealedTestType, int32_t, Source, Target, Both);

ENUM(MatchUiFxType, int32_t, None, BanishDeck, BanishCemetery, DeckNeedAction, DiscardNeedAction);

// Other templates on lanes of one type.
struct CardFxAssetLaneVariant {
    DESCRIBED(CardFxAssetLaneVariant)

    CardLaneType LaneType = CardLaneType::None;
    std::string Asset;
    std::string OpponentAsset;
    std::string RevealedOpponentAsset;
    std::string AssetEditorGuid;
    std::string OpponentEditorGuid;
    std::string RevealedEditorGuid;
    bool SupressExtras = false;
};

// Other templates when every test that is in use holds.
struct CardFxAssetVariant {
    DESCRIBED(CardFxAssetVariant)

    std::string Asset;
    std::string OpponentAsset;
    std::string RevealedOpponentAsset;
    std::string AssetEditorGuid;
    std::string OpponentEditorGuid;
    std::string RevealedEditorGuid;
    bool SupressExtras = false;
    bool UseSubtype = false;
    CardFxVariantTestType SubtypeTest = CardFxVariantTestType::Source;
    CardSubtype ValidSubtype = CardSubtype::Creature;
    bool UseAttribute = false;
    CardFxVariantTestType AttributeTest = CardFxVariantTestType::Source;
    AttributeType ValidAttribute = AttributeType::None;
    bool UseRarity = false;
    CardFxVariantTestType RarityTest = CardFxVariantTestType::Source;
    CardRarity ValidRarity = CardRarity::Common;
    bool UsePowerful = false;
    CardFxVariantTestType PowerfulTest = CardFxVariantTestType::Source;
    bool IsPowerful = false;
    bool UseLevel = false;
    int32_t CardLevel = 0;
    bool UseGameZone = false;
    CardFxVariantTestType GameZoneTest = CardFxVariantTestType::Source;
    GameZoneName ValidGameZone = GameZoneName::None;
    bool UseMoveZone = false;
    GameZoneName MoveFromZone = GameZoneName::None;
    GameZoneName MoveToZone = GameZoneName::None;
    bool UsePosition = false;
    CardFxVariantTestType PositionTest = CardFxVariantTestType::Source;
    ClientGameZonePosition ValidPosition = ClientGameZonePosition::Left;
    bool UseAngleToTarget = false;
    CardFxVariantTestType AngleToTargetTest = CardFxVariantTestType::Source;
    float AngleToTargetMin = 0;
    float AngleToTargetMax = 0;
    std::vector<CardFxAssetLaneVariant> LaneVariants;
};

// What the player panels show along with an effect.
struct CardFxDefinitionUiFx {
    DESCRIBED(CardFxDefinitionUiFx)

    MatchUiFxType Type = MatchUiFxType::None;
    std::string AudioEvent;
    ::OwnerRequirement OwnerRequirement = OwnerRequirement::SamePlayer;
};

// A visual effect of the board: templates and what plays with them.
struct CardFxDefinition : Record {
    DESCRIBED(CardFxDefinition, Record)

    std::string Name;
    std::string MainParticleSystem;
    // An empty path stands for the one above it.
    std::string OpponentParticleSystem;
    std::string RevealedOpponentAsset;
    std::string MainEditorGuid;
    std::string OpponentEditorGuid;
    std::string RevealedEditorGuid;
    std::vector<CardFxAssetVariant> MainVariants;
    std::vector<CardFxAssetLaneVariant> MainLaneVariants;
    std::vector<CardFxDefinitionUiFx> UiFx;
    bool PlaySummonVO = false;
    bool PlayDeathVO = false;
    bool SeparateIfGrouped = false;
    bool UseDeadCardPosition = false;
    bool AllowCachingOnLowMemDevices = false;
    std::string PlayNext;
    std::string RepeatableNext;
    CardFxRevealedTestType RevealedCardTest = CardFxRevealedTestType::Source;

    // Shows nothing, also when only the revealed template is set.
    bool IsEmpty() const;
    // Paths may be empty.
    std::vector<std::string> GetAllPrefabReferences() const;
};

// Ties an action or trigger to an effect.
struct CardFxRelationData {
    DESCRIBED(CardFxRelationData)

    static constexpr int32_t InvalidAssetHash_ = -1;

    int32_t AssetHash = InvalidAssetHash_;
    CardFxAction FXAction = CardFxAction::CountOf;
    ::EffectTriggerType EffectTriggerType = EffectTriggerType::Invalid;
    std::string CardFxDefinition;
};
