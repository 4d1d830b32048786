/*
 * Plays the player's turn of a scenario through in all its branches, depth first, and keeps each
 * different position in which the player is asked for a decision. The host's command list becomes
 * a list of moves with words, and each move is tried in a match that stands at its position. To
 * get back to a position, a new match with the same random seed repeats the decisions that led
 * there. Once the search is done, the wins are traced backwards, then the winning lines and the
 * nearest misses are gathered. All of this happens in the constructor, in this order, because each
 * part reads what the one before has stored; the accessors only read.
 */
#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "config/GameManager.h"
#include "match/protocol/CardCommand.h"
#include "match/protocol/LocalConnection.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/host/MatchConfiguration.h"
#include "rules/host/Simulation.h"

// Tries every way through a scenario that its player has to win in one turn:
//
//     PuzzleSearch search(UniqueResourceId::FromName("puzzle_ram").Id);
//     search.Ways();    // one, in a good puzzle
//
// Two ways are the same when they take the same decisions, in whatever order. A way that only adds to another one is
// none of its own.
class PuzzleSearch {
public:
    // The decision carries no list uid yet; Match::Answer puts in the one of the list that it
    // answers.
    struct Move {
        CcgRpc::Decision Decision;
        // "Kindle > Ridge Boar"; the same in every match of the puzzle.
        std::string Words;
    };
    // Decisions in words, in an order that wins.
    using Way = std::vector<std::string>;

    // Does the whole search, and throws std::runtime_error as soon as more than `mostPositions`
    // positions are known.
    explicit PuzzleSearch(int32_t scenarioId, size_t mostPositions = 1'000'000)
        : _scenarioId(scenarioId), _mostPositions(mostPositions) {
        // The number to compare with has to be taken before the first Arrive, which already checks
        // it. Arrive gives 0 here when the player is asked at the start, as the first position
        // stored has index 0. Otherwise nothing is visited, and there are neither ways nor misses.
        Match start(scenarioId);
        _nextChance = NextChance(start);
        if (Arrive(start, Nowhere, 0) == 0)
            Visit(start, 0);
        MarkWhatLeadsToAWin();
        GatherWays();
        GatherMisses();
    }

    // The shortest first. No more than a few when there are many.
    const std::vector<Way>& Ways() const { return _ways; }
    // Some move asks chance, so that the ways hold for this seed only.
    bool AsksChance() const { return _asksChance; }
    // Only positions in which the player is asked count; a match that has ended is not stored.
    size_t PositionCount() const { return _positions.size(); }
    // The health that the opponent has left after the best lines that do not win, and these lines.
    int32_t NearestMiss() const { return _nearestMiss; }
    // Each line is the one by which the search first came to the position, which need not be the
    // shortest.
    std::vector<Way> Misses() const {
        std::vector<Way> lines;
        for (int32_t position : _misses)
            lines.push_back(LineTo(position));
        return lines;
    }

    // What the player may do who has been asked; without the end of the turn, which loses.
    static std::vector<Move> ListMoves(Simulation& match) { return MoveLister(match).Moves; }

private:
    // Both are below zero, so that Step::To can hold them next to indices into `_positions`.
    static constexpr int32_t Nowhere = -1;
    static constexpr int32_t Won = -2;
    // Enough to see that it is no puzzle.
    static constexpr size_t MostWays = 10;

    // One move out of a position, and where it led.
    struct Step {
        CcgRpc::Decision Decision;
        // A number in place of the words.
        int32_t Name = 0;
        // Stays Nowhere for a move that is not tried yet, is refused, ends the match without a
        // win, or leads where another step of the same position already leads.
        int32_t To = Nowhere;
    };
    // The player is asked.
    struct Position {
        // The position from which this one was first reached, and the index of the step taken
        // there. Only the start has Nowhere, so following From always ends at the start.
        int32_t From = Nowhere;
        size_t ByStep = 0;
        std::vector<Step> Steps;
        // Of the opponent's avatar, on arrival.
        int32_t HealthLeft = 0;
        // Set after the search, when some line from here wins.
        bool IsWinning = false;
    };

    // Takes for granted that there are two players and that one of them is human; FindComputer
    // gives the other one.
    static const PlayerState& FindHuman(const Simulation& match) {
        return *match.Players[match.Players[0]->IsHuman ? 0 : 1];
    }
    static const PlayerState& FindComputer(const Simulation& match) {
        return *match.Players[match.Players[0]->IsHuman ? 1 : 0];
    }

