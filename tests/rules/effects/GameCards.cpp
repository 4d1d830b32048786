/*
 * Plays the texts of all authored cards, with each of their choices, in a match filled with random
 * cards. A text counts as passed if no error is logged and each card still lies in exactly one
 * zone. For each run a new match is made, dealt, given the card under test, played and then
 * counted. The error listener spans all runs, and a scoped trace tells which card and choice a
 * failure belongs to.
 */
#include <gtest/gtest.h>

#include "base/Log.h"
#include "config/authoring/AuthoredContent.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/triggers/ServerEffectUtilities.h"
#include "tests/support/rules/TestMatch.h"

namespace {

// All that the card may do, each with its choices.
std::vector<Ptr<TriggeredEffect>> GatherTexts(const Card& card) {
    std::vector<Ptr<TriggeredEffect>> texts = card.TriggeredEffects;
    // Play abilities and activated abilities are different types with the same field names, so a
    // generic lambda copies both into a common form that RunText can play.
    auto add = [&](const auto& ability) {
        auto text = Make<TriggeredEffect>();
        text->EffectGroup = ability.EffectGroup;
        text->CustomUiType = ability.CustomUiType;
        text->CustomUiEffectGroups = ability.CustomUiEffectGroups;
        text->PostCustomUiEffectGroup = ability.PostCustomUiEffectGroup;
        texts.push_back(text);
    };
    for (const Ptr<PlayCardAbility>& ability : card.ActionPlayInformation)
        add(*ability);
    for (const AbilityGroup& ability : card.ActivatedAbility->AbilityGroups)
        add(ability);
    return texts;
}

// Both players have something of everything.
void Deal(TestMatch& match, const std::vector<Ptr<Card>>& cards) {
    using enum GameZoneName;
    // Draws again until the subtype fits. The list must hold at least one card of each subtype
    // asked for, or the loop would not end.
    auto draw = [&](CardSubtype subtype) {
        while (true) {
            const Card& card = *cards[match.Generator.GenerateInRange(0, static_cast<int32_t>(cards.size()) - 1)];
            if (card.HasSubtype(subtype))
                return card.Name;
        }
    };
    // Each player gets two creatures per lane, the first of them bearing an item, then six cards
    // in the deck and four each in hand and cemetery. Effects thus find targets in these zones.
    for (PlayerState* player : {&match.Me, &match.Opponent}) {
        player->SetAttribute(AttributeType::HandSize, 10);
        for (int32_t lane : {0, 1}) {
            ServerCard& bearer = match.Put(draw(CardSubtype::Creature), *player, CreatureBoard, lane);
            match.Put(draw(CardSubtype::Creature), *player, CreatureBoard, lane);
            match.Put(draw(CardSubtype::Item), *player).SetItemTarget(bearer, match.Cards);
        }
        for (GameZoneName zone : {Deck, Deck, Deck, Hand, Hand, Cemetery, Cemetery}) {
            for (CardSubtype subtype : {CardSubtype::Creature, CardSubtype::Spell})
                match.Put(draw(subtype), *player, zone);
        }
    }
}

void RunText(TestMatch& match, ServerCard& self, const TriggeredEffect& text, size_t choice) {
    const TriggerGameState state = match.State();
    // Taking the front card relies on Deal having put creatures on the opponent's board.
    ServerCard* target = match.Cards.GatherCardsInZone(match.Opponent.NetId, GameZoneName::CreatureBoard).front();
    // The card acts and also sets off the event, and one enemy creature serves both as event
    // target and as chosen target, so effects that ask for any of these find a card.
    ServerEffectUtilities::EffectRun run{.ActingCard = &self,
                                         .EventInciterCard = &self,
                                         .EventTargetCard = target,
                                         .DecisionTargetCard = target,
                                         .EventInciterPlayerState = &match.Me,
                                         .TriggerArguments = {1, AttributeType::Attack},
                                         .BoardLaneTarget = CcgRpc::MY_LEFT_LANE};
    ServerEffectUtilities::TestAndExecuteEffectList(state, text.EffectGroup.Effects, run);
    if (text.CustomUiEffectGroups.empty())
        return;
    CcgRpc::Decision answer;
    answer.set_type(CcgRpc::CUSTOM_CHOICE);
    answer.set_custom_choice(static_cast<int32_t>(choice));
    // The answer is translated into the index of a group. An index out of range makes at() throw
    // instead of running a wrong group.
    int32_t group = ServerEffectUtilities::DeterminePlayerCustomUIChoice(state, {.TriggeredEffect = &text}, answer);
    // The custom target is fetched only after the choice has been handled, and before the groups
    // that may refer to it.
    run.PostCustomTargetCard = ServerEffectUtilities::GetCustomEventTarget(state);
    ServerEffectUtilities::TestAndExecuteEffectList(state, text.CustomUiEffectGroups.at(group).Effects, run);
    ServerEffectUtilities::TestAndExecuteEffectList(state, text.PostCustomUiEffectGroup.Effects, run);
}

// Two checks work together. If each card is found in the zone it names, and the zones hold as many
// places as there are cards, then no card can lie in a second zone or be missing from its own.
void ExpectEachCardInOneZone(const TestMatch& match) {
    int32_t places = 0;
    for (const PlayerState* player : {&match.Me, &match.Opponent}) {
        for (const Ptr<GameZone>& zone : match.Configuration->Zones)
            places += match.Cards.FindGameZone(player->NetId, zone->Name)->FindCardCount();
    }
    const CardList cards = match.Cards.GatherCardList();
    EXPECT_EQ(places, cards.size());
    for (const ServerCard* card : cards)
        EXPECT_TRUE(
            match.Cards.FindGameZone(card->OwnerNetId, card->CurrentGameZoneName)->IsCardInZone(card->InstanceId))
            << card->GetCardName();
}

struct ErrorsAreFailures {
    // ADD_FAILURE does not stop the test, so one run can report several errors and the remaining
    // cards still get their turn. The destructor takes the listener away again.
    const int Listener = Log::AddListener([](const LogEntry& entry) {
        if (entry.Level >= LogLevel::Error)
            ADD_FAILURE() << entry.Text;
    });
    ~ErrorsAreFailures() { Log::RemoveListener(Listener); }
};

TEST(GameCards, RunWithoutErrorsAndLoseNoCard) {
    AuthoredContent source(GameConfiguration::RootPath());
    source.Content->IndexCards();
    std::vector<Ptr<Card>> cards;
    for (const Ptr<CardSet>& set : source.Content->CardCollection)
        cards.insert(cards.end(), set->Cards.begin(), set->Cards.end());
    // Both players use the first card whose definition is Avatar. Without one there can be no
    // match, so the test stops.
    const auto avatar = std::ranges::find(cards, "Avatar",
                                          [](const Ptr<Card>& card) -> const std::string& { return card->Definition; });
    ASSERT_NE(avatar, cards.end());
    // Listening starts after the content is loaded and lasts until the test ends, so only errors
    // from here on count.
    const ErrorsAreFailures listening;
    for (const Ptr<Card>& card : cards) {
        for (const Ptr<TriggeredEffect>& text : GatherTexts(*card)) {
            size_t choice = 0;
            // The body runs before the test of the condition, so a text without choices is still
            // played once. With three groups the choices are 0, 1 and 2.
            do {
                SCOPED_TRACE(card->Name + ", choice " + std::to_string(choice));
                TestMatch match(source.Content, (*avatar)->Name, (*avatar)->Name);
                Deal(match, cards);
                RunText(match, match.Put(card->Name), *text, choice);
                ExpectEachCardInOneZone(match);
            } while (++choice < text->CustomUiEffectGroups.size());
        }
    }
}

}  // namespace
