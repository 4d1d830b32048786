/*
 * Describes BreadCrumbWidget with _location as its one listed field.
 */
#include "onboarding/BreadCrumbWidget.h"

DESCRIBE(BreadCrumbWidget) {
    FIELD(_location);
}
