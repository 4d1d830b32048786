/*
 * Checks healing, destroying, discarding, banishing and status actions by what they leave behind:
 * the cards on board and in other zones, the events that listeners hear, and the history shown to
 * players. Most tests put cards into a new match, run one action by name with its fields as text,
 * and compare short text summaries. Reading the history also uses it up, so a later read holds
 * only what came since. The last test calls the actions directly with no history at all.
 */
#include "rules/effects/cards/HealthAndRemovalActions.h"

#include <gtest/gtest.h>

#include <set>

#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/DiscardUtilities.h"
#include "rules/effects/cards/DamageActions.h"
#include "rules/host/Simulation.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EffectTriggerType;
using Zone = GameZoneName;

namespace {

TEST(Heal, FindsOutWhatIsMissing) {
    // Healing stops at the card's health, so 8 + 3 gives 9. Healing to a value lifts 2 to 5 but
    // never lowers 6. A full heal goes up to the starting health, and where neither that nor a
    // health is given it falls back on the gain, 1 + 3 = 4. Each level of double healing doubles
    // once more: 2 + 2 * 2 = 6, and 2 + 2 * 2 * 2 = 10.
    const struct {
        const char* Keywords;
        int32_t Health, Before;
        const char* Fields;
        int32_t After;
    } rows[] = {
        {"", 9, 2, "'HealthGain': {'ConstantValue': 3}", 5},
        {"", 9, 8, "'HealthGain': {'ConstantValue': 3}", 9},
        {"", 9, 9, "'HealthGain': {'ConstantValue': 3}", 9},
        {"", 9, 2, "'HealthGain': {'ConstantValue': 5}, 'HealToAVDValue': true", 5},
        {"", 9, 6, "'HealthGain': {'ConstantValue': 5}, 'HealToAVDValue': true", 6},
        {"", 9, 2, "'FullHeal': true", 9},
        {"StartingHealth 4", 0, 1, "'FullHeal': true", 4},
        {"StartingHealth 4", 0, 5, "'FullHeal': true, 'HealthGain': {'ConstantValue': 3}", 5},
        {"", 0, 1, "'FullHeal': true, 'HealthGain': {'ConstantValue': 3}", 4},
        {"DoubleHealing", 9, 2, "'HealthGain': {'ConstantValue': 2}", 6},
        {"DoubleHealing 2", 99, 2, "'HealthGain': {'ConstantValue': 2}", 10},
    };
    for (const auto& [keywords, health, before, fields, after] : rows) {
        TestMatch match;
        EventListener listener(match, {WhenCardIsHealed});
        match.Define({"Patient", "Support", 1, 0, health, keywords});
        ServerCard& patient = match.Put("Patient");
        // The health is set directly, so that the wound itself leaves no event and no history to
        // confuse the checks.
        patient.CurrentHealth = before;
        match.Run(&match.Put("Wolf"), {&patient}, "Heal", fields);
        EXPECT_EQ(patient.CurrentHealth, after) << keywords << fields;
        // Events tell what was really gained: a heal of 3 from 8 to 9 reports 1. Without a gain
        // there is neither event nor history.
        const std::string gain = std::to_string(after - before);
        EXPECT_EQ(listener.Heard(), after > before ? "IsHealed:Wolf,Patient=" + gain : "") << keywords << fields;
        EXPECT_EQ(match.History(), after > before ? "HEAL:Patient" : "") << keywords << fields;
    }
}

TEST(Heal, ShowsEachPatientOnce) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    ServerCard& wolf = match.Put("Wolf");
    bear.CurrentHealth = wolf.CurrentHealth = 1;
    // Each patient has an item of its own, in the order of the targets.
    match.Run(nullptr, {&bear, &wolf}, "Heal", "'HealthGain': {'ConstantValue': 1}");
    EXPECT_EQ(match.History(), "HEAL:Bear HEAL:Wolf");
}

