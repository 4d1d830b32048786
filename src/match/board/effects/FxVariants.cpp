/*
 * Picks the template name for an effect from its definition, its two cards and the state of the
 * match. GetMainAsset builds one Occasion, whose constructor settles the owner and the revealed
 * state. It then tries the main variants in order and takes the first that passes its tests and
 * names an asset. If none does, the definition's own templates are used. Both routes share the
 * same two choices: by lane in TestLaneVariant and by owner in DetermineAssetByOwner.
 */
#include "match/board/effects/FxVariants.h"

#include <numbers>

#include "base/Lists.h"
#include "cards/ClientCard.h"
#include "match/board/BoardState.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/session/GameNetworkManager.h"

namespace SequenceDataLookup {

namespace {

// All that decides which template of a definition is shown.
class Occasion {
public:
    Occasion(Ref<BoardState> board, const CardFxDefinition& definition, const ClientCard* source,
             const ClientCard* target, const FxVariantTestOverrides& overrides);

    const std::string& DetermineAssetByOwner(const std::string& player, const std::string& opponent,
                                             const std::string& revealed) const;
    // Empty when a test fails.
    FxDefinitionTestResult TestVariant(const CardFxAssetVariant& variant) const;
    // A variant for the card's lane replaces `usual`, also when it shows nothing.
    FxDefinitionTestResult TestLaneVariant(const ClientCard* card, const std::vector<CardFxAssetLaneVariant>& variants,
                                           FxDefinitionTestResult usual) const;

private:
    Ref<IClientGameZone> ZoneOf(const ClientCard* card) const;
    const ClientCard* CardFor(CardFxVariantTestType test) const;
    const ClientCard* FindLastTested(const CardFxAssetVariant& variant) const;
    bool PassesTests(const CardFxAssetVariant& variant) const;
    bool HasLevel(int32_t level) const;
    bool HasAngle(const CardFxAssetVariant& variant, const ClientCard& tested) const;
    bool HasMove(const CardFxAssetVariant& variant) const;

