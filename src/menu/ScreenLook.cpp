/*
 * Lists the fields of a screen's look for its description.
 */
#include "menu/ScreenLook.h"

DESCRIBE(ScreenLook, Backdrop, IsLit, Navigation, Bars, BarsOfPicker, Status, Tab, IsRoot, PageOnReturn, IsInDemo,
         IsIn3d, AlwaysThroughBlack);
