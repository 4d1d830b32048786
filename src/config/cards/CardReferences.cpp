#include "config/cards/CardReferences.h"

DESCRIBE(ICardReference) {}

DESCRIBE(EditorCardReference) {
    FIELDS(ReferenceStyle, CardIdReference, CardRole, RandomCreationSelectors, CustomUiCardIndex);
}

DESCRIBE(SimpleCardReference) {
    FIELD(CardIdReference);
}

DESCRIBE(NamedEditorCardReference) {
    FIELDS(Name, CardReference);
}

DESCRIBE(DynamicTagReference) {
    FIELDS(ResourceReference, DynamicTagValue);
}

void EditorCardReference::SetToSpecificCard(int32_t cardIdValue) {
    ReferenceStyle = EditorCardReferenceStyle::Specific;
    CardIdReference = cardIdValue;
}
