/*
 * Picks a mat type from a scenario or from the match id, then loads its prefab and puts an
 * instance under `playmatParent`. All choices go through `ChangePlaymat`, which unloads the
 * previous mat and starts `Load`. The shared ready flag falls when a mat is unloaded and rises at
 * the end of loading, even after a failure, so that whoever waits for it is not held up for good.
 * A type without a usable prefab is replaced by `Original`.
 */
#include "match/board/mat/PlaymatSelector.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "base/MurmurHash3.h"
#include "config/match/Scenario.h"
#include "engine/content/ObjectTemplate.h"
#include "match/board/mat/PhoneTable.h"
#include "match/board/mat/PlaymatProps.h"
#include "match/session/GameNetworkManager.h"

ClassWide<bool> PlaymatSelector::_playmatReady;

DESCRIBE(PlaymatReference, playmatType, prefab);
DESCRIBE(PlaymatSelector, playmatParent, playmatPrefabs, productionMatTypes);

static PlaymatType OriginalInPlaceOf(PlaymatType type) {
    Log::Warning(Format("Playmat type {0} has no prefab set up for it.  Defaulting to {1} instead.", ToString(type),
                        ToString(PlaymatType::Original)));
    return PlaymatType::Original;
}

void PlaymatSelector::SetPlaymatFromScenario(const Scenario* scenario, const Ref<BoardState>& board) {
    if (scenario && scenario->IsSinglePlayer)
        ChangePlaymat(scenario->PlaymatType, board);
    else
        SetRandomPlaymat(board);
}

void PlaymatSelector::SetRandomPlaymat(const Ref<BoardState>& board) {
    auto session = GameNetworkManager::Instance();
    // Without a session the fixed text is hashed like an id and gives the same mat each time. An
    // empty id leads to `Original` instead.
    std::string matchId = session ? session->MatchId() : "invalid";
    if (matchId.empty() || productionMatTypes.empty())
        return ChangePlaymat(PlaymatType::Original, board);
    // The hash is made unsigned so that the remainder is a valid index: 10 with four types picks
    // index 2. Clients agree only if their `productionMatTypes` have the same order.
    auto hash = static_cast<uint32_t>(MurmurHash3::Hash(matchId));
    ChangePlaymat(productionMatTypes[hash % productionMatTypes.size()], board);
}

void PlaymatSelector::ChangePlaymat(PlaymatType type, const Ref<BoardState>& board) {
    if (type == currentMatType)
        return;
    // The board gets the type that was asked for, even if `Original` takes its place below.
    if (board)
        board->PlaymatState.Type = type;
    Log::Info(Format("CHANGING PLAYMAT TO {0}", ToString(type)));
    if (!FindPrefab(type))
        type = OriginalInPlaceOf(type);
    if (!FindPrefab(type)) {
        Log::Error("Playmat configuration is broken, can't find original mat.  Aborting.");
        // The mat that is there stays. Without one, the match begins all the same.
        if (!_loading.IsRunning())
            *_playmatReady = true;
        return;
    }
    Unload();
    _loading = StartRoutine(Load(type, board));
}

void PlaymatSelector::Unload() {
    // Loading stops first, or the old routine could still make its mat and raise the flag after it
    // was lowered.
    _loading.Stop();
    *_playmatReady = false;
    if (auto previous = std::exchange(selectedPlaymat, nullptr))
        previous->UnloadAsset();
}

// Gives null both for a type that is not listed and for an entry without a prefab, so callers need
// one check.
Ptr<AssetBundleObject> PlaymatSelector::FindPrefab(PlaymatType type) const {
    auto found = std::ranges::find(playmatPrefabs, type, &PlaymatReference::playmatType);
    return found == playmatPrefabs.end() ? nullptr : found->prefab;
}

Routine PlaymatSelector::Load(PlaymatType type, Ref<BoardState> board) {
    currentMatType = type;
    selectedPlaymat = FindPrefab(type);
    co_await AssetBundleObject::Load({selectedPlaymat});
    const Asset<ObjectTemplate> original = selectedPlaymat ? selectedPlaymat->GetAsset<ObjectTemplate>() : nullptr;
    // Before the mat is made, which so has its table from the first frame on.
    if (const Ref<PhoneTable> table = original ? original->GetComponent<PhoneTable>() : nullptr)
        co_await table->Load();
    Ref<SceneObject> mat = original ? selectedPlaymat->CreateNewInstance(playmatParent.Get()) : nullptr;

    if (mat) {
        // Inactive props are included, since they may be switched on later and `PlayMatDragInput`
        // ignores drags without a camera.
        for (const auto& prop : mat->GetComponentsInChildren<PlaymatInteractableBase>(Inactive::Include))
            prop->InputCamera = board ? board->InputCamera : nullptr;
    } else if (type != PlaymatType::Original) {
        // This goes one level deep at most, because the inner call has type `Original` and cannot
        // come here again. The inner call also raises the ready flag.
        co_await Load(OriginalInPlaceOf(type), board);
        co_return;
    } else {
        Log::Error("Playmat configuration is broken, can't find original mat.  Aborting.");
    }
    co_await NextFrame();
    *_playmatReady = true;
}
