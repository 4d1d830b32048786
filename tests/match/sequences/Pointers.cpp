/*
 * Checks what pointing at cards does: the enlarged card beside the board, the hovers, drags and
 * emotes of a human opponent, and the sending away of watchers. The opponent's pointer reaches the
 * board in two ways. SendFromBen queues an input with the opponent and lets half a second pass,
 * while EventWith wraps an item that Tell puts straight into the board's history. Several tests
 * pause the others to hold the match at a known moment, and let them go on before waiting for the
 * player's next question.
 */
#include <gtest/gtest.h>

#include "match/board/players/PlayerInfoController.h"
#include "match/board/targeting/TargetingInputController.h"
#include "match/hud/MatchUI.h"
#include "match/hud/speech/EmotesWin.h"
#include "match/sequences/effects/SequenceFxUtils.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/social/Presence.h"
#include "tests/support/app/TestTable.h"
#include "ui/localisation/LocalizationManager.h"

namespace {

using Side = PlayerControllerType;
using Actuator = InputVisualizationCard::ActuationType;

// What the enlarged card shows; 0 while it is hidden.
int32_t Enlarged() {
    // The uid is read only while the card is active, so whatever a hidden one still holds does not
    // count.
    const Ref<SceneObject> card = TestTable::Board().InspectionCard;
    return card->IsActive() ? card->GetComponent<Card3D>()->NetUid().Id : 0;
}

// One item within an event of the opponent's.
CcgRpc::HistoryQueue EventWith(const CcgRpc::HistoryItem& item) {
    // The item is copied between the opening event and the footer, so a caller may change its own
    // and send it again.
    CcgRpc::HistoryQueue history;
    history.add_queue()->set_type(CcgRpc::EVENT_INPUT_VISUALIZATION);
    *history.add_queue() = item;
    history.add_queue()->set_type(CcgRpc::EVENT_FOOTER);
    return history;
}

void SendFromBen(TestTable& table, CcgRpc::HistoryType type, Ref<Card3D> card, int32_t emote = 0) {
    auto input = std::make_shared<CcgRpc::InputVisualization>();
    input->set_type(type);
    // Without a card the uid is 0, which is how emotes and the end of a pointer are sent.
    input->set_card_net_uid(card ? card->NetUid().Id : 0);
    input->set_emote_type(emote);
    table.Opponent().InputVisualizations.push_back(input);
    // The wait belongs to the sending: callers look at the board right after this returns.
    table.Run(0.5);
}

// An action that waits beside the opponent's hand to be played again.
Ref<Card3D> BetrayFromHand(TestTable& table, Ref<Card3D> card) {
    CcgRpc::HistoryItem move;
    move.set_type(CcgRpc::ACTION_MOVE_CARDS);
    move.set_asset_hash(-1);
    CcgRpc::HistoryCard& moved = *move.add_affected_cards_array();
    moved.set_card_net_uid(card->NetUid().Id);
    // The move also tells which card it is, because it leaves a hidden hand and will lie open.
    moved.set_card_id(UniqueResourceId::FromName("bitter_bargain").Id);
    moved.mutable_current_position()->set_owning_player_uid(table.UidOf(Side::Opponent));
    moved.mutable_current_position()->set_game_zone_name(static_cast<int32_t>(GameZoneName::Betray));
    table.Tell(EventWith(move));
    table.UntilShown();
    // Takes the first card of the zone, so this counts on no other one waiting there.
    return TestTable::Cards(GameZoneName::Betray, Side::Opponent).at(0);
}

}  // namespace

TEST(Preview, EnlargesWhatThePlayerMaySeeAndKeepsALockedCard) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "kettle_ram"}) && table.PlayToTurn(1));
    const Ref<Card3D> boar = table.Put("ridge_boar", Side::Opponent, 1);
    const Ref<Card3D> own = TestTable::Cards(GameZoneName::Hand).at(0);
    BoardConductor& conductor = TestTable::Conductor();
    const Ref<Card3D> hidden = TestTable::Cards(GameZoneName::Hand, Side::Opponent).at(0);
    // The rows build on each other and must stay in order. The fifth one locks the boar, which is
    // why the last two, another card and none at all, still expect the boar.
    const struct {
        const char* What;
        CardPreviewRequest Request;
        Ref<Card3D> Shown;
    } steps[] = {
        {"a creature", {.SourceCard = boar}, boar},
        {"the opponent's hand", {.SourceCard = hidden, .IsHandCard = true}, nullptr},
        {"the own hand", {.SourceCard = own, .IsHandCard = true}, own},
        {"an avatar", {.SourceCard = TestTable::Board().FindAvatar(Side::Opponent)}, nullptr},
        {"one that is locked", {.SourceCard = boar, .IsPreviewLocked = true}, boar},
        {"another one after it", {.SourceCard = own, .IsHandCard = true}, boar},
        {"none after it", {}, boar},
    };
    for (const auto& step : steps) {
        // Each request is checked at once, without letting time pass, so the change has to happen
        // within the call.
        conductor.ReceiveCardPreviewRequest(step.Request);
        EXPECT_EQ(Enlarged(), step.Shown ? step.Shown->NetUid().Id : 0) << step.What;
    }
    // The hangers come after a moment.
    table.Run(1);
    table.Look("Preview");
    const Vector3 place = TestTable::Board().InspectionCard->Transform().Position();
    // Compares halves of the board. With the boar at a positive x the preview stands at a positive
    // x too, but on a phone it stands on the other half.
    EXPECT_EQ(place.x > 0, (boar->Transform().Position().x > 0) != table.IsPhone());

    // The empty request above left the locked card in place, while this call must take it away in
    // spite of the lock.
    conductor.ClearCardPreview(true);
    EXPECT_EQ(Enlarged(), 0);
}

