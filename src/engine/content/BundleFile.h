#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Asset.h"
#include "engine/content/ContentSource.h"

// The file format of content bundles: a head, a list of the files inside, then their bytes. Each part has a checksum.
// Names are kept in lower case.
class BundleFile final : public ContentSource {
public:
    static constexpr uint32_t Version = 1;

    struct Entry {
        // The folder of its AssetLoader, such as "templates".
        std::string Kind;
        // Below that folder, with extension.
        std::string Path;
        uint64_t Offset = 0;
        uint64_t Size = 0;
        uint32_t Checksum = 0;
    };

    // Throws the reason when the file is missing or damaged.
    explicit BundleFile(const std::string& path);
    ~BundleFile() override;

    // By its path or the last part of that, each with or without extension.
    const Entry* Find(const std::string& kind, const std::string& name) const;
    // Throws when any byte is damaged.
    void CheckAll() const;
    // Reading has found a damaged part.
    bool IsDamaged() const { return _isDamaged; }

    std::optional<std::string> Read(const File& file) const override;
    bool Has(const File& file) const override { return FindExactly(file); }
    std::string NameOf(const File& file) const override { return _name + ":" + ContentSource::NameOf(file); }

private:
    void ReadList();
    std::string ReadBytes(uint64_t offset, uint64_t size) const;
    std::string ReadEntry(const Entry& entry) const;
    const Entry* FindExactly(const File& file) const;

    std::string _name;
    mutable std::atomic<bool> _isDamaged = false;
    int _file;
    uint64_t _size;
    std::vector<Entry> _entries;
    std::multimap<std::string, const Entry*> _byName;
};

// Puts a bundle together, for the packing tool and tests.
class BundleWriter {
public:
    // Mistakes in authored files.
    std::vector<std::string> Errors;

    // Adds the bytes as they are. `path` has an extension.
    void Add(std::string kind, std::string_view path, std::string bytes);
    // A file below `contentFolder`, such as "templates/Cards/Front.yaml". Authored files are put together and packed,
    // so that they load without YAML. It keeps its path below the kind unless `packedAs` gives another.
    void AddFile(const std::string& contentFolder, std::string_view path, std::string_view packedAs = {});

    // A record that is made by code, such as a manifest.
    void AddRecord(std::string_view path, const Ptr<LoadedAsset>& record);

    // The bytes of the bundle.
    std::string Finish() const;

private:
    std::vector<std::pair<BundleFile::Entry, std::string>> _files;
    // By their folders. Each reads a template once, however many files use it.
    std::map<std::string, std::shared_ptr<const ContentSource>> _sources;
};
