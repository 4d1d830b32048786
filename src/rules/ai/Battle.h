#pragma once

#include <array>
#include <vector>

#include "rules/ai/AiView.h"

// Plays attacks through on a small model of the board, and judges what comes of them. All worth is the computer's.
class Battle {
public:
    static constexpr size_t MostFighters = 24;
    static constexpr float Victory = 1000;

    enum class Reach { Anybody, Opponent };

    // What attacks change about a creature or an avatar.
    struct Stance {
        int16_t Health = 0;
        bool HasWard = false;
        bool HasAttacked = false;

        friend bool operator==(const Stance&, const Stance&) = default;
    };

    // What a player's creatures put into each lane: power that reaches the opponent, and guards that stop it.
    struct Front {
        std::array<int32_t, 2> Power{};
        std::array<int32_t, 2> Guard{};
    };

    // Cheap to copy: one is made for each attack that is thought of.
    struct Position {
        std::array<Stance, MostFighters> Stances;
        Front Mine;
        Front Theirs;
        // Mine less theirs.
        float Creatures = 0;
        // Whoever moves next hits first.
        bool IsMyTurnNext = false;
        float Worth = 0;
    };

    explicit Battle(const AiView& view);

    const Position& Start() const { return _start; }
    float StartAnswered() const { return _startAnswered; }
    // The place of a card among the fighters; `MostFighters` for none.
    size_t Find(const ServerCard* card) const;
    ServerCard* CardOf(size_t fighter) const { return _fighters[fighter].Card; }
    int32_t PowerOf(size_t fighter) const { return _fighters[fighter].Power; }
    size_t OpponentsAvatar() const { return _theirAvatar; }
    size_t FighterCount() const { return _fighters.size(); }
    // Whom it may attack. The commands say so as long as nobody falls.
    std::vector<size_t> FindTargets(const Position& position, size_t attacker) const;
    void Attack(Position& position, size_t attacker, size_t target) const;
    // The worth after the attacks with which the opponent would answer.
    float JudgeAnswer(const Position& position) const;

    // The power of my creatures that may attack now: all of them, or those with nobody between them and the opponent.
    int32_t FindPower(Reach reach) const;
    // How much better it is to have one more creature in that lane.
    float JudgePlace(const ServerCard& creature, int32_t lane);
    // How much of the danger to die next turn is gone with these fronts, from 0 to 1. Nothing if there is none.
    float FindRescue(const Front& mine, const Front& theirs, int32_t healing) const;

private:
    struct Fighter {
        ServerCard* Card = nullptr;
        bool IsMine = false;
        bool IsAvatar = false;
        size_t Lane = 0;
        int32_t Power = 0;
        int32_t FullHealth = 0;
        float Worth = 0;
        float WorthOfWard = 0;
        // Empty for those who may not attack now.
        std::vector<size_t> Targets;
        bool IsLethal = false;
        bool ResistsLethal = false;
        bool Guards = false;
        bool IsHidden = false;
        bool ReachesPlayers = false;
        bool StrikesFirst = false;
        bool HitsBack = false;
        bool BreaksThrough = false;
        bool Drains = false;
    };

    void Add(ServerCard* card);
    void AddTargets();
    void Count(Position& position, size_t fighter, int32_t sign) const;
    void Hurt(Position& position, size_t by, size_t target) const;
    float Judge(const Position& position) const;
    float JudgeHealth(const Position& position, bool isMine) const;
    void Answer(Position& position, size_t attacker) const;

    const AiView& _view;
    std::vector<Fighter> _fighters;
    size_t _myAvatar = MostFighters;
    size_t _theirAvatar = MostFighters;
    // Of the opponent.
    int32_t _runes = 0;
    int32_t _healthOfRune = 1;
    Position _start;
    float _startAnswered = 0;
};
