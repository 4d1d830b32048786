#include "store/sales/TargetedSaleWin.h"

DESCRIBE(TargetedSaleWin) {}
