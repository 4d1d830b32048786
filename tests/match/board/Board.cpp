/*
 * Tests the board as a player meets it: lanes, hand, glows, dragging, discard piles, and how it is
 * built, restored and left. Tests of play run a TestTable, which begins a match, plays to a turn,
 * puts cards down and moves the mouse; Begin and PlayToTurn have to succeed before the board is
 * looked at. Tests of single rules add a bare BoardState to a TestGame, or use no board at all,
 * and call its parts directly. What counts is what can be seen or heard afterwards, such as
 * places, layers, glows and voices.
 */
#include <gtest/gtest.h>

#include "audio/timeline/RuneWavesControlTrack.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Animator.h"
#include "engine/sound/SoundGroup.h"
#include "match/board/BoardPlaces.h"
#include "match/board/mat/PlaymatSelector.h"
#include "match/board/players/MatchPlayerData.h"
#include "match/board/zones/GameBoardLane.h"
#include "match/input/BoardInputController.h"
#include "match/input/choices/ICustomInputController.h"
#include "match/session/GameNetworkManager.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/TestTable.h"

using enum PlayerControllerType;

TEST(Board, FullLanesOfEveryLayoutFitThePlayArea) {
    // One scenario for each layout of lanes, with the mat that belongs to it.
    const struct {
        const char* Scenario;
        BoardLaneType Lanes;
        PlaymatType Mat;
    } boards[] = {{"the_dark_between", BoardLaneType::Double, PlaymatType::RealmsOfUmbrath},
                  {"narrow_bridge", BoardLaneType::Single, PlaymatType::Quellin},
                  {"kettle_games", BoardLaneType::SixAndTwo, PlaymatType::Karsith}};
    for (const auto& one : boards) {
        SCOPED_TRACE(one.Scenario);
        TestTable table({.IsTester = true});
        ASSERT_TRUE(table.Begin({.Scenario = one.Scenario}) && table.PlayToTurn(1));
        BoardState& board = table.Board();
        EXPECT_EQ(board.LaneTypes.GetLaneType(), one.Lanes);
        EXPECT_EQ(board.PlaymatState.Type, one.Mat);

        for (PlayerControllerType side : BothPlayers) {
            for (const auto& lane : board.FindAllLanes<GameBoardLane>(GameZoneName::CreatureBoard, side)) {
                // Fills the lane to its own limit, because cards lie furthest out when it is full.
                // A card that can't be put down ends the test, or this loop would never finish.
                while (lane->GetCardCount() < lane->MaxItemCount)
                    ASSERT_TRUE(table.Put("moss_pup", side, static_cast<int>(lane->ClientGameZonePosition())));
                for (const Ref<Card3D>& card : lane->AllCards()) {
                    // The left and right edge in the card's own measure, half a width from its
                    // middle. ToWorld turns them into places on the board, with the card's scale
                    // and turn included.
                    for (float x : {-Card3D::Width / 2, Card3D::Width / 2}) {
                        Vector3 edge = card->Transform().ToWorld({x, 0, 0});
                        // Each edge must lie within the lane and within the play area, since a
                        // lane that reaches too far could pass the first check alone.
                        EXPECT_TRUE(lane->ContainsPoint(edge) && board.PlayAreaBounds->Definition.Contains(edge));
                    }
                }
            }
            for (int i = 0; i < 3; i++)
                table.Put("weather_glass", side);
        }
        table.Look(std::string("Full-") + one.Scenario);
    }
}

TEST(Board, TheHandFollowsAWindowThatChangesItsShape) {
    constexpr std::pair<int, int> Wide{1280, 720}, Square{1024, 768};
    // Places are taken as the camera sees them, because in the world they may differ between
    // windows of different shape.
    auto handOnScreen = [] {
        std::vector<Vector3> places;
        for (const Ref<Card3D>& card : TestTable::Cards(GameZoneName::Hand))
            places.push_back(TestTable::Board().InputCamera->WorldToView(card->VisualsHolder->Transform().Position()));
        return places;
    };
    std::map<std::pair<int, int>, std::vector<Vector3>> fromTheStart, afterAChange;
    // Each round starts in one shape and ends in the other, so it fills one entry in each map.
    // After both rounds, 1280 by 720 has places from a start in that size and from a change to it,
    // and so has 1024 by 768.
    for (auto [size, other] : {std::pair(Wide, Square), std::pair(Square, Wide)}) {
        TestTable table({.Size = size});
        ASSERT_TRUE(table.Begin({.Deck = "kettle_ram"}) && table.PlayToTurn(1));
        // Gives the hand a second to come to rest; cards still moving would be compared at chance
        // places.
        table.Run(1);
        fromTheStart[size] = handOnScreen();
        Screen::SetResolution(other.first, other.second);
        table.Run(1);
        afterAChange[other] = handOnScreen();
    }
    for (const auto& [size, places] : fromTheStart) {
        // Must end the test if it fails, as the loop below uses one index for both lists.
        ASSERT_EQ(places.size(), afterAChange[size].size());
        for (size_t i = 0; i < places.size(); i++)
            EXPECT_LT(Distance(places[i], afterAChange[size][i]), 0.001f) << size.first << ", card " << i;
    }
}