TEST(Preview, OfACardInTheHandOutlastsTheDrawThatBeginsTheTurn) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "kettle_ram", .OpponentDeck = "iron_oak", .IsOpponentHuman = true}));
    ASSERT_TRUE(table.PlayToTurn(2));
    // Keeps the opponent from acting, so the mouse can come to rest on a card while it is still
    // their turn.
    table.AreOthersPaused = true;
    table.Pass();
    ASSERT_TRUE(table.Until([] { return !TestTable::Board().IsLocalPlayersTurn(); }) && table.UntilShown());
    const Ref<Card3D> ram = TestTable::Cards(GameZoneName::Hand).at(1);
    // The mouse lives on the screen and the card in the world, so its place goes through the
    // camera first.
    table.MoveMouse(static_cast<Vector2>(TestTable::Board().InputCamera->WorldToScreen(ram->Transform().Position())));
    table.Run(0.5);
    ASSERT_EQ(Enlarged(), ram->NetUid().Id);

    table.AreOthersPaused = false;
    // Runs through the opponent's turn and the draw that follows. The hand shifts meanwhile, but
    // the mouse does not move again.
    ASSERT_TRUE(table.UntilAsked());
    table.Run(0.5);
    table.Look("PreviewAfterDraw");
    EXPECT_EQ(Enlarged(), ram->NetUid().Id);
    auto glows = [](const Card3D& card) { return card.CardUI->IsGlowOn(CardVisualGlowType::UsableInHand); };
    // The enlarged card is an object of its own, so it has to take on the glow when the card
    // becomes playable.
    EXPECT_TRUE(glows(*TestTable::Board().InspectionCard->GetComponent<Card3D>()));
}

TEST(OtherPlayer, IsSeenToHoverAndDragUnlessTheHistoryHoldsTheirPointer) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    // A reference, so the later checks see the current state and not the one from now.
    const auto& shown = TestTable::Board().ActiveInputVisualizations[Side::Opponent];
    const auto hand = TestTable::Cards(GameZoneName::Hand, Side::Opponent);
    // A card that leaves the opponent's hand goes down in z. More than 0.5 counts as lifted, more
    // than 4 as dragged, and the first card's rest serves as the measure for both.
    const float restingAt = hand[0]->Transform().Position().z;

    SendFromBen(table, CcgRpc::INPUT_INSTANT_HOVER, hand[0]);
    EXPECT_LT(hand[0]->Transform().Position().z, restingAt - 0.5f);
    table.Look("OpponentHovers");
    SendFromBen(table, CcgRpc::INPUT_INSTANT_DRAG, hand[1]);
    EXPECT_LT(hand[1]->Transform().Position().z, restingAt - 4);
    table.Look("OpponentDrags");

    CcgRpc::HistoryItem aim;
    aim.set_type(CcgRpc::ACTION_INPUT_TARGET);
    aim.set_acting_player_instance_id(table.UidOf(Side::Opponent));
    aim.mutable_input_visualization()->mutable_card()->set_card_net_uid(hand[1]->NetUid().Id);
    table.Tell(EventWith(aim));
    // The history already has the pointer on the second card, so this hover over the first must
    // change nothing.
    SendFromBen(table, CcgRpc::INPUT_INSTANT_HOVER, hand[0]);
    EXPECT_EQ(shown.Card, hand[1]);

    // The same item with another type ends the aiming, after which nothing is held any more.
    aim.set_type(CcgRpc::ACTION_INPUT_END);
    table.Tell(EventWith(aim));
    table.UntilShown();
    EXPECT_EQ(shown.Actuator, Actuator::None);
}

