/*
 * Fills one entry on the strip from its log data and tells listeners when its detail is wanted or
 * no longer wanted. SetData sets the frame colour and small icon, then PreparePicture names the
 * picture to load, if there is one, and SetImage awaits it while the entry is invisible. The
 * pointer handlers and the frame check go through Show and Hide, which share one flag so that the
 * two events alternate.
 */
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

void GameHistoryLogItem::Created() {
    if (_icons.empty())
        Log::Error("Small play history log type icons length is 0. Play history will not show small type icons.");
}

void GameHistoryLogItem::SetData(Ptr<GameHistoryLogData> logData) {
    if (!logData)
        return Log::Error("logData is null");
    // SetGamepadSelected reads the side from the entry, so the entry has to be stored first.
    _logData = std::move(logData);
    SetGamepadSelected(false);
    bool isAvatar = _logData->SourceCard && _logData->SourceCard->HasCardSubtype(CardSubtype::Avatar);
    const auto icon = static_cast<size_t>(_logData->SmallIconType);
    // Type 0 has no icon, so the list is shifted by one: type 1 takes _icons[0], and with four
    // icons a type of 5 hides the icon instead of reading past the end.
    const bool hasIcon = icon > 0 && icon <= _icons.size() && !isAvatar;
    _typeIcon->Object().SetActive(hasIcon);
    if (hasIcon)
        _typeIcon->SetSprite(_icons[icon - 1]);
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
    if (!_logData->SourceCard) {
        Log::Error("logData is missing a SourceCard");
        return {};
    }
    const Card& card = *_logData->SourceCard->BaseCard;
    UiPictures::Crop(*_cardArt, {card.HistoryLogItemImageOffsetX, card.HistoryLogItemImageOffsetY},
                     card.HistoryLogItemImageScale);
    return card.HasSubtype(CardSubtype::Avatar) ? "" : card.Image;
}

// The path is taken by value so that the routine owns the string while the load is awaited.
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
    // Stopping a tween that is still in its delay keeps its OnBegin from turning the spinner on
    // after the picture has arrived.
    Tween::StopAll(*_loadingSpinner);
    _loadingSpinner->Object().SetActive(false);
    if (!isActive) {
        Tween::Colour(*_cardArt, Colour::White, {.Seconds = 0.2f, .Delay = 0.1f, .Curve = Curve::EaseOut});
        return;
    }
    // The picture grows out of the dark.
    _cardArt->SetColour(Colour::Black);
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
    // The setting is tested before the exchange, so a refused call leaves the flag down and a
    // later one can still show the detail.
    if (SettingsManager::Instance()->CanShowTooltips() && !std::exchange(_isShowing, true))
        OnUserShowDetail(*this);
}

// Doesn't ask the setting, so a detail that is open can still be closed once tooltips are no
// longer allowed.
void GameHistoryLogItem::Hide() {
    if (std::exchange(_isShowing, false))
        OnUserHideDetail(*this);
}

void GameHistoryLogItem::EachFrame() {
    if (_isShowing && !SettingsManager::Instance()->CanShowTooltips())
        Hide();
}
