#include "config/loading/ContentValues.h"

DESCRIBE(ListString) {
    FIELD(Value);
}

DESCRIBE(GenericColor) {
    FIELDS(a, b, g, r);
}

DESCRIBE(Float3) {
    FIELDS(x, y, z);
}
