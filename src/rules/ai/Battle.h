#pragma once

#include <array>
#include <vector>

#include "rules/ai/AiView.h"

struct Card;
struct Enchantment;
enum class EffectTriggerType : int32_t;

// A small model of the board, on which the computer plays cards and attacks through before it does so in the match. All
// worth is the computer's.
class Battle {
public:
    static constexpr size_t MostFighters = 32;
    static constexpr size_t Nobody = MostFighters;
    static constexpr float Victory = 1000;

    // What changes about a creature or an avatar in the course of a turn.
    struct Stance {
        int16_t Health = 0;
        int16_t Power = 0;
        // Power that goes when the turn ends.
        int16_t PowerThisTurn = 0;
        uint16_t Traits = 0;

        friend bool operator==(const Stance&, const Stance&) = default;
    };
    // The keywords that matter in a fight, and what else a creature may be.
    enum Trait : uint16_t {
        Wards = 1,
        Guards = 1 << 1,
        Hides = 1 << 2,
        Kills = 1 << 3,
        Drains = 1 << 4,
        BreaksThrough = 1 << 5,
        Regenerates = 1 << 6,
        // Can't attack in its owner's next turn.
        IsHeld = 1 << 7,
        // Dies when its owner's next turn begins.
        IsDoomed = 1 << 8,
        IsSilenced = 1 << 9,
        MayAttack = 1 << 10,
        IsInRightLane = 1 << 11,
        // Is another card than at first.
        HasChanged = 1 << 12,
        // Attacks creatures only.
        SparesPlayers = 1 << 13,
        // Its owner loses the match with it.
        EndsMatch = 1 << 14,
    };

    // What a player's creatures put into each lane: power that reaches the opponent, and guards that stop it.
    struct Front {
        std::array<int32_t, 2> Power{};
        std::array<int32_t, 2> Guard{};
    };

    // Cheap to copy: one is made for each move that is thought of.
    struct Position {
        std::array<Stance, MostFighters> Stances;
        Front Mine;
        Front Theirs;
        // The worth of my creatures less that of theirs.
        float Creatures = 0;
        // The worth of what isn't on the board, such as cards that are drawn.
        float Extra = 0;
        // Tells whose blow comes first, and so counts more, when the position is judged.
        bool IsMyTurnNext = false;
        // Not broken yet.
        int16_t MyRunes = 0;
        int16_t TheirRunes = 0;
        float Worth = 0;
    };

    explicit Battle(const AiView& view);

    // As the match stands.
    const Position& Now() const { return _now; }
    // The index of a card among the fighters, or `Nobody`.
    size_t Find(const ServerCard* card) const;
    // None for a token.
    ServerCard* CardOf(size_t fighter) const { return _fighters[fighter].Card; }
    size_t MyAvatar() const { return _myAvatar; }
    size_t OpponentsAvatar() const { return _theirAvatar; }
    size_t FighterCount() const { return _fighters.size(); }
    bool IsMine(size_t fighter) const { return _fighters[fighter].IsMine; }
    // Gains something when a rune of its opponent breaks.
    bool AnswersRunes(size_t fighter) const;
    // An avatar has died: nothing that follows counts.
    bool IsOver(const Position& position) const;

    // ---- Moves ----

    // Whom it may attack: as the offered commands say, and as the rules have it once their guards have fallen.
    std::vector<size_t> FindTargets(const Position& position, size_t attacker) const;
    // One of the opponent's creatures that must be attacked first in that lane, or `Nobody`.
    size_t FindGuard(const Position& position, size_t lane) const;
    void Attack(Position& position, size_t attacker, size_t target) const;
    // Both strike as in an attack, which costs the fighter neither its own attack nor its cover.
    void Fight(Position& position, size_t fighter, size_t target) const;
    // The creature is among the fighters from now on.
    void Summon(Position& position, ServerCard& creature, int32_t lane);
    // Adds a creature of mine that an effect makes. Answers its index among the fighters, or `Nobody`.
    size_t SummonToken(Position& position, const ::Card& token, int32_t lane);
    // How many more creatures of mine fit there.
    int32_t FindRoom(const Position& position, int32_t lane) const;
    void Equip(Position& position, size_t bearer, const ServerCard& item) const;
    void Damage(Position& position, size_t target, int32_t amount) const;
    // Its player also pays this for a draw from an empty deck. Without runes the player dies.
    void BreakNextRune(Position& position, size_t avatar) const;
    void Heal(Position& position, size_t target, int32_t amount) const;
    void AddToHand(Position& position, bool isMine, int32_t count) const;
    // It dies, if it can.
    void Destroy(Position& position, size_t target) const;
    // It leaves the board alive.
    void Remove(Position& position, size_t target) const;
    void Enchant(Position& position, size_t target, const Enchantment& enchantment, int32_t stacks) const;
    void Give(Position& position, size_t target, uint16_t traits) const;
    void Silence(Position& position, size_t target) const;
    void ChangeLane(Position& position, size_t target) const;
    // 0 for an attribute that makes no difference here.
    static uint16_t TraitOf(AttributeType attribute);

