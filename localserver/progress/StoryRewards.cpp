/*
 * Collects what a story step brings and hands it over as one pending reward. The Add methods only
 * gather parts, looking up bundle keys in a fixed table and titles in the content. Nothing reaches
 * the account until Grant is called, which stores the parts together and returns the new reward
 * for the client.
 */
#include "localserver/progress/StoryRewards.h"

#include "config/modes/TitleData.h"
#include "localserver/Content.h"
#include "localserver/progress/PendingRewards.h"

namespace LocalServer {

namespace {

// One part of what a key brings. Bundles.h tells what the bundles are. The acts that are sold bring all cards of their
// sets, which are in no pack.
struct Part {
    // Rows may share a key, and each of them becomes a part of its own, in the order of the table.
    std::string_view Key;
    // When this is empty, the row is money. When it is set, the amounts below are not used, so
    // goods and gold for one key need separate rows.
    std::string_view Bundle = {};
    int64_t Gold = 0;
    int64_t Tickets = 0;
};

// For example, story_event_thief brings three parts: a deck, one ticket and 100 gold. A key that
// is not in the table adds nothing and raises no error, so keys must match those in the campaigns
// exactly.
constexpr Part Parts[] = {
    {"story_event_lesson", "card_war_drummer"},
    {.Key = "story_event_lesson", .Gold = 50},
    {"story_event_thief", "deck_preset_night_market"},
    {.Key = "story_event_thief", .Tickets = 1},
    {.Key = "story_event_thief", .Gold = 100},
    {"story_purse_card", "card_hill_champion"},
    {.Key = "story_purse_gold", .Gold = 150},
    {"story_event_bridge", "card_otter_courier"},
    {.Key = "story_event_bridge", .Gold = 50},
    {"story_event_gate", "card_mend_the_bell"},
    {"story_event_gate", "cardpack_core"},
    {"story_event_gate", "title_lamp_bearer"},
    {"story_event_books", "card_tide_clerk"},
    {.Key = "story_event_books", .Gold = 50},
    {"story_event_dead", "card_bog_body"},
    {.Key = "story_event_dead", .Gold = 50},
    {"story_event_allies", "card_forge_song"},
    {.Key = "story_event_allies", .Gold = 50},
    {"story_event_hush", "SingleCardLegendary"},
    {"story_event_hush", "cardpack_core"},
    {.Key = "story_event_hush", .Gold = 50},

    {"story_supper_guest", "card_pastry_golem"},
    {"story_supper_guest", "card_thrifty_miller"},
    {"story_supper_guest", "card_clean_plate"},
    {"story_supper_guest", "card_candle_eater"},
    {.Key = "story_supper_whisper", .Gold = 25},
    {"story_supper_salt", "card_salt_and_pepper"},
    {"story_supper_salt", "card_bread_and_butter"},
    {"story_supper_goose", "card_sentry_goose"},
    {"story_supper_carver", "card_iron_duelist"},
    {"story_supper_larder", "card_armoury_mouse"},
    {"story_supper_larder", "card_bare_cupboard"},
    {"story_supper_cook", "card_old_stump"},
    {"story_supper_cook", "card_cooks_secret"},
    {"story_supper_host", "card_dragons_pantry"},
    {"story_supper_pudding", "card_night_advocate"},
    {"story_supper_pudding", "cardback_hearth"},

    {"story_tower_stairs", "card_tower_climber"},
    {"story_tower_stairs", "card_bell_hop"},
    {"story_tower_stairs", "card_sexton"},
    {"story_tower_stairs", "card_jealous_gargoyle"},
    {"story_tower_bell", "card_crack_the_bell"},
    {"story_tower_bell", "card_ninth_bell"},
    {"story_tower_bell", "card_bell_founder"},
    {"story_tower_bell", "card_choirmaster"},

    {"story_library_ferry", "card_inkwater_anchor"},
    {"story_library_ferry", "card_spilled_ink"},
    {"story_library_ferry", "card_treasure_diver"},
    {"story_library_ferry", "card_wreck_librarian"},
    {"story_library_desk", "card_page_keeper"},
    {"story_library_desk", "card_drowned_archivist"},
    {"story_library_desk", "card_card_catalogue"},
    {"story_library_desk", "card_archivist_mourne"},

    {"story_master", "cardpack_core"},
    {.Key = "story_puzzle", .Gold = 50},
};

RewardPart BundleOf(std::string_view key) {
    using enum RewardContainerType;
    // The underscore matters: card_bog_body is a card and comes in a book, while cardpack_core and
    // cardback_hearth do not match and come in a box.
    const bool isCard = key.starts_with("card_") || key.starts_with("SingleCard");
    return PendingRewards::Goods(key, key.starts_with("title_") ? Scroll : isCard ? Book : Box);
}

RewardPart MoneyOf(const Part& part) {
    // Money takes one currency, so tickets are set afterwards. A ticket row therefore also carries
    // a gold amount of 0.
    RewardPart money = PendingRewards::Money(Currency::gold, part.Gold);
    money.tickets = part.Tickets;
    return money;
}

}  // namespace

void StoryRewards::AddBundle(std::string_view key) {
    for (const Part& part : Parts) {
        if (part.Key == key)
            _parts.push_back(part.Bundle.empty() ? MoneyOf(part) : BundleOf(part.Bundle));
    }
}

// An id that is not among the titles adds nothing, so callers can pass the reference of a gate or
// ending without checking it.
void StoryRewards::AddTitle(const UniqueResourceReference& title) {
    if (Ptr<TitleData> found = FindById(Content().Titles, title.resourceId))
        _parts.push_back(BundleOf(found->ResourceId.UniqueName));
}

void StoryRewards::AddGold(int64_t gold) {
    _parts.push_back(PendingRewards::Money(Currency::gold, gold));
}

// The parts are not cleared, so a second call would give them all again. Call it once, after
// everything has been added.
JsonValue StoryRewards::Grant(LocalBackend& backend, const std::string& ouid) const {
    // Without this, a step that brings nothing would still store a reward and notify the client.
    if (_parts.empty())
        return JsonValue::List();
    PendingRewards::Add(backend, ouid, PendingRewards::Source::Campaign, _parts);
    // Add appends, so the last reward is the one just stored, as long as nothing else is added in
    // between. Reading it back gives the client the id and pass indices that it needs for
    // claiming.
    return JsonValue::List{StoredForm::ToJson(backend.AccountOf(ouid).rewards.back())};
}

}  // namespace LocalServer
