#pragma once

#include <string>
#include <vector>

#include "base/Math.h"
#include "engine/SceneObject.h"
#include "services/features/matches/ArenaType.h"

class TooltipTrigger3D;

// A coin on an arena's table that shows somebody.
class ArenaPortraitCoin : public Component {
    DESCRIBED(ArenaPortraitCoin, Component)

protected:
    // Shows the portrait once it is loaded. An empty name only stops the load before.
    void LoadAvatarImage(const std::string& imageName);

    Ref<MeshRenderer> AvatarImage;

private:
    static Routine Load(std::string imageName, Ref<MeshRenderer> image);

    RoutineHandle _imageLoadRoutine;
};

class ArenaPlayerCoin : public ArenaPortraitCoin {
    DESCRIBED(ArenaPlayerCoin, ArenaPortraitCoin)

public:
    void UpdateAvatarImage(const std::string& imageName);
    Vector3 Place() const;
};

// Takes the coins of beaten opponents at the end of a run, and bursts with each.
class ArenaWinCoin : public Component {
    DESCRIBED(ArenaWinCoin, Component)

public:
    void PlayWinBurst(const std::string& audioName);
    // Also true in the frames before the animation begins.
    bool IsAnimatingBurst() const;
    void Hide() { Object().SetActive(false); }

private:
    RoutineHandle _waitingForBurstToStart;
};

// A row of dots on the table, from the player to the chosen opponent.
class ArenaChalkLine : public Component {
    DESCRIBED(ArenaChalkLine, Component)

public:
    // Both are the middles of coins, in the world.
    void Draw(const Vector3& from, const Vector3& to);
    void Wipe();
};

// The player's rank in the solo arena; 1 is the highest.
class ArenaRankCoin : public Component {
    DESCRIBED(ArenaRankCoin, Component)

public:
    // An unknown rank is named like the lowest.
    static std::string GetRankLocKeyWithValue(int32_t rankValue);

    // Here an unknown rank is named like the highest.
    void Show(ArenaType arenaType, int32_t rankValue);
    // Shows another rank, but keeps the tooltip.
    void UpdateToNewRank(int32_t newRankValue);
    void Hide();

private:
    // One for each rank, from 1 on.
    std::vector<Ref<SceneObject>> RankVisuals;
    Ref<TooltipTrigger3D> TooltipTrigger;
};
