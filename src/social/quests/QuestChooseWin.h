#pragma once

#include <functional>
#include <vector>

#include "services/features/progress/Quests.h"
#include "ui/windows/EscapableWindow.h"

class QuestEntry;
class QuorrinWindow;

// The choice between new quests.
class QuestChooseWin : public EscapableWindow {
    DESCRIBED(QuestChooseWin, EscapableWindow)

public:
    static constexpr const char* WindowName = "QuestChooseWin";

    std::function<void(int32_t questTypeHash)> OnQuestChoiceClicked;

    struct Listener {
        // Under whose name the log tells of the choice. Without one it doesn't.
        const char* Name = nullptr;
        // The choice is accepted; "quests_refreshed" will tell of the new list.
        std::function<void(int32_t questTypeHash)> OnTaken = {};
        // The choice was not accepted, or the new list could not be fetched.
        std::function<void()> OnFailed = {};
    };
    // Shows the window in front of all others, unless it offers the same already: the player may have just chosen. The
    // loading screen covers the time from the choice to the new list.
    static void Offer(std::vector<QuestChoiceStruct> choices, Listener listener);

    void UpdateUi(const std::vector<QuestChoiceStruct>& choices);
    int GetDisplayedChoiceCount() const { return static_cast<int>(_displayedChoiceHashes.size()); }
    // 0 for an index without a choice.
    int32_t GetDisplayedChoiceAtIndex(int choiceIndex) const;

    // It stays until the player has chosen.
    bool HandleEscape() override { return true; }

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
