/*
 * Tests the history log from the items of the protocol up to its display. The reader is fed
 * histories, item by item or from a whole simulated match, and hands out entries once their events
 * are closed. An event opens with its own item, holds actions or further events, and ends with a
 * footer. The later tests run a match at a table and check which entries the log shows, how many
 * it keeps, and that it survives a lost connection.
 */
#include "cards/ScreenRects.h"
#include "config/GameManager.h"
#include "engine/draw/Screen.h"
#include "match/hud/log/LogEntryReader.h"
#include "match/protocol/TcpNetworkServer.h"
#include "tests/match/hud/HudTable.h"
#include "tests/support/rules/RandomPlayer.h"
#include "tests/support/rules/TestHost.h"

using namespace CcgRpc;
using enum PlayerControllerType;

namespace {

// Tells a reader a history, item by item.
struct ToldHistory : TestClient {
    // The history is read as Me, while Other acts and owns all cards, which is why the entries
    // name the opponent as their source.
    static constexpr int32_t Me = 1, Other = 2;

    // Card names are turned into definitions, so the game's data has to be loaded before anything
    // is told.
    ToldHistory() { GameManager::Instance().InitializeForSim(); }

    // Without a name it is hidden.
    static HistoryCard Card(int32_t uid, const std::string& name, GameZoneName zone, int32_t health = 2) {
        HistoryCard card;
        card.set_card_net_uid(uid);
        // Sent as a full state, so the reader can learn the card from this item alone.
        card.set_is_full_state(true);
        card.set_card_id(name.empty() ? 0 : UniqueResourceId::FromName(name).Id);
        card.set_current_health(health);
        card.mutable_current_position()->set_owning_player_uid(Other);
        card.mutable_current_position()->set_game_zone_name(static_cast<int32_t>(zone));
        return card;
    }

    // Reads the item at once, so the order of calls is the order of the history. An actor of 0
    // stands for no card.
    void Tell(HistoryType type, int32_t actor = 0, const std::vector<HistoryCard>& cards = {}) {
        auto item = std::make_shared<HistoryItem>();
        item->set_type(type);
        item->set_actor_card_net_uid(actor);
        item->set_acting_player_instance_id(Other);
        for (const HistoryCard& card : cards)
            *item->add_affected_cards_array() = card;
        Reader.Read(item, PlayerUniqueId(Me));
    }

    // A whole event, in which the card 1 leaves the card 2 with so much health.
    void Hit(HistoryType event, int32_t health) {
        Tell(event, 1);
        Tell(ACTION_DAMAGE, 1, {Card(2, "ridge_boar", GameZoneName::CreatureBoard, health)});
        Tell(EVENT_FOOTER);
    }

    // The card 1, which is to act, and the card 2 with 9 health.
    void PutCards(GameZoneName zoneOfFirst = GameZoneName::CreatureBoard, const std::string& first = "kettle_ram") {
        // Told outside of any event: it makes no entry but gives the reader the state from before,
        // so that a later hit can tell 9 from 7.
        Tell(ACTION_MOVE_CARDS, 0,
             {Card(1, first, zoneOfFirst), Card(2, "ridge_boar", GameZoneName::CreatureBoard, 9)});
    }

    LogEntryReader Reader;
};

}  // namespace

TEST(LogEntries, TriggersOfOneCardAreToldAsOneButNotWithItsAttack) {
    ToldHistory history;
    history.PutCards();
    history.Hit(EVENT_ATTACK, 7);
    // Three events by the same card, each closed by its own footer, so joining them is the
    // reader's work.
    for (int32_t health : {6, 5, 4})
        history.Hit(EVENT_TRIGGER, health);

    auto entries = history.Reader.TakeEntries();
    ASSERT_EQ(entries.size(), 2u);
    // The attack, from 9 to 7, keeps its own entry although the same card acts in all four events.
    EXPECT_EQ(entries[0]->SmallIconType, SmallIconType::Attack);
    EXPECT_EQ(entries[0]->SourcePlayer, Opponent);
    EXPECT_EQ(entries[0]->AffectedCards.at(0).Modified->CurrentHealth, 7);
    ASSERT_EQ(entries[1]->AffectedCards.size(), 1u);
    // The joined entry reaches from the health before the first trigger to that after the last, 7
    // to 4; the steps at 6 and 5 are not listed.
    EXPECT_EQ(entries[1]->AffectedCards[0].Original->CurrentHealth, 7);
    EXPECT_EQ(entries[1]->AffectedCards[0].Modified->CurrentHealth, 4);
}

