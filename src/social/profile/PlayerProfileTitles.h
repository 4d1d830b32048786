#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "social/profile/Titles.h"

// The tile of one title.
class PlayerProfileTitleItem : public Component {
    DESCRIBED(PlayerProfileTitleItem, Component)

public:
    Ref<Toggle> TitleToggle;

    void SetData(const Titles::Listed& title);

private:
    Ref<Label> TitleText;
    Ref<Label> TitleDescription;
    Ref<Image> BackgroundImage;
    // By the title's key. One without a picture shows the gem of its rarity.
    std::vector<std::string> _pictureKeys;
    std::vector<Asset<Sprite>> _pictures;
    Ref<Image> _picture;
    Ref<SceneObject> CheckBoxBgIcon;
    Ref<SceneObject> LockIcon;
    Ref<SceneObject> ProgressContainer;
    Ref<Image> ProgressBar;
    Ref<Label> ProgressText;
};

// The filters, the search and the order of the titles. Nothing of them is stored.
class PlayerProfileTitleDisplaySettings : public Component {
    DESCRIBED(PlayerProfileTitleDisplaySettings, Component)

public:
    Event<> OnFilterChanged;

    std::vector<Titles::Listed> GetFilteredTitleDatas(const GenericInventoryCategory& category) const;
    void SortTitleDatas(std::vector<Titles::Listed>& titles) const;
    // Back to all titles in the first order, without raising the event.
    void ClearFilters();

private:
    void Created() override;
    std::array<Ref<Toggle>, 6> Toggles() const;

    Ref<Toggle> _commonToggle;
    Ref<Toggle> _rareToggle;
    Ref<Toggle> _epicToggle;
    Ref<Toggle> _legendaryToggle;
    Ref<Toggle> _ownedToggle;
    Ref<Toggle> _unownedToggle;
    Ref<TextField> _searchInput;
    Ref<Button> _searchCancelBtn;
    Ref<Dropdown> _sortDropdown;
};

// The grid of titles, owned and locked. Whoever owns it sends the player's pick.
class PlayerProfileTitles : public Component {
    DESCRIBED(PlayerProfileTitles, Component)

public:
    // Tells the title's key.
    Event<const std::string&> OnTitleItemSelected;

    void UpdateUi();

private:
    void Created() override;
    void Enabled() override { UpdateUi(); }
    void Disabled() override { _isFreshShow = true; }

    void BeginFreshShow();
    Routine ShowTitles(std::vector<Titles::Listed> titles, std::string chosenKey);
    PlayerProfileTitleItem& TileOf(const std::string& key);
    void MarkChosen(const std::string& key);

    Asset<ObjectTemplate> TitleItemPrefab;
    Ref<SceneObject> _titleItemsContainer;
    Ref<ScrollView> _titleItemsScrollRect;
    Ref<SceneObject> _loadingUi;
    Ref<SceneObject> _noTitlesNotification;
    // Without them all titles are listed.
    Ref<PlayerProfileTitleDisplaySettings> _displaySettings;

    std::map<std::string, Ref<PlayerProfileTitleItem>> _titleItems;
    // The next update puts the tiles in order, and scrolls to the top.
    bool _isFreshShow = true;
    RoutineHandle _updateUiCoroutine;
};
