#include "menu/ScreenLook.h"

DESCRIBE(ScreenLook) {
    FIELD(Backdrop);
    FIELD(IsLit);
    FIELD(Navigation);
    FIELD(Bars);
    FIELD(Status);
    FIELD(Tab);
    FIELD(IsRoot);
    FIELD(PageOnReturn);
    FIELD(IsInDemo);
    FIELD(IsIn3d);
    FIELD(AlwaysThroughBlack);
}
