#pragma once

#include <optional>

#include "match/protocol/PlayerService.pb.h"
#include "rules/ai/Battle.h"

enum class PlayTargetingType : int32_t;
struct Effect;
struct EffectGroup;

// A card to play or to use, and how.
struct AiMove {
    // Complete but for the list that it answers.
    CcgRpc::Decision Decision;
    // How much better the match stands with it, once all attacks are done.
    float Worth = 0;
    int32_t Cost = 0;
    // Lower goes first.
    float Order = 0;
};

// What a card says, and what content says about it.
struct AiText {
    ServerCard& Source;
    const std::vector<Ptr<Effect>>& Effects;
    const FullAiWeight& Weight;
    const AiTargetRules& Rules;
};

// Finds out what to play, where and at whom.
class MovePlanner {
public:
    explicit MovePlanner(const AiView& view);
    // Plans as if the match stood at `start`.
    MovePlanner(const AiView& view, const Battle::Position& start);
    // Saves the search for the best attacks when the caller knows already how the match stands after them.
    MovePlanner(const AiView& view, float worthNow) : _view(view), _start(view.Battle->Now()), _worthNow(worthNow) {}

    // The best answer of those that the offer lists, even if all are bad. None when the rules of content leave none.
    std::optional<AiMove> FindBestTarget(const AiText& text, const CcgRpc::CardCommandState& offer) const;
    // The best way to play or use the card of the command, if there is one that does some good.
    std::optional<AiMove> FindBestUse(const CcgRpc::CardCommandState& command) const;
    float WorthNow() const { return _worthNow; }
    // What to choose when a text offers several effects; none when the model sees no difference.
    std::optional<int32_t> FindBestChoice(const AiText& text, const std::vector<EffectGroup>& choices,
                                          ServerCard* target) const;
    // The next move of those that make the most of the magica.
    std::optional<AiMove> FindNext() const;

private:
    struct Plan {
        Battle::Position Position;
        // Counts the best attacks afterwards.
        float Worth = 0;
        int32_t Mana = 0;
        std::vector<const AiMove*> Moves;
    };

    float Judge(const Battle::Position& position) const;
    // False when the text finds nothing to work on.
    bool RunText(const AiText& text, ServerCard* target, const LaneIdentifier& lane, Battle::Position& position) const;
    // Runs the effects that a creature has when it comes into play.
    void RunSummonText(const AiText& text, ServerCard* target, const LaneIdentifier& lane,
                       Battle::Position& position) const;
    void RunPlayText(ServerCard& creature, ServerCard* target, const LaneIdentifier& lane,
                     Battle::Position& position) const;
    // Plays the move through on the model of the board.
    void Play(const AiMove& move, Battle::Position& position) const;
    // Adds what the rules of the lane do to a creature that comes there.
    void EnterLane(ServerCard& creature, int32_t lane, Battle::Position& position) const;
    bool Revive(ServerCard& card, const LaneIdentifier& lane, Battle::Position& position) const;
    void Recruit(const ServerCard& item, int32_t lane, Battle::Position& position) const;
    void Summon(ServerCard& card, const CcgRpc::Decision& decision, Battle::Position& position) const;
    std::vector<AiMove> FindPlaces(ServerCard& card, const CcgRpc::CardCommandState& command, const AiMove& move) const;
    std::vector<AiMove> FindPlays(ServerCard& card, const CcgRpc::CardCommandState& command) const;
    std::vector<AiMove> FindUses(const CcgRpc::CardCommandState& command) const;
    void AddBestUses(std::vector<AiMove>& moves, const CcgRpc::CardCommandState& command) const;
    Plan FindBestPlan(const std::vector<AiMove>& moves, int32_t mana) const;
    bool IsRingWorthIt(const std::vector<AiMove>& moves, int32_t mana, float worthWithout) const;
    // Which move of the plan to make first: it may make the rest stronger.
    const AiMove* FindFirst(const Plan& plan) const;

    const AiView& _view;
    // The match, or how it would stand after a move that is thought of.
    const Battle::Position _start;
    float _worthNow = 0;
};
