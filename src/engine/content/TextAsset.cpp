/*
 * Loads files unchanged as assets, either as a text or as shared bytes. Both loaders read the file
 * at once and leave only the making of the asset to the function they return.
 */
#include "engine/content/TextAsset.h"

#include "engine/content/AssetLoader.h"

DESCRIBE(TextAsset, Text);
DESCRIBE(BytesAsset) {}

static const AssetLoader loadsTexts(TextAsset::StaticClass, "texts", {".txt", ".json", ".csv", ".xml", ".html"},
                                    [](AssetFile& file) {
                                        return [text = file.Read()](const NeededAssets&) {
                                            auto asset = Make<TextAsset>();
                                            // Each asset gets its own copy of the text.
                                            asset->Text = text;
                                            return asset;
                                        };
                                    });

static const AssetLoader loadsBytes(BytesAsset::StaticClass, "data", {".bytes", ""}, [](AssetFile& file) {
    return [bytes = std::make_shared<const std::string>(file.Read())](const NeededAssets&) {
        auto asset = Make<BytesAsset>();
        // Copies the pointer only, so that large data exists once.
        asset->Bytes = bytes;
        return asset;
    };
});
