/*
 * Trims glibc's heap; without glibc the call does nothing.
 */
#include "base/FreedMemory.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

void ReturnFreedMemory() {
#ifdef __GLIBC__
    malloc_trim(0);
#endif
}
