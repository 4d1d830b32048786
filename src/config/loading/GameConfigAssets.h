#pragma once

#include <memory>
#include <string>

// The load of one asset, which goes on by itself.
class GameConfigAsset {
public:
    virtual ~GameConfigAsset() = default;
    virtual bool IsDone() const = 0;
    // Once it is done; none when the asset could not be loaded.
    virtual std::shared_ptr<const std::string> Bytes() const = 0;
};

// Where the shipped content comes from. A later floor brings one, which stands as a static object in a `.cpp` file.
class GameConfigAssets {
public:
    GameConfigAssets();
    GameConfigAssets(const GameConfigAssets&) = delete;
    virtual ~GameConfigAssets();

    // `path` comes without its extension. None, with a log line, for an unknown one.
    virtual std::shared_ptr<GameConfigAsset> Load(const std::string& path, const std::string& extension) = 0;

    // The newest one; may be none.
    static GameConfigAssets* Instance();

private:
    // Is the newest one again when this one goes.
    GameConfigAssets* _before;
};
