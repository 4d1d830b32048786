#include "services/core/auth/LegalDocumentsResponse.h"

DESCRIBE(LegalDocumentsResponse::LegalDocEntry) {
    FIELD(doctype);
    FIELD(full_name);
    FIELD(id);
    FIELD(url);
}

DESCRIBE(LegalDocumentsResponse) {
    FIELD(items);
}
