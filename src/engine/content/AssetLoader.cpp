/*
 * Collects the loaders that stand as static objects in other .cpp files and finds the one that
 * fits a class.
 */
#include "engine/content/AssetLoader.h"

#include "base/Lists.h"

static std::vector<const AssetLoader*>& Loaders() {
    static std::vector<const AssetLoader*> loaders;
    return loaders;
}

AssetLoader::AssetLoader(const ClassInfo& (*assetClass)(), std::string folder, std::vector<std::string> extensions,
                         Decoder decode)
    : Class(assetClass), Folder(std::move(folder)), Extensions(std::move(extensions)), Decode(std::move(decode)) {
    Loaders().push_back(this);
}

AssetMaker (*AssetLoader::DecodeBy)(const AssetLoader& loader, AssetFile& file) =
    [](const AssetLoader& loader, AssetFile& file) { return loader.Decode(file); };

const std::vector<const AssetLoader*>& AssetLoader::All() {
    return Loaders();
}

const AssetLoader* AssetLoader::Find(const ClassInfo& assetClass) {
    // Goes from the class up through its bases, so the nearest loader wins.
    for (const ClassInfo* info = &assetClass; info; info = info->Base()) {
        if (auto found = Lists::Find(Loaders(), info, [](const AssetLoader* loader) { return &loader->Class(); }))
            return found;
    }
    return nullptr;
}
