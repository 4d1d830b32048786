#pragma once

#include <functional>
#include <string>
#include <vector>

#include "services/core/auth/AuthBase.h"

ENUM(LegalTextType, int32_t, EULA, TOS, PRIVACY, CONDUCT);
// NoNewDocuments also for accounts that only a device knows.
ENUM(HandleLegalDocumentsResult, int32_t, NoNewDocuments, AcceptedNewDocuments, UnknownError);
ENUM(HandleNewAccountEulaResult, int32_t, UnknownError, Accepted);

// The documents that a player has to accept. The `Handle` functions tell the player of errors before they call back.
namespace OrvoLegalDocumentUtilities {

using LegalDocEntry = LegalDocumentsResponse::LegalDocEntry;
using ResponseCallback = std::function<void(const LegalDocumentsResponse& response)>;
using ResultCallback = std::function<void(HandleLegalDocumentsResult result)>;
using EulaCallback = std::function<void(HandleNewAccountEulaResult result)>;

// The platform whose documents are asked for.
inline std::string GetPlatformString() {
    return OrvoAuthUtilities::GetLoginPlatform();
}
// How the account service calls the type: "EULA", "ToS", "PP", "CoC".
std::string GetLegalTextTypeStringId(LegalTextType type);
std::string FindLocalizedName(const LegalDocEntry& document);

// The documents of a country, by its two letters, or of all countries when that is empty.
void GetAllLegalDocuments(const std::string& accountEndpoint, const std::string& country, ResponseCallback callback);
// Those that the account has not accepted yet.
void GetLegalDocumentsForUser(const std::string& accountEndpoint, const Ptr<AuthData>& authData,
                              ResponseCallback callback);
void AcceptLegalDocument(const std::string& accountEndpoint, const Ptr<AuthData>& authData, int32_t documentId,
                         std::function<void(const HTTPUtils::BaseResult& result)> callback);

// Asks for all that waits, one after another. Whoever declines is asked again; desktop clients quit.
void HandleLegalDocuments(const std::string& accountEndpoint, const Ptr<AuthData>& authData, ResultCallback callback);
void PromptUserToAcceptAllLegalDocuments(const std::string& accountEndpoint, const Ptr<AuthData>& authData,
                                         std::vector<LegalDocEntry> documents, ResultCallback callback);

// Asks for the licence agreement, before there is an account.
void HandleNewAccountEula(const std::string& accountEndpoint, EulaCallback callback);

}  // namespace OrvoLegalDocumentUtilities