    Ref<BoardState> _board;
    const ClientCard* _source;
    const ClientCard* _target;
    // Held by reference, so an Occasion must not outlive the overrides it was built with.
    const FxVariantTestOverrides& _overrides;
    PlayerControllerType _owner = PlayerControllerType::Player;
    bool _isRevealed = false;
};

Occasion::Occasion(Ref<BoardState> board, const CardFxDefinition& definition, const ClientCard* source,
                   const ClientCard* target, const FxVariantTestOverrides& overrides)
    : _board(board), _source(source), _target(target), _overrides(overrides) {
    // Outside a match the defaults stay: the owner is the player and nothing is revealed, even
    // with ForceRevealed, so the player's template is chosen.
    auto session = GameNetworkManager::Instance();
    if (!session || session->IsOutsideOfMatch())
        return;
    // The source decides whose effect it is. The target is asked only when there is no source.
    if (const ClientCard* owned = source ? source : target)
        _owner = session->GetPlayerControllerType(owned->OwnerNetId);
    // A side that the definition doesn't test passes at once, even without a card. With other test
    // types both cards must be present and revealed.
    bool sourcePasses = definition.RevealedCardTest == CardFxRevealedTestType::Target || (source && source->IsRevealed);
    bool targetPasses = definition.RevealedCardTest == CardFxRevealedTestType::Source || (target && target->IsRevealed);
    _isRevealed = overrides.ForceRevealed || (sourcePasses && targetPasses);
}

// Returns a reference to one of its arguments, so these must outlive its use. Example for an
// opponent's revealed card: the names "A", "B" and "" give "B", and "A", "" and "" give "A".
const std::string& Occasion::DetermineAssetByOwner(const std::string& player, const std::string& opponent,
                                                   const std::string& revealed) const {
    if (_owner != PlayerControllerType::Opponent)
        return player;
    if (_isRevealed && !revealed.empty())
        return revealed;
    return opponent.empty() ? player : opponent;
}

Ref<IClientGameZone> Occasion::ZoneOf(const ClientCard* card) const {
    return _board && card ? _board->FindGameZoneWithCard(card->NetUid.Id) : nullptr;
}

FxDefinitionTestResult Occasion::TestLaneVariant(const ClientCard* card,
                                                 const std::vector<CardFxAssetLaneVariant>& variants,
                                                 FxDefinitionTestResult usual) const {
    auto zone = variants.empty() ? nullptr : ZoneOf(card);
    if (!zone)
        return usual;
    // The zone's main lane type is tried before its extra one. A match ends the search even when
    // its asset is empty. For a main variant GetMainAsset then goes on to the next variant, while
    // for the definition itself it returns the empty result.
    for (CardLaneType type : {zone->LaneType(), zone->ExtraLaneType()}) {
        if (auto lane = Lists::Find(variants, type, &CardFxAssetLaneVariant::LaneType))
            return {DetermineAssetByOwner(lane->Asset, lane->OpponentAsset, lane->RevealedOpponentAsset),
                    lane->SupressExtras};
    }
    return usual;
}

FxDefinitionTestResult Occasion::TestVariant(const CardFxAssetVariant& variant) const {
    if (!PassesTests(variant))
        return {};
    return TestLaneVariant(FindLastTested(variant), variant.LaneVariants,
                           {DetermineAssetByOwner(variant.Asset, variant.OpponentAsset, variant.RevealedOpponentAsset),
                            variant.SupressExtras});
}

const ClientCard* Occasion::CardFor(CardFxVariantTestType test) const {
    return test == CardFxVariantTestType::Source ? _source : _target;
}

// The card that the last of the variant's tests looks at. Its lane chooses among the lane variants.
const ClientCard* Occasion::FindLastTested(const CardFxAssetVariant& variant) const {
    // This is the reverse of the order in PassesTests, so the first used entry is the last test.
    // Level and move tests have no choice of card and don't count here. Example: a rarity test on
    // the source and a game zone test on the target give the target.
    const std::pair<bool, CardFxVariantTestType> lastFirst[] = {
        {variant.UseAngleToTarget, variant.AngleToTargetTest},
        {variant.UsePosition, variant.PositionTest},
        {variant.UseGameZone, variant.GameZoneTest},
        {variant.UsePowerful, variant.PowerfulTest},
        {variant.UseRarity, variant.RarityTest},
        {variant.UseAttribute, variant.AttributeTest},
        {variant.UseSubtype, variant.SubtypeTest},
    };
    for (auto [isUsed, test] : lastFirst) {
        if (isUsed)
            return CardFor(test);
    }
    return _source;
}

bool Occasion::PassesTests(const CardFxAssetVariant& variant) const {
    using Tested = const ClientCard&;
    // An unused test passes without a look at the card. A used one fails when its card is missing,
    // which is why the conditions below can take a reference.
    auto test = [&](bool isUsed, CardFxVariantTestType which, auto holdsFor) {
        const ClientCard* card = CardFor(which);
        return !isUsed || (card && holdsFor(*card));
    };
    // For a conditional effect the subtype of the condition replaces that of the card. The
    // comparison then applies even to a variant with UseSubtype off.
    const bool hasSubtype = _overrides.IsConditionalSubtypeEffect
                                ? variant.ValidSubtype == _overrides.ConditionalSubtype
                                : test(variant.UseSubtype, variant.SubtypeTest, [&](Tested card) {
                                      return card.BaseCard && card.BaseCard->HasSubtype(variant.ValidSubtype);
                                  });
    return hasSubtype &&
           test(variant.UseAttribute, variant.AttributeTest,
                [&](Tested card) { return card.GetAttributeValue(variant.ValidAttribute) > 0; }) &&
           test(variant.UseRarity, variant.RarityTest,
                [&](Tested card) { return card.GetRarity() == variant.ValidRarity; }) &&
           test(variant.UsePowerful, variant.PowerfulTest,
                [&](Tested card) { return card.IsPowerful() == variant.IsPowerful; }) &&
           (!variant.UseLevel || HasLevel(variant.CardLevel)) &&
           test(variant.UseGameZone, variant.GameZoneTest,
                [&](Tested card) { return card.GameZoneName == variant.ValidGameZone; }) &&
           test(variant.UsePosition, variant.PositionTest,
                [&](Tested card) {
                    auto zone = ZoneOf(&card);
                    return zone && zone->ClientGameZonePosition() == variant.ValidPosition;
                }) &&
           test(variant.UseAngleToTarget, variant.AngleToTargetTest,
                [&](Tested card) { return HasAngle(variant, card); }) &&
           HasMove(variant);
}

// The level is looked up in the avatar zone of the effect's owner, by the source's card id. The
// test fails without a board, an avatar zone or a source.
bool Occasion::HasLevel(int32_t level) const {
    auto avatar = _board ? _board->FindAvatarZone(_owner) : nullptr;
    return avatar && _source && avatar->GetActionLevel(_source->CardId) == level;
}

// Measures the direction from the tested card to the other one against the z axis, reversed when
// the opponent owns the effect. Both cards must lie in zones of the board.
bool Occasion::HasAngle(const CardFxAssetVariant& variant, const ClientCard& tested) const {
    const ClientCard* other = variant.AngleToTargetTest == CardFxVariantTestType::Source ? _target : _source;
    auto testedZone = ZoneOf(&tested), otherZone = ZoneOf(other);
    // ZoneOf gives no zone for a missing card, so past this check `other` is not null.
    if (!testedZone || !otherZone)
        return false;
    const Vector3 from = testedZone->FindCardPosition(tested.NetUid.Id);
    const Vector3 to = otherZone->FindCardPosition(other->NetUid.Id);
    // No way at all counts as straight ahead. Negated, its zeros would point back.
    const Vector3 way = _owner == PlayerControllerType::Opponent ? from - to : to - from;
    // Straight ahead is 0, and to the right is negative.
    float angle = std::atan2(std::hypot(way.x, way.y), way.z) * 180 / std::numbers::pi_v<float>;
    // The arc tangent of a length over z lies between 0 and 180, so the side has to come from x.
    // Example: a way of (1, 0, 1) gives 45 and becomes -45, (-1, 0, 1) stays at 45, and (0, 0, -1)
    // gives 180.
    if (way.x > 0)
        angle = -angle;
    // Both bounds belong to the range. It doesn't wrap around behind the card: a minimum of 170
    // with a maximum of -170 matches nothing.
    return variant.AngleToTargetMin <= angle && angle <= variant.AngleToTargetMax;
}

bool Occasion::HasMove(const CardFxAssetVariant& variant) const {
    // A variant for moves fits only move effects, and other variants fit only the rest. With one
    // flag set the test fails, and with neither it passes.
    if (!variant.UseMoveZone || !_overrides.IsMoveZoneEffect)
        return variant.UseMoveZone == _overrides.IsMoveZoneEffect;
    // None in the variant accepts every zone. None in the overrides fits only a variant that also
    // has None.
    auto fits = [](GameZoneName wanted, GameZoneName zone) { return wanted == GameZoneName::None || wanted == zone; };
    return _source && fits(variant.MoveFromZone, _overrides.MoveFromZone) &&
           fits(variant.MoveToZone, _overrides.MoveToZone);
}

}  // namespace

FxDefinitionTestResult GetMainAsset(Ref<BoardState> board, const CardFxDefinition& definition,
                                    const Ptr<ClientCard>& source, const Ptr<ClientCard>& target,
                                    const FxVariantTestOverrides& overrides) {
    Occasion occasion(board, definition, source.Get(), target.Get(), overrides);
    for (const CardFxAssetVariant& variant : definition.MainVariants) {
        if (auto result = occasion.TestVariant(variant); !result.Asset.empty())
            return result;
    }
    // No test has pointed at a card here, so the source's lane decides. Extras are suppressed only
    // if a lane variant says so.
    return occasion.TestLaneVariant(
        source.Get(), definition.MainLaneVariants,
        {occasion.DetermineAssetByOwner(definition.MainParticleSystem, definition.OpponentParticleSystem,
                                        definition.RevealedOpponentAsset)});
}

}  // namespace SequenceDataLookup
