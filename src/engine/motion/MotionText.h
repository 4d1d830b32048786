#pragma once

#include <optional>
#include <string>

#include "base/Log.h"
#include "engine/content/AssetReader.h"

// Authored motion is short to write. This brings it into the form of the records that it fills:
//
//     {path: Coin, field: position.y, keys: [[0, 5], [1.2, 0, ease-out]]}     time, value, how it comes there
//     {time: 0.8, call: ReceiveIntValue, value: 1}
//     {class: AnimationTrack, ...}                                            in place of "$type"
//
// A clip without a length ends with its last key or event.
namespace MotionText {

// On a worker. None when the file cannot be read at all.
std::optional<ContentNode> Parse(AssetFile& file);

// For an AssetLoader: the file holds the fields of a T, of which `finish` makes the asset.
template <class T>
AssetMaker Decode(AssetFile& file, Ptr<LoadedAsset> (*finish)(Ptr<T> content, const std::string& path)) {
    auto document = Parse(file);
    if (!document)
        return {};
    AssetReader::RequireFields(file, *document, T::StaticClass());
    return [document = std::move(*document), path = file.Path, finish](const NeededAssets& assets) {
        auto content = Make<T>();
        std::vector<std::string> errors;
        AssetReader(assets, errors).ReadFields(document, T::StaticClass(), content.Get(), path);
        for (std::string& error : errors)
            Log::Error(std::move(error));
        return finish(content, path);
    };
}

}  // namespace MotionText