TEST(OtherPlayer, MovesNothingButWhatTheyHold) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "kettle_ram", .IsOpponentHuman = true}) && table.PlayToTurn(1));
    // None of these is the opponent's to drag: the player's creature, a creature on the board, the
    // player's avatar and a card in the player's hand.
    const Ref<Card3D> cards[] = {table.Put("kettle_ram"), table.Put("ridge_boar", Side::Opponent),
                                 TestTable::Board().FindAvatar(Side::Player),
                                 TestTable::Cards(GameZoneName::Hand).at(0)};
    // Lets the new creatures settle, or their own landing would count as movement.
    table.Run(1);
    // Answers how far a card has come half a second after a drag was told, so 0 means that it
    // stayed.
    auto wayWhenDragged = [&](const Ref<Card3D>& card) {
        const Vector3 before = card->Transform().Position();
        // Past the host, which may be another one.
        CcgRpc::HistoryQueue history;
        CcgRpc::HistoryItem& drag = *history.add_queue();
        drag.set_type(CcgRpc::INPUT_INSTANT_DRAG);
        drag.set_acting_player_instance_id(table.UidOf(Side::Opponent));
        drag.mutable_input_visualization()->mutable_card()->set_card_net_uid(card->NetUid().Id);
        table.Tell(history);
        table.Run(0.5);
        return (card->Transform().Position() - before).Length();
    };
    for (const Ref<Card3D>& card : cards)
        EXPECT_LT(wayWhenDragged(card), 0.1f) << card->NetUid().Id;

    const Ref<Card3D> theirs = TestTable::Cards(GameZoneName::Hand, Side::Opponent).at(0);
    // The counterpart to the loop above: the same message does move a card of the opponent's hand,
    // so the small distances there are no accident.
    EXPECT_GT(wayWhenDragged(theirs), 1);
    // Ends the drag before the next card is taken up.
    SendFromBen(table, CcgRpc::INPUT_INSTANT_END, nullptr);
    const Ref<Card3D> betrayed = BetrayFromHand(table, TestTable::Cards(GameZoneName::Hand, Side::Opponent).at(1));
    EXPECT_GT(wayWhenDragged(betrayed), 1);
    table.Look("OpponentDragsBetrayed");
    SendFromBen(table, CcgRpc::INPUT_INSTANT_END, nullptr);
    // The card's own up direction points almost straight up, so it lies flat with its face visible
    // after being let go.
    EXPECT_GT(betrayed->Transform().Up().y, 0.9f) << "It lies open.";

    SendFromBen(table, CcgRpc::INPUT_INSTANT_HOVER, theirs);
    const Vector3 lifted = theirs->Transform().Position();
    // Repeating a hover must not lift the card further each time. Five more of them may shift it
    // by less than 0.1 in all.
    for (int i = 0; i < 5; i++)
        SendFromBen(table, CcgRpc::INPUT_INSTANT_HOVER, theirs);
    EXPECT_LT((theirs->Transform().Position() - lifted).Length(), 0.1f);
}

TEST(OtherPlayer, LeavesACreatureUsableThatTheyPointedAt) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.OpponentDeck = "iron_oak", .IsOpponentHuman = true}) && table.PlayToTurn(1));
    const Ref<Card3D> boar = table.Put("ridge_boar");
    auto glows = [&](CardVisualGlowType glow) { return boar->CardUI->IsGlowOn(glow); };
    table.AreOthersPaused = true;
    table.Pass();
    ASSERT_TRUE(table.Until([] { return !TestTable::Board().IsLocalPlayersTurn(); }) && table.UntilShown());
    SendFromBen(table, CcgRpc::INPUT_INSTANT_HOVER, boar);
    // Hovering changes the glow of the player's own creature during the opponent's turn. What
    // matters is that this does not stick.
    EXPECT_TRUE(glows(CardVisualGlowType::BasicUsableHover));

    table.AreOthersPaused = false;
    ASSERT_TRUE(table.PlayToTurn(2));
    SendFromBen(table, CcgRpc::INPUT_INSTANT_END, nullptr);
    // The pointer has left and it is the player's turn, so the plain glow must be back in place of
    // the hovering one.
    EXPECT_TRUE(glows(CardVisualGlowType::BasicUsable));
}

TEST(OtherPlayer, SpeaksOnlyEmotesThatTheirAvatarHas) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    auto isSpeaking = [] {
        return std::ranges::any_of(SceneObject::FindAll<EmotesWin>(), &EmotesWin::IsSpeaking, &Ref<EmotesWin>::Get);
    };
    // The emote that is not valid comes first, because after a greeting someone would be speaking
    // anyway.
    SendFromBen(table, CcgRpc::INPUT_INSTANT_EMOTE, nullptr, static_cast<int32_t>(UserEmoteType::Invalid));
    EXPECT_FALSE(isSpeaking());
    SendFromBen(table, CcgRpc::INPUT_INSTANT_EMOTE, nullptr, static_cast<int32_t>(UserEmoteType::Hello));
    EXPECT_TRUE(isSpeaking());
}

