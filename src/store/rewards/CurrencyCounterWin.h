#pragma once

#include "engine/Component.h"

// Counts up to an amount that the player has received.
class CurrencyCounterWin : public Component {
    DESCRIBED(CurrencyCounterWin, Component)

public:
    void SetData(int32_t count);

private:
    void Enabled() override;
    Routine CountUp();

    Ref<Label> _countLabel;

    int32_t _count = 0;
};
