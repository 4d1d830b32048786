/*
 * Runs a chapter's map in 3D: its picture, the ways and a coin per event. SetData prepares a
 * chapter and starts loading its picture; SetMapVisibility then fades the map in, and
 * SetEventCoinsVisibility lets the unlocked coins fly onto it. Coins and events share their index,
 * which presses and lookups by event id rely on. _movingCoins counts the coins under way, both to
 * find the last arrival and to block presses while things move. The coins also travel between the
 * map and the dialogue's coin holder, and UpdateCoinNavigation links those lying on the map for
 * gamepads.
 */
#include "story/map/StoryMap3dUI.h"

#include <algorithm>

#include "assets/LoadingUtilities.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/draw/Material.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Texture.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Selectable.h"
#include "story/map/StoryMapEventCoin.h"
#include "story/map/StoryMapWays.h"
#include "ui/controls/UiSelectableUtils.h"

namespace {

constexpr const char* MapTextureName_ = "_Tex_Map";
constexpr const char* MapAnimTrigger_ = "Start_Map";
constexpr const char* MapAnimStopTrigger = "Stop_Map";
constexpr const char* MapAnimStateIdleVisible_ = "Idle Visible";
constexpr const char* MapAnimStateHidden = "Story_Mode_Map";
constexpr const char* MapSound = "ui_Map_Enter";

const AnimatorNeeds needs("story/Map", {MapAnimStateIdleVisible_, MapAnimStateHidden},
                          {MapAnimTrigger_, MapAnimStopTrigger});

// The small letter tells a missing campaign from a missing act or chapter.
void LogMissingContent(const StoryPlace& place) {
    Log::Error(place.FindCampaign() ? "Invalid Data" : "Invalid data");
}

}  // namespace

DESCRIBE(StoryMap3dUI, _mapPlane, _mapAnimator, _ways, _chapterCoin, _eventCoinContainer, _eventCoins);

void StoryMap3dUI::Created() {
    _mapPlaneBounds = _mapPlane->WorldBounds();
    _chapterCoin->InitializeChapterCoin();
    for (size_t i = 0; i < _eventCoins.size(); i++)
        ListenTo(i);
}

// Called once per coin, for those present at the start and for copies made later. The captured
// index stays valid because coins are added at the end and not removed. The captured reference is
// to the coin itself, not to the vector's element, so growth of the vector doesn't disturb it.
void StoryMap3dUI::ListenTo(size_t coinIndex) {
    StoryMapEventCoin& coin = *_eventCoins[coinIndex];
    coin.OnCoinPressed.Add(this, [this, coinIndex] { HandleCoinPressed(coinIndex); });
    // Hovering with a pointer is ignored while something moves. Selection by gamepad, below, shows
    // the hover state regardless.
    coin.OnCoinPointerEnter.Add(this, [this, &coin] {
        if (!IsAnimating())
            coin.ShowCoinHover();
    });
    coin.OnCoinGamepadSelected.Add(&coin, &StoryMapEventCoin::ShowCoinHover);
    coin.OnCoinLandedOnMap.Add(this, [this] { OnEventCoinLandOnMap(); });
    // A coin copied after UpdateModalCoinHolderTransform was called gets the remembered holder
    // here.
    if (_coinHolder)
        coin.SetModalCoinHolderTransform(*_coinHolder);
}

// --- The chapter ---

bool StoryMap3dUI::HasRecords() const {
    // Goes from the content through campaign and act down to the chapter, so the log names the
    // first level that is missing.
    if (!_place.FindChapter())
        Log::Error("Invalid Data");
    else if (!_place.UserCampaign())
        Log::Error(Format("Couldn't find user campaign data for campaignId:{0}", _place.CampaignId));
    else if (!_place.UserAct())
        Log::Error(
            Format("Couldn't find user Act data for campaignId:{0}, actId:{1}", _place.CampaignId, _place.ActId));
    else if (!_place.UserChapter())
        Log::Error(Format("Couldn't find user Chapter data for campaignId:{0}, actId:{1}, chapterId:{2}",
                          _place.CampaignId, _place.ActId, _place.ChapterId));
    else
        return true;
    return false;
}

