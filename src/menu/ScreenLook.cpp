#include "menu/ScreenLook.h"

DESCRIBE(ScreenLook, Backdrop, IsLit, Navigation, Bars, Status, Tab, IsRoot, PageOnReturn, IsInDemo, IsIn3d,
         AlwaysThroughBlack);
