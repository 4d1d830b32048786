/*
 * Reads records in two steps that walk the same document by the types of its fields. On a worker,
 * DecodeRecord parses the file and notes in file.Needs which assets it names. The function it
 * returns runs later on the main thread: it creates the record and fills its fields, and ReadOpen
 * takes each named asset from those loaded by then.
 */
#include "engine/content/AssetReader.h"

#include <stdexcept>

#include "base/Json.h"
#include "base/Log.h"

// Null when "$type" names a class that is not found, so callers have to check. Without "$type" the
// declared class counts.
static const ClassInfo* ClassOf(const ContentNode& record, const ClassInfo& declared) {
    const ContentNode* type = record.Find("$type");
    return type ? ClassInfo::Find(type->Text) : &declared;
}

// Classes without a loader of their own are read as records.
static const AssetLoader loadsRecords(LoadedAsset::StaticClass, "records", {".yaml", ".json"},
                                      AssetReader::DecodeRecord);

void AssetReader::Require(AssetFile& file, const ContentNode& node, const FieldType& type) {
    switch (type.Kind) {
        case FieldKind::Record:
        case FieldKind::Pointer:
            if (const ClassInfo* info = ClassOf(node, type.Class()))
                RequireFields(file, node, *info);
            break;
        case FieldKind::Optional:
            Require(file, node, *type.Element);
            break;
        case FieldKind::List:
        case FieldKind::Map:
            for (const ContentNode& entry : node.Entries)
                Require(file, entry, *type.Element);
            break;
        case FieldKind::Open:
            // Anything but text is passed over here without an error; ReadOpen reports it when the
            // value is read.
            if (type.Open == &AssetKind && node.Kind == ContentKind::Text)
                file.Needs.push_back({&type.Class(), node.Text});
            break;
        default:
            break;
    }
}

void AssetReader::RequireFields(AssetFile& file, const ContentNode& map, const ClassInfo& info) {
    // Keys that match no field ask for nothing.
    for (const ContentNode& entry : map.Entries) {
        if (const Field* field = info.FindField(entry.Key))
            Require(file, entry, *field->Type);
    }
}

AssetMaker AssetReader::DecodeRecord(AssetFile& file) {
    if (file.Name.ends_with(".json")) {
        // The record is complete after this, so no needs are noted and the function only hands it
        // over.
        auto record = Json::Read<Ptr<LoadedAsset>>(file.Read());
        return [record](const NeededAssets&) { return record; };
    }

    auto document = ContentNode::Parse(file.Read(), file.Name, file.Errors);
    if (!document)
        return {};
    const ClassInfo* info = ClassOf(*document, file.Class);
    // "$type" comes from the file and can name a class that is no asset or cannot be created.
    if (!info || !info->Is(LoadedAsset::StaticClass()) || !info->CanCreate())
        throw std::runtime_error("holds a record of a class that is not known");
    RequireFields(file, *document, *info);

    // The document moves into the function, because the values are read only after the needs are
    // loaded.
    return [document = std::move(*document), info](const NeededAssets& assets) {
        auto record = info->CreateRecord().As<LoadedAsset>();
        std::vector<std::string> errors;
        // dynamic_cast<void*> gives the start of the whole object, even where its LoadedAsset part
        // lies further in.
        AssetReader(assets, errors).ReadFields(document, *info, dynamic_cast<void*>(record.Get()), info->Name());
        for (std::string& error : errors)
            Log::Error(std::move(error));
        return record;
    };
}

std::string AssetReader::ReadOpen(const ContentNode& node, const FieldType& type, void* value) {
    if (type.Open != &AssetKind)
        return ContentReader::ReadOpen(node, type, value);
    if (node.Kind != ContentKind::Text)
        return "expected the name of a " + type.Class().Name();
    // Class and text must be the same pair that Require noted, or the asset is not among the
    // needs.
    Ptr<LoadedAsset> asset = _assets.Find(type.Class(), node.Text);
    if (!asset)
        return "there is no " + type.Class().Name() + " " + node.Text;
    type.Pointer->Set(value, asset.Get());
    return {};
}