void StoryMap3dUI::SetData(const StoryPlace& place) {
    Object().SetActive(true);
    _place = place;
    // Forgets coins still counted for the former chapter, which would otherwise keep IsAnimating
    // true.
    _movingCoins = 0;
    // By now the new place is stored and the object is on, but coins, ways and picture stay as
    // they were.
    if (!HasRecords())
        return;
    const Chapter& chapter = *place.FindChapter();
    // Grows the pool by copying the first coin, so at least one must exist in the scene. With 3
    // coins and 5 events, two copies are made. Surplus coins are kept and switched off in
    // SetEventCoinsVisibility.
    while (_eventCoins.size() < chapter.ChapterEvents.size()) {
        _eventCoins.push_back(SceneObject::Copy(_eventCoins.front()->Object(), _eventCoinContainer.Get())
                                  ->GetComponent<StoryMapEventCoin>());
        ListenTo(_eventCoins.size() - 1);
    }
    const std::vector<Vector2> positions = PositionsOfEvents();
    for (size_t i = 0; i < chapter.ChapterEvents.size(); i++) {
        const ChapterEvent& event = *chapter.ChapterEvents[i];
        _eventCoins[i]->Initialize(event, place.IsComplete(event), {positions[i].x, 0, positions[i].y},
                                   place.FindCampaign()->IsPuzzle);
    }
    // Those of the last chapter would lie on the new map until the coins come.
    _ways->Show(place, positions);
    // Names the picture for LoadMapImage, which reads it when it starts and clears it when done.
    _pendingMapImageName = chapter.MapImage;
    TryLoadMapImage();
}

std::vector<Vector2> StoryMap3dUI::PositionsOfEvents() const {
    // Event positions are relative to the map: 0 is the centre, -1 and 1 are the edges. With a
    // centre of 10 and an extent of 4 along x, a position of -0.5 gives 10 - 0.5 * 4 = 8. The
    // event's y runs along the world's z, as the map lies flat.
    const auto& [centre, extents] = _mapPlaneBounds;
    std::vector<Vector2> positions;
    for (const Ptr<ChapterEvent>& event : _place.FindChapter()->ChapterEvents)
        positions.push_back({centre.x + event->Position.x * extents.x, centre.z + event->Position.y * extents.z});
    return positions;
}

void StoryMap3dUI::TryLoadMapImage() {
    if (_pendingMapImageName.empty())
        return;
    // A former load must not finish after this one and put the old picture back.
    _mapImageLoad.Stop();
    _mapImageLoad = StartRoutine(LoadMapImage());
}

Routine StoryMap3dUI::LoadMapImage() {
    if (AssetCatalog::LoadOperation load = LoadingUtilities::LoadCardImageAsync<Texture>(_pendingMapImageName)) {
        co_await load;
        if (Asset<Texture> texture = load->GetAsset<Texture>())
            _mapPlane->OwnMaterial()->SetTexture(PropertyName(MapTextureName_), texture);
    }
    // Cleared after a failure as well, so a picture that can't be loaded is not tried again until
    // the next SetData. The map then keeps its former texture.
    _pendingMapImageName.clear();
}

// --- Coming and going ---

void StoryMap3dUI::SetMapVisibility(bool isVisible) {
    // Stops the fade before the animator goes off or a new one starts, so that two fades never
    // wait on the same animator.
    _fadeIn.Stop();
    _mapAnimator->Object().SetActive(isVisible);
    if (!isVisible)
        return;
    Object().SetActive(true);
    _fadeIn = StartRoutine(FadeInMap());
}

Routine StoryMap3dUI::FadeInMap() {
    // A map already standing visible skips trigger and sound, but still reports that it is shown.
    if (!_mapAnimator->IsIn(MapAnimStateIdleVisible_)) {
        // Without its new picture, the map would still show the last chapter.
        co_await WaitUntil([this] { return !_mapImageLoad.IsRunning(); });
        _mapAnimator->SetTrigger(MapAnimTrigger_);
        AudioPlaybackManager::PlayFxSfxAudio(MapSound, 0);
        co_await _mapAnimator->WaitUntilIn(MapAnimStateIdleVisible_);
    }
    // Measures the plane again now that it is at rest; PositionsOfEvents works from these bounds
    // when the coins come.
    _mapPlaneBounds = _mapPlane->WorldBounds();
    OnMapShowComplete();
}

