#pragma once

#include <span>
#include <string>
#include <vector>

#include "config/cards/CardRarity.h"
#include "engine/Component.h"
#include "services/core/ProfileRecords.h"

class LocalizeScrivenTelvo;
class TabGroup;

// The share of one rarity's cards that a player owns.
class CollectionProgressItem : public Component {
    DESCRIBED(CollectionProgressItem, Component)

public:
    // Halves go to the even number; nothing of nothing is 0.
    static int Percentage(int32_t owned, int32_t all);

    void Show(std::span<const CollectionStat> collectionStats, std::string_view collectionTypeName);

private:
    CardRarity Rarity = CardRarity::Common;
    Ref<Label> PercentText;
    Ref<Image> PercentProgressBar;
};

// How full a collection is, one set at a time.
class CollectionProgress : public Component {
    DESCRIBED(CollectionProgress, Component)

public:
    // Of another player.
    void Show(const std::vector<CollectionStat>& collectionStats);
    // The player's own, as it is known at each press. A set without any numbers is logged under this name.
    void ShowOwn(const std::string& loggedAs);
    // An index without a set chooses the first one. `Show` shows it.
    void ChooseSet(int index);

private:
    void Created() override;
    void UpdateUi();

    Ref<LocalizeScrivenTelvo> _collectionTypeLbl;
    // The buttons for the next and the previous set: both, or none.
    Ref<Button> _collectionNextBtn;
    Ref<Button> _collectionPrevBtn;
    // How many sets these buttons lead through, from the first on: all, unless authored.
    int _setCount = 9;

    std::vector<CollectionStat> _collectionStats;
    // Empty for another player.
    std::string _loggedAs;
    int _selectedCollectionIndex = 0;
};

// The page of the player's own collection, with a tab for each set.
class PlayerProfileCollectionWin : public Component {
    DESCRIBED(PlayerProfileCollectionWin, Component)

public:
    void UpdateUi();

private:
    void FirstFrame() override;
    void HandleOnSetTabSelected(int index);

    Ref<CollectionProgress> _collectionProgress;
    Ref<TabGroup> _setTabGroup;
};
