#pragma once

#include "assets/AssetBundleObject.h"
#include "base/ClassWide.h"
#include "match/board/BoardState.h"

struct Scenario;

struct PlaymatReference {
    DESCRIBED(PlaymatReference)

    PlaymatType playmatType = PlaymatType::Original;
    Ptr<AssetBundleObject> prefab;
};

// Chooses and loads the mat that the board lies on. The board that is passed may be none.
class PlaymatSelector : public Component {
    DESCRIBED(PlaymatSelector, Component)

public:
    // One frame after the mat is there, or when there will be none.
    static bool IsPlaymatReady() { return *_playmatReady; }

    // A single player's scenario names its mat; for all other matches it follows from the id.
    void SetPlaymatFromScenario(const Scenario* scenario, const Ref<BoardState>& board);
    // Both players and all who watch get the same.
    void SetRandomPlaymat(const Ref<BoardState>& board);
    void ChangePlaymat(PlaymatType type, const Ref<BoardState>& board);

private:
    void Disabled() override { Unload(); }
    void Unload();
    Ptr<AssetBundleObject> FindPrefab(PlaymatType type) const;
    Routine Load(PlaymatType type, Ref<BoardState> board);

    static ClassWide<bool> _playmatReady;

    Ref<SceneObject> playmatParent;
    std::vector<PlaymatReference> playmatPrefabs;
    std::vector<PlaymatType> productionMatTypes;

    PlaymatType currentMatType = PlaymatType::Invalid;
    Ptr<AssetBundleObject> selectedPlaymat;
    RoutineHandle _loading;
};
