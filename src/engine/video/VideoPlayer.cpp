/*
 * Plays a Film in step with the frames: Prepare makes it, and EachFrame waits for its first
 * picture, starts the clock, shows pictures and notices the end. The film's time is _time plus the
 * real time since _runsSince. Only RunClock sets _runsSince, and it starts and drops the sound
 * along with it, so a change of _time needs the clock stopped first.
 */
#include "engine/video/VideoPlayer.h"

#include <algorithm>
#include <utility>

#include "base/Log.h"
#include "engine/Engine.h"
#include "engine/GameTime.h"
#include "engine/content/Workers.h"
#include "engine/sound/Sounds.h"

DESCRIBE(VideoPlayer) {}

void VideoPlayer::SetClip(const Asset<VideoClip>& clip) {
    SetPlace({.Bytes = clip ? clip->File() : nullptr, .Path = {}});
}

void VideoPlayer::SetFile(std::string_view path) {
    constexpr std::string_view Prefix = "file://";
    if (path.starts_with(Prefix))
        path.remove_prefix(Prefix.size());
    SetPlace({.Bytes = nullptr, .Path = std::string(path)});
}

void VideoPlayer::SetPlace(MediaPlace place) {
    // Choosing the same film again neither stops nor rewinds it.
    if (_place == place)
        return;
    Stop();
    _place = std::move(place);
}

void VideoPlayer::Prepare() {
    if (_film)
        return;
    _film = std::make_shared<Film>(_place);
    if (_time > 0)
        _film->MoveTo(_time);
}

void VideoPlayer::Play() {
    Prepare();
    // A film that has ended plays again from the start. One that is not prepared gets its clock
    // later, from EachFrame.
    if (_isPrepared && _film->IsOver(_time))
        SetTime(0);
    _isPlaying = true;
    RunClock(_isPrepared);
}

void VideoPlayer::Pause() {
    _isPlaying = false;
    RunClock(false);
}

void VideoPlayer::Stop() {
    Pause();
    // The end of a film waits for the picture that is being decoded, so a worker waits for it.
    if (_film)
        Workers::Run([film = std::exchange(_film, nullptr)] {});
    _isPrepared = false;
    _time = 0;
}

double VideoPlayer::Time() const {
    return _time + (_runsSince ? GameTime::RealSinceStart() - *_runsSince : 0);
}

void VideoPlayer::SetTime(double seconds) {
    RunClock(false);
    seconds = std::max(0.0, seconds);
    // A film at its very start has everything ready for it.
    if (_film && seconds != _time)
        _film->MoveTo(seconds);
    _time = seconds;
    RunClock(_isPlaying && _isPrepared);
}

// The sound runs with the clock, and begins where the film is.
void VideoPlayer::RunClock(bool runs) {
    if (runs == _runsSince.has_value())
        return;
    // Must come before _runsSince changes, or the time run so far is lost: with _time 2, started
    // at 10 and now 13, it becomes 5.
    _time = Time();
    _runsSince = runs ? std::optional(GameTime::RealSinceStart()) : std::nullopt;
    _sound.reset();
    if (!runs)
        return;
    _film->Sound()->SetPosition(_time);
    _sound.emplace(_film->Sound());
    _sound->SetVolume(Sounds::MasterGain());
}

void VideoPlayer::EachFrame() {
    if (!_film)
        return;
    // Without a window every run shows the same, however long the film takes to decode.
    if (Engine::Options().IsHeadless)
        _film->WaitForThread();
    if (std::string fault = _film->Fault(); !fault.empty())
        return Fail(fault);
    if (!_film->IsReady())
        return;
    ShowPicture();
    // The flag is set and the clock runs before the event, so handlers find the player prepared.
    if (!std::exchange(_isPrepared, true)) {
        RunClock(_isPlaying);
        OnPrepared();
    } else if (_runsSince && _film->IsOver(Time())) {
        // Pausing first lets a handler call Play again without being undone.
        Pause();
        OnEndReached();
    }
}

void VideoPlayer::ShowPicture() {
    if (_sound)
        _sound->SetVolume(Sounds::MasterGain());
    auto picture = _film->TakePicture(Time());
    if (!picture)
        return;
    if (!_texture)
        _texture = Make<::Texture>();
    _texture->SetPicture(std::move(*picture));
}

void VideoPlayer::Fail(const std::string& fault) {
    // Lets go of the film before telling, so the same fault is not told again next frame.
    Stop();
    if (OnError.HasHandlers())
        OnError(fault);
    else
        Log::Error("A film does not play: " + fault, Name());
}
