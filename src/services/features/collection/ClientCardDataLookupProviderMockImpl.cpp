/*
 * Reads card facts from JSON files instead of the running game's configuration. The first GetCard
 * goes through the folder and fills the lookup by id, with DataOf translating the cards; later
 * calls only look up. Nothing has to be loaded beforehand, so IsReady is true from the start.
 */
#include "services/features/collection/ClientCardDataLookupProviderMockImpl.h"

#include <utility>

#include "base/Files.h"
#include "base/JsonValue.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/Text.h"

DESCRIBE(ClientCardDataLookupProviderMockImpl) {}

std::string ClientCardDataLookupProviderMockImpl::CardFolder() {
    return Files::Join(Files::ContentFolder(), "../../../../game/Quorrin/Assets/GameConfiguration/CardCollection");
}

static Ptr<ClientCardData> DataOf(const JsonValue& card) {
    auto data = Make<ClientCardData>();
    data->Name = card["Name"].AsText();
    data->Description = card["Description"].AsText();
    data->Image = card["Image"].AsText();
    data->Unique = card["Unique"].AsBool();
    const auto& attributes = card["Attributes"].Items();
    // Attributes are a list of name and value pairs. A card without ManaCost, or with a value that
    // is no number, costs 0.
    if (auto cost = Lists::FindIf(attributes, [](const auto& entry) { return entry["Name"] == "ManaCost"; }))
        data->ManaCost = Text::ToInt((*cost)["Value"].AsText()).value_or(0);
    for (const JsonValue& name : card["Subtypes"].Items()) {
        // Names that TrackedSubType does not know are dropped.
        if (auto kind = ParseEnum<ClientCardData::TrackedSubType>(name.AsText()))
            data->TrackedSubTypes.push_back(*kind);
    }
    return data;
}

Ptr<ClientCardData> ClientCardDataLookupProviderMockImpl::GetCard(int32_t typeNameHash) {
    // The flag is set before reading, so a failed attempt is not repeated.
    if (!std::exchange(_isBuilt, true) && !BuildLookup())
        return nullptr;
    return Lists::ValueAt(_internalLookups, typeNameHash);
}

bool ClientCardDataLookupProviderMockImpl::BuildLookup() {
    for (const std::string& file : Files::List(CardFolder(), "*.json")) {
        try {
            JsonValue collection = JsonValue::Parse(Files::Read(file).value_or(""));
            // An id that occurs twice keeps the card read last.
            for (const JsonValue& card : collection["Cards"].Items())
                _internalLookups[static_cast<int32_t>(card["ResourceId"]["Id"].AsInt())] = DataOf(card);
        } catch (const Json::Error& error) {
            Log::Error("The cards in " + file + " cannot be read, and the rest is left out: " + error.what());
            return false;
        }
    }
    return true;
}
