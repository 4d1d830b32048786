#include <gtest/gtest.h>

#include "base/Json.h"
#include "base/Text.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/triggers/ServerEffectUtilities.h"
#include "tests/support/rules/TestMatch.h"

// What an entry of an effect finds, and how it looks.
TEST(EffectActions, RunOnWhatTheirSelectorsFind) {
    TestMatch match;
    match.Configuration->CardFxDefinitionLookups[7] = "Sparks";
    match.Configuration->CardFxDefaults = {{.AssetHash = 3, .FXAction = CardFxAction::Silence}};
    ServerCard& bear = match.Put("Bear");
    match.Put("Wolf");
    match.Put("Sentry");
    match.Put("Wolf", GameZoneName::Deck);

    const std::string onBoard =
        "{'$type': 'CardConditionals.Zone', 'ZoneTypeMask': {'List': ['Board']}}, "
        "{'$type': 'CardConditionals.Subtype', 'SubtypeName': 'Creature'}";
    const std::string silence = "'Action': {'$type': 'CardActions.Silence'}, 'Selectors': [" + onBoard;
    const struct {
        std::string Entry, Targets;
        int32_t AssetHash;
    } rows[] = {
        {"'Selectors': [" + onBoard + "]", "", 0},
        {silence + ", {'$type': 'CardConditionals.IsUnique'}]", "", 0},
        {silence + "], 'HashId': 7", "Bear, Wolf, Sentry", 7},
        // Content no longer has that look.
        {silence + "], 'HashId': 8, 'SelectorSort': {'NumToReturn': {'ConstantValue': 1}}", "Bear", 3},
        {silence + "], 'HashId': -1, 'SelectorSort': {'Order': 'HighestFirst', 'NumToReturn': {'ConstantValue': 2}}",
         "Sentry, Wolf", 3},
    };
    for (const auto& [entry, targets, assetHash] : rows) {
        auto actions = Json::Read<std::vector<CardEffectAction>>(Text::Replace("[{" + entry + "}]", "'", "\""));
        ServerEffectUtilities::ExecuteCardEffectActions(match.State(), actions, {},
                                                        {.CardCatalog = &match.Cards, .SelfCard = &bear}, {});
        const CcgRpc::HistoryQueue history = match.NewItems();
        const CcgRpc::HistoryItem item = history.queue_size() > 0 ? history.queue(0) : CcgRpc::HistoryItem();
        std::vector<std::string> names;
        for (const CcgRpc::HistoryCard& card : item.affected_cards_array())
            names.push_back(match.Cards.FindServerCard(CardNetUid(card.card_net_uid()))->GetCardName());
        EXPECT_EQ(Text::Join(names, ", "), targets) << entry;
        EXPECT_EQ(item.asset_hash(), assetHash) << entry;
    }
}