TEST(LogEntries, AnOpenEventHoldsAllBackAndItsHiddenSourceIsNamedLater) {
    ToldHistory history;
    history.PutCards(GameZoneName::Hand, "");
    history.Tell(EVENT_PLAY_CARD, 1);
    // A complete event inside the open one. Its footer closes only itself, so nothing may be
    // handed out yet.
    history.Hit(EVENT_AURA_RECALCULATE, 8);
    EXPECT_TRUE(history.Reader.TakeEntries().empty());

    // The name arrives while the outer event is still open, in time for the entry that its footer
    // completes.
    history.Tell(ACTION_REVEAL_CARD, 0, {ToldHistory::Card(1, "kettle_ram", GameZoneName::Hand)});
    history.Tell(EVENT_FOOTER);
    auto entries = history.Reader.TakeEntries();
    // The inner event adds its damage to the outer entry instead of making one of its own.
    ASSERT_EQ(entries.size(), 1u);
    EXPECT_EQ(entries[0]->SourceCard->BaseCard->ResourceId.UniqueName, "kettle_ram");
    EXPECT_EQ(entries[0]->AffectedCards.size(), 1u);
}

TEST(LogEntries, AnActionNamesNeitherWhomItSentBackNorItself) {
    ToldHistory history;
    history.PutCards(GameZoneName::Prophecy, "low_tide");
    history.Tell(EVENT_PLAY_CARD, 1);
    // Card 2 goes back to a hand, and then the action itself moves on. Neither may be listed, but
    // the play still makes an entry.
    history.Tell(ACTION_MOVE_CARDS, 1, {ToldHistory::Card(2, "ridge_boar", GameZoneName::Hand)});
    history.Tell(ACTION_MOVE_CARDS, 0, {ToldHistory::Card(1, "low_tide", GameZoneName::Deathrattle)});
    history.Tell(EVENT_FOOTER);
    auto entries = history.Reader.TakeEntries();
    ASSERT_EQ(entries.size(), 1u);
    EXPECT_TRUE(entries[0]->AffectedCards.empty());
}

TEST(LogEntries, CardsInAHandAreNotGivenAway) {
    // Once hidden and once known by name: even a reader who knows the card must not tell that it
    // triggered in a hand.
    for (const char* name : {"", "kettle_ram"}) {
        ToldHistory history;
        history.PutCards(GameZoneName::Hand, name);
        history.Hit(EVENT_TRIGGER, 5);
        EXPECT_TRUE(history.Reader.TakeEntries().empty()) << name;
    }
}

// "Bear: Wolf 2>0 Bear 3>1", for each entry.
static std::vector<std::string> EntriesOf(LogEntryReader& reader, const HistoryQueue& history) {
    // Reads on with whatever the reader already knows, so the same reader can be given several
    // histories in turn. Taking the entries empties it for the next call.
    for (const HistoryItem& item : history.queue())
        reader.Read(std::make_shared<HistoryItem>(item), PlayerUniqueId(1));
    auto nameOf = [](const Ptr<ClientCard>& card) {
        // A hidden card has no definition, so it is written as "?" instead of being looked into.
        return card && card->BaseCard ? card->BaseCard->ResourceId.UniqueName : "?";
    };
    std::vector<std::string> entries;
    for (const Ptr<GameHistoryLogData>& entry : reader.TakeEntries()) {
        std::string& text = entries.emplace_back(nameOf(entry->SourceCard) + ":");
        for (const GameHistoryLogDetailCard& card : entry->AffectedCards)
            text += Format(" {0} {1}>{2}", nameOf(card.Original), card.Original->CurrentHealth,
                           card.Modified->CurrentHealth);
    }
    return entries;
}

TEST(LogEntries, WhoComesBackReadsWhatWasToldBefore) {
    // Without a server nobody could.
    TestHost host({.Server = std::make_shared<TcpNetworkServer>("127.0.0.1", 0)});
    for (const TestHost::Player* player : {&host.Ann, &host.Ben})
        host.Match.Connect(player->Key, player->Connection, player->State->Name);
    host.Begin();
    const PlayerServiceClient& ann = *host.Match.Connections.PlayerServiceClients[0];
    // The fixed seed makes the choices the same at each run.
    RandomPlayer chance(1, host.Match.CardCatalog.get());
    size_t mostTold = 0;
    for (int decision = 1; !host.Match.IsGameOver(); decision++) {
        TestHost::Player& asked = host.Ann.IsAsked() ? host.Ann : host.Ben;
        host.Send(asked, chance.Decide(asked.List));
        // Each comparison reads the history from its beginning, so it is made at every tenth
        // decision only.
        if (decision % 10 != 0)
            continue;

        // One reader has followed all that Ann was sent; the other knows just what a player gets
        // on coming back.
        LogEntryReader stayed, returned;
        const std::vector<std::string> before = EntriesOf(stayed, host.Ann.History);
        HistoryQueue today;
        today.add_queue()->set_type(FULL_GAME_STATE);
        // The reference points into `today`, so the past history added below lands in the same
        // state.
        FullGameState& state = *today.mutable_queue(0)->mutable_full_game_state() = host.Match.CreateFullGameState();
        // The present state is read first, for the cards in it. The reader is then rewound before
        // it is given the past that led there.
        EntriesOf(returned, today);
        returned.Rewind();
        host.Match.HistoryLog.AddPastHistoryToFullState(state, ann);
        const std::vector<std::string> after = EntriesOf(returned, state.history_queue());
        // Guards the comparison below: with more entries after than before, the iterator would
        // start ahead of the beginning.
        ASSERT_LE(after.size(), before.size());
        mostTold = std::max(mostTold, after.size());
        // Who comes back may know fewer entries, but they have to be the latest ones. If 12 were
        // told before and 5 after, the last 5 of the 12 are compared.
        EXPECT_TRUE(std::equal(after.begin(), after.end(), before.end() - std::ssize(after)))
            << Text::Join(before, "\n") << "\n\n"
            << Text::Join(after, "\n");
    }
    // Without this the test would pass even if every comparison had been between empty lists.
    EXPECT_GT(mostTold, 0u);
}