void StoryMap3dUI::SetEventCoinsVisibility(bool isVisible, bool playAudio) {
    _eventCoinContainer->SetActive(isVisible);
    if (!isVisible)
        return;
    Object().SetActive(true);
    if (!_place.FindChapter())
        return LogMissingContent(_place);
    // An act the player hasn't reached gets its own message. Other gaps in the records are left to
    // HasRecords.
    if (_place.UserCampaign() && !_place.UserAct())
        return Log::Error(Format("Act not unlocked:{0}", _place.ActId));
    if (!HasRecords())
        return;
    const auto& events = _place.FindChapter()->ChapterEvents;
    // Repeats what SetData did, because the fade-in may have measured new bounds since.
    _ways->Show(_place, PositionsOfEvents());
    std::vector<Ref<StoryMapEventCoin>> coming;
    for (size_t i = 0; i < _eventCoins.size(); i++) {
        const Ref<StoryMapEventCoin>& coin = _eventCoins[i];
        // The index is tested first, since the pool can hold more coins than the chapter has
        // events.
        const bool isUnlocked = i < events.size() && _place.UserEvent(*events[i]);
        coin->Object().SetActive(isUnlocked);
        // Coins already on the map or in the dialogue stay where they are. Calling this again
        // after progress therefore flies in just the newly unlocked ones.
        if (isUnlocked && !coin->IsVisibleOnMap() && !coin->IsVisibleInUI())
            coming.push_back(coin);
    }
    if (playAudio)
        AudioPlaybackManager::PlayFxSfxAudio("arena_node_flyin", 0);
    // Counts all coins first, because a hidden one calls back at once and would seem to be the last.
    _movingCoins = static_cast<int>(coming.size());
    // If no coin is coming, this loop does nothing and OnEventCoinShowComplete is not raised.
    for (const Ref<StoryMapEventCoin>& coin : coming)
        coin->StartMapIntroAnimation([this, coin] { HandleCoinShown(*coin); });
}

void StoryMap3dUI::HandleCoinShown(const StoryMapEventCoin& coin) {
    // Decided before the handlers run, as they may change the count. With two coins coming, the
    // first callback leaves 1 and the second leaves 0, which completes the show.
    const bool isLast = --_movingCoins == 0;
    // A coin that called back without being shown has not landed, yet it still counts towards
    // completion.
    if (coin.IsVisibleOnMap())
        OnEventCoinLandOnMap();
    if (isLast)
        OnEventCoinShowComplete();
}

// Sends the coins away first and the map after them, and ends when the map is hidden. The object
// itself stays active.
Routine StoryMap3dUI::PlayMapFadeOutAnimation() {
    _fadeIn.Stop();
    // Drops the count of an interrupted fly-in, so that it doesn't add to the coins leaving now.
    _movingCoins = 0;
    for (const Ref<StoryMapEventCoin>& coin : _eventCoins) {
        if (!coin->Object().IsActive())
            continue;
        // Counted before the start, since the outro may call back at once. The wait begins after
        // the loop, so a count of 0 in between ends nothing early.
        _movingCoins++;
        coin->StartMapOutroAnimation([this, coin] {
            _movingCoins--;
            coin->Object().SetActive(false);
        });
    }
    co_await WaitUntil([this] { return _movingCoins <= 0; });
    // A start trigger not yet consumed would bring the map up again after it has been hidden.
    _mapAnimator->ResetTrigger(MapAnimTrigger_);
    // An inactive or hidden map has no way to leave the visible state, and waiting for it could go
    // on forever.
    if (!_mapAnimator->Object().IsActive() || _mapAnimator->IsIn(MapAnimStateHidden))
        co_return;
    _mapAnimator->SetTrigger(MapAnimStopTrigger);
    AudioPlaybackManager::PlayFxSfxAudio(MapSound, 0);
    co_await _mapAnimator->WaitUntilIn(MapAnimStateHidden);
}

bool StoryMap3dUI::IsAnimating() const {
    if (!Object().IsActive())
        return false;
    // Whatever state lies between the two resting ones counts as movement. An inactive map object
    // doesn't, or a screen with its map off would stay blocked.
    const bool isMapMoving = _mapAnimator->Object().IsActive() && !_mapAnimator->IsIn(MapAnimStateIdleVisible_) &&
                             !_mapAnimator->IsIn(MapAnimStateHidden);
    return _movingCoins > 0 || isMapMoving ||
           std::ranges::any_of(_eventCoins, [](const auto& coin) { return coin->IsMoving(); });
}

Routine StoryMap3dUI::WaitForAnimationToComplete() const {
    co_await WaitUntil([this] { return !IsAnimating(); });
}

void StoryMap3dUI::HandleCoinPressed(size_t coinIndex) {
    // Without a listener the coin doesn't react either, so it can't be left looking pressed with
    // nothing following.
    if (IsAnimating() || !OnEventCoinPressed.HasHandlers())
        return;
    Ptr<Chapter> chapter = _place.FindChapter();
    if (!chapter)
        return Log::Error("Invalid data from ChapterEvent coin press");
    _eventCoins[coinIndex]->ShowCoinPressed();
    OnEventCoinPressed(chapter->ChapterEvents[coinIndex], _eventCoins[coinIndex]->GetSelectable());
}

// --- Between map and dialogue ---

