#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/Component.h"
#include "engine/draw/Texture.h"
#include "engine/sound/PlayingSound.h"
#include "engine/video/Film.h"
#include "engine/video/VideoClip.h"

// Plays an MP4 film into a texture, with its sound. Whatever is wrong with a film is told by OnError, and nobody needs
// to wait for it any longer. It stops when it is disabled.
class VideoPlayer : public Component {
    DESCRIBED(VideoPlayer, Component)

public:
    // Events come in a frame after the call that leads to them.
    Event<> OnPrepared;
    Event<> OnEndReached;
    Event<const std::string&> OnError;

    // Choosing another film lets go of the old one.
    void SetClip(const Asset<VideoClip>& clip);
    // A path, or an address that begins with "file://".
    void SetFile(std::string_view path);

    // Reads the film up to its first picture.
    void Prepare();
    bool IsPrepared() const { return _isPrepared; }

    // Prepares it first, if need be.
    void Play();
    void Pause();
    // Back to the start, no longer prepared. The texture keeps its last picture.
    void Stop();
    bool IsPlaying() const { return _isPlaying; }

    // In seconds.
    double Time() const;
    void SetTime(double seconds);

    // From the first picture on it stays the same; before, it is black.
    const Asset<::Texture>& Texture() const { return _texture ? _texture : ::Texture::Black(); }

protected:
    void Disabled() override { Stop(); }
    void EachFrame() override;

private:
    void SetPlace(MediaPlace place);
    void RunClock(bool runs);
    void ShowPicture();
    void Fail(const std::string& fault);

    MediaPlace _place;
    std::shared_ptr<Film> _film;
    bool _isPrepared = false;
    bool _isPlaying = false;

    // Where the film was when its clock last began or stood still.
    double _time = 0;
    std::optional<double> _runsSince;
    std::optional<PlayingSound> _sound;

    Asset<::Texture> _texture;
};
