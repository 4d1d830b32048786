/*
 * Ties preferences and class-wide values to the account that is signed on. Open raises the
 * generation when the id changes, and each AccountWide value then resets at its next use. Erase
 * empties the id, so the next Open with a real id counts as another account, even for the same
 * player.
 */
#include "services/core/AccountWide.h"

#include "base/Preferences.h"

static ClassWide<std::string> account;
static ClassWide<int> generation;
ClassWide<Event<>> AccountNotes::OnAnother;

std::string AccountNotes::KeyOf(std::string_view name) {
    std::string key = std::string(name) + "." + *account;
    if (!account->empty())
        Preferences::Rename(name, key);
    return key;
}

void AccountNotes::Open(const std::string& ouid) {
    if (std::exchange(*account, ouid) == ouid)
        return;
    // Raised before the event, so that handlers which read an AccountWide value already get the
    // fresh one.
    ++*generation;
    (*OnAnother)();
}

void AccountNotes::Erase() {
    if (!account->empty())
        Preferences::DeleteEndingWith(KeyOf(""));
    // What classes note before the next sign-on must not reach the account.
    account->clear();
}

int AccountNotes::Generation() {
    return *generation;
}
