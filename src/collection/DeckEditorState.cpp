#include "collection/DeckEditorState.h"

DESCRIBE(DeckEditorState) {}
