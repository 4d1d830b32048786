#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/motion/Tween.h"
#include "services/features/matches/EventDescription.h"

class DeckTile;
class LocalizeScrivenTelvo;
class SaleTimerWidget;
struct ProfileStruct;

// A candle for each loss that ends a run. Those that have happened are out.
class EventsLossesWidget : public Component {
    DESCRIBED(EventsLossesWidget, Component)

public:
    void SetData(const EventDescriptionStruct& event);
    void BlowOut(int32_t loss);

private:
    // Each has a child `Lit` and a child `Mark`.
    std::vector<Ref<SceneObject>> _lossEntryArray;

    int32_t _lossGoingOut = -1;
    Tween _goingOut;
};

// The overview of an event, with the player's next step in it. It calls no service itself.
class EventsLandingWin : public Component {
    DESCRIBED(EventsLandingWin, Component)

public:
    NESTED_ENUM(Status, int32_t, COMING_SOON, REGISTRATION_CLOSED, PURCHASE, ENTER_EVENT, ENTER_RUN, STARTING_SOON,
                DECK_SELECTION_NEEDED, DECK_CREATION_NEEDED, PLAY, FINALIZE_RUN, FINALIZE_EVENT, MAXED_OUT_RUNS,
                INVALID);

    // Raised when the player wants to buy tickets.
    Event<> OnPurchaseEvent;
    // Raised when the player enters with tickets, or for nothing.
    Event<> OnEnterEventTickets;
    Event<> OnEnterEventGold;
    Event<> OnPlayEvent;
    Event<> OnFinalizeRun;
    Event<> OnFinalizeEvent;
    Event<> OnCreateDeck;
    Event<> OnSelectDeck;
    Event<> OnRefreshRequest;

    void SetData(const Ptr<EventDescriptionStruct>& event);
    static Status GetStatus(const EventDescriptionStruct& event, const ProfileStruct& profile);

private:
    void Created() override;
    void Enabled() override;
    void EachFrame() override;
    void UpdateUi();
    void CelebrateNews();
    void UpdateNextStepUi();
    void ShowLongStatus(const char* key);
    void ShowDeck(bool takesPart);
    void HandleOnAction();
    Routine RefreshAfterPause();
    void ShowMoreInfoPopup() const;

    Ref<Label> _titleLbl;
    Ref<Label> _descLbl;
    Ref<Button> _infoBtn;
    Ref<Button> _winsBtn;
    Ref<Label> _winsLbl;
    Ref<SceneObject> _cup;
    Ref<Button> _rankBtn;
    Ref<Label> _rankLbl;
    Ref<SaleTimerWidget> _timerWidget;
    Ref<LocalizeScrivenTelvo> _statusLbl;
    Ref<LocalizeScrivenTelvo> _statusLblLong;
    Ref<DeckTile> _deckTile;
    Ref<Button> _emptyDeckTile;
    Ref<LocalizeScrivenTelvo> _emptyDeckTileLbl;
    Ref<SceneObject> _enterPanel;
    Ref<Button> _enterGoldBtn;
    Ref<Button> _enterTicketsBtn;
    Ref<SceneObject> _playPanel;
    Ref<EventsLossesWidget> _lossesWidget;
    Ref<SceneObject> _completePanel;
    Ref<Button> _actionBtn;
    Ref<LocalizeScrivenTelvo> _actionBtnLbl;

    Ptr<EventDescriptionStruct> _eventDesc;
    Status _status = Status::INVALID;
    // The tickets and the gold that the window shows.
    std::pair<int32_t, int32_t> _shownPurse;
};
