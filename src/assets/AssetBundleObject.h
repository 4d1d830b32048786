#pragma once

#include <list>
#include <string>
#include <string_view>
#include <vector>

#include "assets/HeldLoad.h"
#include "engine/SceneObject.h"

ENUM(AssetObjectLoadState, int32_t, None, Loading, Loaded, Unloaded, Error);
ENUM(AssetObjectType, int32_t, GameObject, AudioClip, VideoClip, AnimationClip, TextAsset, Texture, Material, Shader,
     Sprite);

// Names an asset in a scene or template that is not loaded along with it, but when somebody asks for it:
//
//     _playmat: {_type: GameObject, _assetPath: Common000/Playmats/Original.prefab}
class AssetBundleObject : public Record {
    DESCRIBED(AssetBundleObject, Record)

public:
    // Goes on with a load that runs. None when there is no such asset; that stays so.
    AssetCatalog::LoadOperation Load();
    // Ends one frame after the last of them has loaded or failed. Some may be none.
    static Routine Load(std::vector<Ptr<AssetBundleObject>> objects);

    // True also before the load was begun. One that has failed is logged each time.
    bool IsLoading();
    AssetObjectLoadState GetLoadState();
    // None unless it is loaded.
    template <class T>
    Asset<T> GetAsset() {
        return GetLoadState() == AssetObjectLoadState::Loaded ? _loadOperation->GetAsset<T>() : nullptr;
    }
    // A copy of the loaded template; none when no template is loaded.
    Ref<SceneObject> CreateNewInstance(SceneObject* parent);
    // A copy of the loaded material, for whoever wants to change it. Assets of other kinds never change.
    template <class T>
    Asset<T> CreateNewInstance() {
        auto original = GetAsset<T>();
        return original ? original->Copy() : nullptr;
    }
    // Along with all instances. The bundle stays open as long as this record is there.
    void UnloadAsset();

    const std::string& GetFullPath() const { return _assetPath; }
    std::string GetLoadPath() const;
    std::string GetAssetName(bool withExtension = false) const;
    const ClassInfo& GetAssetType() const { return TypeFromString(_type); }
    std::string GetBundleName() const { return _loadOperation ? _loadOperation->AssetBundleName() : ""; }

    // The class for the name of an AssetObjectType, without regard to case. Other names stand for any asset.
    static const ClassInfo& TypeFromString(std::string_view value);

private:
    std::string _type;
    // With its extension.
    std::string _assetPath;
    // For the authors' tools.
    std::string _fileGuid;

    AssetObjectLoadState _state = AssetObjectLoadState::None;
    std::vector<Ref<SceneObject>> _instances;
    AssetCatalog::LoadOperation _loadOperation;
    // All loads that were begun. Each holds a reference to the bundle.
    std::list<HeldLoad> _loads;
};
