#pragma once

#include "menu/WindowState.h"

class PlayWin;

// A tab of the menus whose tiles lead to ways to play.
class LandingState : public WindowState {
    DESCRIBED(LandingState, WindowState)

protected:
    void Created() override;
    void Enabled() override { OpenWindow(GetWinName()); }
    void Disabled() override { _isPlayWinShownFromState = false; }

    virtual std::string GetWinName() const { return {}; }
    void HandleOnWindowLoaded(SceneObject& window) override;
    // Called neither for a challenge nor on the way to the deck editor.
    virtual void HandleOnPlayWinClosed() {}

    Ref<PlayWin> _playWin;
    // False when it was opened on entering; Back leads on to the main page then.
    bool _isPlayWinShownFromState = false;

private:
    void HandleOnPlayWinBack();
    void HandleOnPlayWinHidden(bool isClosedToEnterDeckEditorState);
};
