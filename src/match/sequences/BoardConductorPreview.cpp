/*
 * Shows an enlarged copy of the card that is pointed at, or only its hangers where the card can be
 * read as it lies. A request is first checked, then `ShowPreview` chooses between the card's own
 * place, a fixed place, a place beside the card and the hand's own preview. One inspection object
 * is reused for all cards. `LastInspectionID` and `IsInspectionLocked` in the board state decide
 * whether a later request or clearing has any effect.
 */
#include "cards/Card3D.h"
#include "match/board/BoardState.h"
#include "match/board/MatchIntroSettings.h"
#include "match/board/mat/BoardCameraFit.h"
#include "match/board/zones/CardHandController.h"
#include "match/hud/MatchUI.h"
#include "match/sequences/BoardConductor.h"
#include "match/sequences/SequenceUtils.h"
#include "ui/PlatformUtils.h"
#include "ui/settings/SettingsManager.h"

namespace {

// `Center` means that the preview covers its card, and it ends the search for a place.
enum class PreviewDrawDirection { Center, Up, Down, Left, Right };
using enum PreviewDrawDirection;

// Compared by id, so another object that shows the same card counts too.
bool IsMulliganCard(const BoardState& board, const Card3D& card) {
    return std::ranges::any_of(board.IntroSettings->CardsForMulligan, [&](const Ref<Card3D>& offered) {
        return offered && offered->NetUid() == card.NetUid();
    });
}

bool IsRefused(const BoardState& board, const CardPreviewRequest& request, bool isDoinkerInspection) {
    Ref<Card3D> source = request.SourceCard;
    if (!source || !source->ClientCard || !source->ClientCard->BaseCard)
        return true;
    // A moving card gets no preview, except for the tutorial, for mulligan cards and in the mobile
    // layout.
    if (source->Animating() && !isDoinkerInspection && !IsMulliganCard(board, *source) &&
        !PlatformUtils::IsMobileLayout())
        return true;
    // The opponent's hand stays secret until a card in it is revealed.
    return request.IsHandCard && !source->IsRevealed() &&
           SequenceUtils::SideOf(source->OwnerNetId) == PlayerControllerType::Opponent;
}

// An avatar has no text, and cards that lie open can be read on a large screen.
bool IsReadableInPlace(const Card3D& card, bool liesOpen) {
    return card.ClientCard->HasCardSubtype(CardSubtype::Avatar) || (liesOpen && !PlatformUtils::IsMobileLayout());
}

// A finger hides the card that it points at; a mouse does not.
std::vector<PreviewDrawDirection> PreferredDirections(const Card3D& source, const Bounds& area) {
    const bool isTouch = SettingsManager::Instance()->UseTouchInput();
    if (source.ClientCard->GameZoneName == GameZoneName::AvatarBoard) {
        if (SequenceUtils::SideOf(source.OwnerNetId) == PlayerControllerType::Player)
            return {Up};
        return isTouch ? std::vector{Down} : std::vector{Right, Left, Down};
    }
    // With a mouse, a card that is not on an avatar's place is covered by its preview.
    if (!isTouch)
        return {Center};
    // After `Up`, the side with more room comes first: a card left of the centre tries `Right`
    // before `Left`.
    return source.Transform().Position().x < area.Centre.x ? std::vector{Up, Right, Left}
                                                           : std::vector{Up, Left, Right};
}

// The first place beside `middle` that lies within the area; `reach` is how far away that is on each axis.
Vector3 PlaceBeside(const Vector3& middle, const Vector3& reach, const Bounds& area,
                    std::vector<PreviewDrawDirection> directions) {
    // All four directions follow the preferred ones, so each is tried before giving up; trying one
    // twice does no harm. With middle z 3, reach 4 and an area from -6 to 6, `Up` fails at 7 and
    // `Down` fits at -1. Only the middle of the preview is tested here, not its edges.
    directions.insert(directions.end(), {Up, Down, Left, Right});
    for (PreviewDrawDirection direction : directions) {
        if (direction == Center)
            break;
        if (direction == Up && middle.z + reach.z < area.Max().z)
            return middle + Vector3(0, 0, reach.z);
        if (direction == Down && middle.z - reach.z > area.Min().z)
            return middle - Vector3(0, 0, reach.z);
        if (direction == Left && middle.x - reach.x > area.Min().x)
            return middle - Vector3(reach.x, 0, 0);
        if (direction == Right && middle.x + reach.x < area.Max().x)
            return middle + Vector3(reach.x, 0, 0);
    }
    return middle;
}

// Moves the middle just far enough for both edges to stay between -extent and extent. With half
// size 2 and extent 10, -9 becomes -8 and 9 becomes 8, while 5 stays.
float KeepWithin(float middle, float halfSize, float extent) {
    return middle - halfSize < -extent ? halfSize - extent : std::min(middle, extent - halfSize);
}

}  // namespace

void BoardConductor::ReceiveCardPreviewRequest(const CardPreviewRequest& request, bool isDoinkerInspection) {
    // A refused request takes the current preview away, unless that one is locked.
    if (!BoardState->InspectionCard || IsRefused(*BoardState, request, isDoinkerInspection))
        return ClearCardPreview();
    const Card3D& source = *request.SourceCard;
    // Repeated requests for the same card end here, so the preview is not rebuilt while the
    // pointer rests on it.
    if (source.NetUid().Id == BoardState->LastInspectionID || BoardState->IsInspectionLocked || source.IsMatchLogCard)
        return;
    // Done before the new preview is shown, as it would otherwise remove that one as well. For a
    // mulligan card the preview in the hand is left standing.
    if (request.IsHandCard || request.IsProphecyCard)
        ClearZonePreviews(!IsMulliganCard(*BoardState, source));
    ShowPreview(request, isDoinkerInspection);
    // Stored after `ShowPreview`, which may call `ClearCardPreview` and reset both values. Set
    // earlier, they would be lost for cards that are read in place.
    BoardState->LastInspectionID = source.NetUid().Id;
    BoardState->IsInspectionLocked = request.IsPreviewLocked;
}

