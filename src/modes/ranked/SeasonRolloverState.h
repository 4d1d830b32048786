#pragma once

#include <vector>

#include "engine/Asset.h"
#include "engine/SceneObject.h"
#include "engine/Transform.h"
#include "menu/State.h"
#include "services/core/AccountWide.h"
#include "ui/ranks/Ranks.h"

class LocalizeScrivenTelvo;

// The night sky through which the camera flies to the player's constellation.
class SeasonRollover3d : public Component {
    DESCRIBED(SeasonRollover3d, Component)

public:
    // Shows the rank's constellation, and those of the ranks around it.
    void ShowRank(int32_t rank, bool isArena);
    // Beyond either end of the ladder it goes on at the other end: after 11 comes 1, and before 0 comes 11.
    static int32_t GetRankIndex(int32_t rank);
    Routine FlyIn();
    Routine FlyOut();

private:
    Ref<Path> CamSpline;
    std::vector<Ref<MeshRenderer>> Constellations;
    // The index is the rank.
    std::vector<Asset<Material>> Materials;
    Ref<::Transform> FloorBlackout;
    Ranks::Tints PvpColors;
    Ranks::Tints VsArenaColors;

    Vector3 _blackoutStart;
};

// The words in front of that sky.
class SeasonRolloverWin : public Component {
    DESCRIBED(SeasonRolloverWin, Component)

public:
    void SetIsLoading(bool isLoading) { LoadingUi->SetActive(isLoading); }
    // Ends when the player goes on.
    Routine ShowTitle(int32_t rank, int32_t legendRank, bool isArena);

private:
    void Created() override;

    Ref<SceneObject> LoadingUi;
    Ref<SceneObject> TitleWin;
    Ref<SceneObject> ClickAnywhereWin;
    Ref<LocalizeScrivenTelvo> SeasonLbl;
    Ref<LocalizeScrivenTelvo> TitleLbl;
    Ref<LocalizeScrivenTelvo> ClickAnywhereLbl;

    bool _receivedGamepadContinueInput = false;
};

// The end of a season: shows where the player has come on each ladder, begins the next one, and leads to the rewards.
class SeasonRolloverState : public State {
    DESCRIBED(SeasonRolloverState, State)

public:
    struct Status {
        // The season has ended, but there is nothing to show for it.
        bool shouldDoSeasonRollover = false;
        bool shouldEnterState = false;
    };
    static Status CheckSeasonRolloverStatus();
    // For a request for a match that was refused because a season has ended, on whichever ladder.
    static void TriggerSeasonRollover(State& currentState) { currentState.StartRoutine(EnterIfDue(&currentState)); }

private:
    // Fetches the profile first, which tells whether a season has ended.
    static Routine EnterIfDue(Ref<State> current);
    void Enabled() override;
    void Disabled() override;
    Routine Run();
    Routine LoadSky();
    Routine BeginNextSeason();

    Ref<SeasonRolloverWin> _seasonRolloverWin;
    std::string _skyPath;

    Ref<SeasonRollover3d> _seasonRollover3d;
    // Where the main camera was before the flight, and how far it saw.
    Vector3 _cameraPosition;
    Quaternion _cameraRotation;
    float _originalCameraFarPlane = 0;
    // After a failure the menu must not send the player back here again and again.
    static AccountWide<bool> _hasFailed;
};
