#pragma once

#include <optional>
#include <vector>

#include "assets/AssetBundleObject.h"
#include "config/match/GameZoneName.h"
#include "match/board/PerPlayer.h"
#include "match/board/zones/BoundsDefinition.h"

// Where the zones of a match lie and where its cards fly, and from which templates the zones are made. Answers for the
// layout in use: a phone has its own place where one is given.
class BoardPlaces : public Component {
    DESCRIBED(BoardPlaces, Component)

public:
    using Locator = Ref<::Transform>;
    using Locators = std::vector<Locator>;

    // Where a zone, a deck or a discard pile lies; none for other zones.
    Locator Of(GameZoneName zone, PlayerControllerType side) const;
    DeckBounds HandBounds(PlayerControllerType side) const;
    // Where the ring lies on phones. None elsewhere: it stays where the scene has it.
    std::optional<Vector3> Ring(PlayerControllerType side) const;
    Locator ReturnToHand() const;
    // Where a card is held that the other player drags.
    Locator Drag(PlayerControllerType side) const { return DragLocations[side]; }
    // These three are places for effects.
    Locator Preview(PlayerControllerType side) const;
    Locator PreviewRight(PlayerControllerType side) const;
    const Locators& Repeatable(PlayerControllerType side) const;

    // Until it has ended, only the avatars' zones can be made.
    Routine LoadTemplates() const;
    Asset<ObjectTemplate> TemplateOf(GameZoneName zone) const;

private:
    PerPlayer<Locator> DeckLocations, CemeteryLocations, DragLocations, PlayerInfoLocations;
    PerPlayer<Locator> HandLocations, MobileHandLocations;
    PerPlayer<DeckBounds> DeckDisplayBoundaries, MobileDeckDisplayBoundaries;
    PerPlayer<Locator> ProphecyLocations, MobileProphecyLocations;
    PerPlayer<Locator> BetrayLocations, MobileBetrayLocations;
    PerPlayer<Locator> PreviewLocations, MobilePreviewLocations;
    PerPlayer<Locator> PreviewLocationsRight, MobilePreviewLocationsRight;
    PerPlayer<Locator> ViewZoneLocations, MobileViewZoneLocations;
    PerPlayer<Locator> SupportLocations, MobileSupportLocations;
    PerPlayer<Vector3> MobileRingLocations;
    Locator ReturnToHandLocation, MobileReturnToHandLocation;
    Locators PlayerRepeatableFxPositions, MobilePlayerRepeatableFxPositions;
    Locators OpponentRepeatableFxPositions, MobileOpponentRepeatableFxPositions;

    Ptr<AssetBundleObject> _boardLanePrefab, _supportLanePrefab, _cardHandPrefab;
    Ptr<AssetBundleObject> _prophecyGameZonePrefab, _viewGameZonePrefab, _betrayGameZonePrefab;
    Asset<ObjectTemplate> _playerInfoPrefab;
};
