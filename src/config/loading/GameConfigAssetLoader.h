#pragma once

#include <bit>
#include <functional>

#include "config/GameConfiguration.h"
#include "config/loading/GameConfigAssets.h"
#include "config/loading/JobManager.h"
#include "config/loading/SourceForm.h"

class IGameConfigAssetLoader {
public:
    virtual ~IGameConfigAssetLoader() = default;
    // Once a frame until it answers true: the loader has finished, whatever came of it.
    virtual bool Update() = 0;
};

// Waits for one asset, and has it read once it is there.
class GameConfigAssetLoader : public IGameConfigAssetLoader {
public:
    bool Update() final;

protected:
    void BeginLoad(std::string_view folder, const std::string& filename, const char* extension);

private:
    virtual void Deserialize(std::shared_ptr<const std::string> bytes) = 0;

    std::shared_ptr<GameConfigAsset> _operation;
};

// Fetches a section that ships as JSON. `Update` throws for a broken one. In reserve.
template <class T>
class GameConfigJSONLoader final : public GameConfigAssetLoader {
public:
    GameConfigJSONLoader(const std::string& filename, std::function<void(T)> doneOperation)
        : _doneOperation(std::move(doneOperation)) {
        BeginLoad(GameConfiguration::DerivedAssetPath, filename, "json");
    }

private:
    void Deserialize(std::shared_ptr<const std::string> bytes) override {
        _doneOperation(SourceForm::LoadJSONString<T>(*bytes));
    }

    std::function<void(T)> _doneOperation;
};

// Fetches the shipped form and reads it on a thread of the job manager.
class GameConfigBinaryAssetLoader final : public GameConfigAssetLoader {
public:
    // Called on that thread, and perhaps when the loader is long gone.
    using DoneOperation = std::function<void(const Ptr<GameConfiguration>& loaded)>;

    // A device of the other byte order loads nothing.
    GameConfigBinaryAssetLoader(JobManager& jobManager, const std::string& binaryFilename, DoneOperation doneOperation,
                                std::endian byteOrder);

private:
    void Deserialize(std::shared_ptr<const std::string> bytes) override;

    JobManager& _jobManager;
    DoneOperation _doneOperation;
};
