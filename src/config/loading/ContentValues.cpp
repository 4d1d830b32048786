#include "config/loading/ContentValues.h"

DESCRIBE(ListString) {
    FIELD(Value);
}

DESCRIBE(GenericColor) {
    FIELD(a);
    FIELD(b);
    FIELD(g);
    FIELD(r);
}

DESCRIBE(Float3) {
    FIELD(x);
    FIELD(y);
    FIELD(z);
}