Ref<StoryMapEventCoin> StoryMap3dUI::FindEventCoinFromChapterEventId(int32_t chapterEventId) const {
    Ptr<Chapter> chapter = _place.FindChapter();
    if (!chapter)
        LogMissingContent(_place);
    // The smaller of the two sizes bounds the search: surplus coins have no event, and after a
    // SetData that stopped early there can be more events than coins.
    for (size_t i = 0; chapter && i < std::min(chapter->ChapterEvents.size(), _eventCoins.size()); i++) {
        if (chapter->ChapterEvents[i]->ResourceId.Id == chapterEventId)
            return _eventCoins[i];
    }
    return nullptr;
}

void StoryMap3dUI::StartEventMapToModalAnimation(const ChapterEvent& chapterEvent) {
    if (auto coin = FindEventCoinFromChapterEventId(chapterEvent.ResourceId.Id))
        coin->StartMapToModalAnimation();
}

void StoryMap3dUI::StartEventModalToMapAnimation(const ChapterEvent& chapterEvent) {
    if (auto coin = FindEventCoinFromChapterEventId(chapterEvent.ResourceId.Id)) {
        coin->StartModalToMapAnimation();
        coin->UpdateImage(chapterEvent.CoinImage);
    }
}

void StoryMap3dUI::StartChapterCoinToModalAnimation(const StoryDialogueModal& dialogue) {
    _chapterCoin->Object().SetActive(true);
    _chapterCoin->StartMapToModalAnimation();
    // Takes the picture from the dialogue's first event, so the dialogue must have at least one.
    _chapterCoin->UpdateImage(dialogue.DialogueDataEvents.front()->CoinImage);
}

void StoryMap3dUI::StartChapterCoinToOffScreenAnimation() {
    _chapterCoin->StartModalToMapAnimation();
}

void StoryMap3dUI::UpdateModalCoinHolderTransform(SceneObject& coinHolder) {
    // Remembered for coins that ListenTo sets up later; those that exist already get it below.
    _coinHolder = &coinHolder;
    _chapterCoin->SetModalCoinHolderTransform(coinHolder);
    for (const Ref<StoryMapEventCoin>& coin : _eventCoins)
        coin->SetModalCoinHolderTransform(coinHolder);
}

void StoryMap3dUI::UpdateModalCoin(const StoryDialogueData& dialogueData, SceneObject& coinHolder,
                                   int32_t chapterEventId) {
    // Event id 0 stands for the chapter's own coin. Another id that isn't in the chapter finds no
    // coin, and nothing changes.
    if (auto coin = chapterEventId == 0 ? _chapterCoin : FindEventCoinFromChapterEventId(chapterEventId)) {
        coin->UpdateImage(dialogueData.CoinImage);
        coin->SetModalCoinHolderTransform(coinHolder);
    }
}

void StoryMap3dUI::UpdateCoinCompletedUi(const ChapterEvent& chapterEvent, bool isComplete) {
    if (auto coin = FindEventCoinFromChapterEventId(chapterEvent.ResourceId.Id))
        coin->UpdateCompletedUi(isComplete);
}

// --- For gamepads ---

Ref<Selectable> StoryMap3dUI::GetSelectableEventCoin(int32_t chapterEventId) const {
    Ref<StoryMapEventCoin> coin = FindEventCoinFromChapterEventId(chapterEventId);
    // A coin still hidden or away in the dialogue gives null, so the selection can't land on
    // something that isn't on the map.
    return coin && coin->IsVisibleOnMap() ? coin->GetSelectable() : nullptr;
}

std::vector<Ref<Selectable>> StoryMap3dUI::SelectablesOnMap() const {
    std::vector<Ref<Selectable>> selectables;
    for (const Ref<StoryMapEventCoin>& coin : _eventCoins) {
        if (coin->IsVisibleOnMap())
            selectables.push_back(coin->GetSelectable());
    }
    return selectables;
}

// Returns the first coin on the map with no neighbour below, not a comparison of positions. The
// answer depends on the links, so UpdateCoinNavigation has to run first.
Ref<Selectable> StoryMap3dUI::GetSouthernMostSelectableEventCoin() const {
    for (const Ref<Selectable>& coin : SelectablesOnMap()) {
        if (!coin->Navigation().Down)
            return coin;
    }
    return nullptr;
}

// Links just the coins on the map at this moment. It has to run again when coins land or leave, or
// links may lead to coins that are gone.
void StoryMap3dUI::UpdateCoinNavigation() {
    const std::vector<Ref<Selectable>> coins = SelectablesOnMap();
    for (const Ref<Selectable>& coin : coins)
        UiSelectableUtils::Determine3dSelectableNavigation(coin, coins);
}
