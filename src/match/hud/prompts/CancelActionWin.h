#pragma once

#include <functional>
#include <string>

#include "base/Enum.h"
#include "base/Math.h"
#include "engine/SceneObject.h"

class Card3D;
class LocalizeScrivenTelvo;
enum class CardRelativeEdgePosition : int32_t;

// Tells what the host asks for, with a button where the player may decline: in a fixed place, or small beside a card.
class CancelActionWin : public Component {
    DESCRIBED(CancelActionWin, Component)

public:
    NESTED_ENUM(CancelLayout, int32_t, Full, Small);

    void Show(CancelLayout layout, bool showCancel, std::function<void()> onCancel);
    void Hide();
    bool IsShowing() const;
    bool IsBesideCard() const { return SmallLayout->IsActive(); }

    // Puts one edge of the small layout at a point of the UI camera's space.
    void SetSmallPosition(const Vector3& position, CardRelativeEdgePosition windowPivot);
    // The small layout fades while it would lie on that card.
    void MakeWayFor(const Card3D* card);
    void SetTextKey(const std::string& key);
    void SetText(const std::string& localizedText);

private:
    void Created() override;
    void HandleOnCancelPressed();

    Ref<SceneObject> FullLayout;
    Ref<SceneObject> SmallLayout;
    Ref<Button> _cancelButtonFull;
    Ref<Button> _cancelButtonSmall;
    Ref<LocalizeScrivenTelvo> _localizedText;
    Ref<LocalizeScrivenTelvo> _localizedSmallText;

    std::function<void()> _onCancel;
};
