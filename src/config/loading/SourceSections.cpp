/*
 * Converts two sections between the shape of their files and the shape in the configuration, in
 * both directions: a pair of parallel lists and a map, and a map by lane type and an array indexed
 * by it.
 */
#include "config/loading/SourceSections.h"

#include <algorithm>

#include "base/Log.h"

DESCRIBE(CardFxLookupData, Hashes, AssetReferences);
DESCRIBE(SerializableLaneTriggers, Triggers);

OrderedMap<int32_t, std::string> CardFxLookupData::ConvertToDictionary() const {
    OrderedMap<int32_t, std::string> lookups;
    // Entries belong together by position only, so with unequal lengths no pair is certain.
    if (Hashes.size() != AssetReferences.size()) {
        Log::Error("Hash count != asset reference count.");
        return lookups;
    }
    // For a repeated hash the last one wins: hashes 7, 7 with references a, b leave 7 with b.
    for (size_t i = 0; i < Hashes.size(); i++)
        lookups[Hashes[i]] = AssetReferences[i];
    return lookups;
}

CardFxLookupData CardFxLookupData::ConvertFxHashLookups(const OrderedMap<int32_t, std::string>& lookups) {
    CardFxLookupData data;
    for (auto& [hash, reference] : lookups) {
        data.Hashes.push_back(hash);
        data.AssetReferences.push_back(reference);
    }
    return data;
}

std::vector<Ptr<LaneTrigger>> SerializableLaneTriggers::ConvertToArray() const {
    std::vector<Ptr<LaneTrigger>> array(static_cast<size_t>(CardLaneType::Count));
    for (auto& [type, trigger] : Triggers) {
        auto index = static_cast<size_t>(type);
        // Drops types outside the array; a negative one becomes a huge index and fails the same
        // test. A type listed with null gets an empty trigger, unlike a type that is not listed.
        if (index < array.size())
            array[index] = trigger ? trigger : Make<LaneTrigger>();
    }
    return array;
}

SerializableLaneTriggers SerializableLaneTriggers::ConvertFromArray(const std::vector<Ptr<LaneTrigger>>& triggers) {
    SerializableLaneTriggers data;
    // Entries beyond the known lane types are left out. An empty slot is written as an empty
    // trigger, so it does not come back as none.
    size_t count = std::min(triggers.size(), static_cast<size_t>(CardLaneType::Count));
    for (size_t i = 0; i < count; i++)
        data.Triggers[static_cast<CardLaneType>(i)] = triggers[i] ? triggers[i] : Make<LaneTrigger>();
    return data;
}
