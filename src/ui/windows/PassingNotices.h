#pragma once

#include <deque>
#include <string>

#include "engine/Singleton.h"

class UiStinger;

// What the player is told for a moment, without being asked anything.
class PassingNotices : public Singleton<PassingNotices> {
    DESCRIBED(PassingNotices, Component)

public:
    // Shown one after another; answers a name for IsQueued.
    std::string QueueFadeOutPopup(const std::string& text);
    // Tells the text in front of all, but only while a window such as the options covers the object that shows it.
    void TellIfCovered(const SceneObject& shownOn, const std::string& text);
    // True until the text has faded out.
    bool IsQueued(const std::string& guid) const;
    // A banner for something won or bought.
    void ShowStinger(const std::string& locKey);
    // Tells that demo mode has closed what the player pressed.
    void ShowDemoPopup();

private:
    struct PopupItem {
        std::string guid;
        std::string text;
    };

    void ShowNextFadeOutPopup();

    Ref<Label> _fadeOutPopupText;
    Ref<UiStinger> _stinger;
    Ref<SceneObject> _disabledForE3;

    std::deque<PopupItem> _fadeOutPopupQueue;
};
