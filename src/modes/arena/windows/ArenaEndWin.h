#pragma once

#include "engine/SceneObject.h"

class Label;
class LocalizeScrivenTelvo;

// The words over the table at the end of a run. The arena shows and hides each part.
class ArenaEndWin : public Component {
    DESCRIBED(ArenaEndWin, Component)

public:
    // Opens the window, without its other parts.
    void ShowCompleteTitle();
    void HideCompleteTitle();
    void InitializeWinsUI();
    void IncrementWinsUI(int32_t amount);
    void HideWinsUI();
    void ShowRankUI(int32_t actualRank);
    void HideRankUI();
    void Hide() { Object().SetActive(false); }

private:
    void ShowWins();

    Ref<SceneObject> _completeTitle;
    Ref<SceneObject> _winsContainer;
    Ref<SceneObject> _rankContainer;
    Ref<Label> _winsValue;
    Ref<LocalizeScrivenTelvo> _rankText;
    // One for each win, in an arc over the number.
    Ref<SceneObject> _stars;

    int32_t _wins = 0;
};
