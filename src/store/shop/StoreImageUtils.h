#pragma once

#include <functional>
#include <string>

#include "engine/Routine.h"
#include "engine/draw/Sprite.h"

class Image;
struct CatalogItem;

// The pictures of offers: from the network, else one that ships with the client, else a placeholder.
namespace StoreImageUtils {

struct Source {
    // Where the bundles of all platforms lie, or the picture itself.
    std::string Url;
    // The name of the bundle, and of the picture in it.
    std::string Key = {};
    bool IsRawImage = false;

    bool operator==(const Source&) const = default;
};
Source SourceOf(const CatalogItem& item);

// Calls back at most once, and never after it was stopped. The download goes on then.
Routine LoadStoreImageRoutine(Source source, std::function<void(Asset<Sprite>)> callback);
// An AspectFitter beside the image takes the picture's proportions.
Routine LoadInto(Ref<Image> image, Source source);

// Only from the network, and only the placeholder. Without a picture they do not call back.
Routine LoadShopImageFromCDN(Source source, std::function<void(Asset<Sprite>)> callback);
Routine GetPlaceholderImage(std::function<void(Asset<Sprite>)> callback);

std::string GetShippedPath(const std::string& imageUrl);

}  // namespace StoreImageUtils
