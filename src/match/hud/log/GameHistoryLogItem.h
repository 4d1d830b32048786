#pragma once

#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/ui/UiEvents.h"
#include "match/hud/log/GameHistoryLogData.h"

// One entry on the strip: the picture of what acted, framed in the colour of its side.
class GameHistoryLogItem : public Component,
                           public PointerEnterHandler,
                           public PointerExitHandler,
                           public PointerDownHandler,
                           public PointerUpHandler {
    DESCRIBED(GameHistoryLogItem, Component)

public:
    Event<GameHistoryLogItem&> OnUserShowDetail;
    Event<GameHistoryLogItem&> OnUserHideDetail;

    void SetData(Ptr<GameHistoryLogData> logData);
    const Ptr<GameHistoryLogData>& LogData() const { return _logData; }
    bool IsLoading() const { return _loading.IsRunning(); }
    void SetGamepadSelected(bool isSelected);

    void OnPointerEnter(PointerEvent&) override { Show(); }
    void OnPointerExit(PointerEvent&) override { Hide(); }
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

private:
    void Created() override;
    void EachFrame() override;
    // The path of the picture that is still to be loaded, if any.
    std::string PreparePicture();
    Routine SetImage(std::string path);
    void SetLoadingSpinnerActive(bool isActive);
    void Show();
    void Hide();

    Ref<CanvasGroup> _canvasGroup;
    Ref<Image> _cardArt;
    Ref<Image> _typeIcon;
    Ref<Image> _border;
    Ref<Image> _loadingSpinner;
    Asset<Sprite> _ringSprite;
    // By SmallIconType, from `Activate` on.
    std::vector<Asset<Sprite>> _icons;
    Colour _playerBorderColor;
    Colour _opponentBorderColor;
    Colour GamepadSelectionBorderColor_{1, 1, 0.25f, 1};

    Ptr<GameHistoryLogData> _logData;
    RoutineHandle _loading;
    bool _isShowing = false;
};
