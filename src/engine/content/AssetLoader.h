#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Asset.h"

class AssetLoad;
class ContentSource;

// What an asset asked for while its file was decoded.
class NeededAssets {
public:
    // None when there is no such asset.
    template <class T>
    Asset<T> Get(std::string_view path) const {
        return Find(T::StaticClass(), path).template As<T>();
    }
    Ptr<LoadedAsset> Find(const ClassInfo& assetClass, std::string_view path) const;

private:
    friend class AssetLoad;

    std::map<std::pair<const ClassInfo*, std::string>, Ptr<AssetLoad>> _loads;
};

// Makes the asset of what was decoded, on the main thread, once all that it needs is loaded. May throw.
using AssetMaker = std::function<Ptr<LoadedAsset>(const NeededAssets& needs)>;

// One file of content while a worker decodes it.
struct AssetFile {
    struct Need {
        const ClassInfo* Class;
        std::string Path;
    };

    // As users name it: below the folder of its kind, without extension.
    std::string Path;
    // For error lines: "pictures/UI/Close.png".
    std::string Name;
    // Its bytes. Some kinds only want to know that the file is there.
    std::function<std::string()> Read;
    // The class that was asked for: the loader's own or one derived from it.
    const ClassInfo& Class;
    const ContentSource& Source;

    // Mistakes that leave the rest usable; each becomes a line in the log.
    std::vector<std::string> Errors;
    std::vector<Need> Needs;

    // The asset is made after this one is loaded, too.
    template <class T>
    void Require(std::string path) {
        Needs.push_back({&T::StaticClass(), std::move(path)});
    }
};

// How assets of one class come to life. Stands as a static object in the `.cpp` file of that class:
//
//     static const AssetLoader loadsTextures(Texture::StaticClass, "pictures", {".png", ".jpg"}, [](AssetFile& file) {
//         return [picture = Picture::Decode(file.Read())](const NeededAssets&) { return Make<Texture>(picture); };
//     });
//
// The function given here runs on a worker: it turns the file into plain data and touches no object or asset. When the
// file is broken it throws the reason.
class AssetLoader {
public:
    using Decoder = std::function<AssetMaker(AssetFile& file)>;

    // `folder` lies below the content folder. The first extension that exists counts.
    AssetLoader(const ClassInfo& (*assetClass)(), std::string folder, std::vector<std::string> extensions,
                Decoder decode);
    AssetLoader(const AssetLoader&) = delete;

    const ClassInfo& (*const Class)();
    const std::string Folder;
    const std::vector<std::string> Extensions;
    const Decoder Decode;
    // How the cache calls `Decode`. Tests put in a function that keeps what came of a file.
    static AssetMaker (*DecodeBy)(const AssetLoader& loader, AssetFile& file);

    // The loader of the class, or of its nearest base that has one; may be none.
    static const AssetLoader* Find(const ClassInfo& assetClass);
    static const std::vector<const AssetLoader*>& All();
};
