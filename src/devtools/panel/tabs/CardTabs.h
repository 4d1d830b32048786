#pragma once

#include <string>

#include "devtools/panel/LongList.h"
#include "devtools/panel/tabs/PanelTab.h"

namespace PanelTabs {

// Packs become cards, and cards become gems.
class CardTabs : PanelTab {
public:
    using PanelTab::PanelTab;

    void DrawGUIPackages();
    void DrawGUICrafting();

private:
    void DrawUnopened();
    void DrawMassOpening();
    // An empty key opens packs of all kinds.
    void StartMassOpening(const std::string& bundleKey);
    void DrawExtras();
    void DrawCraftableCards();

    int32_t _massPackOpeningProgress = 0;
    int32_t _massPackOpeningProgressTotal = 1;
    bool _showMassPackOpeningResults = false;
    Vector2 _packagesScrollPos;
    Vector2 _massOpeningScrollPos;
    std::string _craftingCardFilterString;
    LongList _craftable;
    uint32_t _trappedGemsAmount = 0;
    Vector2 _craftingScrollPos;
};

}  // namespace PanelTabs
