#pragma once

#include <vector>

#include "cards/ClientCard.h"
#include "engine/Component.h"

class MechanicIconVisual;
struct CardMechanicKeywordStyle;

// The row of small icons on a card, one for each of its mechanics. The last place stands for those that do not fit.
class MechanicIconController : public Component {
    DESCRIBED(MechanicIconController, Component)

public:
    // The row follows when no icon flashes any more.
    void SetData(Ptr<ClientCard> card);
    void Clear();
    void SetExpertiseActive(bool active);
    void TriggerMechanicFx(UIGameMechanicTypes type);
    void TriggerPowerOfFive();
    bool IsFxPlaying() const;
    // The mechanics whose icons are in the row now, in its order.
    std::vector<UIGameMechanicTypes> ShownMechanics() const;

private:
    struct IconData {
        UIGameMechanicTypes MechanicType;
        const CardMechanicKeywordStyle* Style;
    };

    void EachFrame() override;
    void SetCardData(const ClientCard& card);
    std::vector<IconData> PlanIcons(const ClientCard& card) const;
    Ref<MechanicIconVisual> TakeIcon();
    void KeepOnly(size_t count);
    Ref<MechanicIconVisual> FindIcon(std::initializer_list<UIGameMechanicTypes> types) const;
    float ElementWidth() const;
    Vector3 PlaceOf(size_t index) const;

    float _elementWidth = 1;
    float _elementMobileWidth = 1;
    float _containingWidth = 4;
    float _containingMobileWidth = 4;
    float _layoutSpeed = 5;

    std::vector<Ref<MechanicIconVisual>> _activeIcons;
    std::vector<Ref<MechanicIconVisual>> _cachedIcons;
    bool _expertiseActive = false;
    bool _isSliding = false;
    Ptr<ClientCard> _queuedClientCard;
};
