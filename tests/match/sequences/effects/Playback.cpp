/*
 * Stages single card effects on the board of a running match and checks that they end, release
 * their cards and leave the board as the host has it. The fixture begins a match and puts one card
 * on each side; most tests then define an effect, load it between these two cards, give it its
 * data and play it, in that order. Loading already reads the chain of following effects, while
 * playing starts it. The later tests call the lookup of variants and the update of attributes
 * directly, or send the board a history as the host would.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "cards/MatchCardPool.h"
#include "cards/face/CardElementScale.h"
#include "config/GameManager.h"
#include "engine/sound/SoundGroup.h"
#include "match/board/effects/VisualDirectorData.h"
#include "match/sequences/effects/SequenceFxUtils.h"
#include "tests/support/app/TestTable.h"

using namespace SequenceFxUtils;
using Side = PlayerControllerType;

namespace {

class EffectPlayback : public testing::Test {
protected:
    // The options go to the table's constructor, so a derived fixture has to choose them here and
    // cannot change them in SetUp.
    explicit EffectPlayback(const GameOptions& options = {.IsTester = true}) : table(options) {}

    // A failed assertion in SetUp keeps the test body from running, so the tests may use both
    // cards without checking them first.
    void SetUp() override {
        ASSERT_TRUE(table.Begin({.Deck = "kindle", .OpponentDeck = "kindle"}));
        ASSERT_TRUE(table.PlayToTurn(1));
        mine = table.Put("ink_sprite");
        // The variants test depends on this place: seen from mine, theirs must stand to the right,
        // and in the Stealth lane.
        theirs = table.Put("ferry_toad", Side::Opponent, 1);
        ASSERT_TRUE(mine && theirs);
    }

    static Ref<BoardState> Board() { return &TestTable::Board(); }
    // Adds the definition to the shared config, because another definition refers to it only by
    // name, through PlayNext. The list grows with each call, so it must not be called from a loop
    // over that same list.
    static Ptr<CardFxDefinition> Define(const std::string& name, const std::string& path,
                                        const std::string& next = {}) {
        auto definition = Make<CardFxDefinition>();
        definition->Name = name;
        definition->MainParticleSystem = path;
        definition->PlayNext = next;
        GameManager::Instance().Config->CardFxDefinitions.push_back(definition);
        return definition;
    }
    // Waits until loading is done and hands out the loaded effect, not yet played. Mine is the
    // source and theirs the target. The result is empty if the effect was refused or its template
    // could not be used; that counts as done too, so the wait itself succeeds.
    Ref<VisualDirector> Load(Ptr<CardFxDefinition> definition) {
        auto effect = LoadCardFx(Board(), definition, mine->ClientCard, theirs->ClientCard);
        EXPECT_TRUE(table.Until([&] { return effect->IsDone(); }));
        return effect->Visual;
    }
    // Searches the whole scene, so effects that follow in a chain have to be gone as well, not
    // just the one a test holds.
    bool AreAllEffectsGone() {
        return table.Until([] { return SceneObject::FindAll<VisualDirector>().empty(); });
    }

    TestTable table;
    Ref<Card3D> mine, theirs;
};

// Inherits the same set-up, so the match and both cards are those of the other tests, but shown
// with the phone option.
class EffectPlaybackOnPhone : public EffectPlayback {
protected:
    EffectPlaybackOnPhone() : EffectPlayback({.IsPhone = true, .IsTester = true}) {}
};

}  // namespace

// With PICTURES=1 it is the gallery of all effects.
TEST_F(EffectPlayback, EveryEffectCompletesSoonLetsItsCardsGoAndGoes) {
    // A set, because several definitions may share a template, and each is to be played once. The
    // paths are gathered completely before the loop that plays them, since Define appends to the
    // list that is read here and would disturb the iteration.
    std::set<std::string> paths;
    for (const auto& definition : GameManager::Instance().Config->CardFxDefinitions) {
        for (const std::string& path : definition->GetAllPrefabReferences())
            paths.insert(path);
    }
    paths.erase("");
    paths.erase(SequenceDataLookup::FindDefaultFxDefinition(CardFxAction::CustomUi)->MainParticleSystem);

    for (const std::string& path : paths) {
        Ref<VisualDirector> effect = Load(Define(path, path));
        ASSERT_TRUE(effect) << path;
        effect->SetData(Board(), Side::Player, mine, theirs);
        // Only some templates carry this component; they get their keyword before Play, with the
        // other data.
        if (effect->GetComponent<KeywordVisualDataController>())
            effect->SetCustomComponentData(VisualDirectorKeywordData{"Guard"});
        effect->Play();
        // The part after the last slash names the strip: "effects/board/combat/Fight" becomes
        // "EffectFight". In a path without a slash rfind gives npos, and adding 1 wraps to 0, so
        // the whole path is used.
        table.TakeStrip("Effect" + path.substr(path.rfind('/') + 1), 0.9);
        // No match waits for a card that comes out of a pack.
        double seconds = path.starts_with("effects/store/") ? 5 : 1.5;
        // An effect may already have removed itself, so an empty reference counts as complete. A
        // late timeline is only noted, and the loop goes on to the next template.
        EXPECT_TRUE(table.Until([&] { return !effect || effect->IsTimelineComplete(); }, seconds)) << path;
        // This one must hold before going on, otherwise the next effect would start on cards that
        // are still in use.
        ASSERT_TRUE(table.Until([&] { return !effect || !effect->CurrentlyPlaying(); })) << path;
        table.Step();
        for (Ref<Card3D> card : {mine, theirs}) {
            ASSERT_TRUE(card) << path;
            EXPECT_FALSE(card->Animating() || card->ReturningFromAttack) << path;
            // Scale and visibility are put back for the next template without being checked, so an
            // effect may leave them changed. Destroying a card or keeping it animated is a
            // failure.
            card->ResetScale();
            card->Object().SetActive(true);
        }
    }
    EXPECT_TRUE(AreAllEffectsGone());
    EXPECT_THAT(table.Differences(), testing::IsEmpty());
}

TEST_F(EffectPlayback, ALikenessOfAFaceDownCardShowsItsBack) {
    Ref<VisualDirector> effect = Load(Define("likeness", "effects/board/onCards/Treasure"));
    // The likeness is made by SetData already, so nothing has to be played before it is looked
    // for. The source lies in the opponent's hand, where the player sees only backs.
    effect->SetData(Board(), Side::Opponent, table.Cards(GameZoneName::Hand, Side::Opponent).front(), nullptr);
    const Ref<SceneObject> likeness = table.Find("Source_CopyCard_Card");
    ASSERT_TRUE(likeness);
    // A card that lies face up keeps its up vector pointing upwards; turned over by half a turn,
    // (0, 1, 0) becomes (0, -1, 0), so a negative y means that the back is on top.
    EXPECT_LT((likeness->Transform().Rotation() * Vector3::Up).y, 0);
}

TEST_F(EffectPlaybackOnPhone, ALikenessHasNumbersAsLargeAsItsCard) {
    // The world scale contains the scales of all parents, so the two sizes can be compared
    // although the cards hang in different places. Inactive children are searched too, as the
    // element may be hidden at this moment.
    auto sizeOfNumber = [](const SceneObject& card) {
        return card.GetComponentInChildren<CardElementScale>(Inactive::Include)->Transform().WorldScale().x;
    };
    Load(Define("likeness", "effects/board/onCards/Treasure"))->SetData(Board(), Side::Player, mine, nullptr);
    const Ref<SceneObject> likeness = table.Find("Source_CopyCard_Card");
    ASSERT_TRUE(likeness);
    EXPECT_FLOAT_EQ(sizeOfNumber(*likeness), sizeOfNumber(mine->Object()));
}

TEST_F(EffectPlayback, AStoppedOrDiscardedEffectIsCompleteAndLeavesItsCardAlive) {
    // The first round switches the object off from outside, the second uses the effect's own
    // Discard. Both have to give the same result, although the effect has a follower that never
    // gets its turn.
    for (bool isDiscarded : {false, true}) {
        Ref<VisualDirector> effect = Load(Define("stopped", "effects/board/combat/Fight", "heal"));
        effect->SetData(Board(), Side::Player, mine, theirs);
        effect->Play();
        table.Run(0.2);
        ASSERT_TRUE(mine->Animating());
        // While the effect animates the card, it holds the control over it, and a second request
        // is refused.
        EXPECT_FALSE(Board()->MatchFxTracker->RequestCardAnimationControl(mine->NetUid()));

        isDiscarded ? effect->Discard() : effect->Object().SetActive(false);
        // Asked at once, without a frame in between: whoever waits for the effect must not hang on
        // one that was broken off.
        EXPECT_TRUE(!effect || effect->IsTimelineComplete());
        ASSERT_TRUE(AreAllEffectsGone());
        // The tracker must have forgotten the effect, or the board would go on waiting for it.
        EXPECT_FALSE(Board()->MatchFxTracker->WaitingForVisuals());
        EXPECT_THAT(table.Differences(), testing::IsEmpty());
    }
}

TEST_F(EffectPlayback, AChainStartsOnlyWhenPlayedAndACycleEnds) {
    auto first = Define("first", "effects/board/onCards/Pulse", "second");
    // Closes the circle with a different spelling: the log line expected below appears only if
    // names are compared without regard to case.
    Define("second", "effects/board/combat/Fight", "FIRST");
    Ref<VisualDirector> effect = Load(first);
    // The circle is found while loading, before anything has been played.
    EXPECT_TRUE(table.HasLogged("follows itself"));
    effect->SetData(Board(), Side::Player, mine, theirs);
    // Time alone must not move a loaded effect: after this second its own timeline is still not
    // complete.
    table.Run(1);
    EXPECT_FALSE(effect->IsOwnTimelineComplete());

    effect->Play();
    ASSERT_TRUE(table.Until([&] { return mine->Animating(); })) << "the second takes the first one's card";
    // For the caller the effect is complete only when its followers are too, in contrast to
    // IsOwnTimelineComplete.
    EXPECT_FALSE(effect->IsTimelineComplete());
    ASSERT_TRUE(table.Until([&] { return !effect || effect->IsTimelineComplete(); }));
    // The zone knows where the card belongs; less than half a unit away counts as returned, since
    // the card may still be settling.
    EXPECT_LT(Distance(mine->Transform().Position(),
                       Board()->FindGameZoneWithCard(mine)->FindCardPosition(mine->NetUid().Id)),
              0.5f);
    EXPECT_TRUE(AreAllEffectsGone());
}

TEST_F(EffectPlayback, ASecondSingleInstanceIsRefusedWithItsChainUntilTheFirstIsComplete) {
    auto blaze = Define("single", "effects/board/combat/Blaze", "heal");
    ASSERT_TRUE(AreAllEffectsGone());
    Ref<VisualDirector> first = Load(blaze);
    // The first one has been loaded but not played, and that is enough to refuse a second.
    EXPECT_FALSE(Load(blaze));
    table.Run(0.1);
    // The two are the first effect and its follower. The refused one would have added two more, so
    // its chain must have gone with it.
    EXPECT_EQ(SceneObject::FindAll<VisualDirector>().size(), 2u);

    first->Play();
    // The first one's own timeline decides here; its follower need not have ended before the
    // effect can be loaded again.
    ASSERT_TRUE(table.Until([&] { return first->IsOwnTimelineComplete(); }));
    EXPECT_TRUE(Load(blaze));
}

TEST_F(EffectPlayback, ATemplateThatIsMissingOrNoEffectCostsOnlyALogLine) {
    // The first path leads to no template at all, the second to one that is not an effect. Both
    // must give an empty result and name the path in the log.
    for (const char* path : {"effects/board/Missing", "effects/Sparks"}) {
        // The second time it comes from the cache.
        for (int time = 0; time < 2; time++)
            EXPECT_FALSE(Load(Define(path, path, "heal"))) << path;
        EXPECT_THAT(table.TakeErrors(), testing::Contains(testing::HasSubstr(path)));
    }
    EXPECT_TRUE(AreAllEffectsGone());
}

TEST_F(EffectPlayback, RecordsWithStrangeAttributesChangeOnlyWhatTheyName) {
    CcgRpc::HistoryCard record;
    record.set_card_net_uid(mine->NetUid().Id);
    // Names and values are matched by position: -1 gets 7, 100000 gets 8, Attack gets 9, and
    // ManaCost is left without a value. The two unknown names must be skipped without shifting the
    // others, so Attack becomes 9 and the cost stays as it was.
    for (int32_t name : {-1, 100000, int32_t(AttributeType::Attack), int32_t(AttributeType::ManaCost)})
        record.add_affected_attribute_name(name);
    for (int32_t value : {7, 8, 9})
        record.add_affected_attribute_value(value);
    int32_t cost = mine->ClientCard->GetAttributeValue(AttributeType::ManaCost);

    UpdateModifiedAttributes(*Board(), {}, mine, record);
    EXPECT_EQ(mine->ClientCard->GetAttributeValue(AttributeType::Attack), 9);
    EXPECT_EQ(mine->ClientCard->GetAttributeValue(AttributeType::ManaCost), cost);
}

TEST_F(EffectPlayback, VariantsAreChosenByCardsMovesAndLanes) {
    using enum CardFxVariantTestType;
    using enum GameZoneName;
    // Stands for a card that goes from the hand to the deck; the rows with a move share it.
    const FxVariantTestOverrides toDeck{.IsMoveZoneEffect = true, .MoveFromZone = Hand, .MoveToZone = Deck};
    const std::vector<CardFxAssetLaneVariant> shadows{{.LaneType = CardLaneType::Stealth, .Asset = "shadows"}};
    // Each row gives the definition a single variant and names the asset that must win. A variant
    // with an empty asset never wins, so the opponent's or the revealed asset shows through. A
    // variant counts for a move only if it sets UseMoveZone, and one that sets it counts for
    // nothing else. Angles to the right are negative: the same target fits -90 to -30 but not 30
    // to 90.
    const struct {
        const char* What;
        const char* Expected;
        CardFxAssetVariant Variant;
        FxVariantTestOverrides Overrides = {};
        bool IsOpponents = false;
    } cases[] = {
        {"the source has a ward",
         "variant",
         {.Asset = "variant", .UseAttribute = true, .ValidAttribute = AttributeType::Ward}},
        {"the target has none",
         "main",
         {.Asset = "variant", .UseAttribute = true, .AttributeTest = Target, .ValidAttribute = AttributeType::Ward}},
        {"no variant", "main", {.Asset = ""}},
        {"the opponent's card", "opponent", {.Asset = ""}, {}, true},
        {"the opponent's revealed card", "revealed", {.Asset = ""}, {.ForceRevealed = true}, true},
        {"a variant for both players", "variant", {.Asset = "variant"}, {}, true},
        {"a move, and a variant for none", "main", {.Asset = "variant"}, toDeck},
        {"no move, and a variant for one", "main", {.Asset = "variant", .UseMoveZone = true}},
        {"a move to the right zone", "variant", {.Asset = "variant", .UseMoveZone = true, .MoveToZone = Deck}, toDeck},
        {"a move from another zone", "main", {.Asset = "variant", .UseMoveZone = true, .MoveFromZone = Deck}, toDeck},
        {"for wolves, and a variant for no kind",
         "main",
         {.Asset = "variant"},
         {.IsConditionalSubtypeEffect = true, .ConditionalSubtype = CardSubtype::Wolf}},
        {"the target stands to the right",
         "variant",
         {.Asset = "variant", .UseAngleToTarget = true, .AngleToTargetMin = -90, .AngleToTargetMax = -30}},
        {"and not to the left",
         "main",
         {.Asset = "variant", .UseAngleToTarget = true, .AngleToTargetMin = 30, .AngleToTargetMax = 90}},
        // The card that was tested last decides about the lane.
        {"the source stands in no shadows", "variant", {.Asset = "variant", .LaneVariants = shadows}},
        {"the target stands in the shadows",
         "shadows",
         {.Asset = "variant",
          .UseGameZone = true,
          .GameZoneTest = Target,
          .ValidGameZone = CreatureBoard,
          .LaneVariants = shadows}},
    };
    for (const auto& one : cases) {
        CardFxDefinition definition;
        definition.MainParticleSystem = "main";
        definition.OpponentParticleSystem = "opponent";
        definition.RevealedOpponentAsset = "revealed";
        definition.MainVariants = {one.Variant};
        // For an opponent's row the two cards change places, so the source is always the card
        // whose side is being tested.
        auto source = (one.IsOpponents ? theirs : mine)->ClientCard,
             target = (one.IsOpponents ? mine : theirs)->ClientCard;
        EXPECT_EQ(SequenceDataLookup::GetMainAsset(&table.Board(), definition, source, target, one.Overrides).Asset,
                  one.Expected)
            << one.What;
    }
}

TEST_F(EffectPlayback, EffectOnItsOwnSourcePointsAheadForBothPlayers) {
    CardFxDefinition definition;
    definition.MainVariants = {
        {.Asset = "ahead", .UseAngleToTarget = true, .AngleToTargetMin = -45, .AngleToTargetMax = 45}};
    // A card has no direction towards itself, so the angle must come out as straight ahead, within
    // -45 to 45, for either side. No main asset is set, so nothing else could deliver the expected
    // name.
    for (const Ref<Card3D>& card : {mine, theirs}) {
        const Ptr<ClientCard> model = card->ClientCard;
        EXPECT_EQ(SequenceDataLookup::GetMainAsset(&table.Board(), definition, model, model, {}).Asset, "ahead");
    }
}

TEST_F(EffectPlayback, ACardThatHasLeftTheBoardSpeaksButLeavesTheLookToItsTarget) {
    constexpr int32_t PlayAction = 874090674, Uid = 901;
    SequenceDataLookup::GetCardFxDefinition(PlayAction)->OpponentParticleSystem = "effects/board/onCards/Fireworks";
    // A copy with an id of its own, found only in the discard pile. With the id of the original it
    // would be taken for the card that still lies on the board.
    auto gone = Make<ClientCard>(*theirs->ClientCard);
    gone->NetUid = CardNetUid(Uid);
    Board()->Piles.Discard(gone, Side::Opponent);

    CcgRpc::HistoryQueue history;
    history.add_queue()->set_type(CcgRpc::EVENT_REPOSITION);
    CcgRpc::HistoryItem& item = *history.add_queue();
    item.set_type(CcgRpc::ACTION_PLAY_CUSTOM_FX);
    // The hash leads to the definition that was changed above. The actor is the discarded card,
    // the affected one is mine, which is still on the board.
    item.set_asset_hash(PlayAction);
    item.set_actor_card_net_uid(Uid);
    item.add_affected_cards_array()->set_card_net_uid(mine->NetUid().Id);
    history.add_queue()->set_type(CcgRpc::EVENT_FOOTER);
    TestTable::Tell(history);

    EXPECT_TRUE(table.Until([&] {
        // Looked up anew at each check, because the sound group may not exist until the line is
        // spoken.
        const auto line = SoundGroup::Find(gone->BaseCard->PlayCardVO);
        return line && line->IsPlaying();
    }));
    EXPECT_EQ(table.FindAll("Cast").size(), 1u);
}
