#pragma once

#include "base/ContentReader.h"
#include "engine/content/AssetLoader.h"

// Reads authored values that name assets. First a worker finds out which ones, then the main thread reads the values.
class AssetReader : public ContentReader {
public:
    AssetReader(const NeededAssets& assets, std::vector<std::string>& errors)
        : ContentReader(errors), _assets(assets) {}

    // On a worker: asks for the assets that stand in a value or in the fields of an object.
    static void Require(AssetFile& file, const ContentNode& node, const FieldType& type);
    static void RequireFields(AssetFile& file, const ContentNode& map, const ClassInfo& info);

    // An AssetLoader for a described class uses this: the file holds the fields of one record. "$type" names a derived
    // class.
    static AssetMaker DecodeRecord(AssetFile& file);

protected:
    std::string ReadOpen(const ContentNode& node, const FieldType& type, void* value) override;

private:
    const NeededAssets& _assets;
};
