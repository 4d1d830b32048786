#pragma once

#include <functional>
#include <string>

#include "ui/windows/EscapableWindow.h"

class LongScroll;
class QuorrinWindow;

// Shows a legal document, to be read or to be agreed to.
class LegalWin : public EscapableWindow {
    DESCRIBED(LegalWin, EscapableWindow)

public:
    Event<> OnConfirmPressed;

    void SetData(const std::string& url, bool showEsrb);
    // The name is that of the document. Whoever closes the window without confirming declines.
    void ShowForFirstTimeUser(const std::string& name, const std::string& url,
                              std::function<void(bool accepted)> callback);

    // Closes a document that is only read. A gamepad's way back also declines.
    bool HandleEscape() override;

private:
    void Created() override;
    void Enabled() override;

    // False for a document that is only read.
    bool IsQuestion() const { return _buttonsContainer->IsActiveSelf(); }
    void HandleAgreeToggled(bool isOn);
    void SetupNavigation();
    void Confirm();
    void Close();
    void Answer();

    Ref<QuorrinWindow> _quorrinWin;
    Ref<Button> _closeBtn;
    Ref<Toggle> _agreeToggle;
    Ref<Label> _agreeLbl;
    Ref<SceneObject> _buttonsContainer;
    Ref<Button> _cancelBtn;
    Ref<Button> _confirmlBtn;
    Ref<SceneObject> _loadingUi;
    Ref<LongScroll> _longScroll;
    Ref<SceneObject> _esrbLogo;

    // The document that the player was last asked about.
    std::string _name;
    std::string _url;
    bool _accepted = false;
    std::function<void(bool accepted)> _acceptDeclineCallback;
    RoutineHandle _loading;
};
