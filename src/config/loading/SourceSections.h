#pragma once

#include "config/GameConfiguration.h"

// Two sections of the source folder have another shape there than in the `GameConfiguration`.

struct CardFxLookupData {
    DESCRIBED(CardFxLookupData)

    std::vector<int32_t> Hashes;
    std::vector<std::string> AssetReferences;

    // Nothing, with a log line, when the lists differ in length.
    OrderedMap<int32_t, std::string> ConvertToDictionary() const;
    static CardFxLookupData ConvertFxHashLookups(const OrderedMap<int32_t, std::string>& lookups);
};

struct SerializableLaneTriggers {
    DESCRIBED(SerializableLaneTriggers)

    OrderedMap<CardLaneType, Ptr<LaneTrigger>> Triggers;

    // One entry for each lane type, none where the source has none.
    std::vector<Ptr<LaneTrigger>> ConvertToArray() const;
    static SerializableLaneTriggers ConvertFromArray(const std::vector<Ptr<LaneTrigger>>& triggers);
};