TEST(Heal, DrainsNobodyUnlessContentSaysWhom) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    ServerCard& troll = match.Put("Troll");
    ServerCard& wolf = match.Put("Wolf");
    for (const char* fields : {"'HealthGain': {'ConstantValue': 1}",
                               "'HealthGain': {'ConstantValue': 1}, "
                               "'DrainFxSelector': [{'$type': 'CardConditionals.CardRoleType'}]"}) {
        // The first round has healed both, so they are wounded again to start the second round
        // alike.
        bear.CurrentHealth = troll.CurrentHealth = 1;
        match.Run(&wolf, {&bear, &troll}, "Heal", fields);
    }
    // Two rounds with two patients give four items. Items 0 and 1 come from the plain heal and
    // name no target. Items 2 and 3 come from the heal with a selector, which names the acting
    // Wolf as target and each patient as the one drained.
    const CcgRpc::HistoryQueue history = match.NewItems();
    ASSERT_EQ(history.queue_size(), 4);
    EXPECT_EQ(history.queue(0).target_card_net_uid(), 0);
    EXPECT_EQ(history.queue(2).target_card_net_uid(), wolf.NetUid.Id);
    EXPECT_EQ(history.queue(2).drain_target_card_net_uid(), bear.NetUid.Id);
    EXPECT_EQ(history.queue(3).drain_target_card_net_uid(), troll.NetUid.Id);
}

TEST(Destroy, TakesItemsAlongAndTellsOfEachDeath) {
    TestMatch match;
    match.BeginQuest(QuestGoalType::DestroyCount);
    EventListener listener(match, {WhenCardDies, WhenDestroyIsFinished});
    listener.ListenAt(*match.Configuration->FindCardByName("Bear"), Slay);
    listener.ListenAt(*match.Configuration->FindCardByName("Wolf"), LastGaspTrigger);
    ServerCard& wolf = match.Put("Wolf", match.Opponent);
    for (const char* item : {"Sword", "Shield"})
        match.Put(item, match.Opponent).SetItemTarget(wolf, match.Cards);
    ServerCard& indestructible = match.Put("Troll", match.Opponent);
    match.Enchant(indestructible, {{EnchantmentAttributeModificationType::Set, AttributeType::Indestructible, 1}});
    // Throws away the history of the setup, so that the later comparison sees only what Destroy
    // adds.
    match.History();

    match.Run(&match.Put("Bear"), {&wolf, &indestructible}, "Destroy");
    EXPECT_EQ(match.Board(match.Opponent), "Troll 3/7 | -");
    EXPECT_EQ(match.Names(match.Opponent, Zone::Cemetery), "Wolf, Sword, Shield");
    EXPECT_EQ(match.Names(match.Opponent, Zone::ItemBoard), "");
    // The bearer dies first, with slay and last gasp around its death, and its items follow. The
    // finishing events come only after all deaths, one for each card that went, while the
    // indestructible Troll causes none.
    EXPECT_EQ(listener.Heard(),
              "Slay:Bear,Wolf Dies:Wolf,Wolf LastGaspTrigger:Wolf,Wolf Dies:Sword,Sword Dies:Shield,Shield "
              "WhenDestroyIsFinished:Bear,Wolf WhenDestroyIsFinished:Bear,Sword WhenDestroyIsFinished:Bear,Shield");
    // The cards are added to the discard one by one but moved in a single step, and the last gasp
    // is shown after that move.
    EXPECT_EQ(match.History(),
              "LOG_CARD_DEATH:Wolf PRE_DESTROY:Wolf ADD_TO_DISCARD:Wolf ADD_TO_DISCARD:Sword ADD_TO_DISCARD:Shield "
              "MOVE_CARDS:Wolf,Sword,Shield DEATHRATTLE");
    // Three cards went to the cemetery, but the items do not count towards the quest.
    EXPECT_EQ(match.QuestProgress(), 1);
}

TEST(Destroy, ShowsHiddenCardsToAll) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf", match.Opponent, Zone::Hand);
    match.Run(nullptr, {&wolf}, "Destroy", "'Sacrifice': true");
    EXPECT_TRUE(wolf.Sacrificed);
    const CcgRpc::HistoryQueue history = match.NewItems();
    // The opponent's hand is hidden, so the item must carry both the card id and the rule that
    // reveals it to everybody. It is the second item of the history.
    const CcgRpc::HistoryItem& item = history.queue(1);
    EXPECT_EQ(item.type(), CcgRpc::ACTION_PRE_DESTROY);
    EXPECT_EQ(item.sanitize_rule(), CcgRpc::SHOW_HIDDEN_INFO_TO_ALL);
    EXPECT_EQ(item.affected_cards_array(0).card_id(), wolf.CardId);
}

