#pragma once

#include <vector>

#include "engine/Component.h"
#include "services/features/progress/RewardRecords.h"

class Card3D;

// Hears what happens to the cards of a fan. An index tells the half of a double card.
class IRewardCardGridEventHandler {
public:
    virtual ~IRewardCardGridEventHandler() = default;
    // Called once, when the cards have been laid out.
    virtual void HandleOnCardGroupClick(RewardContainerType containerType, const std::vector<Ref<Card3D>>& cards) = 0;
    // Called when the pointer has rested on the card for a moment.
    virtual void HandleOnCardEnter(Card3D& card, int componentCardIndex) = 0;
    virtual void HandleOnCardExit(Card3D& card) = 0;
    virtual void HandleOnCardSelected(Card3D& card, int componentCardIndex) = 0;
    virtual void HandleOnCardInspectRequestChanged(int componentCardIndex, bool wantInspect) = 0;
};

// "Strength" for the book of that attribute; empty for all other containers.
std::string TraitOfBook(RewardContainerType type);

// The few cards of an opened reward, as a fan.
class RewardCardGrid : public Component {
    DESCRIBED(RewardCardGrid, Component)

public:
    void SetData(const std::vector<Ref<Card3D>>& cards, RewardContainerType containerType,
                 Ref<IRewardCardGridEventHandler> eventHandler);

private:
    void Destroyed() override;
    void MakeButton(Card3D& card);
    void HandleOnMouseEnter(Card3D& card, int index);
    void HandleOnMouseExit(Card3D& card);
    Routine ReportAfterRest(Ref<Card3D> card, int index);

    Ref<IRewardCardGridEventHandler> _eventHandler;
    std::vector<Ref<Card3D>> _cards;
    RoutineHandle _hover;
    float _startTime = 0;
};
