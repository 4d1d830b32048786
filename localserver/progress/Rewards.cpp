/*
 * Keeps the rewards that wait for a player and pays them out when they are claimed.
 * PendingRewards::Add stores a reward in the account as a list of passes, each with its own index,
 * and notifies the client. acceptReward takes the named passes out of that list and hands them to
 * Claim, which adds money and goods to the player's possessions and describes them for the answer.
 * The shortened list has to be stored before anything new is added, because xp from a claim can
 * bring level-up rewards that go into the same list.
 */
#include <algorithm>

#include "base/MurmurHash3.h"
#include "config/modes/ProfileUtils.h"
#include "localserver/Texts.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/shop/Bundles.h"

namespace LocalServer {

// Rewards are claimed part by part; one whose parts are all claimed is gone.

namespace {

using PendingRewards::Goods;
using PendingRewards::Money;

constexpr const char* Currencies[] = {"xp", "gold", "gems", "tickets"};

// What the shop has delivered.
JsonValue::List DescribeBought(const JsonValue& items, std::string_view bundle, const std::string& language) {
    // Works on a copy, so the stored items stay as they are. For a title only the first item gets
    // the text.
    JsonValue::List described = items.Items();
    if (bundle.starts_with("title_"))
        described.at(0).Set("description", Texts::Get(language, "titles.bought"));
    return described;
}

// Pays one pass and answers what the client shows for it. For a pass marked isDelivered only the
// answer is built, and owned stays untouched.
JsonValue Claim(Possessions& owned, const JsonValue& pass, const std::string& language) {
    const bool isDelivered = pass["isDelivered"].AsBool();
    JsonValue result;
    for (const char* currency : Currencies) {
        if (!isDelivered)
            owned.Add(currency, pass[currency].AsInt());
        result.Set(currency, pass[currency].AsInt());
    }
    std::string bundle = pass["bundleKey"].AsText();
    // Where gold is due in place of the bundle, it is paid and shown, and clearing the key keeps
    // the goods from being delivered on top. A delivered pass skips this, or it would bring gold
    // for goods that were already handed over.
    if (int64_t gold = isDelivered ? 0 : Bundles::GoldInPlaceOf(owned, bundle)) {
        owned.Add("gold", gold);
        result.Set("gold", result["gold"].AsInt() + gold);
        bundle.clear();
    }
    if (bundle.empty())
        return result.Set("items", JsonValue::List());
    // A pass without a count stands for one bundle.
    int64_t count = pass["bundleCount"].AsInt(1);
    // Money inside the bundles is added to the shown totals only: a pass with 10 gold and two
    // bundles of 50 gold each shows 110. Possessions change through Deliver, which is not called
    // for delivered passes.
    return result.Set("gold", result["gold"].AsInt() + Bundles::Summarize(bundle).Gold * count)
        .Set("gems", result["gems"].AsInt() + Bundles::Summarize(bundle).Gems * count)
        .Set("bundleTypeHash", MurmurHash3::Hash(bundle))
        .Set("bundleCount", count)
        .Set("items",
             isDelivered ? DescribeBought(pass["items"], bundle, language) : Bundles::Deliver(owned, bundle, count));
}

// None when there is no such part.
std::optional<JsonValue> TakePass(JsonValue::List& rewards, const JsonValue& id) {
    auto reward = std::ranges::find(rewards, id["rewardId"].AsInt(),
                                    [](const JsonValue& candidate) { return candidate["rewardId"].AsInt(); });
    if (reward == rewards.end())
        return std::nullopt;
    JsonValue::List passes = (*reward)["rewardPasses"].Items();
    // Compares the stored index, not the position. Once pass 0 of three is taken, pass 2 stands at
    // position 1 but is still found as 2.
    auto pass = std::ranges::find(passes, id["passIndex"].AsInt(),
                                  [](const JsonValue& candidate) { return candidate["rewardPassIndex"].AsInt(); });
    if (pass == passes.end())
        return std::nullopt;
    // Copied before the erase, which invalidates the iterator. The list is a copy too, so it must
    // be set on the reward again to take effect.
    JsonValue taken = *pass;
    passes.erase(pass);
    reward->Set("rewardPasses", passes);
    if (passes.empty())
        rewards.erase(reward);
    return taken;
}

// Derived from the xp total, so the levels gained are the difference between two calls around a
// claim.
int32_t LevelOf(const Possessions& owned) {
    return ProfileUtils::CalculateXpData(static_cast<int32_t>(owned.Amount("xp"))).Lvl;
}

// Claim does not read the rarity, so it has no effect on what is paid.
JsonValue Shown(RewardRarity rarity, JsonValue part) {
    return part.Set("rarity", static_cast<int>(rarity));
}

// Levels 4 and 6 bring a single book, while level 5, a multiple of 5, brings a list of an epic
// card and 50 gems. PendingRewards::Add takes either form.
JsonValue LevelUpReward(int32_t level) {
    using enum RewardContainerType;
    using enum RewardRarity;
    constexpr int32_t LevelsToABetterOne = 5;
    if (level % LevelsToABetterOne != 0)
        return Shown(Common, Goods("cards_any", Book));
    return JsonValue::List{Shown(Epic, Goods("SingleCardEpic", Book)), Shown(Epic, Money("gems", 50))};
}

// All or nothing: passes are first taken from a local copy, and one unknown id ends the request
// before anything is stored or paid. Naming the same pass twice fails too, since the first mention
// has already removed it.
JsonValue AcceptRewards(LocalBackend& backend, const Action& action) {
    JsonValue::List rewards = backend.State("accounts")[action.Ouid]["rewards"].Items();
    JsonValue::List claimed;
    for (const JsonValue& id : action.Body["rewards"].Items()) {
        std::optional<JsonValue> pass = TakePass(rewards, id);
        if (!pass)
            return LocalBackend::Failure(ResultCode::BadParameters);
        claimed.push_back(*pass);
    }
    // Must come before the level-up rewards below. Written later, this list would overwrite the
    // ones they append.
    backend.ChangeState("accounts", action.Ouid).Set("rewards", rewards);

    // One object serves all passes, so each claim works on what the earlier ones have added.
    Possessions owned(backend, action.Ouid);
    int32_t level = LevelOf(owned);
    JsonValue results{JsonValue::List()};
    for (const JsonValue& pass : claimed)
        results.Append(Claim(owned, pass, action.Body["lang"].AsText()));
    // The increment happens before the body runs, so the body sees the level just reached. Going
    // from 4 to 6 adds the rewards for 5 and 6, and without a gain nothing is added.
    while (level++ < LevelOf(owned))
        PendingRewards::Add(backend, action.Ouid, PendingRewards::Source::LevelUp, LevelUpReward(level));
    return JsonValue().Set("results", results);
}

JsonValue GiveTestRewards(LocalBackend& backend, const Action& action) {
    using enum RewardContainerType;
    using enum RewardRarity;
    // Each row becomes one reward, and its parts become passes that can be claimed separately.
    const struct {
        std::string_view Type;
        RewardSource Source;
        JsonValue::List Parts;
    } rewards[] = {
        {"PACKS", RewardSource::Refund, {Goods("cardpack_core", Box).Set("bundleCount", 5)}},
        {"TITLES",
         RewardSource::Quest,
         {Goods("title_weather_wise", Scroll), Shown(Epic, Goods("title_toymaker", Scroll)),
          Shown(Legendary, Goods("title_morning_star", Scroll))}},
        {"CARDS",
         RewardSource::LevelUp,
         {Goods("cards_any", Book), Goods("SingleCardRare", UpgradeBook), Shown(Epic, Goods("SingleCardEpic", Book)),
          Shown(Legendary, Goods("SingleCardLegendary", Book)), Goods("collection_hearth", ZVQBook),
          Goods("cardback_moon", BrennachBook), Goods("cardpack_legendary_tolmere", QuellinBook)}},
        {"DECKS", RewardSource::Campaign, {Goods("deck_preset_night_market", Box)}},
        {"ONBOARDING",
         RewardSource::Campaign,
         {Goods("story_brennach_act_1", StoryScroll), Goods("cards_Strength", StrengthBook),
          Goods("cards_Intelligence", IntelligenceBook), Goods("cards_Willpower", WillpowerBook),
          Goods("cards_Agility", AgilityBook), Goods("cards_Endurance", EnduranceBook)}},
        {"MISC",
         RewardSource::Game,
         {Money("gold", 10), Shown(Epic, Money("gold", 100)), Money("gems", 50), Money("tickets", 1, EventEntry),
          Money("tickets", 3), Shown(Epic, Money("tickets", 7))}},
    };
    std::string type = action.Body["debugRewardType"].AsText();
    for (const auto& reward : rewards) {
        // "ALL" gives one reward per row. An unknown type matches none and still gets the same
        // empty answer.
        if (type == "ALL" || type == reward.Type)
            PendingRewards::Add(backend, action.Ouid, reward.Source, reward.Parts);
    }
    return JsonValue();
}

const BackendPart rewards([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Rewards, "list", [&backend](const Action& action) {
        return JsonValue().Set("rewards", backend.State("accounts")[action.Ouid]["rewards"].Items());
    });
    backend.ForPlayers(EndpointType::Rewards, "acceptReward", &AcceptRewards);
    backend.ForTesters(EndpointType::Rewards, "debugGiveRewards", &GiveTestRewards);
});

}  // namespace

