#pragma once

#include <vector>

#include "services/core/ProfileRecords.h"
#include "ui/windows/EscapableWindow.h"

class DeckCard;
class LocalizeScrivenTelvo;

// What the present season will bring, or when that will be told.
class SeasonRewardWin : public EscapableWindow {
    DESCRIBED(SeasonRewardWin, EscapableWindow)

public:
    static constexpr const char* WindowName = "SeasonRewardWin";

    void ShowWindow(const ProfileRating& rating);

    bool HandleEscape() override;

private:
    void Created() override;
    static void Close();
    void LightWay(float part, int32_t stars);
    void ShowReward(const SeasonRollOverStruct& season, bool isArena);

    Ref<DeckCard> _deckCard;
    // Lies behind the first card when the season brings several, and alone while the card is still to be earned.
    Ref<DeckCard> _copy;
    Ref<SceneObject> _countTag;
    Ref<SceneObject> _ticketReward;
    Ref<SceneObject> _notRevealedGroup;
    Ref<Rectangle> _panelCardContainer;
    Ref<Button> _closeBtn;
    Ref<LocalizeScrivenTelvo> _timeRemainingLbl;
    // The way up to the player's rank; its fill amount is set.
    Ref<Image> _progressSlider;
    // The largest star of the way, where the player stands.
    Ref<Rectangle> _ownStar;
    Ref<LocalizeScrivenTelvo> _progressSliderRank;
    Ref<LocalizeScrivenTelvo> _help;
    std::vector<Ref<Graphic>> _coloredObjects;
    std::vector<Ref<Graphic>> _coloredTexts;
    Colour _pvpObjectColor;
    Colour _pvpTextColor;
    Colour _vsArenaObjectColor;
    Colour _vsArenaTextColor;
};
