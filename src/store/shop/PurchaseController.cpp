#include "store/shop/PurchaseController.h"

DESCRIBE(PurchaseController) {}
