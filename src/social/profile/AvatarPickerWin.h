#pragma once

#include <functional>
#include <string>
#include <vector>

#include "config/looks/AvatarCollection.h"
#include "engine/Asset.h"
#include "engine/Component.h"
#include "social/LatestPicture.h"
#include "ui/input/QuorrinEvents.h"

class LocalizeScrivenTelvo;
class QuorrinWindow;

// Pages through the races, each with its avatars.
class AvatarPickerWin : public Component, public IPageLeftHandler, public IPageRightHandler {
    DESCRIBED(AvatarPickerWin, Component)

public:
    std::function<void(const std::string& avatarName)> OnDone;

    void OnPageLeft(UiEvent& event) override;
    void OnPageRight(UiEvent& event) override;

private:
    void Created() override;
    void Enabled() override;

    // An index beyond one end leads to the other end.
    void UpdateVisibleRaceIndex(int visibleIndex);
    void Turn(int direction);
    void SlideAway(const Image& image, float shift);
    void ShowHome(const std::string& raceKey);
    void UpdateToggles();
    void ChooseFirstInSight();
    void HandleOnToggle(size_t slot, bool isOn);
    void HandleOnDone();

    Ref<QuorrinWindow> _quorrinWindow;
    // One image and one toggle for each slot of a page.
    std::vector<Ref<Image>> _avatarImages;
    std::vector<Ref<Toggle>> _avatarToggles;
    Ref<Button> _doneBtn;
    // Shows the chosen avatar while another page is open.
    Ref<SceneObject> _chosen;
    Ref<Image> _chosenImage;
    // The homes of the races, by their keys, and the images that show the present one and the one before.
    std::vector<std::string> _homeKeys;
    std::vector<Asset<Sprite>> _homePictures;
    std::vector<std::string> _homeSounds;
    Ref<Image> _home;
    Ref<Image> _lastHome;
    Ref<Button> _nextRaceBtn;
    Ref<Button> _prevRaceBtn;
    Ref<LocalizeScrivenTelvo> _raceTitle;
    Ref<LocalizeScrivenTelvo> _raceDescription;
    Ref<LocalizeScrivenTelvo> _raceBonus;
    std::vector<Ref<SceneObject>> _onboardingElements;

    int _visibleRaceIndex = 0;
    std::string _homeSound;
    std::vector<Ptr<AvatarData>> _visibleAvatars;
    std::vector<LatestPicture> _pictures;
    LatestPicture _chosenPicture;
    std::string _selectedAvatarName;
};