TEST(LogEntries, MalformedHistoryIsSkipped) {
    ToldHistory history;
    history.PutCards();
    // No event is open, so this footer is reported and skipped, and the reader goes on with what
    // follows.
    history.Tell(EVENT_FOOTER);
    EXPECT_EQ(history.TakeErrors(), std::vector<std::string>{"Footer out of order in history log"});

    HistoryCard change;
    change.set_card_net_uid(2);
    // Names and values are paired by place. The first two names are no attributes, Attack gets the
    // 8, and Ward is left without a value.
    for (int32_t name :
         {-1, 9999, static_cast<int32_t>(AttributeType::Attack), static_cast<int32_t>(AttributeType::Ward)})
        change.add_affected_attribute_name(name);
    // The last name has none.
    for (int32_t value : {1, 1, 8})
        change.add_affected_attribute_value(value);
    history.Tell(EVENT_TRIGGER, 1);
    history.Tell(ACTION_BUFF, 1, {change});
    history.Tell(EVENT_FOOTER);
    Ptr<ClientCard> after = history.Reader.TakeEntries().at(0)->AffectedCards.at(0).Modified;
    EXPECT_EQ(after->GetAttributeValue(AttributeType::Attack), 8);
    // A name without a value must not give the card the attribute.
    EXPECT_FALSE(after->HasAttribute(AttributeType::Ward));
}

TEST(HistoryLog, ATradeIsShownAndItsDetailsGoWithItsItem) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    table.Attack(*table.Put("kettle_ram"), *table.Avatar(Opponent).PlayerAvatar);
    table.PointAt(table.NewestItem());
    table.Look("HudLogAvatar");
    table.PointAway();

    Ref<Card3D> recruit = table.Put("village_recruit", Opponent);
    table.Attack(*table.Put("kettle_ram"), *recruit);
    table.PointAt(table.NewestItem());
    table.Look("HudLogTrade");
    EXPECT_TRUE(table.Find("_detailGrid/_statusIcon"));
    EXPECT_TRUE(table.Find("GameHistoryLog/Attack"));
    // The health is shown as the trade left it, even below zero.
    EXPECT_EQ(table.TextOf("_sourceCardHolder/_healthText"), "-1");

    // Holds the entry itself, because its item may be dropped from the log as others come in.
    Ptr<GameHistoryLogData> entry = table.NewestItem()->LogData();
    for (int i = 0; i < 8; i++)
        table.Log().AddLogEntry(entry);
    // Opens the details of the oldest item, which the queued entries are about to push out.
    table.Log().ShowDetailViewForLog(0);
    table.Log().FlushLogDataQueue();
    // The log keeps a fixed number of items, fewer on a phone, so the surplus has gone from its
    // old end.
    EXPECT_EQ(table.Log().GetLogCount(), table.IsPhone() ? 4 : 7);
    table.PointAway();
    EXPECT_TRUE(table.Until([&] { return !table.Find("_sourceCardHolder"); }, 1));
}