JsonValue PendingRewards::Money(std::string_view currency, int64_t amount, Container container) {
    return JsonValue().Set(currency, amount).Set("rewardContainerType", static_cast<int>(container));
}

JsonValue PendingRewards::Goods(std::string_view bundleKey, Container container) {
    return JsonValue().Set("bundleKey", std::string(bundleKey)).Set("rewardContainerType", static_cast<int>(container));
}

// For goods that the player already has: the mark makes Claim show them without paying them again.
void PendingRewards::AddDelivered(LocalBackend& backend, const std::string& ouid, JsonValue::List content) {
    for (JsonValue& pass : content)
        pass.Set("isDelivered", true);
    Add(backend, ouid, Source::Unknown, std::move(content));
}

void PendingRewards::Add(LocalBackend& backend, const std::string& ouid, Source source, JsonValue content) {
    // One counter serves all accounts, so two players do not get the same reward id.
    int64_t id = backend.State("lastReward").AsInt() + 1;
    backend.ChangeState("lastReward") = id;
    // A single part has no items of its own and is wrapped into a list of one. An empty list would
    // be wrapped as well, so callers need at least one part.
    JsonValue::List passes = content.Items().empty() ? JsonValue::List{content} : content.Items();
    for (int index = 0; JsonValue & pass : passes)
        pass.Set("rewardPassIndex", index++);
    backend.ChangeState("accounts", ouid)
        .Member("rewards")
        .Append(JsonValue().Set("rewardId", id).Set("source", static_cast<int>(source)).Set("rewardPasses", passes));
    // Sent after the reward is stored, so a client that asks for the list in response finds it
    // there. The message itself carries no content.
    backend.Push(ouid, "rewards", "{}");
}

}  // namespace LocalServer