TEST(Board, TellsWhatLiesAtAPoint) {
    TestTable table({.IsTester = true});
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    table.Put("moss_pup", Player, 1);
    // Asks slightly above the table. Negative z lies on the player's side and negative x on the
    // left.
    auto at = [&](float x, float z) { return table.Board().QueryBoardContext({x, 0.1f, z}); };

    EXPECT_TRUE(at(-5, -3).overMyLaneLeft && at(-5, -3).overAnyLane && !at(-5, -3).overMyLaneRight);
    // A lane of the opponent also belongs to the area where a card without a place of its own can
    // be played.
    EXPECT_TRUE(at(5, 3).overOpponentLaneRight && at(5, 3).overMyPositionlessPlayArea);
    // The hand lies outside that area, so a card held over it isn't about to be played.
    EXPECT_TRUE(at(12, -11).overMyHand && !at(12, -11).overAnyLane && !at(12, -11).overMyPositionlessPlayArea);
    // The right lane holds one creature. Left of it, at 2, a new card would get index 0, and right
    // of it, at 17, index 1.
    EXPECT_EQ(at(2, -3).positionIndexMyLaneRight, 0);
    EXPECT_EQ(at(17, -3).positionIndexMyLaneRight, 1);
}

TEST(Board, EffectOfALaneIsHeardOnceForEachCreatureThatEnters) {
    TestTable table({.IsTester = true});
    ASSERT_TRUE(table.Begin({.Deck = "moss_pup"}) && table.PlayToTurn(1));
    // A sound is known by its voice and the time at which it began. A sound that lasts many frames
    // thus counts once, and a voice that is used again counts again.
    std::set<std::pair<const SoundVoice*, double>> heard;
    for (int giant = 0; giant < 2; ++giant) {
        ASSERT_TRUE(table.UntilAsked());
        // Set in each round, so that the giant can be paid for both times.
        table.SetAttribute(Player, AttributeType::Mana, 12);
        // Its price makes the host send its whole state between its landing and the lane's rule.
        BoardPlayer(table).Play(table.Give("kettlehead_giant"), CcgRpc::MY_RIGHT_LANE);
        // Looks at each frame for three seconds, as a short sound could begin and end between
        // rarer looks.
        for (double time = 0; time < 3; time += TestClient::FrameTime) {
            table.Step();
            for (const Ptr<SoundVoice>& voice : SoundGroup::PlayingVoices()) {
                if (voice->GroupName() == "card_silenced")
                    heard.emplace(&*voice, voice->LastPlayed());
            }
        }
    }
    // Two giants, two sounds. Three or more would mean that the state sent in between had set off
    // the effect again.
    EXPECT_EQ(heard.size(), 2u);
}

TEST(Board, PlayerActsOnlyOnceTheAnnouncedListIsReady) {
    CommandOffer offer;
    auto list = std::make_shared<CcgRpc::CardCommandList>();
    list->set_list_uid(7);

    offer.WaitForCommandListReady();
    offer.Hold(list);
    // Readiness of list 6 says nothing about list 7, which is the one held.
    offer.SetCommandListReady(6);
    EXPECT_FALSE(offer.CanPlayerTakeAction());
    offer.SetCommandListReady(7);
    EXPECT_TRUE(offer.CanPlayerTakeAction());

    // Takes the list away. The word that 7 is ready is then not enough, as there is nothing to
    // choose from.
    offer.InvalidateCommandList();
    offer.SetCommandListReady(7);
    EXPECT_FALSE(offer.CanPlayerTakeAction());
    offer.Hold(list);
    EXPECT_TRUE(offer.CanPlayerTakeAction()) << "nothing was announced";

    // Here a list has been announced and no word of its readiness follows. Invalidating doesn't
    // end that wait, so holding a list is not enough, unlike just above.
    offer.WaitForCommandListReady();
    offer.InvalidateCommandList();
    offer.Hold(list);
    EXPECT_FALSE(offer.CanPlayerTakeAction()) << "what was announced is still to come";
}

