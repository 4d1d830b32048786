/*
 * Decodes a film on a thread of its own, a little ahead of the player. The player calls
 * TakePicture with its time, which frees room in the queue and wakes the thread; the thread
 * decodes outside the lock and files the results under it. _access guards the shared state and
 * _changed wakes both sides. MoveTo only leaves a wish in _movesTo, and until the thread has
 * carried it out no picture is given and the film is neither ready nor over.
 */
#include "engine/video/Film.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

Film::Film(MediaPlace place)
    : _sound(std::make_shared<FilmSound>(MediaFile::SoundFormat)),
      _thread([this, place = std::move(place)] { Run(place); }) {}

Film::~Film() {
    {
        // Set under the lock, so that the thread can't miss it between testing its condition and
        // falling asleep.
        std::lock_guard lock(_access);
        _isClosing = true;
    }
    _changed.notify_all();
    // The thread uses the members, so it must have ended before they go.
    _thread.join();
}

// --- For the player ---

bool Film::IsReady() const {
    std::lock_guard lock(_access);
    return !_movesTo && (!_images.empty() || _hasAllImages);
}

std::string Film::Fault() const {
    std::lock_guard lock(_access);
    return _fault;
}

std::optional<Picture> Film::TakePicture(double now) {
    _sound->SetPosition(now);
    std::lock_guard lock(_access);
    _changed.notify_all();
    _now = now;
    if (_movesTo)
        return std::nullopt;
    std::optional<Picture> seen;
    // Passes over pictures that are already outdated: with starts 0, 0.04 and 0.08 and now at
    // 0.05, the second is returned and the third stays. After a move the first picture is shown
    // even if it starts later than now.
    while (!_images.empty() && (_images.front().Start <= now || std::exchange(_showsNext, false))) {
        seen = std::move(_images.front().Picture);
        _images.pop_front();
        _showsNext = false;
    }
    return seen;
}

bool Film::IsOver(double now) const {
    std::lock_guard lock(_access);
    return !_movesTo && _hasAllImages && _hasAllSound && _images.empty() && now >= _end;
}

void Film::MoveTo(double seconds) {
    std::lock_guard lock(_access);
    _movesTo = std::max(0.0, seconds);
    _now = *_movesTo;
    _images.clear();
    _showsNext = true;
    _changed.notify_all();
}

void Film::WaitForThread() const {
    std::unique_lock lock(_access);
    _changed.notify_all();
    _changed.wait(lock, [this] { return IsIdle() || !_fault.empty(); });
}

// --- The thread ---

bool Film::WantsImage() const {
    constexpr size_t Ahead = 2;
    return !_hasAllImages && _images.size() < Ahead;
}

bool Film::WantsSound() const {
    constexpr double Ahead = 1;
    return !_hasAllSound && _sound->SecondsAhead() < Ahead;
}

void Film::Run(MediaPlace place) {
    std::string fault;
    try {
        MediaFile media(std::move(place));
        DecodeAll(media);
        return;
    } catch (const std::exception& error) {
        fault = error.what();
    }
    // Leaving DecodeAll has released its lock by now, so it can be taken again here.
    std::lock_guard lock(_access);
    _fault = fault;
    _changed.notify_all();
}

void Film::DecodeAll(MediaFile& media) {
    std::unique_lock lock(_access);
    while (!_isClosing) {
        if (_movesTo) {
            Move(media, lock);
        } else if (!IsIdle()) {
            DecodeNext(media, lock);
        } else {
            _changed.notify_all();
            _changed.wait(lock, [this] { return _isClosing || !IsIdle(); });
        }
    }
}

void Film::Move(MediaFile& media, std::unique_lock<std::mutex>& lock) {
    const double place = *_movesTo;
    // Seeking may take long, and the player must not wait for it.
    lock.unlock();
    media.MoveTo(place);
    _sound->Clear();
    lock.lock();
    // Unless it was moved again meanwhile.
    if (_movesTo == place)
        _movesTo.reset();
    // What had been read to its end may have more to give from the new place.
    _hasAllImages = _hasAllSound = false;
}

void Film::DecodeNext(MediaFile& media, std::unique_lock<std::mutex>& lock) {
    const bool wantsImage = WantsImage(), wantsSound = WantsSound();
    lock.unlock();
    auto image = wantsImage ? media.NextImage() : std::nullopt;
    auto sound = wantsSound ? media.NextSound() : std::nullopt;
    lock.lock();
    _hasDecodedImage |= image.has_value();
    // Ends the thread through Run, which keeps the message as the fault.
    if (!_hasDecodedImage)
        throw std::runtime_error("The film has no picture that can be decoded");
    // The film was moved meanwhile, and what was decoded belongs to the old place.
    if (_movesTo)
        return;
    // An empty result means the end only if an image was asked for.
    _hasAllImages |= wantsImage && !image;
    _hasAllSound |= wantsSound && !sound;
    if (image)
        Keep(std::move(*image));
    if (sound)
        Keep(*sound);
}

void Film::Keep(MediaFile::Image image) {
    _end = std::max(_end, image.End);
    // The last picture was due before it could be shown. The new one takes its place, or the pictures would fall behind
    // the sound.
    if (!_images.empty() && _images.back().End <= _now)
        _images.pop_back();
    _images.push_back(std::move(image));
}

void Film::Keep(const MediaFile::Sound& sound) {
    constexpr SoundFormat Format = MediaFile::SoundFormat;
    // Samples count all channels: at 2 channels and a rate of 100, 400 samples last 2 seconds.
    _end = std::max(_end, sound.Start + static_cast<double>(sound.Samples.size()) / (Format.Channels * Format.Rate));
    _sound->Add(sound.Start, sound.Samples);
}
