#pragma once

#include "engine/ui/Grid.h"

// A grid on an open book: half of its columns lie on each page.
class FacingPages : public Grid {
    DESCRIBED(FacingPages, Grid)

protected:
    void ArrangeVertically() override;

private:
    float _gap = 0;
};