// A record with nothing but its id, which is all that the searches below need.
static CcgRpc::HistoryCard RecordOf(int32_t uid) {
    CcgRpc::HistoryCard card;
    card.set_card_net_uid(uid);
    return card;
}

TEST(Board, FindsCardsInTheDiscardPiles) {
    TestGame game;
    auto board = game.Add<BoardState>();
    // Card 1 lies in both piles, so the calls below have to tell the sides apart.
    board->Piles.PlayerGraveyard = {Make<ClientCard>(RecordOf(1))};
    board->Piles.OpponentGraveyard = {Make<ClientCard>(RecordOf(1)), Make<ClientCard>(RecordOf(2))};

    CcgRpc::CardCommandState command;
    command.add_play_targets(3);
    command.add_play_targets(1);
    command.add_active_ability_targets(2);
    // Target 3 lies in no pile and is left out. Targets of play and of abilities are gathered
    // together, and their order is checked too: 2 comes before 1, although the pile holds 1 first.
    EXPECT_EQ(board->Piles.GatherValidTargetCemeteryCards(command, Opponent), (std::vector{2, 1}));
    // Takes away one of the two cards with this id, the player's. The search then finds the
    // opponent's.
    EXPECT_TRUE(board->Piles.RemoveNonVisualClientCard(1));
    EXPECT_EQ(board->Piles.FindNonVisualClientCard(1), board->Piles.OpponentGraveyard[0]);
}

TEST(Board, KeepsAnItemAsLongAsItIsBorne) {
    TestGame game;
    auto board = game.Add<BoardState>();
    // The item passes from 8 to 9 and remains a single entry. Bearer 0 stands for nobody and
    // removes it, after which the owner asked for is 0 as well.
    for (int32_t bearer : {8, 9, 0}) {
        board->Piles.UpdateItemOwner(RecordOf(5), CardNetUid(bearer));
        EXPECT_EQ(board->Piles.GetItemOwner(CardNetUid(5)).Id, bearer);
        EXPECT_EQ(board->Piles.ItemBoard.size(), bearer == 0 ? 0 : 1);
    }
}

TEST(Board, ALostDisplayOfAChoiceHoldsUpNobody) {
    TestClient client;
    auto board = client.Add<BoardState>();
    auto display = client.Add<Animator>();
    display->SetController(AssetCache::Load<AnimatorController>("effects/Choosing"));
    board->StartRoutine(board->StartOpponentCustomUI(display));
    // An inactive object plays no animation, so waiting for the end of one would last forever.
    display->Object().SetActive(false);
    // Stopping has to be over within the call that starts it, and the display has to be destroyed
    // with it.
    EXPECT_FALSE(board->StartRoutine(board->StopOpponentCustomUI()).IsRunning());
    EXPECT_FALSE(display);
}

// A boss who wakes is somebody new, whose picture may be missing.
TEST(Board, WhoComesWithoutAPictureHasNotTheFaceOfTheOneBefore) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // Looks the portrait up anew at each call, so it can't go on reading a material that has been
    // replaced.
    const auto face = [&] {
        auto portrait =
            table.Board().FindAvatar(Opponent)->Object().FindChild("VisualsHolder/Face/Pose/Sheet/Portrait");
        return portrait->GetComponent<MeshRenderer>()->OwnMaterial()->Texture("_MainTex");
    };
    // Without a picture at first, the check after the change would prove nothing.
    EXPECT_NE(face(), Texture::Black());
    table.Board().AssignMatchPlayerData(Make<MatchPlayerData>(), Opponent);
    EXPECT_EQ(face(), Texture::Black());
    table.Look("NoFace");
}

