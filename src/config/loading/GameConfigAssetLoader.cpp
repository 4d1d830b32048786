#include "config/loading/GameConfigAssetLoader.h"

#include "base/Log.h"
#include "config/binary/BinaryReader.h"

GameConfigBinaryAssetLoader::GameConfigBinaryAssetLoader(JobManager& jobManager, const std::string& binaryFilename,
                                                         DoneOperation doneOperation, std::endian byteOrder)
    : _jobManager(jobManager), _doneOperation(std::move(doneOperation)) {
    if (byteOrder != std::endian::little) {
        Log::Error("GameConfig Load Failed: Big Endian devices are not supported.");
        return;
    }
    if (GameConfigAssets* assets = GameConfigAssets::Instance())
        _operation = assets->Load(std::string(GameConfiguration::BinaryAssetPath) + binaryFilename, "bytes");
    if (!_operation)
        Log::Error("FAILED TO LOAD GAME CONFIG ASSET: " + binaryFilename);
}

bool GameConfigBinaryAssetLoader::Update() {
    if (_operation && !_operation->IsDone())
        return false;
    if (_operation)
        Deserialize();
    return true;
}

void GameConfigBinaryAssetLoader::Deserialize() {
    std::shared_ptr<const std::string> bytes = _operation->Bytes();
    if (!bytes)
        return;
    _jobManager.Enqueue([bytes, done = _doneOperation] {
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
