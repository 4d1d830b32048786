/*
 * Spreads the load over frames: the waiter polls the loader, the loader queues a job, the job
 * leaves its result in `_loaded`, and the last `Update` moves that into the configuration on the
 * caller's thread.
 */
#include "config/loading/GameConfigurationLoad.h"

std::unique_ptr<GameConfigurationLoad> GameConfiguration::LoadGameConfigurationAtRuntime() {
    return std::make_unique<GameConfigurationLoad>(Ptr<GameConfiguration>(this));
}

bool WaitOnLoads::MoveNext() {
    if (_isDone)
        return false;
    // Assumes the end until an unfinished loader takes it back. If the only loader finishes in
    // call 3, calls 1 to 3 answer true and call 4 false.
    _isDone = true;
    std::erase_if(_loads, [&](const auto& load) {
        bool hasFinished = load->Update();
        _isDone &= hasFinished;
        return hasFinished;
    });
    return true;
}

GameConfigurationLoad::GameConfigurationLoad(Ptr<GameConfiguration> config, std::endian byteOrder)
    : _config(std::move(config)), _byteOrder(byteOrder) {
    // Holds a share of the result instead of `this`, so the job can still finish after the load is
    // dropped.
    auto finish = [result = _loaded](const Ptr<GameConfiguration>& loaded) {
        // The shipped form has no lane triggers.
        loaded->LaneTriggers.clear();
        loaded->IndexCards();
        *result = loaded;
    };
    _waiter.Add(std::make_unique<GameConfigBinaryAssetLoader>(
        &_jobManager, std::string(GameConfiguration::LittleEndian_GameConfiguration_), finish, byteOrder));
}

bool GameConfigurationLoad::Update() {
    // The waiter is asked first: loaders queue their jobs within `MoveNext`, so a lack of open
    // jobs means nothing before that has ended.
    if (_waiter.MoveNext() || _jobManager.HasOpenJobs())
        return false;
    // The content is put into place only now, so that nobody reads a section while it changes.
    if (Ptr<GameConfiguration> loaded = std::exchange(*_loaded, nullptr))
        *_config = std::move(*loaded);
    // Set even when nothing was loaded.
    _config->initialized = true;
    _jobManager.ReleaseAllThreads();
    return true;
}
