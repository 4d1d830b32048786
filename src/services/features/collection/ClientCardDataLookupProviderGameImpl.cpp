/*
 * Builds facts about cards from the loaded game configuration and serves them by card id. GetCard
 * compares the configuration with the one last used and has BuildLookup start afresh when they
 * differ; DataOf then turns cards of the collection list into client data. Callers wait for
 * IsReady, because a lookup made from a half-loaded configuration would be kept as long as the
 * pointer stays the same.
 */
#include "services/features/collection/ClientCardDataLookupProviderGameImpl.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "config/cards/DoubleCards.h"
#include "services/core/neighbours/ClientTexts.h"

DESCRIBE(ClientCardDataLookupProviderGameImpl) {}

using TrackedSubType = ClientCardData::TrackedSubType;

// Matches the two enums by name, so a kind without a namesake in CardSubtype is passed over in the
// first loop. Prophecy is read from an attribute instead.
static std::vector<TrackedSubType> TrackedSubTypesOf(const Card& card) {
    std::vector<TrackedSubType> kinds;
    for (const EnumInfo::Member& kind : DescribeEnum(TrackedSubType()).Members()) {
        auto subtype = ParseEnum<CardSubtype>(kind.Name);
        if (subtype && card.HasSubtype(*subtype))
            kinds.push_back(static_cast<TrackedSubType>(kind.Value));
    }
    if (card.GetBoolAttribute(AttributeType::Prophecy))
        kinds.push_back(TrackedSubType::Prophecy);
    // A double card has no kind but those of its halves.
    for (const Ptr<Card>& half : DoubleCards::HalvesOf(card)) {
        for (TrackedSubType kind : TrackedSubTypesOf(*half)) {
            // Halves of Creature and of Creature with Item add Creature once and Item once.
            if (std::ranges::count(kinds, kind) == 0)
                kinds.push_back(kind);
        }
    }
    return kinds;
}

static Ptr<ClientCardData> DataOf(const Card& card) {
    auto data = Make<ClientCardData>();
    data->Name = card.NameKey.RawKey.empty() ? card.Name : ClientTexts::Get().GetText(card.NameKey.RawKey);
    data->Description = card.Description;
    data->Image = card.Image;
    data->Unique = card.Unique;
    data->ManaCost = card.GetIntegerAttribute(AttributeType::ManaCost);
    data->TrackedSubTypes = TrackedSubTypesOf(card);
    return data;
}

bool ClientCardDataLookupProviderGameImpl::IsReady() const {
    const auto& config = GameManager::Instance().Config;
    return config && config->initialized;
}

Ptr<ClientCardData> ClientCardDataLookupProviderGameImpl::GetCard(int32_t typeNameHash) {
    if (_source != GameManager::Instance().Config)
        BuildLookup();
    return Lists::ValueAt(_internalLookups, typeNameHash);
}

void ClientCardDataLookupProviderGameImpl::BuildLookup() {
    _source = GameManager::Instance().Config;
    _internalLookups.clear();
    for (const Ptr<Card>& card : GameManager::Instance().GetCollectionCardList()) {
        // The first card with an id wins; a later one is logged and changes nothing.
        auto [entry, isNew] = _internalLookups.try_emplace(card->ResourceId.Id);
        if (isNew)
            entry->second = DataOf(*card);
        else
            Log::Error(Format("Duplicate Card Found: ID:{0}, NAME:{1}", card->ResourceId.Id, card->Name));
    }
}
