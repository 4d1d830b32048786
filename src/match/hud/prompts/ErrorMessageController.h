#pragma once

#include <string>
#include <vector>

#include "base/Math.h"
#include "engine/Singleton.h"
#include "match/hud/prompts/InputErrorType.h"
#include "match/protocol/ServerUserMessage.h"

// The line that tells for a moment why something did not work.
class ErrorMessageController : public Singleton<ErrorMessageController> {
    DESCRIBED(ErrorMessageController, Component)

public:
    void DisplayErrorMessage(InputErrorType error);
    void DisplayServerMessage(ServerUserMessage message);
    void DisplayNotice(const std::string& localizedText) {
        Show(InputErrorType::IET_ServerDisplayMessage, localizedText);
    }

    InputErrorType Shown() const { return _currentErrorType; }
    // Large cards are drawn over it; `cards` are the parts of the screen that they cover. A question about a pile hangs
    // where it usually stands.
    void KeepClearOf(const std::vector<Rect>& cards, const Ref<SceneObject>& question);

    // The text for the most telling bit; empty without a known one.
    static std::string GetErrorKey(InputErrorType error);

private:
    void EachFrame() override;
    void Show(InputErrorType error, const std::string& localizedText);

    Ref<SceneObject> TextHolder;
    Ref<Label> errorText;
    float ErrorDisplayTime = 2.5f;

    InputErrorType _currentErrorType = InputErrorType::IET_None;
    float _clearTime = 0;
};
