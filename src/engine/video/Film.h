#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "engine/video/FilmSound.h"
#include "engine/video/MediaFile.h"

// A film that a thread of its own decodes, always a little ahead of what is seen.
class Film {
public:
    explicit Film(MediaPlace place);
    Film(const Film&) = delete;
    ~Film();

    // The first picture is there, or that of the moment to which the film was moved.
    bool IsReady() const;
    // Why it does not go on; empty as long as it does.
    std::string Fault() const;

    // The picture that is seen now, when it is another one than before.
    std::optional<Picture> TakePicture(double now);
    // There is nothing more to see or hear.
    bool IsOver(double now) const;
    void MoveTo(double seconds);

    const std::shared_ptr<FilmSound>& Sound() const { return _sound; }

    // Until the thread has decoded all that it keeps ahead. For tests, whose clock stands still meanwhile.
    void WaitForThread() const;

private:
    void Run(MediaPlace place);
    void DecodeAll(MediaFile& media);
    // `Move` and `DecodeNext` let go of the lock while they work.
    void Move(MediaFile& media, std::unique_lock<std::mutex>& lock);
    void DecodeNext(MediaFile& media, std::unique_lock<std::mutex>& lock);
    void Keep(MediaFile::Image image);
    void Keep(const MediaFile::Sound& sound);
    bool WantsImage() const;
    bool WantsSound() const;
    bool IsIdle() const { return !_movesTo && !WantsImage() && !WantsSound(); }

    const std::shared_ptr<FilmSound> _sound;
    mutable std::mutex _access;
    mutable std::condition_variable _changed;
    std::deque<MediaFile::Image> _images;
    // The first picture after a start is shown even when its time has not quite come.
    bool _showsNext = true;
    // The moment of the film for which a picture was last asked.
    double _now = 0;
    bool _hasDecodedImage = false;
    bool _hasAllImages = false;
    bool _hasAllSound = false;
    // Of what was decoded so far, in seconds.
    double _end = 0;
    std::optional<double> _movesTo;
    std::string _fault;
    bool _isClosing = false;
    std::thread _thread;
};
