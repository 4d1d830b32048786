/*
 * Finds files of content by kind, path and extension. A folder source asks its packed bundle
 * first, then looks for loose files in its own folder and after that in the one set by AlsoLookIn.
 * Templates can also be found by bare name, through an index that is filled on first need and kept
 * as long as the source.
 */
#include "engine/content/ContentSource.h"

#include <atomic>
#include <filesystem>
#include <map>
#include <mutex>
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

// Windows and their parts are sorted into folders, and found by their bare names all the same.
class BareTemplates {
public:
    static constexpr const char* Kind = "templates";

    // Below the content folder. More than one is a mistake of the authors.
    const std::vector<std::string>& FilesNamed(const std::string& folder, const std::string& fileName) const {
        std::scoped_lock lock(_mutex);
        // The folder is listed once, on the first question about it, so files added later are not
        // noticed by this source.
        auto [names, isNew] = _namesByFolder.try_emplace(folder);
        if (isNew) {
            // "templates/UI/Shop/Close.yaml" is kept under "Close.yaml". Cutting off the folder
            // and its slash gives the same form as the paths that PlaceOf builds.
            for (const std::string& file : Files::List(Files::Join(folder, Files::Join(Kind, "UI"))))
                names->second[std::filesystem::path(file).filename()].push_back(file.substr(folder.size() + 1));
        }
        // The reference is used after the lock is released. That works because a map does not move
        // its values when others are added, and a filled list does not change.
        return names->second[fileName];
    }

private:
    mutable std::mutex _mutex;
    mutable std::map<std::string, std::map<std::string, std::vector<std::string>>> _namesByFolder;
};

class ContentFolder final : public ContentSource {
public:
    explicit ContentFolder(std::string folder) : _folder(std::move(folder)) {
        std::string packed = Files::Join(_folder, PackedFiles);
        if (!Files::Exists(packed))
            return;
        // A bundle that fails to open leaves _packed null, so loose files are still found.
        try {
            _packed = std::make_unique<BundleFile>(packed);
        } catch (const std::exception& error) {
            Log::Error(packed + ": " + error.what() + "; what it holds is missing");
        }
    }

    std::optional<std::string> Read(const File& file) const override {
        return _packed && _packed->Has(file) ? _packed->Read(file) : ReadAuthored(file);
    }

    std::optional<std::string> ReadAuthored(const File& file) const override {
        Place place = PlaceOf(file);
        if (place.Files.empty())
            return std::nullopt;
        // This happens with bare names alone, as an exact path gives one file. Guessing would hide
        // one of the two.
        if (place.Files.size() > 1)
            throw std::runtime_error("the name stands twice: " + place.Files[0] + " and " + place.Files[1]);
        auto bytes = Files::Read(Files::Join(place.Folder, place.Files[0]));
        // PlaceOf has just found the file, so failing here is an error and not the same as having
        // none.
        if (!bytes)
            throw std::runtime_error("cannot be read");
        return bytes;
    }

    bool Has(const File& file) const override {
        return (_packed && _packed->Has(file)) || !PlaceOf(file).Files.empty();
    }

    std::string NameOf(const File& file) const override {
        Place place = PlaceOf(file);
        return place.Files.empty() ? ContentSource::NameOf(file) : place.Files[0];
    }

    bool HoldsWindows() const override { return true; }

private:
    struct Place {
        std::string Folder;
        std::vector<std::string> Files;
    };

    Place PlaceOf(const File& file) const {
        const std::string name = file.Path + file.Extension, below = Files::Join(file.Kind, name);
        // A bare name found in the first folder wins over an exact path in the second.
        for (const std::string& folder : {_folder, OtherFolder()}) {
            if (folder.empty())
                continue;
            if (Files::Exists(Files::Join(folder, below)))
                return {folder, {below}};
            if (file.Kind != BareTemplates::Kind || file.Path.find('/') != std::string::npos)
                continue;
            if (const auto& files = _bareTemplates.FilesNamed(folder, name); !files.empty())
                return {folder, files};
        }
        return {};
    }

    BareTemplates _bareTemplates;
    const std::string _folder;
    std::unique_ptr<BundleFile> _packed;
};

}  // namespace

ContentSource::ContentSource()
    : Id([] {
          static std::atomic<uint32_t> last;
          return ++last;
      }()) {}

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
    // A new source gets a new Id, so what was cached under the old one is not mistaken for its
    // content.
    if (!source || folder != current) {
        source = OfFolder(current);
        folder = current;
    }
    return source;
}
