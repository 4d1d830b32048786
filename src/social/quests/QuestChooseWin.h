#pragma once

#include <functional>
#include <vector>

#include "engine/Component.h"
#include "services/features/progress/Quests.h"

class Button;
class CanvasGroup;
class HorizontalGroup;
class QuestEntry;
class QuorrinWindow;

// The choice between new quests. Whoever opens it sends the choice, and hides it.
class QuestChooseWin : public Component {
    DESCRIBED(QuestChooseWin, Component)

public:
    static constexpr const char* WindowName = "QuestChooseWin";

    std::function<void(int32_t questTypeHash)> OnQuestChoiceClicked;

    // Shows the window in front of all others, unless it offers the same already: the player may have just chosen.
    static void Offer(std::vector<QuestChoiceStruct> choices, std::function<void(int32_t questTypeHash)> onChosen);

    void UpdateUi(const std::vector<QuestChoiceStruct>& choices);

private:
    static constexpr size_t MaxChoiceCount_ = 2;

    static bool IsOffering(const std::vector<QuestChoiceStruct>& choices);
    void Created() override;
    void PlayIntro();
    Routine PlayEnding(size_t chosen);
    void AnimateQuestEntryChosen(QuestEntry& entry);
    void MoveSpacing(float from, float to, float seconds, float delay);
    void HandleOnQuestChoicePressed(size_t index);
    void HandleOnBackground();
    void Report(size_t index);

    Ref<QuorrinWindow> _quorrinWindow;
    Ref<Button> _bkdButton;
    Ref<SceneObject> _title;
    Ref<CanvasGroup> _orDivider;
    Ref<HorizontalGroup> _questEntryContainer;
    std::vector<Ref<QuestEntry>> _questEntries;
    std::vector<Ref<CanvasGroup>> _questEntryIntroFx;
    Curve IntroAnimEntryFadeCurve = Curve::EaseOut;
    float IntroAnimSpacingDuration = 0.75f;
    Curve IntroAnimSpacingEaseCurve = Curve::StrongEaseOut;
    float IntroAnimOrFadeInDuration = 0.25f;
    float IntroAnimEntryFadeDuration = 0.75f;
    float IntroAnimGrowDuration = 0.75f;
    Curve IntroAnimGrowCurve = Curve::EaseOut;
    float ExitAnimSpacingDuration = 0.75f;
    float ExitAnimFadeOutDuration = 0.25f;

    std::vector<int32_t> _displayedChoiceHashes;
    RoutineHandle _ending;
};
