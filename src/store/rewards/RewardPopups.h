#pragma once

#include <vector>

#include "engine/Component.h"
#include "services/features/progress/Rewards.h"
#include "store/CardRows.h"
#include "ui/windows/EscapableWindow.h"

class Card3D;
class DeckCard;
class LocalizeScrivenTelvo;

// A window that lists what a reward has brought. It is made inactive, filled, shown, and used again.
class RewardListWin : public EscapableWindow {
    DESCRIBED(RewardListWin, EscapableWindow)

public:
    // Raised when the window has closed.
    Event<> OnComplete;

    void Show(float delay);
    bool HandleEscape() override { return true; }
    Button& GetCloseBtn() const { return *_closeBtn; }

protected:
    void Created() override;
    void Disabled() override { OnComplete(); }
    virtual void HandleShown() {}
    virtual void HandleClose();

    Ref<CardRows> _rows;

private:
    Ref<Button> _closeBtn;
};

// More cards than a fan can show.
class CollectionRewardsWin : public RewardListWin {
    DESCRIBED(CollectionRewardsWin, RewardListWin)

public:
    // One row for each card; each item counts as one copy, and the first decides whether they are premium.
    static std::vector<CardRow> RowsOf(const std::vector<AcceptRewardResult::ItemType>& cardList);
    void SetData(const std::vector<AcceptRewardResult::ItemType>& cardList);
};

// A whole deck, with its last card as the featured one.
class NewDeckRewardsWin : public RewardListWin {
    DESCRIBED(NewDeckRewardsWin, RewardListWin)

public:
    void SetData(const DeckInfo& deckInfo);
    // The last line of the deck; -1 for a deck without cards.
    int GetFeaturedCardIndex() const { return _featuredCardIndex; }
    const Ptr<Card>& GetFeaturedCard() const { return _featuredCard; }
    DeckCard& GetFeaturedCardUi() const { return *_deckCard; }

private:
    void HandleShown() override;
    void HandleClose() override;

    Ref<LocalizeScrivenTelvo> _titleLbl;
    Ref<LocalizeScrivenTelvo> _descLbl;
    Ref<DeckCard> _deckCard;

    int _featuredCardIndex = -1;
    // None for a deck without cards.
    Ptr<Card> _featuredCard;
};

// Introduces an attribute, with the cards that its book has brought.
class TraitCardsRewardWin : public EscapableWindow {
    DESCRIBED(TraitCardsRewardWin, EscapableWindow)

public:
    Event<> OnClose;

    void SetData(RewardContainerType type, const std::vector<Ref<Card3D>>& cardList);
    // Hides the panel.
    void HandleOnContinueClick();
    bool HandleEscape() override { return true; }

private:
    void Created() override;
    void Disabled() override { OnClose(); }

    Ref<LocalizeScrivenTelvo> _titleLbl;
    Ref<LocalizeScrivenTelvo> _bodyLbl;
    // Each child is named "Image_" and an attribute.
    Ref<SceneObject> _traitImages;
    Ref<SceneObject> _cardParent;
    Ref<Button> _continueBtn;

    std::vector<Ref<DeckCard>> _deckCardList;
};
