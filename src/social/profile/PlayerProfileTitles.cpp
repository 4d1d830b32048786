/*
 * Shows the titles as a grid of tiles that can be filtered, searched and sorted.
 * PlayerProfileTitles takes the title category from the inventory, lets the optional display
 * settings narrow and order it, and hands the list to a routine that fills the tiles. Tiles are
 * made once for each key and reused from _titleItems. _isFreshShow decides whether a fill hides,
 * reorders and scrolls the grid, or just refreshes the tiles where they are. A pick is marked at
 * once and raised as an event for the owner to act on.
 */
#include "social/profile/PlayerProfileTitles.h"

#include <algorithm>

#include "assets/UIResourceManager.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "engine/ui/ToggleGroup.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/progress/Quests.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(PlayerProfileTitleItem, TitleToggle, TitleText, TitleDescription, BackgroundImage, _pictureKeys, _pictures,
         _picture, CheckBoxBgIcon, LockIcon, ProgressContainer, ProgressBar, ProgressText);
DESCRIBE(PlayerProfileTitleDisplaySettings, _commonToggle, _rareToggle, _epicToggle, _legendaryToggle, _ownedToggle,
         _unownedToggle, _searchInput, _searchCancelBtn, _sortDropdown);
DESCRIBE(PlayerProfileTitles, TitleItemPrefab, _titleItemsContainer, _titleItemsScrollRect, _loadingUi,
         _noTitlesNotification, _displaySettings);

// "Choose" is the trigger that TileOf sets on a tile's animator, so both must use the same name.
static const AnimatorNeeds needs("social/Sign", {}, {"Choose"});

// The index is a Titles::Order.
static constexpr const char* SortKeys_[] = {"titles.sort.label.default", "titles.sort.label.nameAscending",
                                            "titles.sort.label.nameDescending", "titles.sort.label.progressAscending",
                                            "titles.sort.label.progressDescending"};

void PlayerProfileTitleItem::SetData(const Titles::Listed& title) {
    TitleText->SetText(title.Name);
    TitleDescription->SetText(title.OverrideDescription.empty() ? title.Description : title.OverrideDescription);
    BackgroundImage->SetSprite(UIResourceManager::Instance()->GetTitleBannerSprite(title.Data->Rarity));
    // _pictureKeys and _pictures run parallel: a key found at index 2 takes picture 2. at() throws
    // if there are fewer pictures than keys.
    const auto key = std::ranges::find(_pictureKeys, title.Data->ResourceId.UniqueName);
    _picture->SetSprite(key != _pictureKeys.end() ? _pictures.at(static_cast<size_t>(key - _pictureKeys.begin()))
                                                  : UIResourceManager::Instance()->GetRarityIcon(title.Data->Rarity));
    _picture->SetColour(title.IsLocked ? Colour{0.5f, 0.47f, 0.47f, 1} : Colour::White);
    TitleToggle->SetInteractable(!title.IsLocked);
    CheckBoxBgIcon->SetActive(!title.IsLocked);
    LockIcon->SetActive(title.IsLocked);

    // A title may stay locked although its quest is done, and then shows a full bar.
    const bool hasProgress = title.IsLocked && title.NumRequired >= 2 && title.NumAchieved <= title.NumRequired &&
                             Services().Quests->GetResponseStatus() == Quests::ResponseStatus::Succeeded;
    ProgressContainer->SetActive(hasProgress);
    if (!hasProgress)
        return;
    // With 3 of 10 achieved the bar is filled to 0.3 and the text reads "3/10". The check above
    // requires at least 2, so this never divides by zero.
    ProgressBar->SetFillAmount(static_cast<float>(title.NumAchieved) / static_cast<float>(title.NumRequired));
    ProgressText->SetText(Format("{0}/{1}", title.NumAchieved, title.NumRequired));
}

// Lists all six filters, so that clearing and connecting them cover the same set. A new filter
// toggle belongs here too.
std::array<Ref<Toggle>, 6> PlayerProfileTitleDisplaySettings::Toggles() const {
    return {_commonToggle, _rareToggle, _epicToggle, _legendaryToggle, _ownedToggle, _unownedToggle};
}

