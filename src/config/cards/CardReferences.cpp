/*
 * Lists the described fields of the card references and turns an editor reference into one to a
 * fixed card.
 */
#include "config/cards/CardReferences.h"

DESCRIBE(ICardReference) {}
DESCRIBE(EditorCardReference, ReferenceStyle, CardIdReference, CardRole, RandomCreationSelectors, CustomUiCardIndex);
DESCRIBE(SimpleCardReference, CardIdReference);
DESCRIBE(NamedEditorCardReference, Name, CardReference);
DESCRIBE(DynamicTagReference, ResourceReference, DynamicTagValue);

void EditorCardReference::SetToSpecificCard(int32_t cardIdValue) {
    // The style must change with the id, or a reference by role would keep its old style.
    ReferenceStyle = EditorCardReferenceStyle::Specific;
    CardIdReference = cardIdValue;
}
