#pragma once

#include "engine/Component.h"
#include "engine/ui/UiEvents.h"

class Selectable;

// One hit area of a card widget: the whole card, or one half of a double card.
class UiDeckCardInputDetector : public Component,
                                public PointerEnterHandler,
                                public PointerExitHandler,
                                public PointerClickHandler,
                                public PointerDownHandler,
                                public PointerUpHandler {
    DESCRIBED(UiDeckCardInputDetector, Component)

public:
    Event<PointerEvent&, int32_t> OnEnter;
    Event<PointerEvent&> OnExit;
    Event<PointerEvent&, int32_t> OnClick;
    Event<PointerEvent&, int32_t> OnDown;
    Event<PointerEvent&> OnUp;

    int32_t CardId = 0;

    // Made when it is first asked for.
    Ref<Selectable> GetSelectable();

    void OnPointerEnter(PointerEvent& event) override { OnEnter(event, CardId); }
    void OnPointerExit(PointerEvent& event) override { OnExit(event); }
    void OnPointerClick(PointerEvent& event) override { OnClick(event, CardId); }
    void OnPointerDown(PointerEvent& event) override { OnDown(event, CardId); }
    void OnPointerUp(PointerEvent& event) override { OnUp(event); }

private:
    Ref<Selectable> _selectable;
};
