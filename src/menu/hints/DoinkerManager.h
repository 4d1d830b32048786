#pragma once

#include <map>
#include <vector>

#include "menu/hints/TutorialTextBox.h"

// One showing, or one hiding, of a hint. It is pending, then active, then over.
struct DoinkerStateData : Record {
    // For the log of a match: the rule or message that has brought it.
    int32_t Id = 0;
    // One of the next two is set.
    Ptr<DoinkerData> DoinkerToShow;
    Ptr<DoinkerData> DoinkerToHide;
    // The event that the hint's rule waits for; `None` for a hint that is shown without a rule.
    DoinkerClientEventType ClientEventType = DoinkerClientEventType::None;
    int32_t TurnCount = 0;
    // The hint stays until a rule hides it; neither time nor a press beside its box ends it.
    bool KeepActiveUntilHideTriggered = false;

    bool HasBeenActivated = false;
    bool IsActive = false;
    std::vector<int32_t> ArrowInstanceIds;
    // 0 for none.
    int32_t TextBoxInstanceId = 0;
    int32_t InspectionCardNetUid = 0;
    RoutineHandle Timer;

    TutorialTextBoxStyle TextBoxStyle() const {
        return DoinkerToShow ? DoinkerToShow->TextBoxStyle : TutorialTextBoxStyle::None;
    }
    bool ShowsConfirmBox() const { return TextBoxStyle() == TutorialTextBoxStyle::Confirm && TextBoxInstanceId != 0; }
};

// Shows hints, which the content calls doinkers, with their arrows, boxes and voices, and ends them. The menus and the
// match each say when, and what the arrows point at.
class DoinkerManager : public Component {
    DESCRIBED(DoinkerManager, Component)

public:
    int32_t GetVisibleDoinkerCount() const;
    bool HasAnyVisibleDoinkers() const { return GetVisibleDoinkerCount() > 0; }
    // Hints without a flag in the profile are remembered on the device, for each player.
    static bool IsLearnt(const std::string& hint);
    static void SetLearnt(const std::string& hint);

protected:
    using StateData = Ptr<DoinkerStateData>;

    // None for the id 0, and for one that no hint has.
    static Ptr<DoinkerData> FindDoinker(UniqueResourceReference reference);
    // None for a hint without a text.
    static Ref<TutorialTextBox> ShowTextBox(const DoinkerData& doinker);
    static void WarnOfUnknown(const char* operation, UniqueResourceReference show, UniqueResourceReference hide);

    void FirstFrame() override;
    // Waits until the hint's voice is loaded. Ends at once without a hint or a voice, and for a loaded one.
    Routine LoadDoinkerAudio(Ptr<DoinkerData> doinker);
    static void PlayVoice(const DoinkerData& doinker);

    StateData AddStateData(Ptr<DoinkerData> show, Ptr<DoinkerData> hide, DoinkerClientEventType event, int32_t turn);
    void Activate(const StateData& state);
    void Deactivate(DoinkerStateData& state);
    void DeactivateAll(FunctionRef<bool(const DoinkerStateData&)> isMeant);
    // A missing target is a mistake of the content, and leaves the arrow invisible.
    void ShowArrow(DoinkerStateData& state, Ref<::Transform> target, DoinkerArrowDirection direction,
                   bool isInvisible = false);

    // An active hint is shown and heard as soon as this is true.
    virtual bool MayAppear() const { return true; }
    virtual void OnActivated(const DoinkerStateData&) const {}
    virtual void ShowArrows(DoinkerStateData& state) = 0;
    // The box may be none.
    virtual void OnShown(DoinkerStateData& state, const Ref<TutorialTextBox>& box) = 0;
    virtual void OnEnded(DoinkerStateData& state) = 0;
    virtual void HandleTextBoxConfirmClick();

    std::vector<StateData> _doinkerStateDatas;

private:
    float GetDoinkerDuration(const DoinkerData& doinker) const;
    Routine ShowWhenSeen(StateData state);
    void HandleTextBoxClickDetected();

    // The voices of hints, by the hint's id.
    std::map<int32_t, Ref<SceneObject>> _doinkerAudioCreators;
    float _lastTextBoxShownTime = 0;
};
