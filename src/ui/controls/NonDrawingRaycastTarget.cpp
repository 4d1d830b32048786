/*
 * Describes the component without any field, as it declares none.
 */
#include "ui/controls/NonDrawingRaycastTarget.h"

DESCRIBE(NonDrawingRaycastTarget) {}
