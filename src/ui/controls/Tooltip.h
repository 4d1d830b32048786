#pragma once

#include "ui/controls/TooltipShowSettings.h"

class LocalizeScrivenTelvo;

// A panel that appears beside a thing and explains it. It keeps inside the screen.
class Tooltip : public Component {
    DESCRIBED(Tooltip, Component)

public:
    // The tooltip goes with the object that asked for it, and on mobile devices after a while.
    void Show(const TooltipShowSettings& showSettings, const Ref<SceneObject>& triggeredObject, bool instant);
    void Hide();
    void HideIfOf(const SceneObject& triggeredObject);
    // False while it waits for its delay.
    bool IsVisible() const;

private:
    // An object with a text on it or below it.
    struct MessageBox {
        Ref<SceneObject> Object;
        Ref<LocalizeScrivenTelvo> Text;
    };

    void Created() override;
    Routine ShowWhenDue(TooltipShowSettings settings, Ref<SceneObject> triggeredObject, bool instant);
    static bool FollowTriggers(TooltipShowSettings& settings, const SceneObject& triggeredObject);
    void FillMessages(const TooltipShowSettings& settings);
    void AddMessageBox(const Ref<SceneObject>& box);
    const MessageBox& GetMessageBox(size_t index);
    void PlaceAtAnchor(const TooltipShowSettings& settings);
    void KeepOnScreen();
    void MoveTo(Vector2 screen);

    Ref<CanvasGroup> canvasGroup;
    std::vector<Ref<SceneObject>> MessageBoxes;

    std::vector<MessageBox> _boxes;
    // Who asked last.
    Ref<SceneObject> _triggeredObject;
};
