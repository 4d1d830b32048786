/*
 * Loads the addresses at the first request and keeps them for later ones.
 */
#include "ui/WebPages.h"

#include "base/ClassWide.h"
#include "engine/content/AssetCache.h"

DESCRIBE(WebPages, Site, Forum, News, ShortPrivacy, Facebook, Twitter, Instagram);

const WebPages& WebPages::Get() {
    static ClassWide<Asset<WebPages>> pages;
    if (!*pages)
        *pages = AssetCache::Load<WebPages>("WebPages");
    // An empty record takes the place of a missing one, so the reference is valid and loading is
    // not tried again.
    if (!*pages)
        *pages = Make<WebPages>();
    return **pages;
}
