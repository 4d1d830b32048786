/*
 * Queues rewards on accounts and grants their contents when the client claims them. Add stores the
 * parts under a new id and notifies the client; AcceptRewards takes the claimed parts out of the
 * account's list, tells the quest log, and then credits each part through Claim. Goods that were
 * granted elsewhere go through the same queue with a flag that lets the claim show them without
 * granting them again. Experience from a claim can raise the level, which queues further rewards.
 */
#include "localserver/progress/PendingRewards.h"

#include <algorithm>

#include "base/MurmurHash3.h"
#include "localserver/Texts.h"
#include "localserver/progress/QuestLog.h"
#include "localserver/shop/Bundles.h"

namespace LocalServer {

// Rewards are claimed part by part; one whose parts are all claimed is gone.

namespace {

using PendingRewards::Goods;
using PendingRewards::Money;

std::vector<RewardItem> Deliver(Possessions& owned, const RewardPart& part, const std::string& language) {
    if (!part.isDelivered)
        return Bundles::Deliver(owned, part.bundleKey, part.bundleCount);
    // The shop has delivered these when they were bought.
    std::vector<RewardItem> items = part.items;
    // The stored description gives way to a text in the language of the claim. A delivered title
    // needs at least one item, as at() throws on an empty list.
    if (part.bundleKey.starts_with("title_"))
        items.at(0).description = Texts::Get(language, "titles.bought");
    return items;
}

// Grants one part and answers what the client shows for it. The part is a copy, because the steps
// below change it.
JsonValue Claim(Possessions& owned, RewardPart part, const std::string& language) {
    // A count of zero or less is taken as one, so that the products below don't lose the content
    // of the bundle.
    part.bundleCount = std::max<int64_t>(1, part.bundleCount);
    // Some bundles are paid in gold instead. The key is then cleared, so that the bundle isn't
    // delivered on top of the gold, and the answer holds currencies only.
    if (int64_t gold = part.isDelivered ? 0 : Bundles::GoldInPlaceOf(owned, part.bundleKey)) {
        part.gold += gold;
        part.bundleKey.clear();
    }
    JsonValue result;
    for (Currency currency : {Currency::xp, Currency::gold, Currency::gems, Currency::tickets}) {
        if (!part.isDelivered)
            owned.Add(currency, part.Of(currency));
        result.Set(ToString(currency), part.Of(currency));
    }
    if (part.bundleKey.empty())
        return result;
    // The answer adds the bundle's own currency to that of the part: 10 gold and a bundle with 20
    // gold, taken twice, show as 50. This replaces the gold and gems that the loop has set.
    const Bundles::Summary content = Bundles::Summarize(part.bundleKey);
    return result.Set("gold", part.gold + content.Gold * part.bundleCount)
        .Set("gems", part.gems + content.Gems * part.bundleCount)
        .Set("bundleTypeHash", MurmurHash3::Hash(part.bundleKey))
        .Set("bundleCount", part.bundleCount)
        .Set("items", StoredForm::ToJson(Deliver(owned, part, language)));
}

// None when there is no such part.
std::optional<RewardPart> TakePart(std::vector<PendingReward>& rewards, const JsonValue& id) {
    const auto reward = std::ranges::find(rewards, id["rewardId"].AsInt(), &PendingReward::rewardId);
    if (reward == rewards.end())
        return std::nullopt;
    std::vector<RewardPart>& parts = reward->rewardPasses;
    // Parts keep their index when others are claimed: once part 0 of three is gone, the rest are
    // still 1 and 2. So the index is searched for and not used as a position.
    const auto part = std::ranges::find(parts, id["passIndex"].AsInt(), &RewardPart::rewardPassIndex);
    if (part == parts.end())
        return std::nullopt;
    // Moved out before the erase, which ends the life of the element or puts another one in its
    // place.
    RewardPart taken = std::move(*part);
    parts.erase(part);
    // The parts live inside the reward, so they can't be used after this erase.
    if (parts.empty())
        rewards.erase(reward);
    return taken;
}

// Works on a copy and returns it, so that it can wrap Goods or Money inside a list of parts.
RewardPart Shown(RewardRarity rarity, RewardPart part) {
    part.rarity = rarity;
    return part;
}

std::vector<RewardPart> LevelUpReward(int32_t level) {
    using enum RewardContainerType;
    using enum RewardRarity;
    constexpr int32_t LevelsToABetterOne = 5;
    // Level 10 gives an epic card and 50 gems, level 11 a single book of cards.
    if (level % LevelsToABetterOne != 0)
        return {Goods("cards_any", Book)};
    return {Shown(Epic, Goods("SingleCardEpic", Book)), Shown(Epic, Money(Currency::gems, 50))};
}

JsonValue AcceptRewards(LocalBackend& backend, const Action& action) {
    // A copy, so that a bad id fails the whole request with the account unchanged. The same part
    // named twice fails too, since the first time has taken it out.
    std::vector<PendingReward> rewards = backend.AccountOf(action.Ouid).rewards;
    std::vector<RewardPart> claimed;
    for (const JsonValue& id : action.Body["rewards"].Items()) {
        std::optional<RewardPart> part = TakePart(rewards, id);
        if (!part)
            return LocalBackend::Failure(ResultCode::BadParameters);
        claimed.push_back(std::move(*part));
    }
    // This replaces the whole list, so it has to come before the steps below that can add new
    // rewards to the account; later it would wipe them out.
    backend.ChangeAccount(action.Ouid).rewards = std::move(rewards);
    // Told at once: a completed quest whose reward is no longer waiting would get another one.
    QuestLog::FinishPaid(backend, action.Ouid, claimed);

    Possessions owned(backend, action.Ouid);
    // Read before the claims add experience, to be compared with the level after them.
    int32_t level = owned.Level();
    JsonValue results{JsonValue::List()};
    for (const RewardPart& part : claimed)
        results.Append(Claim(owned, part, action.Body["lang"].AsText()));
    // Each level gained gets its own reward. From level 3 to 5, the body runs with level 4 and
    // then with 5, because the increment comes before it.
    while (level++ < owned.Level())
        PendingRewards::Add(backend, action.Ouid, PendingRewards::Source::LevelUp, LevelUpReward(level));
    return JsonValue().Set("results", results);
}

JsonValue GiveTestRewards(LocalBackend& backend, const Action& action) {
    using enum RewardContainerType;
    using enum RewardRarity;
    const struct {
        std::string_view Type;
        RewardSource Source;
        std::vector<RewardPart> Parts;
    } rewards[] = {
        {"PACKS", RewardSource::Refund, {Goods("cardpack_core", Box, 5)}},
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
         {Money(Currency::gold, 10), Shown(Epic, Money(Currency::gold, 100)), Money(Currency::gems, 50),
          Money(Currency::tickets, 1, EventEntry), Money(Currency::tickets, 3),
          Shown(Epic, Money(Currency::tickets, 7))}},
    };
    std::string type = action.Body["debugRewardType"].AsText();
    for (const auto& reward : rewards) {
        // Each matching row becomes one reward with all its parts. An unknown type adds nothing
        // and still gets an empty answer.
        if (type == "ALL" || type == reward.Type)
            PendingRewards::Add(backend, action.Ouid, reward.Source, reward.Parts);
    }
    return JsonValue();
}

const BackendPart rewards([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Rewards, "list", [&backend](const Action& action) {
        return JsonValue().Set("rewards", StoredForm::ToJson(backend.AccountOf(action.Ouid).rewards));
    });
    backend.ForPlayers(EndpointType::Rewards, "acceptReward", &AcceptRewards);
    backend.ForTesters(EndpointType::Rewards, "debugGiveRewards", &GiveTestRewards);
});

}  // namespace

