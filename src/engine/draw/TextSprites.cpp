/*
 * Keeps sprites for texts by name: Find loads one that was not Set before from "text/" and
 * remembers the result, even an empty one.
 */
#include <map>

#include "base/ClassWide.h"
#include "engine/content/AssetCache.h"
#include "engine/draw/TextLayout.h"

static ClassWide<std::map<std::string, Asset<Sprite>>> known;

void TextSprites::Set(const std::string& name, Asset<Sprite> sprite) {
    (*known)[name] = std::move(sprite);
}

Asset<Sprite> TextSprites::Find(const std::string& name) {
    auto [found, isNew] = known->try_emplace(name);
    if (isNew)
        found->second = AssetCache::Load<Sprite>("text/" + name);
    return found->second;
}