    // None when the match is over.
    static const CcgRpc::CardCommandList* FindList(Simulation& match) {
        // The list belongs to the match and may be gone after its next update, so callers ask anew
        // instead of keeping the pointer.
        const TurnState* turn = match.GetTopTurnState();
        const bool isAsked = !match.IsGameOver() && turn && turn->CurrentCommandItem &&
                             match.Players[static_cast<size_t>(turn->ActivePlayerIndex)]->IsHuman;
        return isAsked ? &turn->CurrentCommandItem->command_list() : nullptr;
    }

    // A match in which the player is asked, or which is over.
    class Match {
    public:
        explicit Match(int32_t scenarioId) {
            MatchConfiguration::StartInfo start;
            start.ScenarioId = scenarioId;
            start.MatchMode = MatchMode::Campaign;
            // The same seed in each match makes the same decisions lead to the same position, on
            // which Repeat depends.
            start.RandomNumberGenerator = Make<RandomIntegerGenerator>(1);
            start.Users = {MakeUser("Player", PlayerType::Normal), MakeUser("Computer", PlayerType::AiOpponent)};
            Host.SetUseHeartbeats(false);
            Host.Start(nullptr, start);
            Host.Connect("Player", _connection, "Player");
            UntilAsked();
        }

        // The player has to be asked at this point, as the uid of the current list is read. The
        // decision is copied and gets that uid, so that one found in an earlier match can be given
        // again in this one.
        void Answer(const CcgRpc::Decision& decision) {
            auto answer = std::make_shared<CcgRpc::Decision>(decision);
            answer->set_command_uid(FindList(Host)->list_uid());
            _connection->Decisions.push_back(answer);
            // The decision has to be taken in before the wait. With the answered list still
            // standing, UntilAsked would stop at once.
            Host.Update();
            UntilAsked();
        }

        Simulation Host;

    private:
        static MatchConfiguration::User MakeUser(const char* name, PlayerType type) {
            auto description = std::make_shared<CcgRpc::PlayerDescription>();
            description->set_player_name(name);
            description->set_avatarcardid(FindAvatar());
            return {.Type = type, .SecretKey = name, .CustomDeck = description};
        }

        // The host would look for one in each match.
        static int32_t FindAvatar() {
            // Looked up at the first match and kept for all later ones, of which a search makes
            // very many. The collection has to hold at least one valid avatar card.
            static const int32_t Avatar = [] {
                const auto cards = GameManager::Instance().GetCollectionCardList();
                auto isAvatar = [](const Ptr<Card>& card) {
                    return Simulation::IsValidAvatarCard(card->ResourceId.Id);
                };
                return (*std::ranges::find_if(cards, isAvatar))->ResourceId.Id;
            }();
            return Avatar;
        }

        // Lets the computer and the host go on until the player has a list or the match is over.
        // The limit ends the wait when neither comes; Arrive then finds no list and takes the line
        // for one that does not win.
        void UntilAsked() {
            constexpr int MostSteps = 1000;
            for (int i = 0; i < MostSteps && !Host.IsGameOver() && !FindList(Host); i++)
                Host.Update();
            // Nothing here reads the history, which would otherwise pile up over the match.
            _connection->HistoryMessages.clear();
        }

        std::shared_ptr<LocalConnection> _connection = std::make_shared<LocalConnection>();
    };

    // ---- Moves ----

    class MoveLister {
    public:
        // Fills Moves at once; without a list they stay empty.
        explicit MoveLister(Simulation& match) : _match(match), _me(FindHuman(match)) {
            if (const CcgRpc::CardCommandList* list = FindList(match)) {
                for (const CcgRpc::CardCommandState& command : list->valid_commands())
                    Add(command);
            }
        }

        std::vector<Move> Moves;

    private:
        using Change = std::function<void(CcgRpc::Decision&)>;
        using Cards = google::protobuf::RepeatedField<int32_t>;

        // Changes capture by value, since they are run after the function that made them has
        // returned.
        static Change At(int32_t uid) {
            return [=](CcgRpc::Decision& it) { it.set_target_card_net_uid(uid); };
        }
        static Change GivingUp(int32_t uid) {
            return [=](CcgRpc::Decision& it) { it.add_discard_card_net_uids(uid); };
        }
        static const char* NameOfLane(int32_t lane) { return lane == 0 ? ", left" : ", right"; }

