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

    // `kind` is the folder of an AssetLoader, `path` lies below it without extension. None when there is no such file;
    // throws the reason when there is one that cannot be read.
    virtual std::optional<std::string> Read(const std::string& kind, const std::string& path,
                                            const std::string& extension) const = 0;
    // The same as its author wrote it, where there is a packed form, too.
    virtual std::optional<std::string> ReadAuthored(const std::string& kind, const std::string& path,
                                                    const std::string& extension) const {
        return Read(kind, path, extension);
    }
    virtual bool Has(const std::string& kind, const std::string& path, const std::string& extension) const = 0;
    // Of a file in error lines.
    virtual std::string NameOf(const std::string& kind, const std::string& path, const std::string& extension) const;
    // Most of what lies here is loaded long before it is seen.
    virtual bool HoldsWindows() const { return false; }

    static std::shared_ptr<const ContentSource> OfFolder(const std::string& folder);
    // The client's own content.
    static std::shared_ptr<const ContentSource> Shipped();
    // For what the client's own content lacks, such as scenes to try things out. Before anything is loaded.
    static void AlsoLookIn(const std::string& folder);

    // A bundle of this name in the folder holds files in their packed form and is looked into first.
    static constexpr const char* PackedFiles = "bundles/client.bundle";
};