TEST(Destroy, ItemsActByTheHandOfTheirBearer) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    ServerCard& sword = match.Put("Sword");
    sword.SetItemTarget(bear, match.Cards);
    // The sword is the acting card, but the history must name its bearer as the actor.
    match.Run(&sword, {&match.Put("Wolf")}, "Destroy");
    const CcgRpc::HistoryQueue history = match.NewItems();
    EXPECT_EQ(history.queue(1).type(), CcgRpc::ACTION_PRE_DESTROY);
    EXPECT_EQ(history.queue(1).actor_card_net_uid(), bear.NetUid.Id);
}

TEST(Destroy, PassesFaultsOn) {
    TestMatch match;
    // The fault is thrown deep inside a trigger that the death sets off, and must still reach the
    // caller of the action.
    AddTriggeredEffect(*match.Configuration->FindCardByName("Wolf"), WhenCardDies,
                       [](const ActionArguments&) { throw std::runtime_error("no end in sight"); });
    EXPECT_ANY_THROW(match.Run(nullptr, {&match.Put("Wolf")}, "Destroy"));
}

TEST(DiscardUtilities, EventsDependOnWhereCardsComeFrom) {
    // Leaving the board is a death with its last gasp, while leaving hand or deck is a discard. A
    // card from the prophecy zone reaches the cemetery without either event, and an avatar does
    // not move at all.
    const struct {
        const char* Card;
        GameZoneName From;
        const char* Events;
        const char* Discarded;
    } rows[] = {
        {"Wolf", Zone::CreatureBoard, "Dies:Wolf,Wolf LastGaspTrigger:Wolf,Wolf", "Wolf"},
        {"Wolf", Zone::Hand, "Discarded:Wolf,Wolf", "Wolf"},
        {"Wolf", Zone::Deck, "Discarded:Wolf,Wolf", "Wolf"},
        {"Wolf", Zone::Prophecy, "", "Wolf"},
        // An action has done its work.
        {"Spark", Zone::Board, "", "Spark"},
        {"Hero", Zone::AvatarBoard, "", ""},
    };
    for (const auto& [name, from, events, discarded] : rows) {
        TestMatch match;
        EventListener listener(match, {WhenCardDies, WhenCardDiscarded});
        listener.ListenAt(*match.Configuration->FindCardByName(name), LastGaspTrigger);
        ServerCard* card = &match.Put(name, from);
        // The second time has no effect.
        for (int attempt = 0; attempt < 2; attempt++)
            DiscardUtilities::DiscardCards(match.State(), OneCard(card));
        // Each event is expected once although the discard ran twice, so a card already in the
        // cemetery sets nothing off.
        EXPECT_EQ(listener.Heard(), events) << name << " from " << ToString(from);
        EXPECT_EQ(match.Names(Zone::Cemetery), discarded) << name << " from " << ToString(from);
    }
}

TEST(DiscardUtilities, CountsWhatAHandCannotHold) {
    TestMatch match;
    for (int i = 0; i < 3; i++)
        match.Put("Wolf", Zone::Hand);
    // With three cards in hand, sizes of 10 and 3 leave no excess and a size of 1 leaves 3 - 1 =
    // 2. The excess never drops below zero.
    for (auto [handSize, excess] : {std::pair(10, 0), {3, 0}, {1, 2}}) {
        match.Me.SetAttribute(AttributeType::HandSize, handSize);
        EXPECT_EQ(DiscardUtilities::CalculateRequiredDiscardCount(match.Cards, match.Me), excess);
    }
    // Without the attribute the hand size counts as 0, so all three cards are too many.
    match.Me.Attributes.clear();
    EXPECT_EQ(DiscardUtilities::CalculateRequiredDiscardCount(match.Cards, match.Me), 3);
}