void BoardConductor::ShowPreview(const CardPreviewRequest& request, bool isDoinkerInspection) {
    Card3D& source = *request.SourceCard;
    auto inspection = BoardState->InspectionCard->GetComponent<Card3D>();
    auto showHangers = [&](Ref<Card3D> card, int32_t half) {
        if (card && !isDoinkerInspection)
            BoardState->MatchUI->ShowCardHangers(*card, *BoardState, half);
    };
    inspection->ClearCardData();
    inspection->SetLayoutStyle(CardVisualLayoutType::Inspection);

    const bool isMulligan = IsMulliganCard(*BoardState, source);
    const bool liesOpen = request.IsProphecyCard || source.ClientCard->GameZoneName == GameZoneName::View;
    if (IsReadableInPlace(source, isMulligan || liesOpen)) {
        // Clearing also hides the hangers, so it must come before they are shown. It cannot be
        // stopped by a lock here, since the caller has already returned in that case.
        ClearCardPreview();
        return showHangers(&source, request.SourceDoubleCardHalf ? 1 : 0);
    }

    inspection->Object().SetActive(true);
    inspection->SetCardAndRefreshVisuals(source.ClientCard, BoardState);
    inspection->SetGlowState(CardGlowState::None);
    // Mulligan cards get this far only in the mobile layout, unless they are avatars, which never
    // do; elsewhere they are read in place.
    if (isMulligan && !liesOpen)
        inspection->Transform().SetPosition(MobileMulliganInspectionPlacement);
    else if (liesOpen || !request.IsHandCard)
        ApplyDefaultInspectionCardPlacement(*inspection, source, isDoinkerInspection);
    else
        return showHangers(PreviewInZone(request, inspection), 0);
    showHangers(inspection, 0);
}

// Answers the card that the player sees.
Ref<Card3D> BoardConductor::PreviewInZone(const CardPreviewRequest& request, Ref<Card3D> inspection) {
    if (request.IsUsable)
        inspection->SetGlowState(request.IsStrongHint ? CardGlowState::StrongHint : CardGlowState::UsableInHand);
    const int32_t uid = request.SourceCard->NetUid().Id;
    auto hand = BoardState->FindLane<CardHandController>(GameZoneName::Hand,
                                                         SequenceUtils::SideOf(request.SourceCard->OwnerNetId));
    if (!hand)
        return nullptr;
    // The hand decides whether it uses the enlarged card or presents its own. Whether the
    // inspection object is still active afterwards tells which, and the hangers go to that card.
    hand->PreviewCard(uid, inspection);
    return inspection->Object().IsActiveSelf() ? inspection : hand->FindCard(uid);
}

void BoardConductor::ApplyDefaultInspectionCardPlacement(Card3D& inspection, Card3D& source,
                                                         bool isDoinkerInspection) const {
    const Vector3 middle = source.Transform().Position();
    if (isDoinkerInspection || PlatformUtils::IsMobileLayout()) {
        // On the side of its card; on phones on the other one, where no finger covers it, unless the tutorial points
        // at the card.
        const bool standsLeft = (middle.x < 0) == isDoinkerInspection;
        // Without the tutorial, a card at x = -3 compares true with false and its preview stands
        // right; a card at x = 4 sends it left. For the tutorial both answers are reversed.
        return inspection.Transform().SetPosition(standsLeft ? MobileLeftPlacement : MobileRightPlacement);
    }
    const Bounds& area = BoardState->PlayAreaBounds->Definition;
    // Half of each card added together is the distance at which their edges meet.
    const Vector3 half = inspection.GetCardBounds() / 2;
    Vector3 place = PlaceBeside(middle, source.GetCardBounds() / 2 + half, area, PreferredDirections(source, area));
    // A middle inside the area can still leave the card's edges outside, so the place is pulled in
    // on both axes before it is scaled for the camera.
    place.x = KeepWithin(place.x, half.x, area.Extents.x);
    place.z = KeepWithin(place.z, half.z, area.Extents.z);
    inspection.Transform().SetPosition(place * BoardCameraFit::OrthoScale());
}

void BoardConductor::ClearCardPreview(bool overrideLockedPreview) {
    if (BoardState->IsInspectionLocked && !overrideLockedPreview)
        return;
    // Zero stands for no card, so that the same card can be asked for again.
    BoardState->LastInspectionID = 0;
    BoardState->IsInspectionLocked = false;
    if (BoardState->InspectionCard)
        BoardState->InspectionCard->SetActive(false);
    if (BoardState->MatchUI)
        BoardState->MatchUI->HideCardHangers();
    ClearZonePreviews(true);
}

void BoardConductor::ClearZonePreviews(bool withHands) {
    for (const auto& zone : BoardState->ClientGameZones) {
        auto hand = zone.As<CardHandController>();
        // Prophecy and betrayed zones are cleared in either case; `withHands` matters only for the
        // hands proper.
        if (hand && (withHands || hand->GameZoneName() != GameZoneName::Hand))
            hand->ClearPreview();
    }
}

void BoardConductor::SetHandHalfPreviewActive(bool isActive) {
    BoardState->MatchUI->HideCardHangers();
    if (auto hand = BoardState->FindLane<CardHandController>(GameZoneName::Hand, PlayerControllerType::Player))
        hand->SetHalfPreviewActive(isActive);
}
