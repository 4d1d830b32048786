/*
 * Reads one JSON file with all players and turns its list of relations into an object with keys,
 * so that Database::RowsOf can make a row of each.
 */
#include "localserver/EarlierState.h"

#include <stdexcept>

#include "base/Files.h"
#include "localserver/Database.h"
#include "localserver/social/Relations.h"

namespace LocalServer {

JsonValue EarlierState::Read(const std::string& file) {
    auto text = Files::Read(file);
    if (!text)
        throw std::runtime_error(file + " cannot be read");
    JsonValue state;
    try {
        state = JsonValue::Parse(*text);
    } catch (const Json::Error& error) {
        throw DamagedFile(file, error.what());
    }
    // Relations were a list then; now each is a record with a key.
    JsonValue relations{JsonValue::Object()};
    // The typed form serves only to find the key; the record keeps its JSON as it was read.
    for (const JsonValue& relation : state["relations"].Items())
        relations.Set(Relations::KeyOf(StoredForm::FromJson<StoredRelation>(relation, "relations")), relation);
    state.Set("relations", relations);
    return state;
}

}  // namespace LocalServer
