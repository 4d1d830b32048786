#include "audio/TimelineAudioAssetReceiptHelper.h"

#include <algorithm>

#include "audio/AudioAssetManager.h"

void TimelineAudioAssetReceiptHelper::Load(const std::string& path) {
    auto receipt = AudioAssetManager::Instance()->FxSfxManager->LoadFxSfx(path, 0);
    // Of a sound that several clips play, one receipt is kept. The others hold it until the next scene.
    if (std::ranges::find(_assetLoadData, receipt) == _assetLoadData.end())
        _assetLoadData.push_back(receipt);
}

bool TimelineAudioAssetReceiptHelper::AreLoadsComplete() const {
    auto sounds = AudioAssetManager::Instance()->FxSfxManager;
    return std::ranges::all_of(_assetLoadData, [&](const auto& receipt) { return sounds->IsFinishedLoading(receipt); });
}

void TimelineAudioAssetReceiptHelper::Unload() {
    auto receipts = std::exchange(_assetLoadData, {});
    // When the client ends, the sounds may go before those who used them.
    auto manager = AudioAssetManager::Instance();
    if (!manager)
        return;
    for (auto& receipt : receipts)
        manager->FxSfxManager->UnloadAsset(receipt);
}
