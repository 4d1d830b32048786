#pragma once

#include <vector>

#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "services/features/matches/Arena.h"

class CurrencyWidget;
class LocalizeScrivenTelvo;
class QuorrinWindow;
class RankedPlayWidget;

// The door of an arena: its fee in gold and in tickets, or the way in for who has paid. Its listener does the buying.
class ArenaPurchaseWin : public Component {
    DESCRIBED(ArenaPurchaseWin, Component)

public:
    Event<Arena::ArenaPurchaseCurrencyType> OnArenaPurchase;
    Event<> OnEnterArena;

    void Show(ArenaType arenaType);
    void Hide() { Object().SetActive(false); }

private:
    void Created() override;
    // The gold of a reward may arrive when the window is already open.
    void EachFrame() override { ShowPurse(); }
    void ShowArena();
    void ShowFees();
    void ShowPurse();
    void Pay(Button& button, Arena::ArenaPurchaseCurrencyType currency);
    // The gate of the arena that the window shows.
    SceneObject& Gate() const { return _arenaType == ArenaType::Versus ? *_versusGate : *_soloGate; }
    // Moves the view through the gate.
    void WalkIn();

    Ref<LocalizeScrivenTelvo> _titleText;
    Ref<LocalizeScrivenTelvo> _rulesText;
    Ref<Button> _enterArenaButton;
    Ref<LocalizeScrivenTelvo> _enterArenaText;
    Ref<Button> _goldFeeButton;
    Ref<Label> _goldFeeText;
    Ref<Button> _otherFeeButton;
    Ref<Label> _otherFeeText;
    Ref<SceneObject> _soloGate;
    Ref<SceneObject> _versusGate;
    // What only one of the two arenas shows, beside its gate.
    std::vector<Ref<SceneObject>> _soloParts;
    std::vector<Ref<SceneObject>> _versusParts;
    Ref<RankedPlayWidget> _vsArenaRankedWidget;
    // These may be left out.
    Ref<QuorrinWindow> _quorrinWindow;
    Ref<CurrencyWidget> _currencyWidget;

    ArenaType _arenaType = ArenaType::Unknown;
};
