#pragma once

#include "engine/Asset.h"
#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "services/features/matches/Arena.h"

class Button;
class CurrencyWidget;
class Image;
class Label;
class LocalizeScrivenTelvo;
class QuorrinWindow;
class RankedPlayWidget;
class Sprite;

// The door of an arena: its fee in gold and in tickets, or the way in for who has paid. Its listener does the buying.
class ArenaPurchaseWin : public Component {
    DESCRIBED(ArenaPurchaseWin, Component)

public:
    Event<ArenaType, Arena::ArenaPurchaseCurrencyType> OnArenaPurchase;
    Event<> OnEnterArena;

    void SetData(ArenaType arenaType) { _arenaType = arenaType; }
    void Show(ArenaType arenaType);
    void Hide() { Object().SetActive(false); }

private:
    void Created() override;
    void ShowArena();
    void ShowFees();

    Ref<LocalizeScrivenTelvo> _titleText;
    Ref<LocalizeScrivenTelvo> _rulesText;
    Ref<Button> _enterArenaButton;
    Ref<LocalizeScrivenTelvo> _enterArenaText;
    Ref<Button> _goldFeeButton;
    Ref<Label> _goldFeeText;
    Ref<Button> _otherFeeButton;
    Ref<Label> _otherFeeText;
    Ref<Image> _bgImg;
    Asset<Sprite> _soloArenaSprite;
    Asset<Sprite> _versusArenaSprite;
    Ref<RankedPlayWidget> _vsArenaRankedWidget;
    // These may be left out.
    Ref<QuorrinWindow> _quorrinWindow;
    Ref<CurrencyWidget> _currencyWidget;

    ArenaType _arenaType = ArenaType::Unknown;
};
