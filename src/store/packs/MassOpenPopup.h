#pragma once

#include <vector>

#include "engine/Component.h"
#include "services/features/shop/Packages.h"
#include "store/CardRows.h"
#include "ui/windows/UiInputController.h"

class DeckCardSmall;
class QuorrinWindow;

// Tells how far the opening of many packs has come, and then lists their cards.
class MassOpenPopup : public Component, public UiInputController::EscHandler {
    DESCRIBED(MassOpenPopup, Component)

public:
    using Items = std::vector<MassPackOpeningResponse::ItemDesc>;

    Event<> OnMassOpenOkClicked;

    // By rarity, colour, cost and name, regular copies before premium ones. Unknown cards come first, as rows without a
    // card.
    static std::vector<CardRow> SortMassOpenData(const Items& items);

    void BeginMassOpen();
    void UpdateMassOpenProgress(int32_t current, int32_t total);
    void ReceiveMassOpenData(const Items& items);
    void HideMassOpenWin();

    // The screen handles Escape for this dialog.
    bool HandleEscape() override { return false; }

    // Keys and gamepads press the buttons, which do nothing while they cannot be used.
    void PressPageButton(int step);
    void PressOk();

private:
    static constexpr int _massOpenMaxItemsPerPage = 20;

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    // The wheel turns pages, too.
    void EachFrame() override;

    // The buttons, and the number of the page.
    void SetControlsActive(bool areActive);
    void RemoveCards();
    int PageCount() const;
    void ShowPage(int page);
    Routine LandStamps();
    bool IsBest(const DeckCardSmall& stamp) const;
    void SelectStamp(bool selectsFirst);
    Routine UpdateMassOpenCardNavigation();
    void SetLoopingParticlesLoop(bool loops);
    Ref<QuorrinWindow> Window() const;

    Ref<CardRows> _rows;
    Ref<SceneObject> _results;
    Ref<Button> _massOpenPageLeftBtn;
    Ref<Button> _massOpenPageRightBtn;
    // Draws the player on to the last page, which has the best cards.
    Ref<SceneObject> _moreCardsFx;
    Ref<Button> _massOpenOkBtn;
    Ref<Label> _massOpenProgress;
    Ref<Label> _massOpenPagination;
    Ref<SceneObject> _loadingSpinner;
    Ref<SceneObject> _loadingCompleteFx;
    // A light behind the very last card, when it is legendary.
    Ref<SceneObject> _bestLight;
    // Where the best card lies when it is alone on the last page.
    Ref<SceneObject> _placeOfLoneBest;
    Ref<ParticleSystem> _massOpenLoadingLoopFx;
    std::string _loopSound;
    std::string _rewardSound;

    // Holds the cards of a page, which look like stamps in an album.
    Ref<SceneObject> _stamps;
    Vector3 _usualPlace;
    std::vector<Ref<ParticleSystem>> _massOpenLoopingParticles;
    std::vector<CardRow> _massOpenData;
    int _massOpenCurrentPage = 0;
    RoutineHandle _landing;
};