TEST(OtherPlayer, IsSeenToChooseWithoutShowingFromWhat) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "old_stump", .OpponentDeck = "strange_menagerie, moss_pup"}));
    ASSERT_TRUE(table.PlayToTurn(1));
    // A card with its face up but no definition behind it: it would show the player an empty
    // front.
    auto isBlank = [](const Ref<Card3D>& card) {
        return card->ClientCard && !card->ClientCard->BaseCard && !card->IsFlipped();
    };
    bool showedBlank = false;
    auto isChoosing = [&] {
        // Asking and passing go on inside the wait, so turns keep coming until the opponent gets
        // to play the card that makes them choose.
        if (table.IsAsked())
            table.Pass();
        // Gathered in each step, since a blank card might be visible only briefly.
        showedBlank |= std::ranges::any_of(SceneObject::FindAll<Card3D>(), isBlank);
        return static_cast<bool>(table.Find("Choosing"));
    };
    ASSERT_TRUE(table.Until(isChoosing, 120));
    EXPECT_FALSE(showedBlank);
    ASSERT_TRUE(table.UntilAsked());
    EXPECT_FALSE(table.Find("Choosing"));
}

TEST(Watchers, AreSentAwayByAPlayerWhoWantsNone) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    Presence& presence = *table.Services().Presence;
    // The watcher comes last. Both settings have to show in the state first, or an old value could
    // decide about the new arrival.
    auto arrive = [&](const std::string& name, bool disallows, bool wantsQuiet) {
        presence.SetDisallowSpectators(disallows);
        EXPECT_TRUE(table.Until([&] { return presence.GetState().DisallowSpectators == disallows; }));
        presence.SetDoNotDisturb(wantsQuiet);
        EXPECT_TRUE(table.Until([&] { return presence.GetState().DoNotDisturb == wantsQuiet; }));
        table.AddWatcher(name);
    };
    const struct {
        const char* Name;
        bool Disallows, WantsQuiet;
        const char* Reason;
    } cases[] = {
        {"Cleo", true, false, "disallow"}, {"Dora", true, true, "disallow, dnd"}, {"Emil", false, true, "dnd"}};
    // The reason lists what applies in a fixed order, so Dora, who meets both, gets "disallow,
    // dnd".
    for (const auto& row : cases) {
        arrive(row.Name, row.Disallows, row.WantsQuiet);
        const std::string kick = Format("kicked User {0}. Reason: {1}", row.Name, row.Reason);
        EXPECT_TRUE(table.Until([&] {
            // Only the end of the line is compared, which leaves room for whatever the log writes
            // before it.
            return std::ranges::any_of(table.LogLines(), [&](const auto& line) { return line.Text.ends_with(kick); });
        })) << kick;
        EXPECT_FALSE(TestTable::Board().MatchUI->HasSpectators());
    }
    arrive("Finn", false, false);
    EXPECT_TRUE(table.Until([] { return TestTable::Board().MatchUI->HasSpectators(); }));
    auto avatar = TestTable::Board().FindAvatarZone(PlayerControllerType::Player);
    // One and not four: the three who were sent away before are not counted.
    EXPECT_EQ(avatar->GetSpectators(), 1);
    // Also when the player wants nobody any more while the line is away.
    GameNetworkManager::Instance()->ForceClientDisconnect = true;
    // Gives the connection time to drop before the setting changes, so that the change really
    // falls into the gap.
    table.Run(1);
    // This time the choice is made in the settings and not through the presence, and it has to
    // reach the match once the line is back.
    SettingsManager::Instance()->SetAllowSpectate(false);
    table.Run(1);
    GameNetworkManager::Instance()->ForceClientDisconnect = false;
    EXPECT_TRUE(table.Until([] { return !TestTable::Board().MatchUI->HasSpectators(); }));
    EXPECT_EQ(avatar->GetSpectators(), 0);
}

TEST(Watchers, AreToldWhenTheyAreSentAway) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.IsWatched = true}));
    // The match stands still while this client watches, so what comes next is the answer to the
    // interrupt.
    table.AreOthersPaused = true;
    ASSERT_TRUE(table.Watch() && table.UntilShown());
    table.Opponent().Interrupts.push_back(std::make_shared<CcgRpc::Interrupt>());
    // Sets the type on the entry that was just added, with no step of the match in between.
    table.Opponent().Interrupts.back()->set_type(CcgRpc::KICK_SPECTATORS);

    ASSERT_TRUE(table.See("_buttonConfirm"));
    table.Look("Kicked");
    EXPECT_EQ(table.TextOf("_genericTopBodyText"), Localized("spectator.viewer.kick.description"));
    // The message has to be confirmed, and then the watcher must arrive back in the menu.
    table.Press("_buttonConfirm");
    EXPECT_TRUE(table.UntilBackInMenu());
}
