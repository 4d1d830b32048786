#include "engine/draw/PictureFile.h"

#include <algorithm>
#include <atomic>
#include <tuple>
#include <utility>

#include "base/Log.h"
#include "engine/content/Workers.h"
#include "engine/draw/Atlas.h"

// A plain brown picture in place of a damaged one. It has the same size, because the atlas may have kept a place for
// it. Pictures too large for the atlas are stretched from one pixel: they may be missing for want of memory.
static Picture StandIn(int width, int height) {
    constexpr uint8_t Brown[] = {98, 86, 72, 255};
    const bool isLarge = std::max(width, height) > Atlas::LargestPicture;
    Picture picture(isLarge ? 1 : width, isLarge ? 1 : height);
    for (size_t i = 0; i < picture.Pixels.size(); i++)
        picture.Pixels[i] = Brown[i % 4];
    return picture;
}

struct PictureFile::Work {
    const std::shared_ptr<const std::string> Bytes;
    std::atomic<bool> IsTaken = false;
    std::atomic<bool> IsDone = false;
    std::vector<Picture> Pictures = {};
    std::string Fault = {};

    void Run() {
        if (IsTaken.exchange(true))
            return;
        const EndOfWork end(IsDone);
        try {
            Picture picture = Picture::Decode(*Bytes);
            if (std::max(picture.Width, picture.Height) > Atlas::LargestPicture)
                Pictures = Picture::WithSmallerCopies(std::move(picture));
            else
                Pictures.push_back(std::move(picture));
        } catch (const std::exception& error) {
            Fault = error.what();
        }
    }
};

PictureFile::PictureFile(std::string bytes, std::string name)
    : _bytes(std::make_shared<const std::string>(std::move(bytes))), _name(std::move(name)) {
    std::tie(_width, _height) = Picture::SizeOf(*_bytes);
}

PictureFile::PictureFile(const PictureFile& other)
    : _bytes(other._bytes), _name(other._name), _width(other._width), _height(other._height) {}

PictureFile::~PictureFile() {
    DropDecoded();
}

const std::shared_ptr<PictureFile::Work>& PictureFile::CurrentWork() {
    if (!_work)
        _work = std::make_shared<Work>(_bytes);
    return _work;
}

void PictureFile::Decode() {
    if (!_work)
        Workers::Run([work = CurrentWork()] { work->Run(); });
}

void PictureFile::DropDecoded() {
    // A worker that hasn't begun yet will do nothing.
    if (_work)
        _work->IsTaken = true;
    _work = nullptr;
}

std::vector<Picture> PictureFile::Take() {
    CurrentWork()->Run();
    _work->IsDone.wait(false);
    std::shared_ptr<Work> work = std::exchange(_work, nullptr);
    if (!work->Pictures.empty())
        return std::move(work->Pictures);
    Log::Error(_name + ": " + work->Fault + "; a stand-in is shown.");
    return {StandIn(_width, _height)};
}

Picture PictureFile::Read() const {
    try {
        return Picture::Decode(*_bytes);
    } catch (const std::exception& error) {
        Log::Error(_name + ": " + error.what());
        return {};
    }
}
