#pragma once

#include <vector>

#include "base/Enum.h"
#include "engine/Component.h"
#include "store/packs/PackAssetData.h"
#include "ui/input/QuorrinEvents.h"

class MassOpenPopup;
class Pack3D;
class QuorrinWindow;

ENUM(PackOpenMode, int32_t, NONE, INTRO_ANIMATION, PACK_SELECT_IDLE, TURNING_PAGE, DRAGGING, WAIT_FOR_CONTENTS,
     ANIMATING_CARDS, CARD_SELECT_IDLE, OUTRO_ANIMATION, WAIT_FOR_MULTIPLE_CONTENTS, WAIT_FOR_INDIVIDUAL_MASS_CONTENTS);

// What lies over the table of packs: their counts, the arrows for their pages, and the buttons to buy or open many.
class PackOpenWin : public Component,
                    public CancelHandler,
                    public ITabLeftHandler,
                    public ITabRightHandler,
                    public IPageLeftHandler,
                    public IPageRightHandler {
    DESCRIBED(PackOpenWin, Component)

public:
    static constexpr int PacksPerPage_ = 2;

    Event<> OnBuyPacks;
    Event<> OnPageChange;
    // Raised when the page that was shown has no packs any more.
    Event<> OnPageEmpty;
    Event<> OnOpenAllClicked;
    Event<const std::string&> OnMassOpenIndividualClicked;

    void SetData(const std::vector<CardPackGroup>& packs, const std::vector<Ref<Pack3D>>& visiblePacks,
                 PackOpenMode mode);
    // Fades the whole window in or out.
    void SetInteractive(bool isInteractive);
    int GetPage() const { return _page; }
    // Those of all packs, or only that of one slot.
    void FadeLabels(bool isActive, int optionalIndex = -1);

    QuorrinWindow& QuorrinWin() const { return *_quorrinWindow; }
    // None while the button is hidden or cannot be pressed.
    Ref<Button> GetInteractableBuyPacksBtn() const;
    Ref<Button> GetInteractableMassOpenButton(size_t slot) const;

    MassOpenPopup& MassOpen() const { return *_massOpenPopup; }
    // From the question until the results are closed, the table takes no presses.
    void SetMassOpenInputBlockerActive(bool isActive);
    void SetMassOpenButtonsInteractive(bool isInteractive);
    // "Open All" doesn't come back after this.
    void BeginMassOpen();
    void HideMassOpenWin();

    void OnCancel(UiEvent& event) override;
    void OnTabLeft(UiEvent& event) override { HoldBackTab(event); }
    void OnTabRight(UiEvent& event) override { HoldBackTab(event); }
    void OnPageLeft(UiEvent&) override { PressPageButton(-1); }
    void OnPageRight(UiEvent&) override { PressPageButton(1); }

private:
    void Created() override;
    void Disabled() override;

    int CalculateMaxPageIndex() const { return std::max(0, int(_packs.size()) - 1) / PacksPerPage_; }
    void TurnPage(int step);
    void PressPageButton(int step);
    void HoldBackTab(UiEvent& event) const;
    void UpdateUi();
    void UpdateSlot(size_t slot);
    SceneObject& GetCountLabelParent(size_t slot) const;

    Ref<QuorrinWindow> _quorrinWindow;
    Ref<SceneObject> _packControls;
    Ref<SceneObject> _emptyNote;
    Ref<Button> _buyPacksBtn;
    Ref<Button> _pageLeftBtn;
    Ref<Button> _pageRightBtn;
    Ref<Button> _openAllBtn;
    Ref<SceneObject> _massOpenInputBlocker;
    Ref<MassOpenPopup> _massOpenPopup;
    // Each of the next three lists has one control for a pack of the page.
    std::vector<Ref<Label>> countLbls;
    std::vector<Ref<Button>> _massOpenIndividualBtns;
    std::vector<Ref<Label>> _massOpenIndividualLbls;

    std::vector<CardPackGroup> _packs;
    std::vector<Ref<Pack3D>> _visiblePacks;
    PackOpenMode _mode = PackOpenMode::NONE;
    int _page = 0;
    bool _hasMassOpened = false;
    bool _isInteractive = false;
};
