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

    virtual std::string GetWinName() const = 0;
    void HandleOnWindowLoaded(SceneObject& window) override;
    // Called when the play window closes, but not for a challenge or on the way to the deck editor.
    virtual void HandleOnPlayWinClosed() {}

    Ref<PlayWin> _playWin;
    // False when the play window was opened on entering the state: its back button leads to the main page then.
    bool _isPlayWinShownFromState = false;

private:
    void HandleOnPlayWinBack();
    void HandleOnPlayWinHidden(bool isClosedToEnterDeckEditorState);
};
