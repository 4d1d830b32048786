/*
 * Checks what holds for effect actions in general. The first test reads entries from JSON, runs
 * them and looks at which cards the first history item lists and with which look. The second takes
 * the registered card and player actions one by one, fills in their blank numbers, runs each on
 * fresh matches with and without a history, and expects the same description of cards and players
 * from both runs.
 */
#include <gtest/gtest.h>

#include "base/Json.h"
#include "base/Text.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Registries.h"
#include "rules/triggers/ServerEffectUtilities.h"
#include "tests/support/rules/TestMatch.h"

// What an entry of an effect finds, and how it looks.
TEST(EffectActions, RunOnWhatTheirSelectorsFind) {
    TestMatch match;
    // Look 7 is known. Entries with 8 or -1 fall back on the default for their kind of action,
    // which is 3 for Silence.
    match.Configuration->CardFxDefinitionLookups[7] = "Sparks";
    match.Configuration->CardFxDefaults = {{.AssetHash = 3, .FXAction = CardFxAction::Silence}};
    ServerCard& bear = match.Put("Bear");
    match.Put("Wolf");
    match.Put("Sentry");
    // Lies outside the board and must not turn up among the targets.
    match.Put("Wolf", GameZoneName::Deck);

    const std::string onBoard =
        "{'$type': 'CardConditionals.Zone', 'ZoneTypeMask': {'List': ['Board']}}, "
        "{'$type': 'CardConditionals.Subtype', 'SubtypeName': 'Creature'}";
    // The list of selectors stays open, so that a row can add another one or close it.
    const std::string silence = "'Action': {'$type': 'CardActions.Silence'}, 'Selectors': [" + onBoard;
    const struct {
        // An entry without an action leaves no item. NumToReturn cuts the list after sorting, so
        // HighestFirst with 2 gives the last two cards put on the board, in reverse.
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
        // One match serves all rows, so this has to bring just the items since the last call.
        const CcgRpc::HistoryQueue history = match.NewItems();
        // A blank item has no cards and hash 0, which lets rows that expect nothing use the same
        // comparisons.
        const CcgRpc::HistoryItem item = history.queue_size() > 0 ? history.queue(0) : CcgRpc::HistoryItem();
        std::vector<std::string> names;
        for (const CcgRpc::HistoryCard& card : item.affected_cards_array())
            names.push_back(match.Cards.FindServerCard(CardNetUid(card.card_net_uid()))->GetCardName());
        EXPECT_EQ(Text::Join(names, ", "), targets) << entry;
        EXPECT_EQ(item.asset_hash(), assetHash) << entry;
    }
}

// Everything that players own, with the health of their cards.
static std::string Describe(TestMatch& match) {
    std::string text;
    for (const ServerCard* card : match.Cards.GatherCardList())
        text += card->GetCardName() + " " + std::to_string(card->OwnerNetId.Id) + ToString(card->CurrentGameZoneName) +
                std::to_string(card->CurrentLaneIndex) + " " + std::to_string(card->CurrentHealth) + "\n";
    for (const PlayerState* player : {&match.Me, &match.Opponent}) {
        for (const PlayerAttribute& attribute : player->Attributes)
            text += ToString(attribute.Name) + " " + std::to_string(attribute.Value) + "\n";
    }
    return text;
}

// With small numbers in place of none, and the Rat in place of no card.
template <class Interface>
static Ptr<Interface> Furnish(const Ptr<const Interface>& action) {
    // Goes through JSON to get a separate action that may be changed, as the registered one is
    // const. The replacement below relies on a writer that puts no space after the colon.
    std::string text = Json::Write(Ptr<Interface>(const_cast<Interface*>(action.Get())));
    for (const char* field : {"\"ConstantValue\":", "\"CardIdReference\":"})
        text = Text::Replace(text, field + std::string("0"), field + std::string("3"));
    return Json::Read<Ptr<Interface>>(text);
}

struct Circumstances {
    bool HasHistory = true;
    bool HasActingCard = true;
};

// What the action makes of a board with cards everywhere.
template <class Interface, class Arguments>
static std::string RunInTheMiddleOfAMatch(const Interface& action, const Circumstances& circumstances,
                                          void (*choose)(TestMatch& match, Arguments& arguments)) {
    // Built anew for each run, with the same cards in the same order, or two runs could not be
    // compared.
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    for (GameZoneName zone :
         {GameZoneName::CreatureBoard, GameZoneName::Hand, GameZoneName::Deck, GameZoneName::Cemetery}) {
        for (const PlayerState* player : {&match.Me, &match.Opponent}) {
            match.Put("Bear", *player, zone);
            match.Put("Sentry", *player, zone);
        }
    }
    Arguments arguments;
    // Fills the part that card and player actions have in common. The targets differ in type and
    // come from choose.
    static_cast<ActionArguments&>(arguments) = match.Arguments(circumstances.HasActingCard ? &wolf : nullptr, {});
    arguments.CardArguments.LaneDecision = {GameZoneName::CreatureBoard, match.Me.NetId, 0};
    if (!circumstances.HasHistory)
        arguments.TriggerGameState.Log = nullptr;
    choose(match, arguments);
    action.Execute(arguments);
    return Describe(match);
}

// The computer player tries things out without anybody hearing of it, and lanes have effects, too.
template <class Interface, class Arguments>
static void ExpectToRunAnywhere(const ClassList<Interface>& actions,
                                void (*choose)(TestMatch& match, Arguments& arguments)) {
    for (const Ptr<const Interface>& entry : actions) {
        SCOPED_TRACE(entry->GetClass().Name());
        Ptr<Interface> action = Furnish(entry);
        // Runs with and without an acting card are not compared with each other, as their outcomes
        // may differ. Just the history must make no difference.
        for (bool hasActingCard : {true, false})
            EXPECT_EQ(RunInTheMiddleOfAMatch(*action, {.HasHistory = false, .HasActingCard = hasActingCard}, choose),
                      RunInTheMiddleOfAMatch(*action, {.HasActingCard = hasActingCard}, choose));
    }
}

TEST(EffectActions, NeedNeitherAHistoryNorAnActingCard) {
    // The types are written out because they can't be deduced from a lambda, which turns into a
    // function pointer only once they are known.
    ExpectToRunAnywhere<ICardAction, CardActionArguments>(
        CardActions::StaticClassList(), [](TestMatch& match, CardActionArguments& arguments) {
            arguments.ValidTargetList =
                match.Cards.GatherCardsInZone([](const ServerCard&) { return true; }, GameZoneName::CreatureBoard);
        });
    ExpectToRunAnywhere<IPlayerAction, PlayerActionArguments>(
        PlayerActions::StaticClassList(), [](TestMatch& match, PlayerActionArguments& arguments) {
            arguments.ValidTargetList = {&match.Opponent, &match.Me};
        });
}
