#pragma once

#include "services/features/collection/Crafting.h"

class CardInfoPopupController;
class CraftingResultWin;
class SoulTrapExtrasPopupController;

// Makes and melts cards: the window of one card, the choice among spare ones, and the result that is shown before the
// request goes out. What was shown is sent in any case, also when the player has left meanwhile.
class CraftingPopups : public Component {
    DESCRIBED(CraftingPopups, Component)

public:
    Event<> OnCraftComplete;

    void ShowCard(const Ptr<InventoryCardType>& cardType, bool isPremium);
    void ShowSpareCards();
    // Nothing else may open until a result was shown and the window of a card has closed.
    bool IsBusy() const;

private:
    using Request = std::function<void(Crafting& crafting, std::function<void()> onAnswered)>;

    void Created() override;
    void FinalizeCrafting(int32_t cardId, bool isPremium, int32_t gems);
    void TrapExtras(Crafting::SoulTrapPriority priority, int32_t gems);
    void Send(const Request& request);

    Ref<CardInfoPopupController> _cardInfoPopupController;
    Ref<SoulTrapExtrasPopupController> _soulTrapExtrasPopupController;
    Ref<CraftingResultWin> _craftingResultWin;
};
