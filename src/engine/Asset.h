#pragma once

#include <string>

#include "base/Fields.h"

// Something loaded from content by its path: a picture, sound, material, template. Shared and never changed by users.
class LoadedAsset : public Record {
    DESCRIBED(LoadedAsset, Record)

public:
    // Path below the content folder, without extension; empty for what was made at run time.
    const std::string& Path() const { return _path; }
    // Last part of the path, or the name given at run time.
    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }

private:
    friend class AssetCache;

    std::string _path;
    std::string _name;
};

// Counted reference to a loaded asset. In content it is written as the asset's path.
template <class T>
class Asset : public Ptr<T> {
public:
    using Ptr<T>::Ptr;
    Asset(const Ptr<T>& asset) : Ptr<T>(asset) {}
    Asset(Ptr<T>&& asset) : Ptr<T>(std::move(asset)) {}
};

class AssetFieldKind final : public OpenKind {
public:
    std::string Write(const FieldType& type, const void* value) const override;
    // Loads the asset; false when there is none of this path and class.
    bool Read(const FieldType& type, void* value, std::string_view text) const override;
    void Copy(const FieldType& type, void* to, const void* from) const override;
    bool Equal(const FieldType& type, const void* a, const void* b) const override;
    void Clear(const FieldType& type, void* value) const override;
};
extern const AssetFieldKind AssetKind;

template <class T>
struct FieldTypeOf<Asset<T>> {
    static Record* Get(const void* asset) { return static_cast<const Asset<T>*>(asset)->Get(); }
    static void Set(void* asset, Record* record) { *static_cast<Asset<T>*>(asset) = Ptr<T>(static_cast<T*>(record)); }
    static constexpr PointerOperations Operations{&Get, &Set};
    static constexpr FieldType Value{.Kind = FieldKind::Open,
                                     .Size = sizeof(Asset<T>),
                                     .Class = &T::StaticClass,
                                     .Pointer = &Operations,
                                     .Open = &AssetKind};
};
