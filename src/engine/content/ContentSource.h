#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

// Where files of content lie: the folder that ships with the client, or a bundle. May be read from any thread.
class ContentSource {
public:
    ContentSource();
    ContentSource(const ContentSource&) = delete;
    virtual ~ContentSource() = default;

    // Never given twice.
    const uint32_t Id;

    struct File {
        // The folder of an AssetLoader.
        std::string Kind;
        // Below that folder, without extension.
        std::string Path;
        std::string Extension;
    };
    // None when there is no such file; throws the reason when there is one that cannot be read.
    virtual std::optional<std::string> Read(const File& file) const = 0;
    // The file as its author wrote it, also where a packed form lies beside it.
    virtual std::optional<std::string> ReadAuthored(const File& file) const { return Read(file); }
    virtual bool Has(const File& file) const = 0;
    // For error lines: "pictures/UI/Close.png".
    virtual std::string NameOf(const File& file) const { return file.Kind + "/" + file.Path + file.Extension; }
    // Whether it has the pictures of windows, which are loaded long before they are seen.
    virtual bool HoldsWindows() const { return false; }

    static std::shared_ptr<const ContentSource> OfFolder(const std::string& folder);
    // The client's own content.
    static std::shared_ptr<const ContentSource> Shipped();
    // For what the client's own content lacks, such as scenes to try things out. Before anything is loaded.
    static void AlsoLookIn(const std::string& folder);

    // A bundle of this name in the folder holds files in their packed form and is looked into first.
    static constexpr const char* PackedFiles = "bundles/client.bundle";
};
