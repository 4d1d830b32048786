/*
 * Turns an asset request into parsed content. `BeginLoad` starts the request, `Update` polls it
 * and, once there are bytes, calls `Deserialize`, which reads them in place or as a job. A request
 * that failed or was never made ends like a successful one, so only the callback tells that
 * content has come.
 */
#include "config/loading/GameConfigAssetLoader.h"

#include "base/Log.h"
#include "config/binary/BinaryReader.h"

void GameConfigAssetLoader::BeginLoad(std::string_view folder, const std::string& filename, const char* extension) {
    if (GameConfigAssets* assets = GameConfigAssets::Instance())
        _operation = assets->Load(std::string(folder) + filename, extension);
    if (!_operation)
        Log::Error("FAILED TO LOAD GAME CONFIG ASSET: " + filename);
}

bool GameConfigAssetLoader::Update() {
    if (_operation && !_operation->IsDone())
        return false;
    // Nothing records that the bytes were read: another call after true would deserialize them
    // again, so the caller must stop there.
    if (Bytes())
        Deserialize();
    return true;
}

std::shared_ptr<const std::string> GameConfigAssetLoader::Bytes() const {
    return _operation ? _operation->Bytes() : nullptr;
}

GameConfigBinaryAssetLoader::GameConfigBinaryAssetLoader(JobManager* jobManager, const std::string& binaryFilename,
                                                         DoneOperation doneOperation, std::endian byteOrder)
    : _jobManager(jobManager), _doneOperation(std::move(doneOperation)) {
    // No request is made then, so the first `Update` already answers true.
    if (byteOrder != std::endian::little) {
        Log::Error("GameConfig Load Failed: Big Endian devices are not supported.");
        return;
    }
    BeginLoad(GameConfiguration::BinaryAssetPath, binaryFilename, "bytes");
}

Ptr<GameConfiguration> GameConfigBinaryAssetLoader::GetAssetData() const {
    auto bytes = Bytes();
    return bytes ? ReadBinaryForm<GameConfiguration>(*bytes) : nullptr;
}

void GameConfigBinaryAssetLoader::Deserialize() {
    if (!_jobManager) {
        // Without a job manager a broken form throws out of `Update`.
        if (auto loaded = GetAssetData())
            _doneOperation(loaded);
        return;
    }
    // Captures shares and copies instead of `this`, because the loader may be destroyed before the
    // job runs.
    _jobManager->Enqueue([bytes = Bytes(), done = _doneOperation] {
        Ptr<GameConfiguration> loaded;
        try {
            loaded = ReadBinaryForm<GameConfiguration>(*bytes);
        } catch (const std::exception& exception) {
            Log::Error(std::string("exception: ") + exception.what());
        }
        if (loaded)
            done(loaded);
    });
}
