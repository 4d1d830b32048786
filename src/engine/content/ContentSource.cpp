#include "engine/content/ContentSource.h"

#include <atomic>
#include <stdexcept>

#include "base/Files.h"
#include "base/Log.h"
#include "engine/content/BundleFile.h"

namespace {

// Looked into after the content folder.
std::string& OtherFolder() {
    static std::string folder;
    return folder;
}

class ContentFolder final : public ContentSource {
public:
    explicit ContentFolder(std::string folder) : _folder(std::move(folder)) {
        std::string packed = Files::Join(_folder, PackedFiles);
        if (!Files::Exists(packed))
            return;
        try {
            _packed = std::make_unique<BundleFile>(packed);
        } catch (const std::exception& error) {
            Log::Error(packed + ": " + error.what() + "; what it holds is missing");
        }
    }

    std::optional<std::string> Read(const std::string& kind, const std::string& path,
                                    const std::string& extension) const override {
        if (_packed && _packed->Has(kind, path, extension))
            return _packed->Read(kind, path, extension);
        std::string file = FileOf(kind, path, extension);
        auto bytes = Files::Read(file);
        if (!bytes && Files::Exists(file))
            throw std::runtime_error("cannot be read");
        return bytes;
    }

    bool Has(const std::string& kind, const std::string& path, const std::string& extension) const override {
        return (_packed && _packed->Has(kind, path, extension)) || Files::Exists(FileOf(kind, path, extension));
    }

private:
    std::string FileOf(const std::string& kind, const std::string& path, const std::string& extension) const {
        std::string below = Files::Join(kind, path + extension), file = Files::Join(_folder, below);
        return OtherFolder().empty() || Files::Exists(file) ? file : Files::Join(OtherFolder(), below);
    }

    const std::string _folder;
    std::unique_ptr<BundleFile> _packed;
};

}  // namespace

ContentSource::ContentSource()
    : Id([] {
          static std::atomic<uint32_t> last;
          return ++last;
      }()) {}

std::string ContentSource::NameOf(const std::string& kind, const std::string& path,
                                  const std::string& extension) const {
    return kind + "/" + path + extension;
}

std::shared_ptr<const ContentSource> ContentSource::OfFolder(const std::string& folder) {
    return std::make_shared<ContentFolder>(folder);
}

void ContentSource::AlsoLookIn(const std::string& folder) {
    OtherFolder() = folder;
}

std::shared_ptr<const ContentSource> ContentSource::Shipped() {
    static std::string folder;
    static std::shared_ptr<const ContentSource> source;
    std::string current = Files::ContentFolder();
    if (!source || folder != current) {
        source = OfFolder(current);
        folder = current;
    }
    return source;
}
