#include "services/core/auth/LegalDocumentsResponse.h"

DESCRIBE(LegalDocumentsResponse::LegalDocEntry, doctype, full_name, id, url);
DESCRIBE(LegalDocumentsResponse, items);
