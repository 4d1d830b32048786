#pragma once

#include "cards/Card3D.h"
#include "engine/content/ObjectTemplate.h"

// Shows the second half of a double card, which is a card object of its own, and raises the half in focus.
class DoubleCardController : public Component {
    DESCRIBED(DoubleCardController, Component)

public:
    // The card object of the second half; none while there is none.
    const Ref<::Card3D>& Card3D() const { return _card3DHalf; }
    Ref<SceneObject> CardHalfInstance() const { return _card3DHalf ? &_card3DHalf->Object() : nullptr; }
    Ref<Collider> GetCollider() const { return _card3DHalf ? _card3DHalf->GetCollider() : nullptr; }

    void SetCardData(const Ptr<ClientCard>& clientCard, const Ref<CardSurroundings>& surroundings,
                     bool autoStopLoadingSpinner);
    void Clear();
    void SetDisplaySate(DoubleCardDisplayState state) { _displayState = state; }
    // Layout and greyscale also hold for halves to come.
    void SetLayoutStyle(CardVisualLayoutType layoutType);
    void ToggleFrontGreyscale(bool toggle);
    void SetLoadingSpinnerActive(bool active);
    void SetCardActive(bool active);
    void SetAnimatorActive(bool active);

private:
    void EachFrame() override;
    void CreateHalf();
    Routine StopAnimatorAfterThisFrame();

    float _animSpeed = 1;
    Ref<SceneObject> _cardHalfRoot;
    Ref<Animator> _cardHalfAnimator;
    Asset<ObjectTemplate> _cardHalfPrefab;

    DoubleCardDisplayState _displayState = DoubleCardDisplayState::Default;
    Ref<::Card3D> _card3DHalf;
    bool _isGreyScale = false;
    CardVisualLayoutType _layoutType = CardVisualLayoutType::DoubleCard;
};
