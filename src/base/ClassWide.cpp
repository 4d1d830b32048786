#include "base/ClassWide.h"

// Values register while the program's own globals are still being made, so this one needs no constructor.
static constinit ClassWideBase* newest = nullptr;

ClassWideBase::ClassWideBase() : _older(newest) {
    newest = this;
}

void ClassWideBase::ResetAll() {
    for (ClassWideBase* value = newest; value; value = value->_older)
        value->Reset();
}