TEST(Board, GlowsFollowTheCommandsAndWhatIsAimedAt) {
    using enum CardVisualGlowType;
    TestTable table({.IsTester = true});
    ASSERT_TRUE(table.Begin({.Deck = "iron_oak"}) && table.PlayToTurn(1));
    table.Put("moss_pup");
    table.Put("hammer_twin");
    // The first creature has been in play since turn 1, so on turn 3 it may attack.
    ASSERT_TRUE(table.PlayToTurn(3));
    table.Give("anvil_twin");
    table.Put("iron_oak", Opponent, 1);
    table.Put("iron_wolf", Opponent, 0);
    // Otherwise the controller would set highlights of its own from the pointer, between those
    // that the steps set.
    SceneObject::FindAll<BoardInputController>().at(0)->SetEnabled(false);

    BoardState& board = table.Board();
    // The attacker, a card that costs too much, the twin of one in play, an enemy in this lane, one in the other.
    const Ref<Card3D> cards[] = {table.Cards(GameZoneName::CreatureBoard).front(),
                                 table.Cards(GameZoneName::Hand).front(), table.Cards(GameZoneName::Hand).back(),
                                 table.Cards(GameZoneName::CreatureBoard, Opponent, 0).back(),
                                 table.Cards(GameZoneName::CreatureBoard, Opponent, 1).back()};
    const CardNetUid attacker = cards[0]->NetUid(), inReach = cards[3]->NetUid(), outOfReach = cards[4]->NetUid();
    // CountOf follows the real glows and stands here for none of them.
    constexpr CardVisualGlowType No = CountOf;
    using Type = BoardHighlights::HighlightType;
    const struct {
        Type Highlight;
        CardNetUid Destination;
        std::array<CardVisualGlowType, 5> Glows;
    } steps[] = {
        {Type::Usable, {}, {BasicUsable, No, BasicStrongHint, No, No}},
        {Type::UsableHover, {}, {BasicUsableHover, No, BasicStrongHint, No, No}},
        {Type::AttackTargets, {}, {No, No, No, BasicTargetable, No}},
        {Type::TargetHover, inReach, {No, No, No, BasicTargetabletHover, No}},
        // Leaves all as it is.
        {Type::None, {}, {No, No, No, BasicTargetabletHover, No}},
        {Type::TargetHover, outOfReach, {No, No, No, BasicTargetable, No}},
        {Type::LaneTargets, {}, {No, No, No, No, No}},
    };
    // The steps build on each other, so their order matters: None has to keep what the hover
    // before it showed, and the one after it has to take that away.
    for (const auto& step : steps) {
        board.Highlights.ChangeHighlightState(step.Highlight, attacker, step.Destination);
        board.Highlights.UpdateHighlightedCards();
        for (size_t i = 0; i < step.Glows.size(); i++) {
            int shown = 0;
            // Finds the first glow that is on. If none is, the count ends at No, so a dark card
            // compares equal to No.
            while (shown < static_cast<int>(No) && !cards[i]->CardUI->IsGlowOn(static_cast<CardVisualGlowType>(shown)))
                shown++;
            EXPECT_EQ(shown, static_cast<int>(step.Glows[i])) << "step " << &step - steps << ", card " << i;
        }
    }
    // The enemy's creature takes the place of the attacker here. Nothing can be done with it, so
    // the pointer must not light it up.
    board.Highlights.ChangeHighlightState(Type::UsableHover, inReach, {});
    board.Highlights.UpdateHighlightedCards();
    EXPECT_FALSE(cards[3]->CardUI->IsGlowOn(BasicUsableHover)) << "may do nothing under the pointer";
}

TEST(Board, ConnectionThatDropsInMidDragBringsBackTheSameBoard) {
    TestTable table({.IsTester = true});
    ASSERT_TRUE(table.Begin({.Deck = "moss_pup"}) && table.PlayToTurn(2));
    table.Put("ink_sprite", Opponent, 1);
    table.Put("weather_glass");
    // Remembered because the board is built again after the connection returns, and it must not
    // change its look.
    const PlaymatType mat = table.Board().PlaymatState.Type;
    auto onScreen = [&](const Vector3& point) {
        return static_cast<Vector2>(table.Board().InputCamera->WorldToScreen(point));
    };

    Ref<Card3D> held = table.Cards(GameZoneName::Hand).back();
    const Vector2 from = onScreen(held->Transform().Position()), to = onScreen({-9, 0, -4});
    // The pointer rests on the card for a moment before the button goes down, as a hand would do
    // it.
    table.MoveMouse(from);
    table.Run(0.2);
    table.PressMouse(from);
    // Moves in about twenty small steps, since a single jump would hardly be a drag.
    for (float share = 0; share <= 1; share += 0.05f)
        table.MoveMouse(Lerp(from, to, share));
    // Makes sure that the card is really being dragged when the line is cut; otherwise the rest
    // would test an ordinary reconnection.
    ASSERT_EQ(held->Object().Layer(), Layers::MatchDragging);

    table.CutConnection();
    ASSERT_TRUE(table.UntilAsked());
    // The button is let go over the lane after the return. The drag belonged to the old board, so
    // this must not play the card, and Differences has to find none.
    table.ReleaseMouse(to);
    EXPECT_EQ(table.Differences(), std::vector<std::string>());
    EXPECT_EQ(table.Board().PlaymatState.Type, mat);
    // A card left on the dragging layer or switched off would be a remnant of the broken drag.
    for (const Ref<Card3D>& card : table.Board().GatherAllCards())
        EXPECT_TRUE(card->Object().IsActive() && card->Object().Layer() == Layers::Default);
}

