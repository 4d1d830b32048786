#pragma once

#include "config/loading/GameConfigAssetLoader.h"

// Updates loaders frame by frame until all have finished.
class WaitOnLoads {
public:
    void Add(std::unique_ptr<IGameConfigAssetLoader> load) { _loads.push_back(std::move(load)); }
    // Once a frame. False one frame after the last loader has finished.
    bool MoveNext();

private:
    std::vector<std::unique_ptr<IGameConfigAssetLoader>> _loads;
    bool _isDone = false;
};

// Brings the shipped content into a configuration while frames go on. Whoever starts it updates it in a routine:
//     auto load = GameManager::Instance().Initialize();
//     while (!load->Update())
//         co_await NextFrame();
// Dropped before its end, it leaves the configuration as it is.
class GameConfigurationLoad {
public:
    explicit GameConfigurationLoad(Ptr<GameConfiguration> config, std::endian byteOrder = std::endian::native);

    // Once a frame. True when the load has ended, whatever came of it.
    bool Update();

    // A device of the other byte order gets no content. The start-up tells the player why.
    bool IsDeviceRefused() const { return _byteOrder != std::endian::little; }

private:
    Ptr<GameConfiguration> _config;
    std::endian _byteOrder;
    // The thread that reads has a share in it, and fills it.
    std::shared_ptr<Ptr<GameConfiguration>> _loaded = std::make_shared<Ptr<GameConfiguration>>();
    JobManager _jobManager{1};
    WaitOnLoads _waiter;
};
