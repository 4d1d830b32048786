#include "match/hud/log/GameHistoryLogDetail.h"

#include <ranges>

#include "base/Format.h"
#include "cards/Card3D.h"
#include "cards/face/CardElementScale.h"
#include "config/GameConfiguration.h"
#include "config/GameManager.h"
#include "engine/CoroutineHandler.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/Layers.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "match/board/BoardState.h"
#include "match/board/players/MatchPlayerData.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/hud/CanvasCard.h"
#include "match/hud/log/LogEntryRules.h"
#include "match/protocol/PlayerService.pb.h"
#include "ui/ExtensionMethods.h"
#include "ui/PlatformUtils.h"
#include "ui/localisation/LocalizationManager.h"

namespace {

constexpr const char* CreatedByKey_ = "playmat.createdby.description";
constexpr float HideDelay = 0.15f;

bool IsHidden(const ClientCard& card) {
    return card.CardId == UniqueResourceId::InvalidResourceId_;
}

// A card is shown as it was before the entry, unless the entry has turned it into another one or made it known.
const Ptr<ClientCard>& StateToShow(const GameHistoryLogDetailCard& change, bool isSource) {
    const bool hasTurned = isSource && change.ActionTypes.contains(CcgRpc::ACTION_CHANGE_CARD);
    const bool isMadeKnown = IsHidden(*change.Original) && !IsHidden(*change.Modified);
    return hasTurned || isMadeKnown ? change.Modified : change.Original;
}

std::string LocalizedOrEmpty(const std::string& key) {
    return key.empty() ? key : Localized(key);
}

// Names who made the source card. A draw from an empty deck is put down to the player whose deck it is.
std::string CreatorOfSource(const GameHistoryLogData& entry, const BoardState& board) {
    if (entry.Data->type() != CcgRpc::EVENT_DECK_EMPTY_DRAW)
        return LocalizedOrEmpty(entry.CreatorNameRawLocKey);
    Ptr<MatchPlayerData> player = board.FindMatchPlayerData(entry.SourcePlayer);
    return player ? player->Name : "";
}

}  // namespace

// --- One cell ---

DESCRIBE(GameHistoryLogDetailItem, _cardHolder, _avatarHolder, _avatarPrefab, _statusIcon, _statusIcons, _ringUse,
         _moreIcon, _healthText, _createdByText);

void GameHistoryLogDetailItem::Created() {
    if (_statusIcons.empty())
        Log::Error("Status icons length is 0. Play history will not show status icons.");
}

void GameHistoryLogDetailItem::ShowCard(const Ptr<ClientCard>& card, const Ptr<ClientPlayerState>& owner,
                                        BoardState& board) {
    if (card->HasCardSubtype(CardSubtype::Avatar)) {
        Ref<SceneObject> avatar = SceneObject::Copy(_avatarPrefab, _avatarHolder.Get());
        avatar->SetLayerOfTree(Layers::UI);
        avatar->GetComponent<PlayerInfoController>()->SetForHistoryLog(board, card, owner);
        return;
    }
    Ref<Card3D> card3d = MakeCanvasCard(*_cardHolder, board);
    if (!card3d)
        return;
    using enum CardVisualLayoutType;
    bool isHidden = IsHidden(*card);
    card3d->IsMatchLogCard = true;
    card3d->SetLayoutStyle(isHidden                                         ? BackShowing
                           : card->HasCardSubtype(CardSubtype::PlayingCard) ? PlayingCard
                                                                            : Inspection);
    card3d->Transform().SetLocalEulerAngles({0, 0, isHidden ? 180.0f : 0});
    if (card3d->CardUI->ScaleController)
        card3d->CardUI->ScaleController->SetIgnoreSquareAspectForMobileUiSizer(true);
    // Only the board knows whose back to show.
    card3d->GameHistoryLog_SetCardAndRefreshVisuals(card, owner.Get(), isHidden ? &board : nullptr);
}

void GameHistoryLogDetailItem::ShowChange(const GameHistoryLogDetailCard& change, const ClientCard& shown) {
    const ClientCard& after = *change.Modified;
    bool wasInPlay = shown.GameZoneName != GameZoneName::Cemetery && shown.GameZoneName != GameZoneName::RemoveFromGame;
    bool isBanished = LogEntryRules::IsBanished(change);
    if (!isBanished && LogEntryRules::IsDead(change))
        return SetStatusIcon(DetailStatusIconType::Death);
    if (after.GetAttributeValue(AttributeType::Freeze) > 0)
        SetStatusIcon(DetailStatusIconType::Shackle);
    else if (wasInPlay && after.CurrentHealth != shown.CurrentHealth)
        SetHealthText(after.CurrentHealth - shown.CurrentHealth);
    if (isBanished)
        SetStatusIcon(DetailStatusIconType::Banish);
}

void GameHistoryLogDetailItem::SetStatusIcon(DetailStatusIconType status) {
    const auto index = static_cast<size_t>(status);
    if (index >= _statusIcons.size())
        return;
    _statusIcon->Object().SetActive(true);
    _statusIcon->SetSprite(_statusIcons[index]);
}

void GameHistoryLogDetailItem::SetHealthText(int32_t change) {
    constexpr float Dimmed = 0.8f;
    const CardStyle& style = GameManager::Instance().Config->CardSharedGraphics->DefaultCardStyle;
    Colour colour = ExtensionMethods::ToColor(change > 0 ? style.AttributeBuffed : style.AttributeDamaged);
    _healthText->Object().Parent()->SetActive(true);
    _healthText->SetColour({colour.r * Dimmed, colour.g * Dimmed, colour.b * Dimmed, colour.a});
    _healthText->SetText(Format(change > 0 ? "+{0}" : "{0}", change));
}