TEST(Board, NothingOutlivesAMatchThatIsConcededInMidChange) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Scenario = "two_weathers"}) && table.PlayToTurn(1));
    // Starts a change of weather and a wave of runes right before the match is given up, so both
    // are under way when the board is torn down.
    table.Board().LaneTypes.SetCardLaneTypeIcon(CardLaneType::Stealth, CardLaneType::None, ClientGameZonePosition::Left,
                                                WeatherStart::AtOnce);
    RuneWavesControlTrack::PlayRuneWave(RuneWavesType::Golden, Vector3::Zero);
    GameNetworkManager::Instance()->PlayerExitGameRequested();
    ASSERT_TRUE(table.UntilBackInMenu());
    EXPECT_FALSE(PlaymatSelector::IsPlaymatReady());
    // Without a board there is nothing to play a wave on, so the call has to refuse and not fail.
    EXPECT_FALSE(RuneWavesControlTrack::PlayRuneWave(RuneWavesType::Golden, Vector3::Zero));
    EXPECT_TRUE(SceneObject::FindAll<Card3D>().empty());
}

TEST(Board, IsBuiltFromWhateverTheHostAndTheContentGive) {
    TestGame game;
    // Builds the board from lane messages as a host would send them, with indexes from 0 upward,
    // and waits until the layout is done. It answers false if that doesn't happen in time.
    auto build = [&](const Ref<BoardState>& board, const std::vector<int>& laneSizes) {
        std::vector<CcgRpc::MessageDynamicCardLane> lanes;
        for (int size : laneSizes) {
            lanes.emplace_back();
            lanes.back().set_lane_index(static_cast<int32_t>(lanes.size()) - 1);
            lanes.back().set_zone_name(static_cast<int32_t>(GameZoneName::CreatureBoard));
            lanes.back().set_lane_size(size);
        }
        board->StartRoutine(board->InitializeBoard(lanes, BoardState::Entrance::MatchIntro));
        return game.Until([&] { return board->RejoinState.DidBoardLayoutInit; });
    };

    auto board = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("GameBoard"))->GetComponent<BoardState>();
    // A size of -3 makes no sense but may arrive. It must become a lane for 0 cards and not upset
    // the layout.
    ASSERT_TRUE(build(board, {4, -3}));
    auto lanes = board->FindAllLanes<GameBoardLane>(GameZoneName::CreatureBoard, Player);
    ASSERT_EQ(lanes.size(), 2);
    EXPECT_EQ(lanes[1]->MaxItemCount, 0);
    // Even the lane without room for cards gets its share of the width: it begins where the first
    // one ends and reaches to the right border of the play area.
    EXPECT_NEAR(lanes[1]->BoundsDefinition()->Definition.Max().x, board->PlayAreaBounds->Definition.Max().x, 0.001);
    EXPECT_NEAR(lanes[1]->BoundsDefinition()->Definition.Min().x, lanes[0]->BoundsDefinition()->Definition.Max().x,
                0.001);

    // A board with bounds and places but no templates for its zones. Both are supplied so that the
    // missing templates are the one thing that can go wrong.
    auto withoutTemplates = game.Add<BoardState>();
    withoutTemplates->PlayAreaBounds = board->PlayAreaBounds;
    withoutTemplates->Places = game.Add<BoardPlaces>();
    // The layout has to report that it is done even though no zone could be made, or the match
    // would wait for it forever.
    ASSERT_TRUE(build(withoutTemplates, {}));
    EXPECT_TRUE(withoutTemplates->ClientGameZones.empty());
    EXPECT_EQ(game.TakeErrors().at(0), "Cannot create client game zone. Template is null. QUVRA.ViewGameZone");
}
