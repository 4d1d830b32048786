/*
 * Lists the legal documents for clients, serves their texts as pages and keeps what each account
 * has accepted. One table feeds the page routes, both lists and the check in Accept. WaitingFor
 * and Accept meet in the account's accepted map, whose keys are document ids as text.
 */
#include "localserver/accounts/LegalDocuments.h"

#include <algorithm>

#include "localserver/documents/LegalTexts.h"

namespace LocalServer {

namespace {

struct Document {
    int Id;
    std::string_view Type;
    std::string_view Name;
};
// The ids are stored with accounts once accepted, so a changed id makes its document wait for
// everybody again. The type is both the last part of the page's path and the key to its text.
constexpr Document Documents[] = {
    {1, "EULA", "Licence agreement"},
    {2, "ToS", "Terms of service"},
    {3, "PP", "Privacy policy"},
    {4, "CoC", "Code of conduct"},
};

// Both lists share this form and differ only in the filter. When it lets nothing through, "items"
// is an empty list.
JsonValue Describe(const Action& action, const std::function<bool(const Document&)>& isWanted) {
    JsonValue items{JsonValue::List()};
    for (const Document& document : Documents) {
        if (!isWanted(document))
            continue;
        // Built from the request, so that the link follows the address under which this client
        // reaches the server.
        std::string address = LocalBackend::AddressFor(action.Request) + "/documents/" + std::string(document.Type);
        items.Append(JsonValue()
                         .Set("doctype", std::string(document.Type))
                         .Set("full_name", std::string(document.Name))
                         .Set("id", document.Id)
                         .Set("url", address));
    }
    return JsonValue().Set("items", items);
}

const BackendPart documents([](LocalBackend& backend) {
    for (const Document& document : Documents) {
        // Capturing the document by reference is sound, as the table lives as long as the program.
        backend.Handlers().Add(
            "GET", "/documents/" + std::string(document.Type), [&document](const ServerRequest& request) {
                return ServerReply{.Body = LegalTexts::Get(request.Header("Accept-Language"), document.Type),
                                   .ContentType = "text/html; charset=UTF-8"};
            });
    }
    backend.ForEverybody(EndpointType::Account, "orvoGetAllLegalDocuments",
                         [](const Action& action) { return Describe(action, [](const Document&) { return true; }); });
    backend.ForPlayers(EndpointType::Account, "orvoGetLegalDocumentsForUser", [&backend](const Action& action) {
        return LegalDocuments::WaitingFor(backend, action.Ouid, action);
    });
    backend.ForPlayers(EndpointType::Account, "orvoAcceptLegalDocument", [&backend](const Action& action) {
        LegalDocuments::Accept(backend, action.Ouid, action.Body["legalDocumentId"].AsText());
        return JsonValue();
    });
});

}  // namespace

JsonValue LegalDocuments::WaitingFor(const LocalBackend& backend, const std::string& ouid, const Action& action) {
    const auto& accepted = backend.AccountOf(ouid).accepted;
    return Describe(action, [&](const Document& document) { return !accepted.contains(std::to_string(document.Id)); });
}

// Ids outside the table are dropped without an error, so they never get into the stored account.
// The comparison is by text: "3" is the privacy policy, but "03" is nothing. Accepting twice
// changes nothing more.
void LegalDocuments::Accept(LocalBackend& backend, const std::string& ouid, const std::string& documentId) {
    if (std::ranges::any_of(Documents, [&](const Document& each) { return std::to_string(each.Id) == documentId; }))
        backend.ChangeAccount(ouid).accepted[documentId] = true;
}

}  // namespace LocalServer