TEST(DiscardUtilities, FullHandsHaveALookAndAWordOfTheirOwn) {
    TestMatch match;
    // Only discards from a full hand have a look configured, so the number 5 can show up in no
    // other case.
    match.Configuration->CardFxDefaults = {{.AssetHash = 5, .FXAction = CardFxAction::HandFullDiscard}};
    for (bool isHandFull : {false, true}) {
        ServerCard* wolf = &match.Put("Wolf", Zone::Hand);
        if (isHandFull)
            DiscardUtilities::DiscardFromFullHand(match.State(), OneCard(wolf));
        else
            DiscardUtilities::DiscardCards(match.State(), OneCard(wolf));
        const CcgRpc::HistoryQueue history = match.NewItems();
        EXPECT_EQ(history.queue(0).type() == CcgRpc::ACTION_DISPLAY_MESSAGE, isHandFull);
        // The message for a full hand comes first and shifts the move from place 1 to place 2.
        const CcgRpc::HistoryItem& shown = history.queue(isHandFull ? 2 : 1);
        EXPECT_EQ(shown.type(), CcgRpc::ACTION_MOVE_CARDS);
        // An asset hash of -1 means that no special look applies.
        EXPECT_EQ(shown.asset_hash(), isHandFull ? 5 : -1);
        EXPECT_TRUE(shown.affected_cards_array(0).is_full_state()) << "nobody but its owner knew it";
    }
}

TEST(Devour, DestroysEvenWithoutAnHeir) {
    TestMatch match;
    // No card in hand could inherit anything, yet both victims must be gone.
    match.Run(&match.Put("Bear"), {&match.Put("Sentry"), &match.Put("Wolf")}, "Devour");
    EXPECT_EQ(match.Board(), "Bear 4/5 | -");
}

TEST(Devour, FavoursTheDragonThatGainsMost) {
    TestMatch match;
    ServerCard* sentry = &match.Put("Sentry", Zone::Hand);
    ServerCard* wolf = &match.Put("Wolf", Zone::Hand);
    ServerCard* bear = &match.Put("Bear", Zone::Hand);
    using enum AttributeType;
    // The heir is drawn at random among equals, so thirty draws are collected in sets, which then
    // show everyone who can be chosen. With keywords to pass on, Sentry never comes up; with none
    // to pass on, it has the same standing as Wolf.
    std::set<ServerCard*> heirs, heirsOfNothing;
    for (int i = 0; i < 30; i++) {
        heirs.insert(CardActions::Devour::ChooseHeir({wolf, sentry, bear}, {Taunt, Ward}, match.Generator));
        heirsOfNothing.insert(CardActions::Devour::ChooseHeir({sentry, wolf}, {}, match.Generator));
    }
    EXPECT_EQ(heirs, (std::set{wolf, bear}));
    EXPECT_EQ(heirsOfNothing, (std::set{wolf, sentry}));
}

TEST(Banish, LeavesNothingButItems) {
    TestMatch match;
    EventListener listener(match, {WhenCardConsumes});
    ServerCard& bear = match.Put("Bear");
    // Both actions move cards in the same way, but only Consume sends an event for each card. The
    // second round adds to the zones filled by the first, which is why the final lists hold
    // everything twice.
    for (const char* action : {"Banish", "Consume"}) {
        ServerCard& wolf = match.Put("Wolf", match.Opponent);
        match.Put("Sword", match.Opponent).SetItemTarget(wolf, match.Cards);
        match.Run(&bear, {&wolf, &match.Put("Rat", match.Opponent, Zone::Deck)}, action);
        EXPECT_EQ(match.Board(match.Opponent), "- | -");
        const bool consumes = std::string(action) == "Consume";
        // The borne item goes to the cemetery and not out of the game, but it travels in the same
        // move, right behind its bearer.
        EXPECT_EQ(match.History(), std::string("ADD_TO_DISCARD:Sword ") + (consumes ? "CONSUME" : "BANISH") +
                                       ":Wolf,Rat MOVE_CARDS:Wolf,Sword,Rat");
        EXPECT_EQ(listener.Heard(), consumes ? "Consumes:Bear,Wolf Consumes:Bear,Rat" : "");
    }
    EXPECT_EQ(match.Names(match.Opponent, Zone::RemoveFromGame), "Wolf, Rat, Wolf, Rat");
    EXPECT_EQ(match.Names(match.Opponent, Zone::Cemetery), "Sword, Sword");
}