    // ---- Worth ----

    void Judge(Position& position) const;
    // Also counts how the match would go on, with the opponent's attacks first.
    float JudgeAnswer(const Position& position) const;

private:
    struct LaneGift {
        int16_t Power = 0;
        int16_t Health = 0;
        uint16_t Traits = 0;
    };
    struct Fighter {
        ServerCard* Card = nullptr;
        // For one that isn't in the match yet.
        const ::Card* Token = nullptr;
        bool IsMine = false;
        bool IsAvatar = false;
        int32_t FullHealth = 0;
        // What is worth something besides its numbers and traits.
        float Rest = 0;
        // Whom the offered commands let it attack. Empty for those who may not attack now.
        std::vector<size_t> Targets;
        // What the rules of each lane give to it there.
        std::array<LaneGift, 2> Gifts{};
        bool SurvivesLethal = false;
        bool IsIndestructible = false;
        bool CannotBeHealed = false;
        bool CanAttack = false;
        bool StrikesFirst = false;
        bool HitsBack = false;
    };
    // What a creature gains when a rune of its opponent breaks or its attack succeeds: it grows, becomes another card,
    // or brings cards.
    struct Reward {
        size_t Fighter = 0;
        EffectTriggerType Trigger{};
        const Enchantment* Growth = nullptr;
        const ::Card* Form = nullptr;
        int32_t Cards = 0;
    };

    size_t Add(ServerCard* card);
    void AddRewards(size_t fighter);
    void AddLaneGifts(size_t fighter);
    void GiveReward(Position& position, const Reward& reward) const;
    void RewardAttack(Position& position, size_t attacker, EffectTriggerType success) const;
    bool IsCovered(PlayerUniqueId player, int32_t lane) const;
    void Place(Position& position, size_t fighter, Stance stance, int32_t lane) const;
    void AddTargets();
    // Adds the fighter to the balance of the position with 1, and takes it out with -1.
    void Count(Position& position, size_t fighter, int32_t sign) const;
    // Whether it stands where the attacker can strike, guards aside.
    bool IsInReach(const Position& position, size_t attacker, size_t target) const;
    // Takes the fighter out of the balance while it changes.
    template <class Change>
    void Alter(Position& position, size_t fighter, Change change) const;
    // False when a ward or a lack of power prevents it.
    bool Hurt(Position& position, size_t by, size_t target) const;
    void Strike(Position& position, size_t attacker, size_t target) const;
    void BreakRunes(Position& position, size_t avatar) const;
    void ChangeCard(Position& position, size_t target, const ::Card& form) const;
    float JudgeHealth(const Position& position, bool isMine) const;
    void BlowAway(Position& position) const;
    // The weakest that can break the guard alone, so that the stronger ones reach the player. Else `Nobody`.
    size_t FindBreaker(const Position& position, size_t guard) const;
    void AttackWell(Position& position, size_t attacker) const;
    void PlayTurn(Position& position, bool isMine) const;
    void AddNewcomers();

    const AiView& _view;
    std::vector<Fighter> _fighters;
    size_t _myAvatar = Nobody;
    size_t _theirAvatar = Nobody;
    int32_t _healthOfMyRune = 1;
    int32_t _healthOfTheirRune = 1;
    std::vector<Reward> _rewards;
    // The fighters whose death loses the match for their owner.
    std::vector<size_t> _fateful;
    // Lanes whose creatures are blown to the other one when a turn begins.
    std::array<bool, 2> _isWindy{};
    bool _hasLaneGifts = false;
    // Lanes where creatures of mine come under cover.
    std::array<bool, 2> _coversMine{};
    // The fighters that stand for creatures that the opponent may still play, and how each comes.
    std::array<size_t, 2> _newcomers{};
    Stance _newcomer;
    Position _now;
};
