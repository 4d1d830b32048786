/*
 * Serves a fixed table of documents as pages, and tells players which of them they have yet to
 * accept. One loop gives each document a page below "/documents/", and List describes those that a
 * filter lets through, with links to these pages. Acceptance is kept in the account's record under
 * the document's id, where the next call for the player's list finds it.
 */
#include "base/Text.h"
#include "localserver/LocalBackend.h"

namespace {

struct Document {
    int Id;
    std::string_view Type;
    std::string_view Name;
    std::string_view Text;
};
// The ids are saved with the accounts as the keys of what was accepted, so another number for a
// document makes players accept it anew.
constexpr Document Documents[] = {
    {1, "EULA", "Licence agreement", "You may play this game, and share it with your friends."},
    {2, "ToS", "Terms of service", "This backend runs on your own machine. It promises nothing, and asks for nothing."},
    {3, "PP", "Privacy policy", "What this backend knows of you stays in one file on your own machine."},
    {4, "CoC", "Code of conduct", "Be kind to each other."},
};

JsonValue List(const Action& action, const std::function<bool(const Document&)>& isWanted) {
    JsonValue items{JsonValue::List()};
    for (const Document& document : Documents) {
        if (!isWanted(document))
            continue;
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
        // The handler keeps a reference, which stays valid because the table lives as long as the
        // program.
        backend.Handlers().Add("GET", "/documents/" + std::string(document.Type), [&document](const ServerRequest&) {
            return ServerReply{.Body = std::string(document.Text), .ContentType = "text/html; charset=UTF-8"};
        });
    }
    backend.ForEverybody(EndpointType::Account, "orvoGetAllLegalDocuments",
                         [](const Action& action) { return List(action, [](const Document&) { return true; }); });
    // Whoever has accepted the licence agreement before the account was made has accepted all of it.
    backend.ForPlayers(EndpointType::Account, "orvoGetLegalDocumentsForUser", [&backend](const Action& action) {
        const JsonValue& accepted = backend.State("accounts")[action.Ouid]["accepted"];
        return List(action, [&](const Document& document) { return !accepted.Has(std::to_string(document.Id)); });
    });
    backend.ForPlayers(EndpointType::Account, "orvoAcceptLegalDocument", [&backend](const Action& action) {
        std::string id = action.Body["legalDocumentId"].AsText();
        // Accepting document 3 sets "3" to true, the same text that std::to_string gives in the
        // filter above.
        backend.ChangeState("accounts").Member(action.Ouid).Member("accepted").Set(id, true);
        return JsonValue(JsonValue::Object());
    });
});

}  // namespace
