#include "config/cards/CardReferences.h"

DESCRIBE(ICardReference) {}

DESCRIBE(EditorCardReference) {
    FIELD(ReferenceStyle);
    FIELD(CardIdReference);
    FIELD(CardRole);
    FIELD(RandomCreationSelectors);
    FIELD(CustomUiCardIndex);
}

DESCRIBE(SimpleCardReference) {
    FIELD(CardIdReference);
}

DESCRIBE(NamedEditorCardReference) {
    FIELD(Name);
    FIELD(CardReference);
}

DESCRIBE(DynamicTagReference) {
    FIELD(ResourceReference);
    FIELD(DynamicTagValue);
}

void EditorCardReference::SetToSpecificCard(int32_t cardIdValue) {
    ReferenceStyle = EditorCardReferenceStyle::Specific;
    CardIdReference = cardIdValue;
}
