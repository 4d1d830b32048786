/*
 * Shows the pieces on the arena table: portraits, the chalk line, the win burst and the rank coin.
 * Portraits arrive later through a routine that runs apart from the coin, while the line and the
 * rank change at once by switching child objects on and off. PlayWinBurst starts an animation, and
 * IsAnimatingBurst lets a caller wait for its end.
 */
#include "modes/arena/coins/ArenaCoins.h"

#include "assets/LoadingUtilities.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Log.h"
#include "config/modes/ArenaRanks.h"
#include "engine/CoroutineHandler.h"
#include "engine/Transform.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Texture.h"
#include "engine/motion/Animator.h"
#include "ui/controls/TooltipTrigger3D.h"

DESCRIBE(ArenaPortraitCoin, AvatarImage);

void ArenaPortraitCoin::LoadAvatarImage(const std::string& imageName) {
    // Stops the earlier load, so that an old picture arriving late can't replace a newer one. An
    // empty name does only this and leaves the present picture.
    _imageLoadRoutine.Stop();
    // Loads outside of the coin, whose own routines would stop whenever it is switched off.
    if (!imageName.empty())
        _imageLoadRoutine = CoroutineHandler::Start(Load(imageName, AvatarImage));
}

// Takes the name and the image by value, because the routine can outlast the coin that started it.
Routine ArenaPortraitCoin::Load(std::string imageName, Ref<MeshRenderer> image) {
    auto load = LoadingUtilities::LoadCardImageAsync<Texture>(LoadingUtilities::GetFigurePath(imageName));
    if (!load)
        co_return;
    co_await load;
    // The coin may be gone when the picture arrives, because the player has left for a match.
    if (Asset<Texture> portrait = load->GetAsset<Texture>(); portrait && image) {
        image->OwnMaterial()->SetTexture("_MainTex", portrait);
        // Switched on only after the texture is set, so the image doesn't appear with its former
        // one.
        image->Object().SetActive(true);
    }
}

// --- The player ---

DESCRIBE(ArenaPlayerCoin) {}

void ArenaPlayerCoin::UpdateAvatarImage(const std::string& imageName) {
    if (imageName.empty())
        Log::Info("ArenaPlayerCoin.UpdateAvatarImage() invalid image name, null or empty");
    LoadAvatarImage(imageName);
}

Vector3 ArenaPlayerCoin::Place() const {
    return Object().FindChild("Reach/Place")->Transform().Position();
}

// --- The chalk line ---

DESCRIBE(ArenaChalkLine) {}

void ArenaChalkLine::Draw(const Vector3& from, const Vector3& to) {
    // The line begins and ends beside the coins, not under the figures on them.
    constexpr float Start = 0.22f, End = 0.8f, Bend = 0.18f;
    const Vector3 way = to - from;
    const std::vector<Ref<SceneObject>> dots = Object().Children();
    for (size_t i = 0; i < dots.size(); i++) {
        // Spreads the dots evenly from Start to End: three dots lie at 0.22, 0.51 and 0.8 of the
        // way.
        const float share = Start + (End - Start) * static_cast<float>(i) / static_cast<float>(dots.size() - 1);
        // A bow that goes out farthest half-way.
        const float aside = Bend * way.x * 4 * share * (1 - share);
        // The bow shifts x only and grows with the sideways distance: for way.x = 10 it reaches
        // 0.18 * 10 = 1.8 half-way, and for 0 the line is straight. The height is the line's own,
        // whatever the height of the coins.
        dots[i]->Transform().SetPosition(
            {from.x + way.x * share + aside, Object().Transform().Position().y, from.z + way.z * share});
        dots[i]->SetActive(true);
    }
}

void ArenaChalkLine::Wipe() {
    for (const Ref<SceneObject>& dot : Object().Children())
        dot->SetActive(false);
}

// --- Wins ---

DESCRIBE(ArenaWinCoin) {}

static const AnimatorNeeds winNeeds("arena/WinCoin", {"WinBurst"}, {"StartWinBurst"});

void ArenaWinCoin::PlayWinBurst(const std::string& audioName) {
    Object().SetActive(true);
    AudioPlaybackManager::PlayFxSfxAudio(audioName, 0);
    Ref<Animator> animator = GetComponent<Animator>();
    animator->SetTrigger("StartWinBurst");
    // The trigger doesn't bring the animator into WinBurst at once. This handle covers the gap, in
    // which IsAnimatingBurst would otherwise already say no.
    _waitingForBurstToStart = StartRoutine(animator->WaitUntilIn("WinBurst"));
}

bool ArenaWinCoin::IsAnimatingBurst() const {
    // A hidden coin counts as finished, so nobody waits for a burst that can't play.
    return Object().IsActive() && (_waitingForBurstToStart.IsRunning() || GetComponent<Animator>()->IsIn("WinBurst"));
}

// --- The rank ---

DESCRIBE(ArenaRankCoin, RankVisuals, TooltipTrigger);

// Entry 0 belongs to rank 1, the best. The length follows ArenaRanks::Lowest, so a rank added
// there needs a name here, or its entry is null.
static constexpr const char* RankLocKeys_[ArenaRanks::Lowest] = {
    "arena.arenaranks.name.GrandChampion", "arena.arenaranks.name.Champion", "arena.arenaranks.name.Hero",
    "arena.arenaranks.name.Gladiator",     "arena.arenaranks.name.Warrior",  "arena.arenaranks.name.FireKeeper",
    "arena.arenaranks.name.OnionCutter",   "arena.arenaranks.name.Brawler",  "arena.arenaranks.name.PotWasher"};

static const char* RankKey(int32_t rank, int32_t otherwise) {
    // Rank 3 reads entry 2. A rank out of range uses the fallback, which must itself lie between 1
    // and Lowest.
    return RankLocKeys_[(rank >= 1 && rank <= ArenaRanks::Lowest ? rank : otherwise) - 1];
}

std::string ArenaRankCoin::GetRankLocKeyWithValue(int32_t rankValue) {
    return RankKey(rankValue, ArenaRanks::Lowest);
}

void ArenaRankCoin::Show(ArenaType arenaType, int32_t rankValue) {
    Object().SetActive(true);
    UpdateToNewRank(rankValue);
    std::vector<std::string> keys;
    if (arenaType != ArenaType::Unknown)
        keys.push_back(arenaType == ArenaType::Versus ? "arena.arenaranks.versusheader"
                                                      : "arena.arenaranks.soloheader");
    // A rank out of range is named as rank 1 here, while GetRankLocKeyWithValue falls back on the
    // lowest.
    keys.push_back(RankKey(rankValue, 1));
    TooltipTrigger->SetLocKeys(keys);
}

// The first visual belongs to rank 1, the second to rank 2. A value that matches none, such as the
// 0 from Hide, switches them all off.
void ArenaRankCoin::UpdateToNewRank(int32_t newRankValue) {
    int32_t rank = 1;
    for (const Ref<SceneObject>& visual : RankVisuals)
        visual->SetActive(rank++ == newRankValue);
}

void ArenaRankCoin::Hide() {
    UpdateToNewRank(0);
    Object().SetActive(false);
}
