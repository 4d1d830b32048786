/*
 * Answers questions about bundles from the map of the manifest, and treats names that the map
 * lacks as bundles without dependencies or hash.
 */
#include "engine/content/ContentManifest.h"

#include <algorithm>

DESCRIBE(ManifestBundle, Hash, Dependencies, IsVariant);
DESCRIBE(ContentManifest, Bundles);

std::vector<std::string> ContentManifest::AllBundles() const {
    std::vector<std::string> names;
    for (const auto& [name, bundle] : Bundles)
        names.push_back(name);
    return names;
}

std::vector<std::string> ContentManifest::AllDependencies(const std::string& bundle) const {
    std::vector<std::string> found{bundle};
    // The list is also the queue: if a needs b and b needs a, it ends as [a, b]. The index stays
    // good while push_back moves the storage.
    for (size_t i = 0; i < found.size(); i++) {
        const ManifestBundle* one = Bundles.Find(found[i]);
        for (const std::string& name : one ? one->Dependencies : std::vector<std::string>()) {
            if (std::ranges::find(found, name) == found.end())
                found.push_back(name);
        }
    }
    found.erase(found.begin());
    return found;
}

ContentHash ContentManifest::HashOf(const std::string& bundle) const {
    const ManifestBundle* one = Bundles.Find(bundle);
    return one ? ContentHash::Parse(one->Hash).value_or(ContentHash()) : ContentHash();
}
