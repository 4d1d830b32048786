/*
 * Serves the pictures of the shop's offers over GET, as single image files from the content folder
 * or as bundles packed in memory. The bundles and the StoreBundles manifest, which holds the hash
 * of each, lie in one table. It is built once from ShopOffers and then only read.
 */
#include "localserver/shop/ShopPictures.h"

#include <map>

#include "base/Files.h"
#include "engine/content/BundleFile.h"
#include "engine/content/ContentManifest.h"
#include "localserver/shop/ShopOffers.h"

namespace LocalServer {

namespace {

std::map<std::string, std::string> PackPictures() {
    std::map<std::string, std::string> bundles;
    auto manifest = Make<ContentManifest>();
    for (const ShopOffer& offer : ShopOffers()) {
        BundleWriter writer;
        writer.Add("pictures", offer.Key + Files::ExtensionOf(offer.Picture),
                   Files::Read(Files::Join(Files::ContentFolder(), offer.Picture)).value_or(""));
        const std::string& bytes = bundles[offer.Key] = writer.Finish();
        // The hash is taken of the finished bytes, the same ones that are sent. The manifest can
        // therefore be packed only after the loop.
        manifest->Bundles[offer.Key].Hash = ContentHash::Of(bytes).ToText();
    }
    BundleWriter writer;
    writer.AddRecord("AssetBundleManifest", manifest);
    bundles["StoreBundles"] = writer.Finish();
    return bundles;
}

ServerReply ServePictureBundle(const ServerRequest& request) {
    static const std::map<std::string, std::string> bundles = PackPictures();
    // Only what follows the last slash is looked up, so whatever folders stand before it, the same
    // key gives the same bytes.
    auto bundle = bundles.find(request.Path.substr(request.Path.rfind('/') + 1));
    if (bundle == bundles.end())
        return {.Status = 404};
    ServerReply reply{.ContentType = "application/octet-stream"};
    reply.Body = bundle->second;
    return reply;
}

ServerReply ServePicture(const ServerRequest& request) {
    // The pattern under which this handler is added begins with the same prefix, so the path is
    // long enough to cut it off.
    const ShopOffer* offer = FindOffer(std::string_view(request.Path).substr(ShopPictures::Single.size()));
    if (!offer)
        return {.Status = 404};
    return {.ContentType = offer->Picture.ends_with(".png") ? "image/png" : "image/jpeg",
            .File = Files::Join(Files::ContentFolder(), offer->Picture)};
}

const BackendPart pictures([](LocalBackend& backend) {
    backend.Handlers().Add("GET", std::string(ShopPictures::Single) + "*", &ServePicture);
    backend.Handlers().Add("GET", std::string(ShopPictures::Bundles) + "*", &ServePictureBundle);
});

}  // namespace

}  // namespace LocalServer
