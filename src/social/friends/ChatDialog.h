#pragma once

#include <string>

#include "engine/Component.h"

// A plain dialog that lines are appended to. It sends nothing, and no screen opens it.
class ChatDialog : public Component {
    DESCRIBED(ChatDialog, Component)

public:
    void Show() { SetShown(true); }
    void Hide() { SetShown(false); }
    void AddTextEntry(const std::string& text);

private:
    void Created() override;
    void FirstFrame() override;
    void SetShown(bool isShown);

    Ref<Button> _closeButton;
    Ref<ScrollView> _lines;
    Ref<Label> _entryTemplate;
    Ref<TextField> _inputField;
};
