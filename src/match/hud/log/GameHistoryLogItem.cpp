#include "match/hud/log/GameHistoryLogItem.h"

#include "cards/ClientCard.h"
#include "cards/UiPictures.h"
#include "config/GameConfiguration.h"
#include "config/GameManager.h"
#include "engine/motion/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "match/protocol/PlayerService.pb.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(GameHistoryLogItem, _canvasGroup, _cardArt, _typeIcon, _border, _loadingSpinner, _ringSprite, _icons,
         _playerBorderColor, _opponentBorderColor);

void GameHistoryLogItem::SetData(Ptr<GameHistoryLogData> logData) {
    _logData = std::move(logData);
    SetGamepadSelected(false);
    bool isAvatar = _logData->SourceCard && _logData->SourceCard->HasCardSubtype(CardSubtype::Avatar);
    bool hasIcon = _logData->SmallIconType != SmallIconType::Play && !isAvatar;
    _typeIcon->Object().SetActive(hasIcon);
    if (hasIcon)
        _typeIcon->SetSprite(_icons[static_cast<size_t>(_logData->SmallIconType) - 1]);
    _loading = StartRoutine(SetImage(PreparePicture()));
}

std::string GameHistoryLogItem::PreparePicture() {
    if (_logData->Data->type() == CcgRpc::EVENT_USE_RING) {
        _cardArt->SetSprite(_ringSprite);
        return {};
    }
    if (_logData->LaneType != CardLaneType::None) {
        const auto* lane = GameManager::Instance().Config->BoardVisuals->FindLaneTypeVisual(_logData->LaneType);
        return lane ? lane->GameHistorySmallImage : "";
    }
    const Card& card = *_logData->SourceCard->BaseCard;
    UiPictures::Crop(*_cardArt, {card.HistoryLogItemImageOffsetX, card.HistoryLogItemImageOffsetY},
                     card.HistoryLogItemImageScale);
    return card.HasSubtype(CardSubtype::Avatar) ? "" : card.Image;
}

Routine GameHistoryLogItem::SetImage(std::string path) {
    _canvasGroup->SetAlpha(0);
    SetLoadingSpinnerActive(!path.empty());
    co_await UiPictures::Load(_cardArt, path);
    SetLoadingSpinnerActive(false);
    _cardArt->SetEnabled(static_cast<bool>(_cardArt->Sprite()));
    Tween::Alpha(*_canvasGroup, 1, {.Seconds = 0.5f});
}

// It comes only when the picture takes a moment.
void GameHistoryLogItem::SetLoadingSpinnerActive(bool isActive) {
    Tween::StopAll(*_loadingSpinner);
    _loadingSpinner->Object().SetActive(false);
    if (!isActive)
        return;
    Tween::Colour(
        *_loadingSpinner, Colour::White,
        {.From = Colour::White.WithAlpha(0), .Seconds = 0.2f, .Delay = 0.1f, .Curve = Curve::EaseIn, .OnBegin = [this] {
             _loadingSpinner->Object().SetActive(true);
         }});
}

void GameHistoryLogItem::SetGamepadSelected(bool isSelected) {
    bool isOwn = _logData->SourcePlayer == PlayerControllerType::Player;
    _border->SetColour(isSelected ? GamepadSelectionBorderColor_ : isOwn ? _playerBorderColor : _opponentBorderColor);
}

void GameHistoryLogItem::OnPointerDown(PointerEvent&) {
    if (SettingsManager::Instance()->UseTouchInput())
        Show();
}

void GameHistoryLogItem::OnPointerUp(PointerEvent&) {
    if (SettingsManager::Instance()->UseTouchInput())
        Hide();
}

void GameHistoryLogItem::Show() {
    if (SettingsManager::Instance()->CanShowTooltips() && !std::exchange(_isShowing, true))
        OnUserShowDetail(*this);
}

void GameHistoryLogItem::Hide() {
    if (std::exchange(_isShowing, false))
        OnUserHideDetail(*this);
}

void GameHistoryLogItem::EachFrame() {
    if (_isShowing && !SettingsManager::Instance()->CanShowTooltips())
        Hide();
}
