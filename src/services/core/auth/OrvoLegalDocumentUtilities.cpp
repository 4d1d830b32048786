#include "services/core/auth/OrvoLegalDocumentUtilities.h"

#include "base/Lists.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/device/Device.h"
#include "services/core/ErrorDialogs.h"
#include "services/core/WhileConnected.h"
#include "services/core/neighbours/ClientTexts.h"
#include "services/core/neighbours/StartUp.h"

namespace {

struct TypeRow {
    LegalTextType Type;
    std::string_view Id;
    std::string_view NameKey;
};
constexpr TypeRow Types[] = {{LegalTextType::EULA, "EULA", "legalDocs.EULA.name"},
                             {LegalTextType::TOS, "ToS", "legalDocs.TOS.name"},
                             {LegalTextType::PRIVACY, "PP", "legalDocs.PP.name"},
                             {LegalTextType::CONDUCT, "CoC", "legalDocs.COC.name"}};

void HandleUserRejection(std::function<void()> askAgain) {
    ShowError(ResultCode::ClientUserRejectedDocError, "", [askAgain] {
        if (Device::Platform() == PlatformKind::Desktop)
            StartUp::Get().QuitApplication();
        else
            askAgain();
    });
}

void PromptUserToAcceptEula(const LegalDocumentsResponse::LegalDocEntry& eula,
                            OrvoLegalDocumentUtilities::EulaCallback callback) {
    ServicesManager::Handlers->LegalChoice(OrvoLegalDocumentUtilities::FindLocalizedName(eula), eula.url,
                                           WhileConnected([=](bool accepted) {
                                               if (accepted)
                                                   callback(HandleNewAccountEulaResult::Accepted);
                                               else
                                                   HandleUserRejection([=] { PromptUserToAcceptEula(eula, callback); });
                                           }));
}

}  // namespace

std::string OrvoLegalDocumentUtilities::GetLegalTextTypeStringId(LegalTextType type) {
    if (auto row = Lists::Find(Types, type, &TypeRow::Type))
        return std::string(row->Id);
    Log::Error("Found an unexpected legal doc type with no appropriate string id.");
    return "";
}

std::string OrvoLegalDocumentUtilities::FindLocalizedName(const LegalDocEntry& document) {
    for (const TypeRow& row : Types) {
        if (Text::EqualIgnoringCase(document.doctype, row.Id))
            return ClientTexts::Get().GetText(std::string(row.NameKey));
    }
    return document.full_name;
}

// --- Requests ---

void OrvoLegalDocumentUtilities::GetAllLegalDocuments(const std::string& accountEndpoint, const std::string& country,
                                                      ResponseCallback callback) {
    HTTPUtils::Post(AuthBase::GetAllLegalDocumentsRequest{.country = country}, accountEndpoint,
                    "orvoGetAllLegalDocuments", std::nullopt, std::move(callback));
}

void OrvoLegalDocumentUtilities::GetLegalDocumentsForUser(const std::string& accountEndpoint,
                                                          const Ptr<AuthData>& authData, ResponseCallback callback) {
    if (!authData)
        return callback(HTTPUtils::Failed<LegalDocumentsResponse>(ResultCode::ClientBadAuthToken));
    HTTPUtils::Post(AuthBase::GetLegalDocumentsForUserRequest(), accountEndpoint, "orvoGetLegalDocumentsForUser",
                    authData->token, std::move(callback));
}

void OrvoLegalDocumentUtilities::AcceptLegalDocument(const std::string& accountEndpoint, const Ptr<AuthData>& authData,
                                                     int32_t documentId,
                                                     std::function<void(const HTTPUtils::BaseResult&)> callback) {
    HTTPUtils::Post(AuthBase::AcceptLegalDocumentRequest{.legalDocumentId = std::to_string(documentId)},
                    accountEndpoint, "orvoAcceptLegalDocument", authData->token,
                    [callback](const HTTPUtils::BaseResult& result) {
                        Log::Info("Accept Legal Doc Result: " + ToString(result.resultCode));
                        callback(result);
                    });
}

// --- Questions ---

void OrvoLegalDocumentUtilities::HandleLegalDocuments(const std::string& accountEndpoint, const Ptr<AuthData>& authData,
                                                      ResultCallback callback) {
    if (authData && authData->isAnonymousAccount) {
        Log::Warning("HandleLegalDocuments called for an anonymous user.");
        return callback(HandleLegalDocumentsResult::NoNewDocuments);
    }
    auto answered = [=](const LegalDocumentsResponse& response) {
        if (response.resultCode != ResultCode::Ok)
            AskToRetry(response.resultCode, response.endpoint,
                       [=] { callback(HandleLegalDocumentsResult::UnknownError); });
        else if (response.items.empty())
            callback(HandleLegalDocumentsResult::NoNewDocuments);
        else
            PromptUserToAcceptAllLegalDocuments(accountEndpoint, authData, response.items, callback);
    };
    GetLegalDocumentsForUser(accountEndpoint, authData, WhileConnected(answered));
}

void OrvoLegalDocumentUtilities::PromptUserToAcceptAllLegalDocuments(const std::string& accountEndpoint,
                                                                     const Ptr<AuthData>& authData,
                                                                     std::vector<LegalDocEntry> documents,
                                                                     ResultCallback callback) {
    if (documents.empty())
        return callback(HandleLegalDocumentsResult::AcceptedNewDocuments);
    LegalDocEntry first = documents.front();

    auto recorded = [=](const HTTPUtils::BaseResult& result) {
        if (result.resultCode != ResultCode::Ok)
            return AskToRetry(result.resultCode, result.endpoint,
                              [=] { callback(HandleLegalDocumentsResult::UnknownError); });
        std::vector<LegalDocEntry> rest(documents.begin() + 1, documents.end());
        PromptUserToAcceptAllLegalDocuments(accountEndpoint, authData, rest, callback);
    };
    auto decided = [=](bool accepted) {
        if (accepted)
            return AcceptLegalDocument(accountEndpoint, authData, first.id, WhileConnected(recorded));
        HandleUserRejection(
            [=] { PromptUserToAcceptAllLegalDocuments(accountEndpoint, authData, documents, callback); });
    };
    ServicesManager::Handlers->LegalChoice(FindLocalizedName(first), first.url, WhileConnected(decided));
}

void OrvoLegalDocumentUtilities::HandleNewAccountEula(const std::string& accountEndpoint, EulaCallback callback) {
    auto answered = [=](const LegalDocumentsResponse& response) {
        // Exactly so, unlike in `FindLocalizedName`, which ignores case.
        if (auto eula = Lists::Find(response.items, "EULA", &LegalDocEntry::doctype))
            PromptUserToAcceptEula(*eula, callback);
        else
            ShowError(ResultCode::ClientGetEulaUnknownError, "",
                      [=] { callback(HandleNewAccountEulaResult::UnknownError); });
    };
    GetAllLegalDocuments(accountEndpoint, "", WhileConnected(answered));
}
