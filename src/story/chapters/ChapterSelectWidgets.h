#pragma once

#include <string>
#include <vector>

#include "config/modes/Campaign.h"
#include "engine/Component.h"
#include "ui/windows/EscapableWindow.h"

class LocalizeScrivenTelvo;
class UIPopupWindow;

// What a chapter teaches.
class ChapterSelectSkillsWidget : public Component {
    DESCRIBED(ChapterSelectSkillsWidget, Component)

public:
    void UpdateUi(const Chapter& chapter);
    // Only when it has something to tell.
    void TryShow();

private:
    // Lines, each with its label below it.
    std::vector<Ref<SceneObject>> _skillsTexts;

    size_t _visibleSkillCount = 0;
};

// The kinds of rewards that a chapter brings.
class ChapterSelectRewardsWidget : public Component {
    DESCRIBED(ChapterSelectRewardsWidget, Component)

public:
    void UpdatUi(const Chapter& chapter, const Ref<Selectable>& chapterSelectPlayBtn);
    // Only when it has something to tell.
    void TryShow();
    // None without rewards.
    Ref<Selectable> GetFirstSelectable() const { return _shownIcons.empty() ? nullptr : _shownIcons.front(); }
    void UpdateNavigationDown(const Ref<Selectable>& downSelectable);

private:
    Ref<Selectable> _cardsIcon;
    Ref<Selectable> _goldIcon;
    Ref<Selectable> _gemsIcon;
    Ref<Selectable> _decksIcon;
    Ref<Selectable> _packsIcon;
    Ref<Selectable> _ticketIcon;

    std::vector<Ref<Selectable>> _shownIcons;
};

// Introduces somebody who has joined the player.
class ChapterSelectNewAllyWin : public EscapableWindow {
    DESCRIBED(ChapterSelectNewAllyWin, EscapableWindow)

public:
    void Show(const std::string& imagePath, const std::string& textLocKey);
    void Hide();
    const Ref<Button>& GetCloseBtn() const { return _bkdButton; }
    bool HandleEscape() override;

private:
    void Created() override;

    Ref<Button> _bkdButton;
    Ref<Image> _allyImage;
    Ref<LocalizeScrivenTelvo> _text;
};

// Tells a new player what waits behind the chapter that unlocks the menu.
class ChapterSelectRewardsWin : public Component {
    DESCRIBED(ChapterSelectRewardsWin, Component)

public:
    NESTED_ENUM(RewardItemType, int32_t, Card, Gold, Gem, Deck, Pack, Ticket);
    struct RewardItemData {
        RewardItemType ItemType;
        int32_t Amount;
    };

    void SetData(const std::vector<RewardItemData>& rewardItemDatas, const std::vector<std::string>& unlockLocKeys);
    void Show(UIPopupWindow& popupWindow);

private:
    Ref<SceneObject> _rewardItemContainer;
    // The first child is copied for each further line.
    Ref<SceneObject> _unlockItemContainer;
};

class ChapterSelectRewardItem : public Component {
    DESCRIBED(ChapterSelectRewardItem, Component)

public:
    ChapterSelectRewardsWin::RewardItemType ItemType() const { return _itemType; }
    void SetAmount(int32_t rewardAmount);

private:
    ChapterSelectRewardsWin::RewardItemType _itemType = ChapterSelectRewardsWin::RewardItemType::Card;
    Ref<LocalizeScrivenTelvo> _rewardText;
};
