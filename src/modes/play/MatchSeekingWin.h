#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Event.h"
#include "services/features/matches/MatchRecords.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/windows/EscapableWindow.h"

class LocalizeScrivenTelvo;
struct AvatarData;

// The wait for an opponent. Whoever opens it has asked for the match before. It ends by showing who the opponent is.
class MatchSeekingWin : public EscapableWindow {
    DESCRIBED(MatchSeekingWin, EscapableWindow)

public:
    // The player has cancelled, or the event has ended. A refused or dropped request only closes the window.
    Event<> OnMatchSeekCancel;

    void Show(MatchType matchType, const std::string& friendOuid);
    // Does nothing once the match is ready.
    void CancelSearch();
    // False as soon as the window begins to close.
    bool IsOpen() const { return _isOpen && IsActiveAndEnabled(); }
    static bool IsAnyShown() { return !SceneObject::FindAll<MatchSeekingWin>().empty(); }

    // The numbers of the tips that suit such a match.
    static std::vector<int> TipsFor(MatchType matchType);

    bool HandleEscape() override;

private:
    void Created() override;
    void Disabled() override;
    void EachFrame() override;

    void ShowChallenge(const std::string& friendOuid);
    void PlayLoop();
    Routine Seek();
    void ShowTimes(int elapsedSeconds);
    void ShowNextTip();
    Routine Reveal();
    Routine CycleAvatars();
    // Anybody's picture, when the opponent's is unknown.
    std::string FindOpponentImage() const;
    void ShowAvatar(const std::string& path, bool isTrueAvatar);
    Routine LoadAvatar(std::string path, bool isTrueAvatar);
    // False once the match is ready.
    bool GiveUp();
    void Hide();
    void ExternalHide();

    Ref<Button> _cancelSearchBtn;
    Ref<LocalizeScrivenTelvo> _tipText;
    Ref<Label> _estimatedWaitValue;
    Ref<Label> _actualWaitValue;
    Ref<SceneObject> _avatarChangeFx;
    Ref<Image> _avatarCycleImage;
    Ref<SceneObject> _seekTimesContainer;
    // The hands of the two clocks, shown while they tell no time.
    Ref<SceneObject> _leftHands;
    Ref<SceneObject> _rightHands;
    Ref<Label> _challengeText;
    Ref<Label> _titleText;

    bool _isOpen = false;
    bool _isForChallenge = false;
    bool _isLoopPlaying = false;
    std::vector<int> _validTipIndices;
    size_t _tipIndex = 0;
    std::vector<Ptr<AvatarData>> _validAvatars;
    size_t _avatarIndex = 0;
    RoutineHandle _avatarCycle;
    RoutineHandle _avatarLoad;
    // Kept when the window is hidden, to cover the change of scene.
    std::optional<LoadingScreenRequest> _loadingScreen;
    // Offers a way back when the wait for a solo match is too long. Gone once the match is ready.
    std::optional<LoadingScreenRequest> _wayBack;
};
