#include "services/core/auth/LegalDocumentsResponse.h"

DESCRIBE(LegalDocumentsResponse::LegalDocEntry) {
    FIELDS(doctype, full_name, id, url);
}

DESCRIBE(LegalDocumentsResponse) {
    FIELD(items);
}