TEST(HistoryLog, ManyCardsEndInAMark) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    table.Attack(*table.Put("kettle_ram"), *table.Avatar(Opponent).PlayerAvatar);
    // Works on a copy of a real entry, so the one already in the log is left alone.
    auto entry = Make<GameHistoryLogData>(*table.NewestItem()->LogData());
    entry->ActionIconType = DetailActionIconType::RightArrow;
    GameHistoryLogDetailCard card{.Original = entry->SourceCard, .Modified = entry->SourceCard};
    card.CreatorNameRawLocKey = entry->SourceCard->BaseCard->NameKey.RawKey;
    // Three cards fit everywhere, 8 just fill the details on a phone, and 25 are too many for
    // either layout.
    for (const size_t count : {3, 8, 25}) {
        entry->AffectedCards.assign(count, card);
        table.Log().AddLogEntry(entry);
        table.Log().FlushLogDataQueue();
        table.Log().ShowDetailViewForLog(table.Log().GetLogCount() - 1);
        table.Run(0.1);
        const Rect view = ScreenRects::Of(Rectangle::Of(table.Find("_detailGrid")->Parent()->Transform()));
        EXPECT_LE(view.x + view.width, static_cast<float>(Screen::Width())) << count;
    }
    table.Look("HudLogMany");
    // After the round with 25 cards the grid stops at its limit, and the mark stands for the rest.
    EXPECT_EQ(table.Find("_detailGrid")->ChildCount(), table.IsPhone() ? 8 : 15);
    EXPECT_TRUE(table.Find("_moreIcon"));
}

TEST(HistoryLog, AfterABreakInsideAChoiceItIsRefilledOnceAndGoesOn) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    table.Attack(*table.Put("kettle_ram"), *table.Avatar(Opponent).PlayerAvatar);
    // Two different cards in the pile, so that dig_up has something to choose from.
    for (const char* name : {"coal_scrapper", "ridge_boar"})
        table.Kill(table.Put(name));
    table.Play("dig_up");
    ASSERT_TRUE(table.See("CardListPicker"));
    // Taken while the choice is open: dig_up is still being played and has no entry yet.
    int32_t before = table.Log().GetLogCount();

    table.CutConnection();
    ASSERT_TRUE(table.UntilAsked());
    table.Run(0.1);
    // The log was filled again from the history after the break. A larger count would mean that
    // old entries were added twice, a smaller one that some were lost.
    EXPECT_EQ(table.Log().GetLogCount(), before);
    // Any answer will do, since it ends the play of dig_up and so completes the one entry still
    // missing.
    table.DecideByChance();
    ASSERT_TRUE(table.UntilAsked());
    EXPECT_EQ(table.Log().GetLogCount(), before + 1);
    EXPECT_EQ(table.NewestItem()->LogData()->SourceCard->BaseCard->ResourceId.UniqueName, "dig_up");
}

TEST(HistoryLog, TellsWhatALaneDoes) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    CcgCheat::CheatRequest mania;
    mania.set_type(CcgCheat::SET_LANE_TYPE);
    mania.set_lane_type(static_cast<int32_t>(CardLaneType::Mania));
    mania.set_player_unique_id(table.UidOf(TestTable::Side::Player));
    table.Cheat(mania);
    table.Put("ridge_boar");
    table.Pass();
    // Nothing has been logged so far, so the first entry to appear is the one about the lane.
    ASSERT_TRUE(table.Until([&] { return table.Log().GetLogCount() > 0; }));
    const GameHistoryLogData& entry = *table.NewestItem()->LogData();
    EXPECT_EQ(entry.LaneType, CardLaneType::Mania);
    // The lane acts for the player whose creature stands in it, and the portrait of the opponent
    // is hit.
    EXPECT_EQ(entry.SourcePlayer, Player);
    ASSERT_EQ(entry.AffectedCards.size(), 1u);
    EXPECT_EQ(entry.AffectedCards[0].Modified->NetUid, table.Avatar(Opponent).PlayerAvatar->NetUid());
}

TEST(HistoryLog, TellsOfTheOpponentsPlaysOnceTheBoardHasShownThem) {
    // A creature that costs something, one that costs nothing, and an action.
    for (const char* deck : {"kettle_ram", "straw_man", "keyhole"}) {
        SCOPED_TRACE(deck);
        HudTable table;
        ASSERT_TRUE(table.Begin({.OpponentDeck = deck, .IsOpponentHuman = true}) && table.PlayToTurn(1));
        int32_t played = 0;
        ASSERT_TRUE(table.Until(
            [&] {
                // The condition also drives the match: it passes whenever the player is asked, so
                // that the opponent gets turns in which to play.
                if (table.IsAsked())
                    table.Pass();
                // Looks through the whole log, as the play need not be the newest entry when this
                // runs.
                for (int32_t i = 0; i < table.Log().GetLogCount(); i++) {
                    const Ptr<GameHistoryLogData>& entry = table.Log().GetLog(i)->LogData();
                    if (entry->SourcePlayer == Opponent && entry->Data->type() == EVENT_PLAY_CARD)
                        played = entry->Data->actor_card_net_uid();
                }
                return played != 0;
            },
            120));
        // At the moment the log tells of the card, it must have left the opponent's hand on the
        // board too.
        for (const Ref<Card3D>& card : TestTable::Cards(GameZoneName::Hand, Opponent))
            EXPECT_NE(card->NetUid().Id, played);
    }
}
