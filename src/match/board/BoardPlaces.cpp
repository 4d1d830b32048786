/*
 * Answers where zones, previews and effects lie and which template a zone is made from. Places
 * that come in a desktop and a phone version go through ForThisLayout, which falls back on the
 * desktop one when no phone one was given. The layout is asked anew with each such query, so no
 * choice is remembered. Zone templates sit in bundle objects that LoadTemplates has to load first,
 * except the avatar zone's, which is a plain asset.
 */
#include "match/board/BoardPlaces.h"

#include "engine/content/ObjectTemplate.h"
#include "ui/PlatformUtils.h"

using Side = PlayerControllerType;

DESCRIBE(BoardPlaces, DeckLocations, CemeteryLocations, DragLocations, PlayerInfoLocations, HandLocations,
         MobileHandLocations, DeckDisplayBoundaries, MobileDeckDisplayBoundaries, ProphecyLocations,
         MobileProphecyLocations, BetrayLocations, MobileBetrayLocations, PreviewLocations, MobilePreviewLocations,
         PreviewLocationsRight, MobilePreviewLocationsRight, ViewZoneLocations, MobileViewZoneLocations,
         SupportLocations, MobileSupportLocations, MobileRingLocations, ReturnToHandLocation,
         MobileReturnToHandLocation, PlayerRepeatableFxPositions, OpponentRepeatableFxPositions,
         MobilePlayerRepeatableFxPositions, MobileOpponentRepeatableFxPositions, _boardLanePrefab, _supportLanePrefab,
         _cardHandPrefab, _prophecyGameZonePrefab, _viewGameZonePrefab, _betrayGameZonePrefab, _playerInfoPrefab);

// Answers the place for phones on a phone, if there is one, else that for desktops.
template <class T>
static const T& ForThisLayout(const T& desktop, const T& mobile, bool isGiven) {
    // Hands back a reference to one of the arguments, so these must outlive its use.
    return PlatformUtils::IsMobileLayout() && isGiven ? mobile : desktop;
}

static BoardPlaces::Locator ForThisLayout(const BoardPlaces::Locator& desktop, const BoardPlaces::Locator& mobile) {
    return ForThisLayout(desktop, mobile, static_cast<bool>(mobile));
}

// ---- Places ----

BoardPlaces::Locator BoardPlaces::Of(GameZoneName zone, Side side) const {
    // Serves as the phone column for zones with a single place; its null locators make
    // ForThisLayout pick the desktop one. The table below holds references to it, so it must live
    // as long as the table.
    const PerPlayer<Locator> none;
    const struct {
        GameZoneName Zone;
        const PerPlayer<Locator>&Desktop, &Mobile;
    } places[] = {
        {GameZoneName::AvatarBoard, PlayerInfoLocations, none},
        {GameZoneName::Betray, BetrayLocations, MobileBetrayLocations},
        {GameZoneName::Cemetery, CemeteryLocations, none},
        {GameZoneName::Deck, DeckLocations, none},
        {GameZoneName::Hand, HandLocations, MobileHandLocations},
        {GameZoneName::Prophecy, ProphecyLocations, MobileProphecyLocations},
        {GameZoneName::SupportBoard, SupportLocations, MobileSupportLocations},
        {GameZoneName::View, ViewZoneLocations, MobileViewZoneLocations},
    };
    for (const auto& [name, desktop, mobile] : places) {
        // Count names no side, so it gets the same null answer as an unlisted zone.
        if (name == zone && side != Side::Count)
            return ForThisLayout(desktop[side], mobile[side]);
    }
    return nullptr;
}

DeckBounds BoardPlaces::HandBounds(Side side) const {
    const DeckBounds &desktop = DeckDisplayBoundaries[side], &mobile = MobileDeckDisplayBoundaries[side];
    // Each bound is chosen by itself: if only the left one is given for phones, a phone pairs it
    // with the desktop's right one.
    return {ForThisLayout(desktop.leftBound, mobile.leftBound), ForThisLayout(desktop.rightBound, mobile.rightBound)};
}

std::optional<Vector3> BoardPlaces::Ring(Side side) const {
    // Unlike a locator, a vector has no unset state to test, so a phone gets the stored value
    // without a fallback.
    return PlatformUtils::IsMobileLayout() ? std::optional(MobileRingLocations[side]) : std::nullopt;
}

BoardPlaces::Locator BoardPlaces::ReturnToHand() const {
    return ForThisLayout(ReturnToHandLocation, MobileReturnToHandLocation);
}

BoardPlaces::Locator BoardPlaces::Preview(Side side) const {
    return ForThisLayout(PreviewLocations[side], MobilePreviewLocations[side]);
}

BoardPlaces::Locator BoardPlaces::PreviewRight(Side side) const {
    return ForThisLayout(PreviewLocationsRight[side], MobilePreviewLocationsRight[side]);
}

// The lists are swapped whole, not merged: with five desktop positions and two for phones, a phone
// gets just the two. The reference points into this component and must not outlive it.
const BoardPlaces::Locators& BoardPlaces::Repeatable(Side side) const {
    if (side == Side::Player)
        return ForThisLayout(PlayerRepeatableFxPositions, MobilePlayerRepeatableFxPositions,
                             !MobilePlayerRepeatableFxPositions.empty());
    return ForThisLayout(OpponentRepeatableFxPositions, MobileOpponentRepeatableFxPositions,
                         !MobileOpponentRepeatableFxPositions.empty());
}

// ---- Templates ----

Routine BoardPlaces::LoadTemplates() const {
    return AssetBundleObject::Load({_boardLanePrefab, _supportLanePrefab, _cardHandPrefab, _prophecyGameZonePrefab,
                                    _viewGameZonePrefab, _betrayGameZonePrefab});
}

Asset<ObjectTemplate> BoardPlaces::TemplateOf(GameZoneName zone) const {
    const std::pair<GameZoneName, const Ptr<AssetBundleObject>&> templates[] = {
        {GameZoneName::CreatureBoard, _boardLanePrefab}, {GameZoneName::SupportBoard, _supportLanePrefab},
        {GameZoneName::Hand, _cardHandPrefab},           {GameZoneName::Prophecy, _prophecyGameZonePrefab},
        {GameZoneName::View, _viewGameZonePrefab},       {GameZoneName::Betray, _betrayGameZonePrefab}};
    for (const auto& [name, prefab] : templates) {
        // A listed zone ends the search even if its prefab is not set, and then yields null.
        if (name == zone)
            return prefab ? prefab->GetAsset<ObjectTemplate>() : nullptr;
    }
    return zone == GameZoneName::AvatarBoard ? _playerInfoPrefab : nullptr;
}
