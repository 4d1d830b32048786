#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "config/modes/RewardKinds.h"
#include "localserver/records/StoredRecord.h"

namespace LocalServer {

// What players own, and what they are given.

// Named as clients know them.
ENUM(Currency, uint8_t, gold, gems, tickets, xp);

struct Purse : StoredRecord {
    STORED_RECORD(Purse, StoredRecord)

    STORED(gold, int64_t);
    STORED(gems, int64_t);
    STORED(tickets, int64_t);
    STORED(xp, int64_t);

    int64_t& Of(Currency currency);
    int64_t Of(Currency currency) const { return const_cast<Purse*>(this)->Of(currency); }
};

struct OwnedCopies : StoredRecord {
    STORED_RECORD(OwnedCopies, StoredRecord)

    STORED(regular, int64_t);
    STORED(premium, int64_t);
};

// Earlier builds wrote `true` for a gift, which reads as 1.
ENUM(ItemOrigin, uint8_t, Unknown, Gift, Bought);

struct Belongings : Purse {
    STORED_RECORD(Belongings, Purse)

    // By the id of their content.
    STORED(cards, std::map<int32_t, OwnedCopies>);
    // By category and key: {"title": {"title_toymaker": 1}}.
    STORED(items, std::map<std::string, std::map<std::string, ItemOrigin>>);
    // By bundle key. The later ones wait until the lesson about the shop is over.
    STORED(packages, OrderedMap<std::string, int64_t>);
    STORED(laterPackages, OrderedMap<std::string, int64_t>);
};

// --- Rewards, as clients get them ---

// Something that was handed over. `typeId` is the id of a card; for all else it is the hash of the key.
struct RewardItem : StoredRecord {
    STORED_RECORD(RewardItem, StoredRecord)

    STORED(type, std::string);
    STORED(typeId, int32_t);
    STORED(count, int64_t);
    STORED(isPremium, bool);
    STORED(description, std::string);
};

// Players claim each part of a reward by itself.
struct RewardPart : Purse {
    STORED_RECORD(RewardPart, Purse)

    STORED(rewardPassIndex, int64_t);
    STORED(rewardContainerType, RewardContainerType);
    STORED(rarity, RewardRarity);
    // A key of Bundles.h, and how many times the part brings what it names; 0 stands for once.
    STORED(bundleKey, std::string);
    STORED(bundleCount, int64_t);
    // The quest that it is for.
    STORED(questId, int32_t);
    // The account has it already, and the player only looks at it.
    STORED(isDelivered, bool);
    STORED(items, std::vector<RewardItem>);
};

struct PendingReward : StoredRecord {
    STORED_RECORD(PendingReward, StoredRecord)

    STORED(rewardId, int64_t);
    STORED(source, RewardSource);
    STORED(rewardPasses, std::vector<RewardPart>);
};

}  // namespace LocalServer
