#include "services/core/accounts/OrvoAccountTransfer.h"

#include <string>
#include <utility>

#include "base/Log.h"
#include "services/core/ErrorDialogs.h"
#include "services/core/WhileConnected.h"
#include "services/core/accounts/AccountSteps.h"
#include "services/core/auth/OrvoLegalDocumentUtilities.h"
#include "services/core/neighbours/OwnProfile.h"

using namespace OrvoAccountTransfer;

namespace {

// Passed on from step to step of one transfer.
struct Conversation {
    UsernameAndPassword Credentials;
    std::function<void(TransferResult result)> OnComplete;
    AuthBase::TransferResponse_Phase0 Account = {};
    SelectedProfile Selected = SelectedProfile::Anonymous;

    void Fail(ResultCode code, const std::string& endpoint) const {
        ShowError(code, endpoint, [callback = OnComplete] { callback(TransferResult::Failure); });
    }
};

template <class Request, class Answered>
void Post(const Request& request, const std::string& path, Answered answered) {
    auto root = ServicesManager::Instance();
    std::function<void(const HTTPUtils::AnswerTo<Answered>&)> callback = WhileConnected(std::move(answered));
    HTTPUtils::Post(request, root->Endpoint(EndpointType::Account), path, root->AuthData()->token, std::move(callback));
}

void LinkAccounts(const Conversation& transfer) {
    auto root = ServicesManager::Instance();
    bool keepsIdentified = transfer.Selected == SelectedProfile::Identified;
    AuthBase::TransferRequest_Phase1 request;
    request.SetBuild(root->ServicesSettings(), root->AuthDevSettings());
    request.username = transfer.Credentials.username;
    request.password = transfer.Credentials.password;
    request.selectedUser = keepsIdentified ? "identified" : "anonymous";

    auto signOnAnew = [transfer] {
        transfer.OnComplete(TransferResult::SuccessWithReboot);
        ServicesManager::RebootApplication();
    };
    auto answered = [=](const AuthBase::TransferResponse_Phase1& response) {
        // The transfer may have worked. A new sign-on shows which account the device belongs to.
        if (HTTPUtils::IsAnswerLost(response.resultCode))
            return ShowError(response.resultCode, response.endpoint, signOnAnew);
        if (response.resultCode != ResultCode::Ok)
            return transfer.Fail(response.resultCode, response.endpoint);
        if (keepsIdentified)
            return signOnAnew();
        if (!response.data)
            return transfer.Fail(ResultCode::ClientHttpErrorExceptionDecodingResponse, response.endpoint);
        ServicesManager::Instance()->SetAuthData(response.data);
        AccountSteps::RefreshProfileAndPackages(
            [callback = transfer.OnComplete] { callback(TransferResult::Success); });
    };
    Post(request, "orvoTransfer_Phase1", answered);
}

void HandleLegalDocs(const Conversation& transfer);

void AcceptLegalDocument(const Conversation& transfer) {
    AuthBase::Transfer_AcceptLegalDocumentRequest request{
        .sessionToken = transfer.Account.sessionToken,
        .legalDocumentId = std::to_string(transfer.Account.items.front().id)};
    auto answered = [transfer](const HTTPUtils::BaseResult& result) {
        Log::Info("Transfer Accept Legal Doc Result: " + ToString(result.resultCode));
        // Two dialogs: what went wrong, and then that this ends the transfer.
        if (result.resultCode != ResultCode::Ok)
            return ShowError(result.resultCode, result.endpoint,
                             [transfer] { transfer.Fail(ResultCode::OrvoAcceptLegalDocumentsUnknownFailure, ""); });
        Conversation rest = transfer;
        rest.Account.items.erase(rest.Account.items.begin());
        HandleLegalDocs(rest);
    };
    Post(request, "orvoTransfer_AcceptLegalDocument", answered);
}

void HandleLegalDocs(const Conversation& transfer) {
    if (transfer.Account.items.empty())
        return LinkAccounts(transfer);
    const auto& document = transfer.Account.items.front();
    ServicesManager::Handlers->LegalChoice(OrvoLegalDocumentUtilities::FindLocalizedName(document), document.url,
                                           WhileConnected([transfer](bool accepted) {
                                               if (accepted)
                                                   AcceptLegalDocument(transfer);
                                               else
                                                   transfer.Fail(ResultCode::ClientUserRejectedDocError, "");
                                           }));
}

void ChooseAccountToKeep(const Conversation& transfer) {
    if (!transfer.Account.hasZavoUserData)
        return HandleLegalDocs(transfer);
    ProfileForOuidResponse theirs;
    theirs.profile = transfer.Account.profile;
    theirs.categories = transfer.Account.categories;
    auto chosen = [transfer](UserChoice choice) {
        if (choice == UserChoice::Cancel)
            return transfer.OnComplete(TransferResult::Failure);
        Conversation next = transfer;
        next.Selected = choice == UserChoice::Option_1 ? SelectedProfile::Anonymous : SelectedProfile::Identified;
        HandleLegalDocs(next);
    };
    ServicesManager::Handlers->ProfileChoice("account.transfer.profilechoice.title",
                                             "account.transfer.profilechoice.description", OwnProfile::Get().Describe(),
                                             theirs, WhileConnected(chosen));
}

}  // namespace

void OrvoAccountTransfer::Transfer(const UsernameAndPassword& credentials,
                                   std::function<void(TransferResult)> onComplete) {
    auto root = ServicesManager::Instance();
    if (!root || !root->IsReady()) {
        Log::Error("LinkAccount invalid ServicesManager");
        return onComplete(TransferResult::Failure);
    }
    Conversation transfer{credentials, std::move(onComplete)};
    AuthBase::TransferRequest_Phase0 request{.username = credentials.username, .password = credentials.password};
    auto answered = [transfer](const AuthBase::TransferResponse_Phase0& response) {
        if (response.resultCode != ResultCode::Ok)
            return transfer.Fail(response.resultCode, response.endpoint);
        ChooseAccountToKeep({transfer.Credentials, transfer.OnComplete, response});
    };
    Post(request, "orvoTransfer_Phase0", answered);
}
