#pragma once

#include <bit>
#include <functional>

#include "config/GameConfiguration.h"
#include "config/loading/GameConfigAssets.h"
#include "config/loading/JobManager.h"

class IGameConfigAssetLoader {
public:
    virtual ~IGameConfigAssetLoader() = default;
    // Once a frame until it answers true: the loader has finished, whatever came of it.
    virtual bool Update() = 0;
};

// Fetches the shipped form and reads it on a thread of the job manager.
class GameConfigBinaryAssetLoader final : public IGameConfigAssetLoader {
public:
    // Called on that thread, and perhaps when the loader is long gone.
    using DoneOperation = std::function<void(const Ptr<GameConfiguration>& loaded)>;

    // A device of the other byte order loads nothing.
    GameConfigBinaryAssetLoader(JobManager& jobManager, const std::string& binaryFilename, DoneOperation doneOperation,
                                std::endian byteOrder);

    bool Update() override;

private:
    void Deserialize();

    JobManager& _jobManager;
    std::shared_ptr<GameConfigAsset> _operation;
    DoneOperation _doneOperation;
};
