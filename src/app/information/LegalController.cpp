/*
 * Fetches the list of legal documents for a country, keeps it in memory, and downloads the text of
 * a single document into a scroll view. A repeated load for the same country is answered from the
 * cache, and looking up one document goes through the same load. The text comes from a separate
 * static routine that shares no state with the list.
 */
#include "app/information/LegalController.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/net/HttpRequest.h"
#include "services/core/ServicesManager.h"
#include "ui/display/LongScroll.h"
#include "ui/localisation/LocalizationManager.h"

namespace {

// A request that is aborted when the routine around it ends.
struct Download {
    explicit Download(const std::string& url)
        : Request(HttpRequest::Send({.Url = url,
                                     .Headers = {{"Content-Type", "text/html; charset=UTF-8"},
                                                 {"Accept-Language", LocalizationManager::CurrentLanguageCode()}}})) {}
    Download(const Download&) = delete;
    ~Download() { Request->Abort(); }

    const Ptr<HttpRequest> Request;
};

}  // namespace

void LegalController::LoadLegalDocuments(const std::string& countryCode,
                                         std::function<void(const Documents&)> callback) {
    if (_legalDocs && countryCode == _countryCode)
        return callback(_legalDocs);
    auto services = ServicesManager::Instance();
    if (!services || !services->Endpoints())
        return callback(std::nullopt);

    // Comes before the new ticket is taken, because it gives up the old one. A callback still
    // waiting for the earlier answer is then not called.
    ClearCache();
    _countryCode = countryCode;
    auto answered = [this, callback, ticket = _answer.Expect()](const LegalDocumentsResponse& response) {
        if (!ticket)
            return;
        // A failed or empty answer leaves the cache empty, so the callback gets none and the next
        // call asks the server again.
        if (response.resultCode == ResultCode::Ok && !response.items.empty())
            _legalDocs = response;
        // Passes a copy, so the callback can clear the cache or load another country while it
        // still reads the documents.
        callback(Documents(_legalDocs));
    };
    OrvoLegalDocumentUtilities::GetAllLegalDocuments(services->Endpoints()->Get(EndpointType::Account), countryCode,
                                                     answered);
}

std::optional<std::vector<int32_t>> LegalController::GetCachedLegalDocumentIds() const {
    if (!_legalDocs)
        return std::nullopt;
    std::vector<int32_t> ids;
    for (const auto& document : _legalDocs->items)
        ids.push_back(document.id);
    return ids;
}

void LegalController::GetLegalDocEntry(const std::string& countryCode, LegalTextType legalTextType,
                                       std::function<void(const Entry&)> urlCallback) {
    LoadLegalDocuments(countryCode, [=](const Documents& documents) {
        if (!documents) {
            Log::Error("We were unable to load the legal docs.");
            return urlCallback(std::nullopt);
        }
        std::string type = OrvoLegalDocumentUtilities::GetLegalTextTypeStringId(legalTextType);
        // The first entry of the type wins. A type that is not in the list gives an empty entry,
        // without an error in the log.
        auto entry = std::ranges::find(documents->items, type, &LegalDocumentsResponse::LegalDocEntry::doctype);
        urlCallback(entry == documents->items.end() ? Entry() : Entry(*entry));
    });
}

void LegalController::ClearCache() {
    _legalDocs.reset();
    _countryCode.clear();
    _answer.GiveUp();
}

Routine LegalController::ShowDocument(std::string url, Ref<LongScroll> view, Ref<SceneObject> loadingUi) {
    loadingUi->SetActive(true);
    // Clears the text of the last document, which would stand under the wrong name.
    co_await view->SetText("");
    const Download download(url);
    const HttpRequest& request = *download.Request;
    co_await download.Request;
    // After a failure the view stays empty. The log gets the status code, or the error text when
    // the status is 0.
    if (request.IsSuccess())
        co_await view->SetText(request.Body());
    else
        Log::Error(request.Status() ? Format("Failure {0}: {1}", request.Status(), url)
                                    : Format("Post exception for {0}: {1}", url, request.Error()));
    loadingUi->SetActive(false);
}
