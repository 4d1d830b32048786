#pragma once

#include <functional>

#include "engine/Component.h"
#include "services/features/shop/ShopCatalog.h"

// The personal offer.
// STAND-IN
class TargetedSaleWin : public Component {
    DESCRIBED(TargetedSaleWin, Component)

public:
    static void Create(const Ptr<TargetedSale>&, std::function<void()> onComplete) {
        if (onComplete)
            onComplete();
    }
};