// The search's own handler doesn't run on a silent change, so its cancel button has to be hidden
// by hand.
void PlayerProfileTitleDisplaySettings::ClearFilters() {
    for (const Ref<Toggle>& toggle : Toggles())
        toggle->SetOnSilently(false);
    _searchInput->SetTextSilently("");
    _searchCancelBtn->Object().SetActive(false);
    _sortDropdown->SetValueSilently(0);
}

void PlayerProfileTitleDisplaySettings::Created() {
    for (const Ref<Toggle>& toggle : Toggles()) {
        toggle->OnValueChanged.Add(this, [this, toggle](bool isOn) {
            // Of two that change together, only the one that is on now tells.
            if (isOn || !toggle->Group() || !toggle->Group()->IsAnyOn())
                OnFilterChanged();
        });
    }
    _searchInput->OnValueChanged.Add(this, [this](const std::string& text) {
        _searchCancelBtn->Object().SetActive(!text.empty());
        OnFilterChanged();
    });
    // Not silent on purpose: the handler above then hides this button and raises OnFilterChanged.
    _searchCancelBtn->OnClick.Add(this, [this] { _searchInput->SetText(""); });

    std::vector<std::string> orders;
    // The options keep the order of SortKeys_, because SortTitleDatas casts the dropdown's index
    // straight to Titles::Order.
    std::ranges::transform(SortKeys_, std::back_inserter(orders), &LocalizationManager::GetText);
    _sortDropdown->AddOptions(orders);
    _sortDropdown->RefreshShownValue();
    _sortDropdown->OnValueChanged.Add(this, [this](int) { OnFilterChanged(); });
}

std::vector<Titles::Listed> PlayerProfileTitleDisplaySettings::GetFilteredTitleDatas(
    const GenericInventoryCategory& category) const {
    Titles::Filter filter{
        .OnlyOwned = _ownedToggle->IsOn(), .OnlyLocked = _unownedToggle->IsOn(), .Search = _searchInput->Text()};
    // The toggle's place in this list is cast to CardRarity, so common is 0 and legendary is 3.
    // The list must follow the order of that enum.
    for (int rarity = 0; const auto& toggle : {_commonToggle, _rareToggle, _epicToggle, _legendaryToggle}) {
        if (toggle->IsOn())
            filter.Rarities.insert(static_cast<CardRarity>(rarity));
        rarity++;
    }
    std::vector<Titles::Listed> titles = Titles::ListAll(
        category, "PlayerProfileTitleDisplaySettings.PopulateTitleKeyList() failed to find TitleData given key:{0}");
    std::erase_if(titles, [&](const Titles::Listed& title) { return !Titles::Passes(title, filter); });
    return titles;
}

void PlayerProfileTitleDisplaySettings::SortTitleDatas(std::vector<Titles::Listed>& titles) const {
    Titles::Sort(titles, static_cast<Titles::Order>(_sortDropdown->Value()));
}

void PlayerProfileTitles::Created() {
    if (!_displaySettings)
        return;
    // A changed filter needs a fresh show. ShowTitles only switches tiles on, so without the
    // hiding in BeginFreshShow the tiles that no longer pass would stay visible.
    _displaySettings->OnFilterChanged.Add(this, [this] {
        _isFreshShow = true;
        UpdateUi();
    });
}