        // With its strength and lane when others have the same name.
        std::string NameOf(int32_t uid) const {
            // The uid has to be that of a card in the catalog.
            const ServerCard& card = *_match.CardCatalog->FindServerCard(CardNetUid(uid));
            const bool isMine = card.OwnerNetId == _me.NetId;
            if (card.HasSubtype(CardSubtype::Avatar))
                return isMine ? "me" : "them";
            auto isAlike = [&](const ServerCard& other) { return other.CardId == card.CardId; };
            // The card counts itself, so fewer than two means that its name is enough. With two
            // Ridge Boars of one owner in the same zone, one may be called "Ridge Boar 3/2, left".
            const auto alike =
                _match.CardCatalog->GatherCardsInZone(isAlike, card.OwnerNetId, card.CurrentGameZoneName);
            return (isMine ? "" : "their ") + card.GetCard()->Name +
                   (alike.size() < 2 ? ""
                                     : " " + std::to_string(card.QueryAttribute(AttributeType::Attack).Value) + "/" +
                                           std::to_string(card.CurrentHealth) + NameOfLane(card.CurrentLaneIndex));
        }

        // Sets what all decisions share, then runs the changes in their order, so that a change
        // may replace a value set here.
        void Add(CcgRpc::DecisionType type, const CcgRpc::CardCommandState& command, const std::string& words,
                 std::initializer_list<Change> changes = {}) {
            Move& move = Moves.emplace_back(Move{{}, words});
            move.Decision.set_type(type);
            move.Decision.set_actor_card_net_uid(command.card_net_uid());
            move.Decision.set_position_index(-1);
            for (const Change& change : changes)
                change(move.Decision);
        }

        // At each card and lane that is offered, or at nothing.
        void Aim(
            CcgRpc::DecisionType type, const CcgRpc::CardCommandState& command, const std::string& words,
            const Cards& cards, const Change& change = [](CcgRpc::Decision&) {}) {
            // Two cards and one lane on offer make three moves. Each of them also gets `change`,
            // such as the lane to play to, before its own target.
            for (int32_t uid : cards)
                Add(type, command, words + " > " + NameOf(uid), {change, At(uid)});
            for (int target : CardCommandStateUtilities::FindLanesToAimAt(command)) {
                const auto lane = static_cast<CcgRpc::BoardLaneTarget>(target);
                Add(type, command, words + " > " + CcgRpc::BoardLaneTarget_Name(lane),
                    {change, [=](CcgRpc::Decision& it) { it.set_lane_target(lane); }});
            }
            // A card that could aim at something is not offered without an aim.
            if (cards.empty() && command.lane_targets().empty())
                Add(type, command, words, {change});
        }

        void Add(const CcgRpc::CardCommandState& command) {
            using enum CardCommand;
            auto has = [&](CardCommand kind) { return CardCommandStateUtilities::LogicalAnd(&command, kind) != 0; };
            // Ending the turn loses, so it is no move. The ring is dealt with before NameOf, which
            // needs a card behind the uid.
            if (has(EndTurn))
                return;
            if (has(UseRing))
                return Add(CcgRpc::USE_RING, command, "the ring");
            const std::string name = NameOf(command.card_net_uid());
            // Declining and keeping in hand stand beside the other moves of the same command, so
            // one command may add several. From BetrayChoice on, only one branch is taken.
            if (has(DeclineToPlay | BetrayChoice))
                Add(CcgRpc::NO_COMMAND, command, "no " + name);
            if (has(PlayToHand))
                Add(CcgRpc::TO_HAND, command, "keep " + name);
            if (has(BetrayChoice)) {
                for (int32_t uid : command.active_ability_targets())
                    Add(CcgRpc::BETRAY, command, "give up " + NameOf(uid), {GivingUp(uid)});
            } else if (has(EffectGroupChoice)) {
                // Choices count from 0 in the decision and from 1 in words: "choice 1" sends 0.
                for (int32_t choice = 0; choice < command.num_action_choices(); choice++)
                    Add(CcgRpc::CUSTOM_CHOICE, command, name + ", choice " + std::to_string(choice + 1),
                        {[=](CcgRpc::Decision& it) { it.set_custom_choice(choice); }});
            } else if (has(ChooseTarget)) {
                Aim(CcgRpc::ACTIVATE, command, name + " aims", command.active_ability_targets());
            } else {
                AddPlays(command, name);
            }
        }

