#pragma once

#include <bit>
#include <functional>
#include <optional>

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
    // None until the asset is there.
    std::shared_ptr<const std::string> Bytes() const;

private:
    virtual void Deserialize() = 0;

    std::shared_ptr<GameConfigAsset> _operation;
};

// Fetches a section that ships as JSON. In reserve.
template <class T>
class GameConfigJSONLoader final : public GameConfigAssetLoader {
public:
    GameConfigJSONLoader(const std::string& filename, std::function<void(T)> doneOperation)
        : _doneOperation(std::move(doneOperation)) {
        BeginLoad(GameConfiguration::DerivedAssetPath, filename, "json");
    }

    // None until the section is there, and when it is only null. Throws for a broken one, and so does `Update`.
    std::optional<T> GetAssetData() const {
        auto text = Bytes();
        return text ? SourceForm::LoadJSONString<T>(*text) : std::nullopt;
    }

private:
    void Deserialize() override {
        if (auto section = GetAssetData())
            _doneOperation(*std::move(section));
    }

    std::function<void(T)> _doneOperation;
};

// Fetches the shipped form and reads it on a thread of the job manager, or within `Update` if it is given none.
class GameConfigBinaryAssetLoader final : public GameConfigAssetLoader {
public:
    // Called on that thread, and perhaps when the loader is long gone.
    using DoneOperation = std::function<void(const Ptr<GameConfiguration>& loaded)>;

    // A device of the other byte order loads nothing.
    GameConfigBinaryAssetLoader(JobManager* jobManager, const std::string& binaryFilename, DoneOperation doneOperation,
                                std::endian byteOrder);

    // Reads the content here and now. None until it is there; throws for a broken one.
    Ptr<GameConfiguration> GetAssetData() const;

private:
    void Deserialize() override;

    JobManager* _jobManager;
    DoneOperation _doneOperation;
};