void GameHistoryLogDetailItem::SetCreatedByText(const std::string& creator) {
    _createdByText->Object().Parent()->SetActive(!creator.empty());
    _createdByText->SetPlain(true);
    _createdByText->SetText(Localized(CreatedByKey_, creator));
}

void GameHistoryLogDetailItem::SetRingUse() {
    _ringUse->SetActive(true);
}

void GameHistoryLogDetailItem::SetMoreIcon() {
    _moreIcon->SetActive(true);
}

// --- The view ---

DESCRIBE(GameHistoryLogDetail::GridLevel, FromCount, Columns, Scale);
DESCRIBE(GameHistoryLogDetail, _detailItemPrefab, _sourceCardHolder, _actionIconObjs, _detailGrid, _cellSize,
         _gridLevels, _squarishGridLevels, _moreThreshold, _squarishMoreThreshold);

void GameHistoryLogDetail::Show(const GameHistoryLogData& entry, BoardState& board) {
    if (!LoadsComplete())
        return;
    _hideRoutine.Stop();
    Clear();
    Object().SetActive(true);

    // A lane is no card: what it did stands alone.
    bool isLane = entry.Data->use_acting_lane();
    _sourceCardHolder->SetActive(!isLane);
    GameHistoryLogDetailItem& source = CreateDetailItem(*_sourceCardHolder, 1);
    bool isRing = entry.Data->type() == CcgRpc::EVENT_USE_RING;
    if (isRing) {
        source.SetRingUse();
    } else if (!isLane) {
        source.ShowCard(entry.SourceCard, entry.SourcePlayerState, board);
        source.SetCreatedByText(CreatorOfSource(entry, board));
    }

    // The components of its cells are created only while the grid is active.
    _detailGrid->Object().SetActive(true);
    bool hasCells = !isRing && ShowAffected(entry, source, board);
    _detailGrid->Object().SetActive(hasCells);
    for (size_t i = 0; i < _actionIconObjs.size(); i++)
        _actionIconObjs[i]->SetActive(hasCells && !isLane && i == static_cast<size_t>(entry.ActionIconType));
}

bool GameHistoryLogDetail::ShowAffected(const GameHistoryLogData& entry, GameHistoryLogDetailItem& source,
                                        BoardState& board) {
    auto count = static_cast<int32_t>(entry.AffectedCards.size());
    int32_t limit =
        PlatformUtils::IsAspectSquarish() ? std::min(_squarishMoreThreshold, _moreThreshold) : _moreThreshold;
    const GridLevel& level = LevelFor(count);
    SceneObject& grid = _detailGrid->Object();
    bool sourceShowsOwnChange =
        entry.ActionIconType == DetailActionIconType::Attack || entry.ActionIconType == DetailActionIconType::EquipItem;

    // The mark for more takes a cell, too, so the grid never has more than `limit` - 1.
    for (const GameHistoryLogDetailCard& change :
         entry.AffectedCards | std::views::take(count < limit ? count : limit - 2)) {
        bool isSource = !entry.Data->use_acting_lane() && change.Original->NetUid == entry.SourceCard->NetUid;
        const Ptr<ClientCard>& shown = StateToShow(change, isSource);
        if (isSource && sourceShowsOwnChange) {
            source.ShowChange(change, *shown);
            continue;
        }
        GameHistoryLogDetailItem& cell = CreateDetailItem(grid, level.Scale);
        cell.ShowCard(shown, change.PlayerState, board);
        cell.SetCreatedByText(LocalizedOrEmpty(change.CreatorNameRawLocKey));
        cell.ShowChange(change, *shown);
    }
    if (count >= limit)
        CreateDetailItem(grid, level.Scale).SetMoreIcon();

    _detailGrid->SetCellSize(_cellSize * level.Scale);
    _detailGrid->SetConstraintCount(std::min(level.Columns, grid.ChildCount()));
    return grid.ChildCount() > 0;
}

const GameHistoryLogDetail::GridLevel& GameHistoryLogDetail::LevelFor(int32_t count) const {
    const std::vector<GridLevel>& levels = PlatformUtils::IsAspectSquarish() ? _squarishGridLevels : _gridLevels;
    return *std::prev(std::ranges::upper_bound(levels, count, {}, &GridLevel::FromCount));
}

GameHistoryLogDetailItem& GameHistoryLogDetail::CreateDetailItem(SceneObject& parent, float scale) {
    Ref<SceneObject> cell = _detailItems.emplace_back(SceneObject::Copy(_detailItemPrefab, &parent));
    cell->Transform().SetLocalScale({scale, scale, scale});
    return *cell->GetComponent<GameHistoryLogDetailItem>();
}

void GameHistoryLogDetail::Hide() {
    if (!_hideRoutine.IsRunning())
        _hideRoutine = CoroutineHandler::Start(WaitHide());
}

Routine GameHistoryLogDetail::WaitHide() {
    const Ref<GameHistoryLogDetail> self = this;
    co_await WaitSeconds(HideDelay);
    if (!self)
        co_return;
    Object().SetActive(false);
    Clear();
}

void GameHistoryLogDetail::Clear() {
    for (const Ref<SceneObject>& cell : std::exchange(_detailItems, {}))
        SceneObject::DestroyNow(cell);
}
