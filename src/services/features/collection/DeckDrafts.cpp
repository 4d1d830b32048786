/*
 * Keeps changes of decks in one JSON file per deck, in a folder per account. Open reads the
 * folder, Keep takes the newest drafts and now and then starts a background write, and WriteNow
 * writes before it returns. _wanted is the newest state and _written that of the last successful
 * write or read; their difference is what is still to be done. The background task gets copies and
 * touches no member.
 */
#include "services/features/collection/DeckDrafts.h"

#include <algorithm>
#include <map>
#include <utility>

#include "base/Files.h"
#include "base/Json.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/MurmurHash3.h"
#include "base/Stopwatch.h"

using namespace std::chrono_literals;

DESCRIBE(DeckDraft, DeckId, EventId, Content, ContentAtBackend);

// --- One draft ---

DeckDraft DeckDraft::Of(const InventoryDeck& deck) {
    return {.DeckId = deck.id,
            .EventId = deck.eventId,
            .Content = deck.GetContent(),
            .ContentAtBackend = deck.contentAtBackend};
}

// Regular and premium copies are added up and the order of lines is lost: 2 regular and 1 premium
// of a card equal 3 regular.
static std::map<int32_t, int32_t> CopiesIn(const InventoryDeck::Content& content) {
    std::map<int32_t, int32_t> copies;
    for (const InventoryDeck::DeckCard& line : content.cards)
        copies[line.typeHash] += line.numRegular + line.numPremium;
    return copies;
}

bool DeckDraft::AreAlike(const InventoryDeck::Content& one, const InventoryDeck::Content& other) {
    return one.displayName == other.displayName && one.artTypeHash == other.artTypeHash &&
           CopiesIn(one) == CopiesIn(other);
}

// --- Their files ---

static std::string PathOf(const std::string& folder, const DeckDraft& draft) {
    return Files::Join(folder, std::to_string(draft.DeckId) + ".json");
}

static std::vector<DeckDraft> ReadFolder(const std::string& folder) {
    std::vector<DeckDraft> drafts;
    for (const std::string& path : Files::ListWithoutSubfolders(folder, "*.json")) {
        try {
            auto draft = Json::Read<DeckDraft>(Files::Read(path).value_or(""));
            // Syncing tools leave copies beside, under names that nothing here would ever delete.
            if (path == PathOf(folder, draft))
                drafts.push_back(std::move(draft));
        } catch (const Json::Error& error) {
            const std::string damaged = path + ".damaged";
            Files::Move(path, damaged);
            Log::Warning("The changes of a deck in " + path + " cannot be read and are left out: " + error.what() +
                         ". They are kept as " + damaged + ".");
        }
    }
    return drafts;
}

// Writes drafts that are new or changed and deletes the files of decks without a draft. Going from
// decks 1 and 2 to a changed 2 and a new 3, it writes 2.json and 3.json and deletes 1.json.
static bool WriteFolder(const std::string& folder, const std::vector<DeckDraft>& before,
                        const std::vector<DeckDraft>& drafts) {
    bool areWritten = true;
    for (const DeckDraft& draft : drafts) {
        // One failure does not keep the others from being written, since &= evaluates its right
        // side each time.
        if (!Lists::Find(before, draft))
            areWritten &= Files::MakeFolders(folder) && Files::Write(PathOf(folder, draft), Json::Write(draft));
    }
    for (const DeckDraft& draft : before) {
        if (!Lists::Find(drafts, draft.DeckId, &DeckDraft::DeckId))
            Files::Delete(PathOf(folder, draft));
    }
    return areWritten;
}

const std::vector<DeckDraft>& DeckDrafts::Open(const std::string& account) {
    // Has to precede the change of _folder, or the old account's drafts would go to the new one's
    // folder.
    WriteNow();
    // A hash, because the account's id may hold characters that no file name can have.
    const std::string name = "changed-decks/" + std::to_string(static_cast<uint32_t>(MurmurHash3::Hash(account)));
    const std::string folder = Files::Join(Files::PersistentFolder(), name);
    // After a failed write the newest drafts are only in memory, and reading the same folder again would lose them.
    if (std::exchange(_folder, folder) != folder || !_hasFailed) {
        _wanted = _written = ReadFolder(folder);
        _hasFailed = false;
    }
    return _wanted;
}

void DeckDrafts::Keep(std::vector<DeckDraft> drafts) {
    constexpr auto BetweenWrites = 500ms;
    _wanted = std::move(drafts);
    if (_writing.valid() && _writing.wait_for(0s) == std::future_status::ready)
        FinishWriting();
    // A call that ends here only remembers the drafts; a later Keep, WriteNow or Open writes them.
    if (_writing.valid() || _wanted == _written || MonotonicClock::Now() - _lastWrite < BetweenWrites)
        return;
    _lastWrite = MonotonicClock::Now();
    _beingWritten = _wanted;
    _writing = std::async(std::launch::async, &WriteFolder, _folder, _written, _wanted);
}

void DeckDrafts::WriteNow() {
    if (_writing.valid())
        FinishWriting();
    if (_wanted == _written)
        return;
    _beingWritten = _wanted;
    // Deferred, so it runs in this thread when FinishWriting asks for the result.
    _writing = std::async(std::launch::deferred, &WriteFolder, _folder, _written, _wanted);
    FinishWriting();
}

void DeckDrafts::FinishWriting() {
    // Taking the result also empties the future, so valid() tells whether a write is outstanding.
    const bool hadFailed = std::exchange(_hasFailed, !_writing.get());
    // Not _wanted, because Keep may have replaced it since the write began. After a failure
    // _written stays, so the next attempt covers the same difference again.
    if (!_hasFailed)
        _written = std::move(_beingWritten);
    else if (!hadFailed)
        Log::Error("The changes of decks cannot be written to " + _folder + ". The client goes on trying.");
}
