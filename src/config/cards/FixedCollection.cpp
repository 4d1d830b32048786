/*
 * Holds the fixed collections as constant tables and finds them by key. Each entry of
 * `Collections` views its lines through a span instead of holding them, so the line tables must be
 * declared first and last as long as the entries. Callers get views of this static data and have
 * nothing to free.
 */
#include "config/cards/FixedCollection.h"

#include "base/Lists.h"

namespace {

using Line = FixedCollection::Line;

// Nine cards with 3 copies and two with 1 make 29 copies; the two tables below add up the same
// way.
constexpr Line Hearth[] = {
    {"coal_scrapper", 3},  {"bellows_apprentice", 3}, {"lamp_novice", 3},           {"night_watchman", 3},
    {"hearth_captain", 3}, {"rally_flag", 3},         {"changing_of_the_guard", 3}, {"forge_song", 3},
    {"procession", 3},     {"queen_orla", 1},         {"customs_officer", 1}};
constexpr Line Marsh[] = {{"canal_cutpurse", 3}, {"change_of_course", 3}, {"border_clerk", 3},    {"dig_up", 3},
                          {"nettle_dart", 3},    {"old_stump", 3},        {"blood_orchid", 3},    {"light_fingers", 3},
                          {"withering", 3},      {"fisher_queen", 1},     {"the_long_silence", 1}};
constexpr Line Workshop[] = {{"ink_sprite", 3},        {"blot", 3},
                             {"pastry_golem", 3},      {"lost_property", 3},
                             {"drowned_archivist", 3}, {"nosy_postman", 3},
                             {"scarecrow_maker", 3},   {"rolling_thunder", 3},
                             {"barrel_organist", 3},   {"archivist_mourne", 1},
                             {"tin_princes_wager", 1}};

// The first two entries share one table, so a change to `Hearth` affects both. An entry without a
// third value is not premium.
constexpr FixedCollection Collections[] = {{"collection_hearth", Hearth},
                                           {"collection_hearth_premium", Hearth, true},
                                           {"collection_marsh", Marsh},
                                           {"collection_workshop", Workshop}};

}  // namespace

std::span<const FixedCollection> FixedCollection::All() {
    return Collections;
}

// The result points into `Collections`, so it stays valid and can be compared by address.
const FixedCollection* FixedCollection::Find(std::string_view key) {
    return Lists::Find(Collections, key, &FixedCollection::Key);
}