        void AddPlays(const CcgRpc::CardCommandState& command, const std::string& name) {
            using enum CardCommand;
            auto has = [&](CardCommand kind) { return CardCommandStateUtilities::LogicalAnd(&command, kind) != 0; };
            // One command may allow several of these, and each adds its own moves. Only the two
            // kinds of play at the end exclude each other, where a play to a position goes first.
            if (has(Attack)) {
                for (int32_t uid : command.attack_targets())
                    Add(CcgRpc::ATTACK, command, name + " attacks " + NameOf(uid), {At(uid)});
            }
            if (has(ActiveAbility))
                Aim(CcgRpc::ACTIVATE, command, "use " + name, command.active_ability_targets());
            for (int32_t uid : command.equip_targets())
                Add(CcgRpc::PLAY, command, name + " > " + NameOf(uid),
                    {[=](CcgRpc::Decision& it) { it.set_equip_card_net_uid(uid); }});
            if (has(PlayToPosition))
                AddPlaces(command, name);
            else if (has(PlayPositionless | PlayToLane))
                Aim(CcgRpc::PLAY, command, name, command.play_targets());
        }

        // A full lane takes a creature for another one.
        void AddPlaces(const CcgRpc::CardCommandState& command, const std::string& name) {
            // Lane 0 is the left one, as in NameOfLane.
            for (int32_t lane : {0, 1}) {
                if (!BoardLaneMaskUtilities::IsLaneSet({command.valid_board_lanes()}, lane))
                    continue;
                auto there = [=](CcgRpc::Decision& it) { it.set_lane_index(lane); };
                if (!BoardLaneMaskUtilities::IsLaneSet({command.full_board_lanes()}, lane)) {
                    Aim(CcgRpc::PLAY, command, name + NameOfLane(lane), command.play_targets(), there);
                    continue;
                }
                // Each creature that may go is combined with each target: three creatures and two
                // targets make six moves. When none may go, the full lane gives no move.
                for (const ServerCard* card :
                     _match.CardCatalog->GatherDiscardableCardsInZone(_me.NetId, GameZoneName::CreatureBoard, lane)) {
                    const int32_t uid = card->NetUid.Id;
                    // Sets both the lane and the creature that makes room, as Aim takes a single
                    // change.
                    Aim(CcgRpc::PLAY, command, name + " in place of " + NameOf(uid), command.play_targets(),
                        [=](CcgRpc::Decision& it) { there(it), GivingUp(uid)(it); });
                }
            }
        }

        const Simulation& _match;
        const PlayerState& _me;
    };

    // ---- Positions ----

    Position& At(int32_t position) { return _positions[static_cast<size_t>(position)]; }
    // Positions are passed on by index because `_positions` moves its elements as it grows; a
    // reference does not outlast the next Arrive.
    const Position& At(int32_t position) const { return _positions[static_cast<size_t>(position)]; }

    // Tries all that the match, which has just reached this position for the first time, may come to.
    void Visit(Match& match, int32_t from) {
        // The match has to stand at `from` when this is called. Each step but the last gets a
        // match of its own, brought here by Repeat, because an answer cannot be taken back.
        const size_t count = At(from).Steps.size();
        for (size_t step = 0; step + 1 < count; step++) {
            Match again(_scenarioId);
            Repeat(again, from);
            Try(again, from, step);
        }
        // The last try may use up the match at hand.
        if (count > 0)
            Try(match, from, count - 1);
    }

    // Answers with one step and goes on from the result if it is new, so Visit and Try call each
    // other down to the end of each line.
    void Try(Match& match, int32_t from, size_t step) {
        // Arrive adds at most one position, so a greater count afterwards means that `to` is new
        // and not visited yet.
        const size_t known = _positions.size();
        match.Answer(At(from).Steps[step].Decision);
        // The steps are looked up again after this call, which may have moved all positions.
        const int32_t to = Arrive(match, from, step);
        // What the host refuses changes nothing. Of two decisions with the same result, one is enough.
        std::vector<Step>& steps = At(from).Steps;
        // A result of Nowhere is never stored anew, as this step itself still has that value.
        // Winning steps are all kept, since each may be part of a different way.
        if (to != from && (to == Won || std::ranges::find(steps, to, &Step::To) == steps.end()))
            steps[step].To = to;
        if (_positions.size() > _mostPositions)
            throw std::runtime_error("The puzzle has too many positions to try them all");
        if (_positions.size() > known)
            Visit(match, to);
    }

    // Brings a new match from the start to the position. The recursion goes back to the start
    // first and answers on its way out, so the decisions are given in the order of play.
    void Repeat(Match& match, int32_t position) const {
        const Position& last = At(position);
        if (last.From == Nowhere)
            return;
        Repeat(match, last.From);
        match.Answer(At(last.From).Steps[last.ByStep].Decision);
    }

