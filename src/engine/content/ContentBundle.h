#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/content/AssetCache.h"

class BundleFile;
class ContentBundle;

// Opens a file on a worker. Ends without a bundle when it is missing or damaged.
class BundleOpening final : public AsyncOperation {
public:
    // With `keepAs` the file is a download: it is checked to the last byte, and then moved there.
    explicit BundleOpening(std::string path, std::string keepAs = {});

    // Like a load, never in the frame that began it.
    bool IsDone() const override;
    // None until it is done.
    Ptr<ContentBundle> Bundle() const;

private:
    struct State;
    std::shared_ptr<State> _state;
};

// An open file with many assets, such as a download. Assets are named by their path or the last part of it, with or
// without extension; capitals do not count.
class ContentBundle final : public Record {
public:
    explicit ContentBundle(std::shared_ptr<const BundleFile> file);
    ~ContentBundle() override;

    static Ptr<BundleOpening> Open(std::string path) { return Make<BundleOpening>(std::move(path)); }

    // None when it is missing here or of another class.
    template <class T>
    Asset<T> Load(std::string_view name) const {
        Ptr<AssetLoad> load = Begin(T::StaticClass(), name);
        load->Finish();
        return load->Get<T>();
    }
    template <class T>
    Ptr<AssetLoad> Begin(std::string_view name) const {
        return Begin(T::StaticClass(), name);
    }
    Ptr<AssetLoad> Begin(const ClassInfo& assetClass, std::string_view name) const;

    // Loading something has found a damaged part of the file. True also after it was closed.
    bool IsDamaged() const;
    // What was loaded stays; nothing more can be loaded.
    void Close();

private:
    std::shared_ptr<const BundleFile> _file;
    bool _wasDamaged = false;
};
