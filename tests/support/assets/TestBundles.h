#pragma once

#include <string>

#include "assets/AssetCatalog.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

// Content that reaches the client through bundles. Files are written as in the real folder, then packed:
//
//     TestBundles content;
//     content.Write("Common000/Cards/Art/Fire.png", TestBundles::PictureFile());
//     content.Pack();
//     auto catalog = content.StartCatalog(client);
//
class TestBundles : public TestContent {
public:
    // For the platform that the client thinks it runs on: to where it finds shipped bundles, or for a server.
    void Pack();
    // What a server hands out, in a folder for each platform.
    std::string ServedFolder() const;
    Ptr<BundleVersionInfo> Versions() const;

    // On a platform that downloads bundles, the address of their server must be set before.
    Ref<AssetCatalog> StartCatalog(TestClient& client) const;

    // A small one.
    static std::string PictureFile();

private:
    std::string PackedFolder() const;
};
