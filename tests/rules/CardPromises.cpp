/*
 * Runs short scripted matches out of text tables. ReadPromises cuts a table into titled groups of
 * lines, and IsKept hands the lines of one group in order to a fresh Situation. Its Follow either
 * sets something up, makes a move or compares a statement with the match, and the first move or
 * "look" turns statements from set-up into comparison. Moves become decisions built from the
 * commands the match offers at that moment. Wherever a method returns a text about a line, an
 * empty one means that all went well, and other text ends the promise as a test failure.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <optional>

#include "base/Text.h"
#include "match/protocol/CardCommand.h"
#include "match/protocol/CheatService.pb.h"
#include "rules/state/EnchantmentUtilities.h"
#include "rules/triggers/TriggerGameState.h"
#include "tests/support/rules/TestHost.h"

// Plays card_promises.txt, whose first lines tell how it is written, and what the computer does in computer_moves.txt.
namespace {

// Both heroes get this as their highest mana, and Ann starts with that much to spend, so that cost
// seldom stands in the way of a promise.
constexpr int32_t Magica = 12;

// Number counts rows of the table from 1, blank rows and remarks included, so that a failure
// points at the right row.
struct Line {
    int Number = 0;
    std::string Text;
};

struct Promise {
    Line Title;
    std::vector<Line> Lines;
};

// The first line that counts has to be a heading, because other lines join the promise read last.
// A table that cannot be opened gives an empty list, which Play turns into a failure.
std::vector<Promise> ReadPromises(const char* table) {
    std::vector<Promise> promises;
    std::ifstream file(table);
    std::string text;
    for (int number = 1; std::getline(file, text); number++) {
        const std::string line(Text::Trim(text));
        if (line.starts_with("= "))
            promises.push_back({.Title = {number, line.substr(2)}, .Lines = {}});
        else if (!line.empty() && !line.starts_with('#'))
            promises.back().Lines.push_back({number, line});
    }
    return promises;
}

// Splits "Moss Pup > their Old Stump" at the mark; without one, the second part is empty.
std::pair<std::string, std::string> SplitAt(const std::string& text, std::string_view mark) {
    // The first mark decides: "my left lane" cut at a space gives "my" and "left lane". A mark at
    // the very end also leaves the second part empty, so callers cannot tell that from a missing
    // mark.
    const size_t start = text.find(mark);
    if (start == std::string::npos)
        return {text, ""};
    return {std::string(Text::Trim(text.substr(0, start))), std::string(Text::Trim(text.substr(start + mark.size())))};
}

// Splits "Moss Pup for 3" into the card and 3, though not "Camp for the Night".
std::pair<std::string, std::optional<int32_t>> SplitNumber(const std::string& text, std::string_view mark) {
    // "Camp for the Night" is cut into "Camp" and "the Night" at first. As "the Night" is no
    // number, the whole text is given back uncut.
    const auto [card, rest] = SplitAt(text, mark);
    const std::optional<int32_t> number = Text::ToInt(rest);
    return {number ? card : text, number};
}

// "Moss Pup x2; Old Stump" are three.
std::vector<std::string> ListCards(const std::string& text) {
    // Here "Moss Pup x2" adds the name twice, and "Old Stump", having no count, once. "nothing"
    // gives an empty list, which is how a line says that a place is empty.
    std::vector<std::string> cards;
    for (const std::string& part : Text::Split(text == "nothing" ? "" : text, ';')) {
        const auto [card, count] = SplitNumber(std::string(Text::Trim(part)), " x");
        if (!card.empty())
            cards.insert(cards.end(), static_cast<size_t>(count.value_or(1)), card);
    }
    return cards;
}

// GatherCards compares Lane with the lane index of a card in every zone, so cards in zones without
// lanes are found only while their index is 0.
struct Place {
    std::string_view Name;
    GameZoneName Zone;
    int32_t Lane;
};

// Left and right have to stay the first two rows in this order, for Play picks the lane with
// Places[isRight].
constexpr Place Places[] = {
    {"left", GameZoneName::CreatureBoard, 0},
    {"right", GameZoneName::CreatureBoard, 1},
    {"hand", GameZoneName::Hand, 0},
    {"deck", GameZoneName::Deck, 0},
    {"discards", GameZoneName::Cemetery, 0},
    {"items", GameZoneName::ItemBoard, 0},
    {"supports", GameZoneName::SupportBoard, 0},
};

// These words stand after the " > " of a play and are looked up before card names are tried.
constexpr std::pair<std::string_view, CcgRpc::BoardLaneTarget> LaneTargets[] = {
    {"my left", CcgRpc::MY_LEFT_LANE},
    {"my right", CcgRpc::MY_RIGHT_LANE},
    {"their left", CcgRpc::OTHER_LEFT_LANE},
    {"their right", CcgRpc::OTHER_RIGHT_LANE},
};

// One match that a promise is played in. Ann is "my" side and Ben "their" side throughout, whoever
// has to move.
class Situation {
public:
    Situation(const Ptr<GameConfiguration>& content, int32_t seed)
        : _host({.Deck = "Wind-up Knight", .Seed = seed, .Difficulty = DeckDifficulty::Hardest, .Content = content}) {
        _host.Begin();
        // The match has begun with ordinary decks, so hands and decks are cleared here. Afterwards
        // they hold what the promise puts there, and a comparison can list a whole hand.
        const TriggerGameState state = Silently();
        for (const TestHost::Player* player : {&_host.Ann, &_host.Ben}) {
            for (GameZoneName zone : {GameZoneName::Hand, GameZoneName::Deck}) {
                for (ServerCard* card : _host.Match.CardCatalog->GatherCardsInZone(player->State->NetId, zone))
                    _host.Match.CardCatalog->MoveToPurgatory(state, card,
                                                             ServerCardCatalog::MoveOperationType::TransformCard);
            }
            ServerCard& hero = _host.Hero(*player);
            // The buff is the difference to 12: a hero whose maximum is 1 gets 11 more. The
            // enchantments are then recalculated with the buff in place.
            hero.AddMaxManaBuff(state, Magica - hero.QueryAttribute(AttributeType::MaxMana).Value);
            hero.RecalculateEnchantmentsWithTriggers(state, nullptr);
        }
    }

    // What is wrong with the line, or nothing.
    std::string Follow(const std::string& line) {
        // "my left: Moss Pup 2/2" falls into "my", "left" and "Moss Pup 2/2" and is a statement.
        // Without a value after the colon, or with another first word, the line is taken for a
        // move and ends the set-up.
        const auto [subject, value] = SplitAt(line, ":");
        const auto [whose, what] = SplitAt(subject, " ");
        if ((whose == "my" || whose == "their") && !value.empty()) {
            TestHost::Player& owner = whose == "my" ? _host.Ann : _host.Ben;
            return _hasBegun ? Compare(owner, what, value) : SetUp(owner, what, value);
        }
        if (!_hasBegun)
            Begin();
        // Ends the set-up without a move, so that the next statements compare what the cards do by
        // merely being there.
        if (line == "look")
            return "";
        return Move(line);
    }

private:
    // Gives a state without a log, so changes made with it while setting up are not written to the
    // log of the match.
    TriggerGameState Silently() {
        TriggerGameState state = _host.Match.MakeTriggerGameState();
        state.Log = nullptr;
        return state;
    }

    // The pointer leads into the constant table and stays valid; an unknown name gives null, which
    // callers turn into a fault.
    static const Place* FindPlace(std::string_view name) {
        const auto place = std::ranges::find(Places, name, &Place::Name);
        return place == std::end(Places) ? nullptr : place;
    }

    std::string SetUp(TestHost::Player& owner, const std::string& what, const std::string& value) {
        if (what == "health") {
            _host.Hero(owner).SetAvatarHealthPreGame(*Text::ToInt(value));
            return "";
        }
        if (what == "runes") {
            owner.State->SetAttribute(AttributeType::NumRunes, *Text::ToInt(value));
            return "";
        }
        // The comparison doubles as the lane index: false, or 0, is the left lane and true, or 1,
        // the right one.
        if (what == "left lane" || what == "right lane") {
            const auto type = ParseEnum<CardLaneType>(value);
            if (!type)
                return "there is no such type of lane";
            _host.Match.CardCatalog->SetCreatureCardLaneTypes(what == "right lane", *type, CardLaneType::None);
            return "";
        }
        const Place* place = FindPlace(what);
        if (!place)
            return "there is no place of that name";
        std::vector<std::string> cards = ListCards(value);
        // What is put into a deck comes to its top.
        if (place->Zone == GameZoneName::Deck)
            std::ranges::reverse(cards);
        // "Moss Pup hurt 2" puts the card down and then takes 2 from its health. An unknown name
        // ends the line there, with the cards before it already in place.
        for (const std::string& text : cards) {
            const auto [name, wounds] = SplitNumber(text, " hurt ");
            if (!_host.Configuration->FindCardByName(name))
                return "there is no card named " + name;
            ServerCard& card = _host.Put(name, owner, place->Zone, place->Lane);
            // The card counts as one turn old rather than as having just arrived.
            card.NumTurns = 1;
            if (wounds)
                card.ModifyCurrentHealth(-*wounds, nullptr, Silently());
        }
        return "";
    }

    void Begin() {
        // Runs once, ahead of the first line that is not a statement. Auras and mana are settled
        // before the empty decision is sent, so that the list of commands it brings already
        // reckons with both.
        _hasBegun = true;
        EnchantmentUtilities::RecalculateAuras(Silently(), _host.Ann.State);
        _host.Ann.State->SetAttribute(AttributeType::Mana, Magica);
        // The list that is open knows nothing of the new cards yet.
        _host.Send(_host.Ann, MakeDecision(CcgRpc::INVALID_DECISION_TYPE));
    }

    std::string Move(const std::string& line) {
        // "attack Moss Pup > them" gives the verb "attack", the actor "Moss Pup" and the aim
        // "them". Without " > " the aim is empty and the decision carries no target.
        const auto [verb, rest] = SplitAt(line, " ");
        const auto [who, aim] = SplitAt(rest, " > ");
        if (verb == "end")
            return Send(MakeDecision(CcgRpc::NO_COMMAND));
        if (line == "the computer moves")
            return LetComputerMove();
        if (verb == "choose")
            return Choose(rest);
        // The word after "cannot" is dropped: "cannot play Moss Pup" checks "Moss Pup", and only
        // for being played, not for attacks or abilities.
        if (verb == "cannot")
            return CheckIsNotOffered(SplitAt(rest, " ").second);
        if (verb == "play")
            return Play(who, aim);
        const bool isAttack = verb == "attack";
        if (!isAttack && verb != "use")
            return "there is no such move";
        const auto* command = FindCommand(who, isAttack ? CardCommand::Attack : CardCommand::ActiveAbility);
        if (!command)
            return "it is not offered";
        CcgRpc::Decision decision = MakeDecision(isAttack ? CcgRpc::ATTACK : CcgRpc::ACTIVATE);
        decision.set_actor_card_net_uid(command->card_net_uid());
        return Send(Aim(decision, aim, isAttack ? command->attack_targets() : command->active_ability_targets()));
    }

    // The cheat makes the match decide for whoever is asked, and the match then gets 16 steps
    // instead of the 4 after a sent move. Nothing is judged here; the statements that follow have
    // to do that.
    std::string LetComputerMove() {
        CcgCheat::CheatRequest request;
        request.set_type(CcgCheat::GIVE_AI_DECISION);
        _host.Match.OnCheatRequest(request, Asked().State->NetId);
        _host.Step(16);
        return "";
    }

    std::string CheckIsNotOffered(const std::string& who) {
        // The card has to exist somewhere in the match. Otherwise a misspelt name would never be
        // offered and the line would hold for the wrong reason.
        const CardList cards = _host.Match.CardCatalog->GatherCardList();
        if (std::ranges::find(cards, who, &ServerCard::GetCardName) == cards.end())
            return "there is no such card";
        return FindCommand(who, CardCommand::AiMainPhasePlay) ? "it is offered" : "";
    }

    std::string Play(const std::string& play, const std::string& aim) {
        // Move has already cut off the aim. "Moss Pup, right in place of Old Stump" gives "Moss
        // Pup, right" and "Old Stump", and then the lane is taken off the first.
        const auto [who, givenUp] = SplitAt(play, " in place of ");
        const bool isRight = who.ends_with(", right");
        const auto* command = FindCommand(SplitAt(who, ", right").first, CardCommand::AiMainPhasePlay);
        if (!command)
            return "it is not offered";
        CcgRpc::Decision decision = MakeDecision(CcgRpc::PLAY);
        decision.set_actor_card_net_uid(command->card_net_uid());
        decision.set_lane_index(isRight);
        // The new card goes behind those already in the lane: with two there, its position is 2.
        const CardList lane = GatherCards(Asked(), Places[isRight]);
        decision.set_position_index(static_cast<int32_t>(lane.size()));
        // The card to give up is looked for in the chosen lane alone; a name not found there adds
        // nothing to the decision.
        if (const auto card = std::ranges::find(lane, givenUp, &ServerCard::GetCardName); card != lane.end())
            decision.add_discard_card_net_uids((*card)->NetUid.Id);
        if (const auto target = std::ranges::find(LaneTargets, aim, [](const auto& row) { return row.first; });
            target != std::end(LaneTargets)) {
            decision.set_lane_target(target->second);
            return Send(decision);
        }
        if (CardCommandStateUtilities::LogicalAnd(command, CardCommand::PlayToEquip)) {
            decision.set_equip_card_net_uid(FindTarget(aim, command->equip_targets()));
            return Send(decision);
        }
        // With an aim, this holds only for cards that offer targets while being played. The others
        // are sent without it, and the aim is kept for the question that follows.
        if (aim.empty() || !command->play_targets().empty())
            return Send(Aim(decision, aim, command->play_targets()));
        // A creature asks for its target once it is there.
        const std::string answer = Send(decision);
        // The list is fetched anew, since the play has changed what is asked. The loop returns as
        // soon as it sends an answer, so it never goes on through a list that this answer may have
        // replaced.
        for (const CcgRpc::CardCommandState& question : Asked().List.valid_commands()) {
            if (!CardCommandStateUtilities::LogicalAnd(&question, CardCommand::ChooseTarget))
                continue;
            decision = MakeDecision(CcgRpc::ACTIVATE);
            decision.set_actor_card_net_uid(question.card_net_uid());
            return Send(Aim(decision, aim, question.active_ability_targets()));
        }
        // Reached when an aim was written but no question took it, which is a fault even if the
        // play itself was accepted. A refusal of the play comes first in the text.
        return answer + "it asks for no target";
    }

    std::string Choose(const std::string& name) {
        // The first command offered is taken to be the question, so "choose" belongs right after a
        // move that opens one.
        const CcgRpc::CardCommandState& question = Asked().List.valid_commands(0);
        CcgRpc::Decision decision = MakeDecision(CcgRpc::CUSTOM_CHOICE);
        decision.set_actor_card_net_uid(question.card_net_uid());
        // Numbers count from 1 in the table and from 0 in the decision: "choose 2" sends 1. This
        // serves choices whose options are not cards.
        if (const auto number = Text::ToInt(name)) {
            decision.set_custom_choice(*number - 1);
            return Send(decision);
        }
        std::vector<std::string> offered;
        for (const CcgRpc::HistoryCard& card : question.display_cards()) {
            const Ptr<Card> shown = _host.Configuration->FindCardById(card.card_id());
            // An unknown card keeps its seat as "?", because the position in this list is what
            // gets sent.
            offered.push_back(shown ? shown->Name : "?");
        }
        const auto choice = std::ranges::find(offered, name);
        if (choice == offered.end())
            return "the choice is between " + Text::Join(offered, "; ");
        decision.set_custom_choice(static_cast<int32_t>(choice - offered.begin()));
        return Send(decision);
    }

    // The table does not say who moves: Ben does while he is asked, and Ann otherwise.
    TestHost::Player& Asked() { return _host.Ben.IsAsked() ? _host.Ben : _host.Ann; }

    // Finds the first command of that kind whose card bears the name, so of two equal cards the
    // one listed first acts. The pointer leads into the open list and must be used before a
    // decision is sent.
    const CcgRpc::CardCommandState* FindCommand(std::string_view name, CardCommand kind) {
        for (const CcgRpc::CardCommandState& command : Asked().List.valid_commands()) {
            if (CardCommandStateUtilities::LogicalAnd(&command, kind) && NameOf(command.card_net_uid()) == name)
                return &command;
        }
        return nullptr;
    }

    // Avatars are called "me" for Ann and "them" for Ben, even while Ben moves, so that a hero's
    // card name is never needed in a table.
    std::string NameOf(int32_t netUid) const {
        const ServerCard* card = _host.Match.CardCatalog->FindServerCard(CardNetUid(netUid));
        if (card && card->HasSubtype(CardSubtype::Avatar))
            return card->OwnerNetId == _host.Ann.State->NetId ? "me" : "them";
        return card ? card->GetCardName() : "";
    }

    // Only targets the match offers are searched. If none bears the name, the result is 0, which
    // goes into the decision as it is, leaving the answer to the match.
    int32_t FindTarget(const std::string& name, const google::protobuf::RepeatedField<int32_t>& offered) const {
        const auto target = std::ranges::find_if(offered, [&](int32_t netUid) { return NameOf(netUid) == name; });
        return target == offered.end() ? 0 : *target;
    }

    CcgRpc::Decision Aim(CcgRpc::Decision decision, const std::string& name,
                         const google::protobuf::RepeatedField<int32_t>& offered) const {
        if (!name.empty())
            decision.set_target_card_net_uid(FindTarget(name, offered));
        return decision;
    }

    // Whoever is asked before the decision is its sender, though the steps afterwards may pass the
    // question on.
    std::string Send(const CcgRpc::Decision& decision) {
        const std::string refusal = _host.Send(Asked(), decision);
        // What the move sets off takes some steps.
        _host.Step(4);
        return refusal;
    }

    std::string Compare(const TestHost::Player& owner, const std::string& what, const std::string& expected) const {
        if (what == "health" || what == "runes") {
            const int32_t value = what == "health" ? _host.Hero(owner).CurrentHealth
                                                   : owner.State->QueryAttribute(AttributeType::NumRunes).Value;
            // Numbers are compared as text, so "7" fits a value of 7 but "07" does not.
            return std::to_string(value) == expected ? "" : "it is " + std::to_string(value);
        }
        if (what == "match") {
            // The end is told from the owner's side: "my match: won" and "their match: lost" say
            // the same. A match that is over without a valid winner is drawn.
            const std::string end = !_host.Match.IsGameOver()                    ? "on"
                                    : !_host.Match.WinnerId.IsValid()            ? "drawn"
                                    : _host.Match.WinnerId == owner.State->NetId ? "won"
                                                                                 : "lost";
            return end == expected ? "" : "it is " + end;
        }
        const Place* place = FindPlace(what);
        if (!place)
            return "there is no place of that name";
        const CardList cards = GatherCards(owner, *place);
        std::vector<std::string> descriptions;
        for (const ServerCard* card : cards)
            descriptions.push_back(Describe(*card));
        const std::vector<std::string> patterns = ListCards(expected);
        // Number and order both count: "Moss Pup; Old Stump" fails if the two lie the other way
        // round or a third card is there.
        const bool isAsExpected = std::ranges::equal(
            cards, patterns, [&](const ServerCard* card, const auto& pattern) { return IsAsWritten(*card, pattern); });
        return isAsExpected ? "" : "there is " + (cards.empty() ? "nothing" : Text::Join(descriptions, "; "));
    }

    CardList GatherCards(const TestHost::Player& owner, const Place& place) const {
        auto isThere = [&](const ServerCard& card) { return card.CurrentLaneIndex == place.Lane; };
        return _host.Match.CardCatalog->GatherCardsInZone(isThere, owner.State->NetId, place.Zone);
    }

    // "Moss Pup", "Moss Pup 2/2", "any for 3", "Moss Pup 2/2 with Ward": only what is written counts.
    static bool IsAsWritten(const ServerCard& card, const std::string& pattern) {
        // "Moss Pup 2/2 for 3 with Ward" loses "Ward" first, then the cost 3, and "Moss Pup 2/2"
        // is left to compare. The keyword is searched in the text of Describe as one piece, so
        // several have to follow in its order.
        auto [rest, keyword] = SplitAt(pattern, " with ");
        const auto [named, cost] = SplitNumber(rest, " for ");
        if (!keyword.empty() && Describe(card).find(keyword) == std::string::npos)
            return false;
        if (cost && *cost != card.QueryAttribute(AttributeType::ManaCost).Value)
            return false;
        const std::string name = named.starts_with("any") ? "any" : card.GetCardName();
        return named == name || named == name + " " + Strength(card);
    }

    // Uses the health left at this moment: a 2/2 creature hurt by 1 reads 2/1.
    static std::string Strength(const ServerCard& card) {
        return std::to_string(card.QueryAttribute(AttributeType::Attack).Value) + "/" +
               std::to_string(card.CurrentHealth);
    }

    static std::string Describe(const ServerCard& card) {
        std::string text = card.GetCardName() + " " + Strength(card) + " for " +
                           std::to_string(card.QueryAttribute(AttributeType::ManaCost).Value);
        // IsAsWritten finds keywords in this text alone, so an attribute can be tested only if it
        // is listed here. One whose value is 0 is left out.
        for (AttributeType attribute :
             {AttributeType::Ward, AttributeType::Taunt, AttributeType::Cover, AttributeType::Freeze,
              AttributeType::Indestructible, AttributeType::UmbrathGateLevel}) {
            if (const int32_t value = card.QueryAttribute(attribute).Value)
                text += std::string(" with ") + ToString(attribute) + " " + std::to_string(value);
        }
        return text;
    }

    TestHost _host;
    // Set by Begin and never taken back, so nothing can be set up after the first move.
    bool _hasBegun = false;
};

bool IsKept(const Promise& promise, const char* table, const Ptr<GameConfiguration>& content, int32_t seed) {
    Situation situation(content, seed);
    // Stops at the first fault, since later lines build on the state that this one should have
    // left.
    for (const Line& line : promise.Lines) {
        const std::string fault = situation.Follow(line.Text);
        if (fault.empty())
            continue;
        ADD_FAILURE_AT(table, line.Number) << promise.Title.Text << "\n" << line.Text << "\n" << fault;
        return false;
    }
    return true;
}

void Play(const char* table) {
    auto content = Make<GameConfiguration>();
    content->LoadSourceGameConfiguration();
    const std::vector<Promise> promises = ReadPromises(table);
    // A missing or empty table would otherwise pass without a single promise played.
    ASSERT_FALSE(promises.empty()) << table;
    for (const Promise& promise : promises) {
        // One seed may keep a promise by chance.
        for (int32_t seed : {1, 2, 3}) {
            // One failing seed is enough; going on could report the same promise up to three
            // times.
            if (!IsKept(promise, table, content, seed))
                break;
        }
    }
}

}  // namespace

// The path is relative, so the tests have to run from the folder that holds "tests".
TEST(CardPromises, AreKept) {
    Play("tests/rules/card_promises.txt");
}

TEST(ComputerMoves, SeeWhatIsOnTheTable) {
    Play("tests/rules/computer_moves.txt");
}
