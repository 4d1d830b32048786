#include "ui/WebPages.h"

#include "base/ClassWide.h"
#include "engine/content/AssetCache.h"

DESCRIBE(WebPages) {
    FIELD(Site);
    FIELD(Forum);
    FIELD(News);
    FIELD(ShortPrivacy);
    FIELD(Facebook);
    FIELD(Twitter);
    FIELD(Instagram);
}

const WebPages& WebPages::Get() {
    static ClassWide<Asset<WebPages>> pages;
    if (!*pages)
        *pages = AssetCache::Load<WebPages>("WebPages");
    if (!*pages)
        *pages = Make<WebPages>();
    return **pages;
}