// Does nothing while the panel is inactive, as Enabled calls it again. An earlier fill is stopped
// first, or two routines could place the same tiles at once. On a fresh show the loading sign
// appears before the inventory is checked, so it stays up while the inventory isn't ready.
void PlayerProfileTitles::UpdateUi() {
    const Ref<GenericInventory>& inventory = ServicesManager::Instance()->GenericInventory;
    if (!Object().IsActive())
        return;
    _updateUiCoroutine.Stop();
    if (_isFreshShow)
        BeginFreshShow();
    // After a lost session the panel may become active for a moment without an inventory.
    if (!inventory->IsReady())
        return;
    const auto& categories = inventory->Categories();
    auto category = std::ranges::find(categories, Titles::TitleCategoryName_, &GenericInventoryCategory::category);
    if (category == categories.end())
        return Log::Error(
            Format("PlayerProfileTitles.UpdateUi() failed to find titles category data using category name:{0}",
                   Titles::TitleCategoryName_));
    std::vector<Titles::Listed> titles;
    if (_displaySettings) {
        titles = _displaySettings->GetFilteredTitleDatas(*category);
        _displaySettings->SortTitleDatas(titles);
    } else {
        titles = Titles::ListAll(*category,
                                 "PlayerProfileTitles.UpdateUi() failed to find TitleData from titleItemKey:\"{0}\", "
                                 "skipping display");
    }
    // The routine takes its list and key by value, since it goes on over several frames after this
    // method has returned.
    _updateUiCoroutine = StartRoutine(ShowTitles(std::move(titles), category->selected));
}

// Hides the tiles but keeps them in _titleItems, where TileOf finds them again.
void PlayerProfileTitles::BeginFreshShow() {
    _titleItemsContainer->SetActive(false);
    _loadingUi->SetActive(true);
    for (auto& [key, tile] : _titleItems)
        tile->Object().SetActive(false);
}

// Fills the tiles, spread over frames on a fresh show and in one go otherwise. _isFreshShow is
// cleared only at the end, so a fill that is stopped halfway is started again as a fresh one.
Routine PlayerProfileTitles::ShowTitles(std::vector<Titles::Listed> titles, std::string chosenKey) {
    constexpr int TilesAFrame = 5;
    _noTitlesNotification->SetActive(titles.empty());
    for (int place = 0; const Titles::Listed& title : titles) {
        const std::string& key = title.Data->ResourceId.UniqueName;
        PlayerProfileTitleItem& tile = TileOf(key);
        tile.Object().SetActive(true);
        tile.SetData(title);
        if (!_isFreshShow)
            continue;
        // The chosen title goes to the front and pushes the others back: A, B, C with C chosen
        // ends as C, A, B.
        tile.Object().SetSiblingIndex(key == chosenKey ? 0 : place);
        // Pauses after the tiles at places 0, 5, 10 and so on. With 12 titles that is after the
        // 1st, 6th and 11th.
        if (place++ % TilesAFrame == 0)
            co_await NextFrame();
    }
    if (std::exchange(_isFreshShow, false)) {
        _titleItemsContainer->SetActive(true);
        _loadingUi->SetActive(false);
        _titleItemsScrollRect->SetVerticalPosition(1);
    }
    MarkChosen(chosenKey);
}

PlayerProfileTitleItem& PlayerProfileTitles::TileOf(const std::string& key) {
    // A new key gets an empty entry here, which is filled below through the same reference.
    Ref<PlayerProfileTitleItem>& tile = _titleItems[key];
    if (tile)
        return *tile;
    tile = SceneObject::Copy(TitleItemPrefab, _titleItemsContainer.Get())->GetComponent<PlayerProfileTitleItem>();
    // Pressing the chosen title again doesn't switch it off.
    tile->TitleToggle->OnValueChanged.Add(this, [this, key, sign = tile->GetComponent<Animator>()](bool isOn) {
        // Runs for on and off alike. When the chosen tile is pressed, its toggle goes off and this
        // silently puts it back on, and the return below keeps the event from being raised.
        MarkChosen(key);
        if (!isOn)
            return;
        sign->SetTrigger("Choose");
        AudioPlaybackManager::PlayFxSfxAudio("gift_stamp", 0);
        OnTitleItemSelected(key);
    });
    return *tile;
}

// Leaves exactly the tile of this key on, or none if the key has no tile. Being silent, it doesn't
// call the toggles' handlers, which call this method themselves.
void PlayerProfileTitles::MarkChosen(const std::string& key) {
    for (auto& [itemKey, tile] : _titleItems)
        tile->TitleToggle->SetOnSilently(itemKey == key);
}
