#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "audio/MusicSilence.h"
#include "config/modes/CinematicData.h"
#include "engine/Component.h"
#include "engine/draw/Material.h"
#include "services/core/Analytics.h"
#include "ui/input/QuorrinEvents.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/windows/UiInputController.h"

class ClickOrTouchTrigger;
class InactiveCursorHider;
class QuorrinWindow;
class SubtitlesController;
class VideoClip;
class VideoPlayer;

struct CinematicOptions {
    // Otherwise it waits for StartPlayback.
    bool StartPlaybackWhenReady = true;
    // The narration is played without the film.
    bool IgnoreVideo = false;
    bool UseClearLoadingBg = true;
    // Otherwise the loading screen stays until HideLoadingWin.
    bool HideLoadingOnInitFinish = true;
};

// Shows a film with its narration and subtitles, or a narration alone, inside a window. The player may skip it, and see
// it again.
//
//     _player->OnVideoEnded.Add(this, &StoryMap::ShowChapter);
//     StartRoutine(_player->Initialize(cinematic));
//
class CinematicPlayer : public Component, public IAdvanceHandler, public UiInputController::EscHandler {
    DESCRIBED(CinematicPlayer, Component)

public:
    // The film has ended, was skipped or failed; not after `StopPlayback`. Tells the id of its record.
    Event<int32_t> OnVideoEnded;
    Event<> OnPlaybackStarted;
    Event<> OnVideoError;

    // Shows the loading screen while it loads.
    Routine Initialize(Ptr<CinematicData> cinematicData, CinematicOptions options = {});
    bool IsReady() const { return (_isVideoReadyToPlay || _ignoreVideo) && _isAudioReadyToPlay; }
    void HideLoadingWin() { _loadingScreen.reset(); }

    // As soon as it is ready.
    void StartPlayback();
    void StopPlayback(bool showEndImage = false);
    void Hide();
    void HideSubtitles();
    // Shows a film's last picture without the film.
    void SetEndImage(const std::string& imageName);

    // From the first moment of its loading until it ends.
    bool IsShowing() const { return _isUnderWay || _loading.IsRunning(); }

    // It covers what lies behind it, but leaves Escape to its screen, which leads back.
    bool HandleEscape() override { return false; }

    // Whether the player may skip films and see them again.
    void ToggleControlsEnabled(bool toggle);
    // The film that was shown last. Before the first one, the id of no record.
    UniqueResourceId GetCinematicId() const;

    void OnAdvance(UiEvent& event) override;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;
    void Paused(bool) override { HoldWhileUnseen(); }
    void PrepareControls();

    // --- Loading ---

    void PrepareWindow();
    void CoverScreen();
    void ResetContainer();
    Routine LoadMedia();
    Routine LoadVideoClip(std::string videoName);
    void SetDownloadedVideo(const std::string& videoName, const Asset<VideoClip>& clip);
    void SetVideo(const std::string& path, const std::string& location);
    Routine PrepareVideo(std::string videoName);
    Routine LoadEndImage(std::string imageName, bool comesAlone);
    Routine LoadAudio();
    void SetAudioReady();
    void DestroyAudio();
    void HandleVideoPrepareCompleted();
    void HandleVideoError(const std::string& message);
    void SetEndSprite(const Asset<Sprite>& sprite);
    // Only a picture in a window gets a copy of _imageMaterial.
    void UseMaterial(Graphic& picture, const Asset<Texture>& texture, bool isWindowed, bool dissolves);

    // --- Playback ---

    Routine PlayWhenReady();
    void PlayVideo();
    // `time` is how many seconds of the film have passed.
    void PlayAudio(double time = 0);
    void ShowSubtitles(double time = 0);
    void KeepScreenAwake();
    // The film waits while the player cannot see it. Only a wait in the background is reported.
    void HoldWhileUnseen();
    void Hold(bool isHeld);
    bool IsVideoPlaying() const;
    bool CoversScreen() const { return _cinematicData && _cinematicData->IsFullscreen; }

    // --- The end ---

    void HandleEndReached();
    bool IsCovered() const;
    Routine TellOfEndWhenSeen();
    void EndPlayback();
    void ReleaseCursor();
    void LetScreenSleep();
    void StopAudio();
    void StopNarration();
    void ShowEndImage();

    // --- Controls ---

    void SetFocus(bool hasFocus);
    void ListenForInput(bool listens);
    void RevealSkipButton();
    void OfferReplay();
    void HandleSkipBtnPressed();
    void HandleReplayBtnPressed();
    void Report(Analytics::EventType event) const;

    Ref<SceneObject> _videoPlayerObject;
    Ref<RawImage> _rawImage;
    Ref<Image> _endImage;
    // Around a film that does not cover the screen.
    Ref<SceneObject> _frame;
    // For films that do not cover the screen; may be none.
    Asset<Material> _imageMaterial;
    // The property of that material that takes the picture. Without it the picture dissolves into view.
    std::string _imageParameter;
    Ref<InactiveCursorHider> _cursorHider;
    Ref<SubtitlesController> _subtitlesController;
    Ref<ClickOrTouchTrigger> _inputDetector;
    Ref<Button> _videoContainerButton;
    Ref<Button> _skipButton;
    Ref<Button> _replayButton;

    Ref<VideoPlayer> _videoPlayer;
    Ref<QuorrinWindow> _quorrinWindow;
    Ref<Rectangle> _videoContainer;
    Vector2 _videoContainerDefaultDimensions;
    Vector2 _videoContainerDefaultAnchorPos;
    // The size of the screen that the film covers; none for a film in a window.
    std::optional<Vector2> _coveredScreen;

    Ptr<CinematicData> _cinematicData;
    bool _ignoreVideo = false;
    bool _startPlaybackWhenReady = false;
    bool _controlsEnabled = true;
    bool _isVideoReadyToPlay = false;
    bool _isAudioReadyToPlay = false;
    bool _receivedError = false;
    bool _isUnderWay = false;
    bool _isHeld = false;
    bool _isHeldInBackground = false;
    RoutineHandle _loading;
    RoutineHandle _playback;
    // Brings the sounds of the narration.
    Ref<SceneObject> _locAudioCreatorObject;
    std::optional<MusicSilence> _musicSilence;
    // What it was before the film; none unless the screen is kept awake, as it is below the last picture, too.
    std::optional<int> _sleepTimeout;
    std::optional<LoadingScreenRequest> _loadingScreen;
};