TEST(Banish, PassesOverCardsThatStay) {
    TestMatch match;
    EventListener listener(match, {WhenCardConsumes});
    ServerCard& wolf = match.Put("Wolf", match.Opponent);
    match.Put("Sword", match.Opponent).SetItemTarget(wolf, match.Cards);
    // There is no room for it.
    match.Cards.FindGameZone(match.Opponent.NetId, Zone::RemoveFromGame)->LaneList = {Make<SizedCardLane>()};
    // Consume is used because it would give both history and events. Since the Wolf cannot leave,
    // its item has to stay with it and neither may be reported.
    match.Run(&match.Put("Bear"), {&wolf}, "Consume");
    EXPECT_EQ(match.Names(match.Opponent, Zone::CreatureBoard), "Wolf");
    EXPECT_EQ(match.Names(match.Opponent, Zone::ItemBoard), "Sword");
    EXPECT_EQ(match.History(), "");
    EXPECT_EQ(listener.Heard(), "");
}

TEST(StatusActions, ChangeWhomNothingProtects) {
    // A row gives the action, the keywords the target starts with, and the attribute to read
    // afterwards. A second freeze changes nothing and is not shown, whereas a permanent one on a
    // frozen card is. Immunity leaves the attribute as it was and the history empty.
    const struct {
        const char* Action;
        const char* Fields;
        const char* Keywords;
        AttributeType Changed;
        int32_t Value;
        const char* History;
    } rows[] = {
        {"Freeze", "", "", AttributeType::Freeze, 1, "FREEZE:Dummy"},
        {"Freeze", "'Type': 'Web'", "", AttributeType::WebFreeze, 1, "FREEZE:Dummy"},
        {"Freeze", "", "Freeze", AttributeType::Freeze, 1, ""},
        {"Freeze", "'PermanentFreeze': true", "Freeze", AttributeType::PermFreeze, 1, "FREEZE:Dummy"},
        {"Freeze", "", "ImmuneToFreeze", AttributeType::Freeze, 0, ""},
        {"Silence", "", "Taunt", AttributeType::Taunt, 0, "SILENCE:Dummy"},
        {"Silence", "", "Taunt, ImmuneToSilence", AttributeType::Taunt, 1, ""},
        {"Ward", "", "", AttributeType::Ward, 1, "FULL_CARD_REFRESH:Dummy"},
        {"Cover", "", "", AttributeType::Cover, 1, "COVER:Dummy"},
        // Guards find no cover, and the players are told so.
        {"Cover", "", "Taunt", AttributeType::Cover, 0, "COVER"},
    };
    for (const auto& [action, fields, keywords, changed, value, history] : rows) {
        TestMatch match;
        // The card is defined anew for each row, so its keywords belong to it from the start and
        // leave no trace in the history.
        match.Define({"Dummy", "Creature", 1, 1, 9, keywords});
        ServerCard& dummy = match.Put("Dummy");
        match.Run(&match.Put("Wolf"), {&dummy}, action, fields);
        EXPECT_EQ(dummy.QueryAttribute(changed).Value, value) << action << " " << keywords;
        EXPECT_EQ(match.History(), history) << action << " " << keywords;
    }
}

TEST(Cover, OfOneCardIsShownOnlyWhereItFindsOne) {
    TestMatch match;
    match.Define({"Guard", "Creature", 1, 1, 9, "Taunt"});
    // Unlike the action on a list of targets, which shows an empty cover for a guard, the call for
    // a single card must stay silent about it.
    for (const char* name : {"Guard", "Wolf"})
        CardActions::Cover::StaticExecuteSingleTarget(match.State(), nullptr, match.Put(name), true, -1);
    EXPECT_EQ(match.History(), "COVER:Wolf");
}

