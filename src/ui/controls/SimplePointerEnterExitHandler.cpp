/*
 * Describes the class, whose methods all stand inline in its header.
 */
#include "ui/controls/SimplePointerEnterExitHandler.h"

DESCRIBE(SimplePointerEnterExitHandler) {}
