#pragma once

#include "match/board/BoardState.h"

class PlayableDirectorStateMachine;
class TimelineAudioAssetReceiptHelper;

// What shows the rules of the left or the right lane: a sign for each of its types, their weathers, and a small effect
// for each card that is placed. A type without a look, or with one that cannot be loaded, shows nothing.
class BoardStateLanevisuals : public Component {
    DESCRIBED(BoardStateLanevisuals, Component)

public:
    // The old weather goes first.
    void SetData(CardLaneType type, CardLaneType extraType, ClientGameZonePosition position, WeatherStart weather);
    Vector3 GetLaneIconPosition(IconPositionType icon) const;
    // The signs flare up: their rules keep a card out.
    void ShowRefusal();
    // Both wait for what is still being changed or loaded.
    void PlayCardPlaceFx();
    void PlayPersistentFxEnter(IconPositionType icon);

private:
    void Created() override;
    void LateFrame() override;

    struct Look {
        CardLaneType Type = CardLaneType::None;
        Ref<Director> PlayFx;
        Ptr<TimelineAudioAssetReceiptHelper> PlayFxSounds;
        Ref<PlayableDirectorStateMachine> PersistentFx;
        // Sign, landing effect and weather don't wait for each other.
        RoutineHandle LoadingIcon, LoadingPlayFx, LoadingPersistentFx;
        RoutineHandle Entering;
    };

    Routine Change(ClientGameZonePosition position, WeatherStart weather);
    Routine ExitPersistentFx();
    void ClearData();
    void UpdateLaneIconPositions();
    Routine LoadIcon(std::string path, size_t index);
    Routine LoadPlayFx(std::string path, size_t index);
    Routine LoadPersistentFx(std::string path, size_t index);
    bool IsAnyRunning(RoutineHandle Look::* load) const;
    Routine WaitUntilLoaded(RoutineHandle Look::* load);
    Routine PlayCardPlaceFxWhenLoaded();
    Routine EnterWhenLoaded(size_t index);

    // How far each sign lies from the lane's middle, when there are two.
    float IconYOffset = 1;
    // By IconPositionType.
    std::array<Ref<SceneObject>, 2> _typeIcons;
    std::array<Ref<MeshRenderer>, 2> _typeRenderers;
    // Holds the weather above the lane, and is as large as the lane.
    Ref<SceneObject> _weatherHolder;

    std::array<Look, 2> _looks;
    bool _areSignsInFrame = false;
    RoutineHandle _changing;
};
