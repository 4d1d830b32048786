#pragma once

#include <string>

#include "menu/ModeState.h"

class PlayWin;

// A tab of the menus whose tiles lead to ways to play. Its window lives for one visit.
class LandingState : public ModeState {
    DESCRIBED(LandingState, ModeState)

public:
    Routine StartExiting(std::string newState) override;

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    virtual std::string GetWinName() const { return {}; }
    virtual void HandleOnWindowLoaded(SceneObject&) {}
    // Not for a challenge, nor on the way to the deck editor.
    virtual void HandleOnPlayWinClosed() {}

    Ref<PlayWin> _playWin;
    // False when it was opened on entering; Back leads on to the main page then.
    bool _isPlayWinShownFromState = false;

private:
    Routine LoadWindow();
    void HandleOnPlayWinBack();
    void HandleOnPlayWinHidden(bool isClosedToEnterDeckEditorState);

    Ref<SceneObject> _window;
};
