/*
 * Plays a film with narration, subtitles and an end picture, or narration and subtitles alone when
 * the picture is to be ignored. Initialize clears the window and loads the parts one after
 * another; video and narration each report that they are ready, and if playback is to start by
 * itself, each report restarts the routine that waits for the whole. While the film plays, every
 * frame checks whether it can be seen, holds it if not and later resumes all parts at the video's
 * time. An end that is reached, skipped or forced by an error passes through EndPlayback, which
 * gives back focus, input and cursor.
 */
#include "cinematics/CinematicPlayer.h"

#include <algorithm>
#include <utility>

#include "assets/BundlePlatform.h"
#include "assets/HeldLoad.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/Text.h"
#include "cinematics/SubtitlesController.h"
#include "engine/Engine.h"
#include "engine/GameTime.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/device/Device.h"
#include "engine/draw/Screen.h"
#include "engine/input/InputEvents.h"
#include "engine/motion/Tween.h"
#include "engine/sound/SoundGroup.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/RawImage.h"
#include "engine/video/VideoPlayer.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/ClickOrTouchTrigger.h"
#include "ui/input/InactiveCursorHider.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/EngineBugBypass.h"
#include "ui/windows/QuorrinWindow.h"

namespace {

// The 9.0f keeps the division out of integers, where 16 / 9 is 1.
constexpr float AspectRatio = 16 / 9.0f;
constexpr float SecondsUntilCursorHides = 3;
constexpr float MusicFadeInTime = 1;
// Together with the seconds below, a video that never gets ready is given up after about 3 * 5 =
// 15 seconds.
constexpr int PrepareAttempts = 3;
constexpr double SecondsToPrepare = 5;

constexpr const char* MovieExtension = "mp4";
constexpr const char* EdgeFadeStartSfxName = "Constellation_Transition_Intro";

// Gives none while the catalog isn't ready, which LoadVideoClip treats like a video that wasn't
// found.
AssetCatalog::LoadOperation BeginLoad(const std::string& path, const ClassInfo& type, std::string_view extension) {
    return AssetCatalog::IsReady() ? AssetCatalog::Instance()->LoadAssetFromPathAsync(path, type, extension) : nullptr;
}

Vector2 ScreenSize() {
    return {static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
}

void SetVisible(const Ref<Button>& button, bool isVisible) {
    if (button)
        button->Object().SetActive(isVisible);
}

void Dissolve(const Asset<Material>& material) {
    static const PropertyName Amount("_dissolveamount");
    // The tween is told only its target, so the start value has to be set before it. With the
    // delay the picture is complete after 0.1 + 0.75 = 0.85 seconds.
    material->SetFloat(Amount, 1);
    AudioPlaybackManager::PlayFxSfxAudio(EdgeFadeStartSfxName, 0);
    Tween::MaterialFloat(material, Amount, 0, {.Seconds = 0.75f, .Delay = 0.1f, .Curve = Curve::EaseOut});
}

bool IsPressable(const Ref<Button>& button) {
    return button && button->IsUsable();
}

// Also behind another program's window, unless the player lets the sound go on there.
bool IsInBackground() {
    auto settings = SettingsManager::Instance();
    // Missing settings count as leave to play on, while a paused engine counts as background
    // whatever the settings say.
    const bool playsOn = InputEvents::HasFocus() || !settings || settings->GetSettings().IsPlaySoundInBackground;
    return Engine::IsPaused() || !playsOn;
}

}  // namespace

DESCRIBE(CinematicPlayer, _videoPlayerObject, _rawImage, _endImage, _frame, _imageMaterial, _imageParameter,
         _cursorHider, _subtitlesController, _inputDetector, _videoContainerButton, _skipButton, _replayButton);

void CinematicPlayer::Created() {
    _videoPlayer = _videoPlayerObject->AddComponent<VideoPlayer>();
    _videoPlayer->OnPrepared.Add(this, &CinematicPlayer::HandleVideoPrepareCompleted);
    _videoPlayer->OnEndReached.Add(this, &CinematicPlayer::HandleEndReached);
    _videoPlayer->OnError.Add(this, &CinematicPlayer::HandleVideoError);

    _videoContainer = _videoPlayerObject->Parent()->GetComponent<Rectangle>();
    // Size and place are taken before CoverScreen can change them, because ResetContainer puts
    // these values back.
    _videoContainerDefaultDimensions = _videoContainer->SizeDelta();
    _videoContainerDefaultAnchorPos = _videoContainer->AnchoredPosition();
    _cursorHider->SetInactivityTimeUntilHide(SecondsUntilCursorHides);
    // The controls are wired only if all three parts exist, which is why SetVisible, SetFocus and
    // ListenForInput check for null.
    if (_inputDetector && _videoContainerButton && _skipButton)
        PrepareControls();
}

void CinematicPlayer::PrepareControls() {
    _inputDetector->OnClickOrTouch.Add(this, &CinematicPlayer::RevealSkipButton);
    // The detector and the window below start disabled; PlayWhenReady turns both on and
    // EndPlayback turns them off again.
    _inputDetector->SetEnabled(false);
    _videoContainerButton->OnClick.Add(this, &CinematicPlayer::RevealSkipButton);
    _skipButton->OnClick.Add(this, &CinematicPlayer::HandleSkipBtnPressed);
    if (_replayButton)
        _replayButton->OnClick.Add(this, &CinematicPlayer::HandleReplayBtnPressed);

    _quorrinWindow = GetComponent<QuorrinWindow>();
    if (!_quorrinWindow)
        _quorrinWindow = Object().AddComponent<QuorrinWindow>();
    _quorrinWindow->SetEnabled(false);
    _quorrinWindow->UpdateDefaultSelectable(&Object());
}

void CinematicPlayer::Enabled() {
    SetVisible(_skipButton, false);
}

void CinematicPlayer::Disabled() {
    // Only a wait in the background was reported as a pause; behind a window the film counts as played.
    const bool isPaused = std::exchange(_isHeld, false) && _isHeldInBackground;
    // A stop is reported only for a picture that was still running. Narration alone, or a film
    // already reported as paused, ends without one.
    const bool wasPlaying = std::exchange(_isUnderWay, false) && !_ignoreVideo && !isPaused;
    // Its parts are gone already when the window is destroyed.
    if (_videoPlayer)
        _videoPlayer->Stop();
    if (wasPlaying)
        Report(Analytics::EventType::VideoStop);
    // This must come before DestroyAudio, because StopNarration looks for the sound only while the
    // audio object exists.
    StopAudio();
    ReleaseCursor();
    LetScreenSleep();
    StopAllRoutines();
    DestroyAudio();
    HideLoadingWin();
}

void CinematicPlayer::EachFrame() {
    // The size is set only while the film covers the screen, so a film in its window is never
    // resized here.
    if (_coveredScreen && *_coveredScreen != ScreenSize())
        CoverScreen();
    HoldWhileUnseen();
}

void CinematicPlayer::HoldWhileUnseen() {
    // The old state is read first because Hold changes it. A film that is playing when the player
    // leaves for another program is reported as paused. One that a window has already covered
    // isn't, even if the player leaves afterwards: that wait began in the foreground.
    const bool wasHeld = _isHeld, wasPaused = _isHeld && _isHeldInBackground, isInBackground = IsInBackground();
    Hold(isInBackground || IsCovered());
    // Whoever returns to a film behind a window has ended its pause, though it still waits.
    _isHeldInBackground = isInBackground && (wasPaused || !wasHeld);
    // Hold refuses when no video is playing, so being in the background isn't enough to count as a
    // pause.
    const bool isPaused = _isHeld && _isHeldInBackground;
    if (isPaused != wasPaused)
        Report(isPaused ? Analytics::EventType::VideoPause : Analytics::EventType::VideoUnpause);
}

void CinematicPlayer::Hold(bool isHeld) {
    // Only a playing video can be held, so one that is still loading isn't started by a later
    // release. EndPlayback lowers _isHeld directly for the same reason: a release after the end
    // must not play the film again.
    if (isHeld == _isHeld || (isHeld && !IsVideoPlaying()))
        return;
    _isHeld = isHeld;
    if (isHeld) {
        _videoPlayer->Pause();
        StopNarration();
        _subtitlesController->Stop();
    } else {
        _videoPlayer->Play();
        // The video's clock leads: if it was paused at 12.5 seconds, narration and subtitles start
        // again at 12.5 too.
        PlayAudio(_videoPlayer->Time());
        ShowSubtitles(_videoPlayer->Time());
    }
}

// --- Loading ---

Routine CinematicPlayer::Initialize(Ptr<CinematicData> cinematicData, CinematicOptions options) {
    _loadingScreen.emplace("CinematicPlayer", LoadingScreenOptions{.HasClearBg = options.UseClearLoadingBg});
    Object().SetActive(true);
    _cinematicData = std::move(cinematicData);
    // Both flags must be set before loading begins, because the handlers that report a part as
    // ready read them.
    _ignoreVideo = options.IgnoreVideo;
    _startPlaybackWhenReady = options.StartPlaybackWhenReady;
    PrepareWindow();

    // Two loads at once would fill the same video player and the same end image.
    _loading.Stop();
    // On the player itself, so that it ends when the player is stopped or hidden.
    RoutineHandle loading = _loading = StartRoutine(LoadMedia());
    // The local handle still names this load even if _loading has been given another one during
    // the wait.
    co_await loading;
    // Another film may have begun to load meanwhile, which needs the loading screen.
    if (options.HideLoadingOnInitFinish && !_loading.IsRunning())
        HideLoadingWin();
}

void CinematicPlayer::PrepareWindow() {
    // The flags must be down before the new load raises them, or playback could start on the
    // readiness of the film before.
    _isVideoReadyToPlay = _isAudioReadyToPlay = _receivedError = _isHeld = false;
    DestroyAudio();
    _rawImage->Object().SetActive(true);
    _rawImage->SetEnabled(false);
    SetEndSprite(nullptr);
    _endImage->Object().SetActive(false);
    if (_frame)
        _frame->SetActive(!CoversScreen());
    if (CoversScreen())
        CoverScreen();
    else
        ResetContainer();
}

void CinematicPlayer::CoverScreen() {
    Vector2 screen = ScreenSize();
    // The size is kept in pixels, before the canvas scale is applied, because EachFrame compares
    // it with pixels.
    _coveredScreen = screen;
    auto canvas = SceneObject::Find("CanvasRoot");
    if (auto scaler = canvas ? canvas->GetComponent<CanvasScaler>() : nullptr)
        screen = screen / scaler->ScaleOn(screen);
    // The film fills the screen and what sticks out is cut off. At scale 1, a screen of 1920 x
    // 1200 gives a width of max(1920, 2133) = 2133 and a height of 1200; one of 2560 x 1080 gives
    // 2560 x 1440.
    float width = std::max(screen.x, screen.y * AspectRatio);
    _videoContainer->SetSizeDelta({width, width / AspectRatio});
    _videoContainer->SetAnchoredPosition({0, 0});
}

void CinematicPlayer::ResetContainer() {
    // Without this EachFrame would stretch the container again at the next change of the screen
    // size.
    _coveredScreen.reset();
    _videoContainer->SetSizeDelta(_videoContainerDefaultDimensions);
    _videoContainer->SetAnchoredPosition(_videoContainerDefaultAnchorPos);
}

Routine CinematicPlayer::LoadMedia() {
    SetVisible(_videoContainerButton, !_ignoreVideo);
    if (!_ignoreVideo)
        co_await LoadVideoClip(Text::ToLower(_cinematicData->VideoFile));
    if (!_cinematicData->EndImageFile.empty())
        co_await LoadEndImage(_cinematicData->EndImageFile, false);
    // A film without narration reports it as ready at once, since no load will do so.
    if (!_cinematicData->AudioFile.empty())
        co_await LoadAudio();
    else
        SetAudioReady();
}

Routine CinematicPlayer::LoadVideoClip(std::string videoName) {
    if (!_videoPlayer) {
        Log::Error("_videoPlayer is null. Awake wasn't called before LoadVideoClip?");
        // A film that can't be loaded counts as ended, so that listeners of OnVideoEnded aren't
        // left waiting.
        HandleEndReached();
        co_return;
    }
    if (!PlatformUtils::PlatformDownloadsVideos()) {
        std::string path = Files::Join(BundlePlatform::ShippedFolder(), videoName + "." + MovieExtension);
        SetVideo(path, path);
    } else if (HeldLoad load(BeginLoad(videoName, VideoClip::StaticClass(), MovieExtension)); load.Operation) {
        co_await load.Operation;
        SetDownloadedVideo(videoName, load.Operation->GetAsset<VideoClip>());
    } else {
        Log::Error("Video not found: " + videoName);
        HandleEndReached();
        co_return;
    }
    // PrepareVideo is passed over for a video that is ready already, so its handler is called
    // directly.
    if (_videoPlayer->IsPrepared())
        HandleVideoPrepareCompleted();
    else
        co_await PrepareVideo(videoName);
}

void CinematicPlayer::SetDownloadedVideo(const std::string& videoName, const Asset<VideoClip>& clip) {
    if (clip) {
        Log::Info("Loading Video Clip: " + clip->Name());
        _videoPlayer->SetClip(clip);
        return;
    }
    std::string path = AssetBundleManager::GetLocalDataFilePath(videoName + "." + MovieExtension);
    SetVideo(path, "file://" + path);
}

void CinematicPlayer::SetVideo(const std::string& path, const std::string& location) {
    Log::Info("Loading video by URL at: " + location);
    // The video player tells of the missing file, too.
    if (!Files::Exists(path))
        Log::Info("FILE DOESN'T EXIST! " + path);
    _videoPlayer->SetFile(location);
}

Routine CinematicPlayer::PrepareVideo(std::string videoName) {
    // After an error the attempts that are left fail at once.
    for (int attempt = 1; attempt <= PrepareAttempts; attempt++) {
        Log::Info(Format("Preparing video: {0}, Attempt {1}", videoName, attempt));
        _videoPlayer->Prepare();
        // Each attempt gets its own deadline, measured in real time.
        double end = GameTime::RealSinceStart() + SecondsToPrepare;
        co_await WaitUntil(
            [this, end] { return _receivedError || _videoPlayer->IsPrepared() || GameTime::RealSinceStart() > end; });
        // Nothing more is to be done on success, as OnPrepared calls HandleVideoPrepareCompleted.
        if (_videoPlayer->IsPrepared())
            co_return;
        _videoPlayer->Stop();
        // A video error has been logged by its own handler and must not be reported as a timeout
        // as well.
        if (!_receivedError)
            Report(Analytics::EventType::VideoPrepareTimeout);
    }
    // After three timeouts this is the first error and ends the film. After an error from the
    // video player the flag is already up, so OnVideoError is called once more but the end isn't
    // handled twice.
    HandleVideoError("Failed Video Prepare");
}

void CinematicPlayer::HandleVideoPrepareCompleted() {
    _rawImage->SetTexture(_videoPlayer->Texture());
    UseMaterial(*_rawImage, _videoPlayer->Texture(), !CoversScreen(), true);
    // The image is enabled only after texture and material are set, so that it doesn't appear with
    // those of the film before.
    _rawImage->SetEnabled(true);
    _isVideoReadyToPlay = true;
    if (_startPlaybackWhenReady)
        StartPlayback();
}

void CinematicPlayer::HandleVideoError(const std::string& message) {
    Log::Info("VIDEO ERROR: " + message);
    bool isFirst = !std::exchange(_receivedError, true);
    OnVideoError();
    if (isFirst)
        HandleEndReached();
}

Routine CinematicPlayer::LoadEndImage(std::string imageName, bool comesAlone) {
    HeldLoad load(AssetCatalog::Instance()->LoadAssetFromPathAsync<Sprite>(imageName));
    if (load.Operation)
        co_await load.Operation;
    auto sprite = load.Operation ? load.Operation->GetAsset<Sprite>() : nullptr;
    // Without one, the picture of the film before must not stay.
    SetEndSprite(sprite);
    // A picture that comes alone gets the material even where films cover the screen, and may
    // dissolve in. One that follows a film gets it only in a window and doesn't dissolve.
    if (sprite)
        UseMaterial(*_endImage, sprite->Texture(), comesAlone || !CoversScreen(), comesAlone);
}

void CinematicPlayer::SetEndSprite(const Asset<Sprite>& sprite) {
    EngineBugBypass::Image_SetSprite(*_endImage, sprite);
    _endImage->SetPreservesAspect(true);
    // An image without a sprite is a white area.
    _endImage->SetEnabled(sprite != nullptr);
}

void CinematicPlayer::UseMaterial(Graphic& picture, const Asset<Texture>& texture, bool isWindowed, bool dissolves) {
    // A copy is changed, so the shared material keeps its values. If a texture parameter is named,
    // the texture goes there and the dissolve is left out; without a material the picture is given
    // none.
    auto material = isWindowed && _imageMaterial ? _imageMaterial->Copy() : nullptr;
    picture.SetMaterial(material);
    if (material && !_imageParameter.empty())
        material->SetTexture(PropertyName(_imageParameter), texture);
    else if (material && dissolves)
        Dissolve(material);
}

Routine CinematicPlayer::LoadAudio() {
    const std::string& name = _cinematicData->AudioFile;
    DestroyAudio();
    HeldLoad load(LocalizationManager::GetVideoAudio(name, _cinematicData->ContentPackIndex));
    // Either failure leaves the audio object empty. A film with a picture then still plays,
    // without its narration.
    if (load.Operation) {
        co_await load.Operation;
        if (auto creator = load.Operation->GetAsset<ObjectTemplate>())
            _locAudioCreatorObject = SceneObject::Copy(creator, &Object());
        else
            Log::Error("Audio creator object for " + name + " does not contain a game object");
    } else {
        Log::Error("Audio not found: " + name);
    }
    // Without picture and narration nothing is left to play.
    if (!_locAudioCreatorObject && _ignoreVideo)
        HandleEndReached();
    else
        SetAudioReady();
}

void CinematicPlayer::SetAudioReady() {
    _isAudioReadyToPlay = true;
    if (_startPlaybackWhenReady)
        StartPlayback();
}

void CinematicPlayer::DestroyAudio() {
    // The field is emptied along with the object because PlayAudio and StopNarration take it as
    // the sign that there is narration.
    SceneObject::Destroy(std::exchange(_locAudioCreatorObject, nullptr));
}

// --- Playback ---

void CinematicPlayer::StartPlayback() {
    // Film and narration both start it when they are ready.
    _playback.Stop();
    _playback = StartRoutine(PlayWhenReady());
}

Routine CinematicPlayer::PlayWhenReady() {
    // The window takes the focus before the wait, so it has it while the film is still loading.
    SetFocus(true);
    co_await WaitUntil([this] { return IsReady(); });
    if (!_cinematicData) {
        Log::Error("No CinematicData, how is this possible with the video ready?");
        co_return;
    }
    // From here on Disabled knows that there is a film to report as stopped.
    _isUnderWay = true;
    if (!_ignoreVideo)
        PlayVideo();
    SetVisible(_skipButton, false);
    SetVisible(_replayButton, false);
    ListenForInput(true);
    // The silence lasts until StopAudio resets it; one that is already held is kept.
    if (!_musicSilence)
        _musicSilence.emplace(MusicFadeInTime);
    PlayAudio();
    ShowSubtitles();
    KeepScreenAwake();
    // Listeners hear of the start only at the end of the frame in which the parts were started.
    co_await EndOfFrame();
    OnPlaybackStarted();

    if (!_ignoreVideo)
        co_return;
    // Without a picture no video player tells of the end, so the duration of the subtitles serves
    // as the clock.
    co_await WaitSeconds(SubtitlesController::GetCinematicDuration(*_cinematicData));
    HandleEndReached();
}

void CinematicPlayer::PlayVideo() {
    // A replay may find the player at the end of the same video, so it is set back first.
    _videoPlayer->SetTime(0);
    _videoPlayer->Play();
    Report(Analytics::EventType::VideoStart);
    if (CoversScreen())
        _cursorHider->StartMonitoringCursorActivity();
}

void CinematicPlayer::PlayAudio(double time) {
    if (!_locAudioCreatorObject)
        return;
    Log::Info("Playing cinematic audio: " + _cinematicData->AudioFile);
    auto narration = SoundGroup::Find(_cinematicData->AudioFile);
    if (auto voice = narration ? narration->Play() : nullptr)
        voice->MoveTo(time);
}

void CinematicPlayer::ShowSubtitles(double time) {
    auto settings = SettingsManager::Instance();
    // The player may have turned them off during the film, while a line was shown.
    if (!settings || !settings->ShowSubtitles())
        return HideSubtitles();
    _subtitlesController->StartSubtitles(_cinematicData, static_cast<float>(time));
    // An out animation may still be running from an earlier hide and would work against the new
    // one.
    AnimationUtils::StopAnimations(*_subtitlesController);
    AnimationUtils::PlayStandardInAnimation(_subtitlesController->Object());
}

void CinematicPlayer::HideSubtitles() {
    if (_subtitlesController->Object().IsActive())
        AnimationUtils::PlayStandardOutAnimation(_subtitlesController->Object());
}

void CinematicPlayer::KeepScreenAwake() {
    // Only the first call remembers the timeout. A second one would read back NeverSleep and later
    // restore that instead of the player's own value.
    if (!_sleepTimeout)
        _sleepTimeout = Device::SleepTimeout();
    Device::SetSleepTimeout(Device::NeverSleep);
}

bool CinematicPlayer::IsVideoPlaying() const {
    return _videoPlayer && _videoPlayer->IsPlaying();
}

// --- The end ---

void CinematicPlayer::HandleEndReached() {
    // Listeners are told last, when picture, focus and buttons are already in their final state.
    ShowEndImage();
    EndPlayback();
    OfferReplay();
    if (IsCovered())
        StartRoutine(TellOfEndWhenSeen());
    else
        OnVideoEnded(GetCinematicId().Id);
}

// The player may have opened a window over the film, behind which nothing must go on.
bool CinematicPlayer::IsCovered() const {
    return UiInputController::IsCovered(Object());
}

// StopPlayback and Disabled stop this routine, so a film that is stopped meanwhile isn't reported
// as ended later.
Routine CinematicPlayer::TellOfEndWhenSeen() {
    co_await WaitUntil([this] { return !IsCovered(); });
    OnVideoEnded(GetCinematicId().Id);
}

// Ends the film without calling OnVideoEnded; HandleSkipBtnPressed does that itself afterwards.
void CinematicPlayer::StopPlayback(bool showEndImage) {
    if (_videoPlayer)
        _videoPlayer->Stop();
    EndPlayback();
    LetScreenSleep();
    StopAllRoutines();
    if (showEndImage)
        ShowEndImage();
    SetVisible(_replayButton, false);
    Report(Analytics::EventType::VideoStop);
}

void CinematicPlayer::Hide() {
    // Stopping first lowers _isUnderWay, so Disabled doesn't report a second stop when the object
    // is hidden.
    StopPlayback();
    Object().SetActive(false);
}

void CinematicPlayer::EndPlayback() {
    // LoadMedia runs on after a video that failed. With _startPlaybackWhenReady still up,
    // SetAudioReady would then start a film that has already ended.
    _startPlaybackWhenReady = _isUnderWay = _isHeld = false;
    _subtitlesController->Stop();
    AnimationUtils::StopAnimations(*_subtitlesController);
    HideSubtitles();
    StopAudio();
    ReleaseCursor();
    SetFocus(false);
    ListenForInput(false);
}

void CinematicPlayer::StopAudio() {
    _musicSilence.reset();
    StopNarration();
}

void CinematicPlayer::StopNarration() {
    auto narration = _locAudioCreatorObject ? SoundGroup::Find(_cinematicData->AudioFile) : nullptr;
    if (narration)
        narration->Stop();
}

void CinematicPlayer::ReleaseCursor() {
    if (_cursorHider)
        _cursorHider->StopMonitoringCursorActivity(true);
}

void CinematicPlayer::LetScreenSleep() {
    // Without a remembered value the device is left alone, so a second call changes nothing.
    if (_sleepTimeout)
        Device::SetSleepTimeout(*_sleepTimeout);
    _sleepTimeout.reset();
}

void CinematicPlayer::ShowEndImage() {
    // The end picture is shown at the window's normal size, even after a film that covered the
    // screen.
    ResetContainer();
    _rawImage->Object().SetActive(false);
    _endImage->Object().SetActive(true);
}

void CinematicPlayer::SetEndImage(const std::string& imageName) {
    // A film that is still loading must not replace this picture or start over it, so its routines
    // are stopped first.
    StopAllRoutines();
    ShowEndImage();
    StartRoutine(LoadEndImage(imageName, true));
}

// --- Controls ---

void CinematicPlayer::ToggleControlsEnabled(bool toggle) {
    // Turning the controls on shows no button by itself; RevealSkipButton and OfferReplay read the
    // flag at their next call.
    _controlsEnabled = toggle;
    if (toggle)
        return;
    SetVisible(_skipButton, false);
    SetVisible(_replayButton, false);
}

void CinematicPlayer::SetFocus(bool hasFocus) {
    if (_quorrinWindow)
        _quorrinWindow->SetEnabled(hasFocus);
}

void CinematicPlayer::ListenForInput(bool listens) {
    if (_inputDetector)
        _inputDetector->SetEnabled(listens);
}

// A held video has been told to pause, so _isHeld is asked in addition to IsVideoPlaying.
void CinematicPlayer::RevealSkipButton() {
    // Presses on a window in front of the film count, too: a gamepad gets no second chance.
    if (_controlsEnabled && (IsVideoPlaying() || _isHeld))
        SetVisible(_skipButton, true);
}

void CinematicPlayer::OfferReplay() {
    if (_controlsEnabled)
        SetVisible(_replayButton, true);
    SetVisible(_skipButton, false);
}

void CinematicPlayer::HandleSkipBtnPressed() {
    Report(Analytics::EventType::VideoSkip);
    // Without an end picture the last image of the film stays. StopPlayback hides the replay
    // button, so OfferReplay has to come after it.
    StopPlayback(_endImage->Sprite() != nullptr);
    OfferReplay();
    OnVideoEnded(GetCinematicId().Id);
}

void CinematicPlayer::HandleReplayBtnPressed() {
    Report(Analytics::EventType::VideoReplay);
    // The film is loaded anew from the start, with the default options instead of those it was
    // first given.
    if (_cinematicData)
        StartRoutine(Initialize(_cinematicData));
}

void CinematicPlayer::OnAdvance(UiEvent&) {
    // One input serves both buttons, and skipping goes first if both can be pressed.
    if (IsPressable(_skipButton))
        HandleSkipBtnPressed();
    else if (IsPressable(_replayButton))
        HandleReplayBtnPressed();
}

// Without data the id is the invalid one, so reports and listeners can be served before a film is
// set.
UniqueResourceId CinematicPlayer::GetCinematicId() const {
    return _cinematicData ? _cinematicData->ResourceId : UniqueResourceId::GetInvalid();
}

void CinematicPlayer::Report(Analytics::EventType event) const {
    Analytics::Report(event, GetCinematicId().UniqueName);
}
