/*
 * Lists the fields by which three small value types are described.
 */
#include "config/loading/ContentValues.h"

DESCRIBE(ListString, Value);
DESCRIBE(GenericColor, a, b, g, r);
DESCRIBE(Float3, x, y, z);
