#pragma once

#include <string>

#include "localserver/LocalBackend.h"

namespace LocalServer {

namespace LegalDocuments {

// Those that the account has not accepted yet, as clients get them. `action` only tells under which address they are
// read; its account may be another.
JsonValue WaitingFor(const LocalBackend& backend, const std::string& ouid, const Action& action);
void Accept(LocalBackend& backend, const std::string& ouid, const std::string& documentId);

}  // namespace LegalDocuments

}  // namespace LocalServer