RewardPart PendingRewards::Money(Currency currency, int64_t amount, Container container) {
    RewardPart part{.rewardContainerType = container};
    part.Of(currency) = amount;
    return part;
}

// Copies the key, so the text behind the view need not outlive the call.
RewardPart PendingRewards::Goods(std::string_view bundleKey, Container container, int64_t count) {
    return {.rewardContainerType = container, .bundleKey = std::string(bundleKey), .bundleCount = count};
}

void PendingRewards::AddDelivered(LocalBackend& backend, const std::string& ouid, std::vector<RewardPart> parts) {
    // The flag keeps Claim from adding the currencies and from delivering the bundle a second
    // time.
    for (RewardPart& part : parts)
        part.isDelivered = true;
    Add(backend, ouid, Source::Unknown, std::move(parts));
}

void PendingRewards::Add(LocalBackend& backend, const std::string& ouid, Source source, std::vector<RewardPart> parts) {
    // Overwrites any index that the caller has set, as TakePart finds parts by these numbers.
    for (int64_t index = 0; RewardPart & part : parts)
        part.rewardPassIndex = index++;
    // The counter is shared by all accounts and stored with the state. After 7 the next reward is
    // 8, and 8 is what stays stored.
    const int64_t id = ++backend.Change(&StoredState::lastReward);
    backend.ChangeAccount(ouid).rewards.push_back({.rewardId = id, .source = source, .rewardPasses = std::move(parts)});
    // Sent once the reward is stored. The message carries no data; the list call gives the
    // rewards.
    backend.Push(ouid, "rewards", "{}");
}

}  // namespace LocalServer
