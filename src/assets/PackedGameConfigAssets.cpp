/*
 * Serves the files of the game's configuration out of asset bundles. Load starts an asynchronous
 * load and wraps it in an object that is asked whether it is done and then for its bytes.
 */
#include "assets/AssetCatalog.h"
#include "base/Log.h"
#include "config/loading/GameConfigAssets.h"
#include "engine/content/TextAsset.h"

namespace {

class PackedAsset final : public GameConfigAsset {
public:
    explicit PackedAsset(AssetCatalog::LoadOperation load) : _load(std::move(load)) {}
    // The asset holds its reference to the bundle for as long as it lives.
    ~PackedAsset() override { AssetBundleLoadAssetOperation::Unload(_load); }

    bool IsDone() const override { return _load->IsDone(); }

    std::shared_ptr<const std::string> Bytes() const override {
        // The wanted type is not remembered, so text is tried first and raw bytes second. Text is
        // copied into a new string, while bytes are shared with the asset.
        if (auto section = _load->GetAsset<TextAsset>())
            return std::make_shared<const std::string>(section->Text);
        auto asset = _load->GetAsset<BytesAsset>();
        return asset ? asset->Bytes : nullptr;
    }

private:
    AssetCatalog::LoadOperation _load;
};

// Lets the game's configuration come from bundles like everything else.
class PackedAssets final : public GameConfigAssets {
public:
    std::shared_ptr<GameConfigAsset> Load(const std::string& path, const std::string& extension) override {
        if (!AssetCatalog::IsReady()) {
            Log::Error(path + " was asked for before the catalog of assets was there.");
            return nullptr;
        }
        // The extension is compared without a dot.
        const ClassInfo& type = extension == "json" ? TextAsset::StaticClass() : BytesAsset::StaticClass();
        auto load = AssetCatalog::Instance()->LoadAssetFromPathAsync(path, type, extension);
        return load ? std::make_shared<PackedAsset>(load) : nullptr;
    }
};
const PackedAssets packedAssets;

}  // namespace