TEST(Silence, EndsAuras) {
    TestMatch match;
    match.Define({"Lord", "Creature", 1, 1, 1, "", R"({"Auras": [{"EnchantmentsToApply": [{
        "Selectors": [{"$type": "CardConditionals.Subtype", "SubtypeName": "Wolf"}],
        "Enchantment": {"AttributeModifications": [{"AttributeName": "Attack", "Value": 2}]}}]}]})"});
    ServerCard& lord = match.Put("Lord");
    match.Put("Wolf");
    // The aura is worked out by hand here and lifts Wolf from 3 to 5 attack. Silence must take it
    // back without such a call from the test.
    EnchantmentUtilities::RecalculateAuras(match.State(), &match.Me);
    EXPECT_EQ(match.Board(), "Lord 1/1, Wolf 5/2 | -");
    match.Run(&match.Put("Bear"), {&lord}, "Silence");
    EXPECT_EQ(match.Board(), "Lord 1/1, Wolf 3/2, Bear 4/5 | -");
}

TEST(Cover, LastsUntilTheOwnersNextTurnOrForLong) {
    for (bool isLong : {false, true}) {
        TestMatch match;
        ServerCard& wolf = match.Put("Wolf");
        match.Run(&wolf, {&wolf}, "Cover", isLong ? "'MultipleTurns': true" : "");
        // The order matters: cover has to outlast the end of the owner's turn and, if short, fall
        // at the start of the next. Long cover survives both and goes only when it is removed.
        wolf.OnEndTurn(match.Me.NetId, match.State());
        EXPECT_TRUE(wolf.ProtectedByCover());
        wolf.OnStartTurn(match.Me.NetId, match.State());
        EXPECT_EQ(wolf.ProtectedByCover(), isLong);
        match.Run(&wolf, {&wolf}, "RemoveCover");
        EXPECT_FALSE(wolf.ProtectedByCover());
    }
}

// The computer player tries things out without anybody hearing of it.
TEST(CardActions, NeedNoHistory) {
    TestMatch match;
    // Only this copy of the state loses its log. The match keeps its own, so the last check would
    // notice anything written there.
    TriggerGameState silent = match.State();
    silent.Log = nullptr;
    ServerCard* bear = &match.Put("Bear");
    ServerCard* troll = &match.Put("Troll");
    constexpr int32_t NoLook = -1;
    constexpr bool IsPermanent = false, ForManyTurns = true;
    using namespace CardActions;
    // Troll starts with 7 health: 4 damage leaves 3, and a heal and a drain of 1 each bring it to
    // 5.
    Damage::StaticExecute(silent, bear, OneCard(troll), 4, {});
    Heal::StaticExecute(silent, bear, OneCard(troll), {.HealthGain = 1});
    Drain::StaticExecute(silent, bear, OneCard(troll), {.HealthGain = 1});
    EXPECT_EQ(match.Board(), "Bear 4/5, Troll 3/5 | -");
    // Both strike: Bear loses 3 and keeps 2, Troll loses 4 and keeps 1.
    Fight::StaticExecute(silent, *bear, OneCard(troll), NoLook);
    EXPECT_EQ(match.Board(), "Bear 4/2, Troll 3/1 | -");
    Freeze::StaticExecute(silent, bear, OneCard(troll), FreezeType::Normal, NoLook, IsPermanent);
    Cover::StaticExecute(silent, bear, OneCard(troll), ForManyTurns, NoLook);
    Ward::StaticExecute(silent, bear, OneCard(troll));
    // Four damage would kill a Troll with 1 health, so the unchanged board shows that the
    // protection given just before took effect without a log.
    Damage::StaticExecute(silent, bear, OneCard(troll), 4, {});
    Silence::StaticExecute(silent, bear, OneCard(troll), nullptr, NoLook);
    EXPECT_EQ(match.Board(), "Bear 4/2, Troll 3/1 | -");
    Destroy::StaticExecute(silent, OneCard(troll), bear, NoLook, Destroy::Death::Destroyed);
    Banish::StaticExecute({.TriggerGameState = silent, .CardArguments = {.CardCatalog = &match.Cards}}, OneCard(bear),
                          CcgRpc::ACTION_BANISH, {});
    EXPECT_EQ(match.Board(), "- | -");
    EXPECT_EQ(match.History(), "");
}

}  // namespace
