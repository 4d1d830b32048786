#pragma once

#include <chrono>
#include <cstdint>
#include <future>
#include <string>
#include <vector>

#include "services/features/collection/InventoryDeck.h"

// A deck as the player has changed it, while the backend does not have it so.
struct DeckDraft {
    DESCRIBED(DeckDraft)

    // Below 0 once the backend has no deck that it could be put into.
    int64_t DeckId = 0;
    int64_t EventId = 0;
    InventoryDeck::Content Content;
    std::vector<InventoryDeck::Content> ContentAtBackend;

    static DeckDraft Of(const InventoryDeck& deck);
    // Compares cards and counts, but not which copies are premium: when the player melts cards, the backend may swap
    // them.
    static bool AreAlike(const InventoryDeck::Content& one, const InventoryDeck::Content& other);

    friend bool operator==(const DeckDraft&, const DeckDraft&) = default;
};

// Keeps drafts on the device, from which they come back however the client has ended. Each account has a folder, and
// each deck a file, because several clients may use them.
class DeckDrafts {
public:
    DeckDrafts() = default;
    DeckDrafts(const DeckDrafts&) = delete;
    ~DeckDrafts() { WriteNow(); }

    // Reads the account's drafts. From now on drafts are kept for this account.
    const std::vector<DeckDraft>& Open(const std::string& account);
    // Replaces all drafts of the account. Writes only what has changed.
    void Keep(std::vector<DeckDraft> drafts);
    void WriteNow();
    // The disk is full, say: the drafts are lost if the client ends now.
    bool AreInDanger() const { return _hasFailed; }

private:
    void FinishWriting();

    std::string _folder;
    std::vector<DeckDraft> _wanted;
    std::vector<DeckDraft> _written;
    // On a thread of its own, because a slow disk would stop the frame.
    std::future<bool> _writing;
    std::vector<DeckDraft> _beingWritten;
    std::chrono::nanoseconds _lastWrite{0};
    bool _hasFailed = false;
};
