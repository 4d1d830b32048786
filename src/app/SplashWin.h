#pragma once

#include <string>
#include <vector>

#include "engine/SceneObject.h"

class LocalizeScrivenTelvo;
class ProgressBar;

// What the player looks at while the client starts: how far it is, and tips to read meanwhile.
class SplashWin : public Component {
    DESCRIBED(SplashWin, Component)

public:
    // Its values run from 0 to 1.
    void InitializeProgressBar();
    const Ref<ProgressBar>& GetProgressBar() const { return _progressBar; }
    void SetProgressText(const std::string& text);

    // Takes the place of the tips until the download has ended.
    void SetDownloadMessage(const std::string& msg, int count, int maxCount);
    void EndDownloadMessage();
    // The warning stays in front of the dialog that explains it.
    void ToggleDownloadWarningVisibility(bool isVisible);

    void SetRandomTip();
    // Empty for a number without a tip.
    std::string GetRandomTip() const;

private:
    void Created() override { ToggleDownloadWarningVisibility(false); }
    void EachFrame() override;
    void MakeRoomForQuestions();

    Ref<ProgressBar> _progressBar;
    Ref<Label> _progressLbl;
    Ref<Label> _tipsLbl;
    Ref<LocalizeScrivenTelvo> _copyrightLbl;
    Ref<SceneObject> _downloadWarning;
    // Bar and tips, which would stand still behind a question.
    Ref<SceneObject> _loading;
    Ref<Animator> _road;
    std::vector<int32_t> _blacklistedTipIds;
    int32_t _numTips = 126;

    float _tipTimeSec = 0;
    bool _isTipSet = false;
    bool _tipCyclingEnabled = true;
    bool _isAsking = false;
};