    // Tells where the match has come to: Won, Nowhere, or the index of a position, which is stored
    // with its moves if it is new. From and ByStep keep the first route only.
    int32_t Arrive(Match& match, int32_t from, size_t byStep) {
        // Compared with the start of the match, so one random number drawn anywhere along the line
        // is noticed here.
        _asksChance |= NextChance(match) != _nextChance;
        const PlayerUniqueId me = FindHuman(match.Host).NetId, opponent = FindComputer(match.Host).NetId;
        if (!FindList(match.Host))
            return match.Host.WinnerId == me ? Won : Nowhere;
        // The number of positions so far is the index that the new one gets below.
        const auto [known, isNew] = _known.try_emplace(Describe(match.Host), static_cast<int32_t>(_positions.size()));
        if (!isNew)
            return known->second;
        Position& position = _positions.emplace_back();
        position.From = from;
        position.ByStep = byStep;
        position.HealthLeft = match.Host.CardCatalog->FindAvatar(opponent)->CurrentHealth;
        for (const Move& move : ListMoves(match.Host))
            position.Steps.push_back({move.Decision, NumberOf(move.Words)});
        return known->second;
    }

    static int32_t NextChance(const Match& match) {
        // Draws from a copy, since drawing from the generator of the match would change what
        // happens next in it.
        RandomIntegerGenerator copy = *match.Host.RandomGenerator;
        return copy.GenerateInRange(0, 1'000'000'000);
    }

    // All that the next moves depend on. The order of creatures in a lane makes no difference, nor in which order cards
    // came there.
    static std::string Describe(const Simulation& match) {
        const ServerCardCatalog& catalog = *match.CardCatalog;
        std::vector<std::string> cards;
        for (const ServerCard* card : catalog.GatherCardList()) {
            // Cards in this zone do not tell positions apart.
            if (card->CurrentGameZoneName == ServerCardCatalog::PurgatoryZoneName_)
                continue;
            CcgRpc::HistoryCard state = card->HistoryCreate_FullStateCard(catalog);
            // Uids are replaced by card ids, or by 0 where no card is found. Two copies of a card
            // with the uids 7 and 9 that have changed places then give the same description.
            auto cardOf = [&](int32_t uid) {
                const ServerCard* other = catalog.FindServerCard(CardNetUid(uid));
                return other ? other->CardId : 0;
            };
            state.clear_card_net_uid();
            state.set_item_owner_net_uid(cardOf(state.item_owner_net_uid()));
            for (CcgRpc::CardLink& link : *state.mutable_links())
                link.set_linked_to_card_uid(cardOf(link.linked_to_card_uid()));
            // Only in a deck does the place of a card matter, as it decides what is drawn next.
            if (card->CurrentGameZoneName != GameZoneName::Deck)
                state.mutable_current_position()->clear_position_index();
            std::string& description = cards.emplace_back(state.SerializeAsString());
            for (int32_t count : {card->ActionCountThisTurn, card->AbilityUseCountThisTurn, card->NumTurns})
                description += std::to_string(count) + ' ';
        }
        // Without this, the order in which the catalog lists the cards would make a difference.
        std::ranges::sort(cards);
        const PlayerState& me = FindHuman(match);
        std::string all = std::to_string(me.NumCardsPlayedThisTurn);
        for (const PlayerAttribute& attribute : me.Attributes)
            all += ' ' + std::to_string(attribute.Value);
        for (const std::string& card : cards)
            all += card;
        // One hash alone might take two positions for the same.
        const std::hash<std::string> hash;
        // The key stays short however many cards there are. Both hashes have to agree before two
        // positions count as one.
        return std::to_string(hash(all)) + ' ' + std::to_string(hash(all + '.'));
    }

    // Gives the same number for the same words in all positions, so that decisions can be compared
    // across lines. The number is also the index of the words in `_words`: the first words get 0,
    // the next new ones 1.
    int32_t NumberOf(const std::string& words) {
        const auto [known, isNew] = _numbers.try_emplace(words, static_cast<int32_t>(_words.size()));
        if (isNew)
            _words.push_back(words);
        return known->second;
    }

    // ---- Ways ----

    void MarkWhatLeadsToAWin() {
        // For each position, the positions with a step to it.
        std::vector<std::vector<int32_t>> origins(_positions.size());
        std::vector<int32_t> winning;
        // Puts a position on the stack only the first time, so that the loop below ends even if
        // steps lead in a circle.
        auto mark = [&](int32_t position) {
            if (!std::exchange(At(position).IsWinning, true))
                winning.push_back(position);
        };
        for (int32_t from = 0; from < std::ssize(_positions); from++) {
            for (const Step& step : At(from).Steps) {
                if (step.To >= 0)
                    origins[static_cast<size_t>(step.To)].push_back(from);
                else if (step.To == Won)
                    mark(from);
            }
        }
        // If 0 leads to 1, 1 to 2, and 2 has a winning step, then 2 is marked above, and 1 and 0
        // follow here.
        while (!winning.empty()) {
            const int32_t position = winning.back();
            winning.pop_back();
            std::ranges::for_each(origins[static_cast<size_t>(position)], mark);
        }
    }

    // Makes all lines one decision longer in each round, so shorter ways are found first. Lines
    // that reach the same position with the same decisions in another order share a key, and only
    // the first is kept.
    void GatherWays() {
        // Numbers of decisions, sorted.
        using Decisions = std::vector<int32_t>;
        // How a position was reached, and one order of it.
        using Lines = std::map<std::pair<int32_t, Decisions>, Decisions>;
        std::vector<Decisions> won;
        Lines lines;
        if (!_positions.empty() && _positions.front().IsWinning)
            lines[{0, {}}] = {};
        // The limit is looked at between rounds, so the last round may bring the number of ways
        // above it.
        while (!lines.empty() && _ways.size() < MostWays) {
            Lines longer;
            for (const auto& [reached, line] : lines) {
                const auto& [position, taken] = reached;
                for (const Step& step : At(position).Steps) {
                    // Leaves out steps after which no win is possible. The test for negative
                    // values has to come before At.
                    if (step.To != Won && (step.To < 0 || !At(step.To).IsWinning))
                        continue;
                    Decisions decisions = taken;
                    // Keeps the decisions sorted, which std::ranges::includes needs: 2 added to
                    // {1, 4} gives {1, 2, 4}. A decision taken twice is in there twice.
                    decisions.insert(std::ranges::upper_bound(decisions, step.Name), step.Name);
                    auto isEnough = [&](const Decisions& way) { return std::ranges::includes(decisions, way); };
                    // With {1, 4} already won, {1, 2, 4} is dropped, and so is {1, 4} in another
                    // order. This works because the shorter way was found in an earlier round.
                    if (std::ranges::any_of(won, isEnough))
                        continue;
                    Decisions next = line;
                    next.push_back(step.Name);
                    if (step.To != Won) {
                        longer.try_emplace({step.To, decisions}, next);
                        continue;
                    }
                    won.push_back(decisions);
                    Way& way = _ways.emplace_back();
                    // Written in the order of play, not in the sorted one.
                    for (int32_t name : next)
                        way.push_back(_words[static_cast<size_t>(name)]);
                }
            }
            lines = std::move(longer);
        }
    }

    void GatherMisses() {
        // Keeps all positions that share the lowest health. For 5, 3, 3 and 4 the first 3 clears
        // the list, the second joins it, and 4 is passed over.
        for (int32_t i = 0; i < std::ssize(_positions); i++) {
            const Position& position = At(i);
            if (position.IsWinning || position.HealthLeft > _nearestMiss)
                continue;
            if (position.HealthLeft < _nearestMiss)
                _misses.clear();
            _nearestMiss = position.HealthLeft;
            _misses.push_back(i);
        }
    }

    // Follows From back to the start, whose line is empty, and adds one move for each position on
    // the way out.
    Way LineTo(int32_t position) const {
        const Position& last = At(position);
        if (last.From == Nowhere)
            return {};
        Way line = LineTo(last.From);
        line.push_back(_words[static_cast<size_t>(At(last.From).Steps[last.ByStep].Name)]);
        return line;
    }

    const int32_t _scenarioId;
    const size_t _mostPositions;
    // What the generator would draw next at the start of the match.
    int32_t _nextChance = 0;
    bool _asksChance = false;
    std::vector<Position> _positions;
    // From the text of Describe to the index in `_positions`.
    std::unordered_map<std::string, int32_t> _known;
    std::vector<std::string> _words;
    std::unordered_map<std::string, int32_t> _numbers;
    std::vector<Way> _ways;
    // Keeps this highest value when there is no position that cannot win; the list of misses is
    // then empty.
    int32_t _nearestMiss = std::numeric_limits<int32_t>::max();
    std::vector<int32_t> _misses;
};
