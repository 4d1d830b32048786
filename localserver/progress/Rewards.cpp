#include <algorithm>

#include "base/MurmurHash3.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/shop/Bundles.h"

namespace LocalServer {

// Rewards are claimed part by part; one whose parts are all claimed is gone.

namespace {

constexpr const char* Currencies[] = {"xp", "gold", "gems", "tickets"};

JsonValue Claim(Possessions& owned, const JsonValue& pass) {
    JsonValue result;
    for (const char* currency : Currencies) {
        owned.Add(currency, pass[currency].AsInt());
        result.Set(currency, pass[currency].AsInt());
    }
    std::string bundle = pass["bundleKey"].AsText();
    if (bundle.empty())
        return result.Set("items", JsonValue::List());
    int64_t count = pass["bundleCount"].AsInt(1);
    return result.Set("gold", result["gold"].AsInt() + Bundles::Summarize(bundle).Gold * count)
        .Set("bundleTypeHash", MurmurHash3::Hash(bundle))
        .Set("bundleCount", count)
        .Set("items", Bundles::Deliver(owned, bundle, count));
}

JsonValue Accept(LocalBackend& backend, const Action& action) {
    JsonValue::List rewards = backend.State("accounts")[action.Ouid]["rewards"].Items();
    JsonValue::List claimed;
    for (const JsonValue& id : action.Body["rewards"].Items()) {
        auto reward = std::ranges::find(rewards, id["rewardId"].AsInt(),
                                        [](const JsonValue& candidate) { return candidate["rewardId"].AsInt(); });
        // There is one part in each reward here.
        if (reward == rewards.end() || id["passIndex"].AsInt() != 0)
            return LocalBackend::Failure(ResultCode::BadParameters);
        claimed.push_back((*reward)["rewardPasses"][0]);
        rewards.erase(reward);
    }
    backend.ChangeState("accounts").Member(action.Ouid).Set("rewards", rewards);
    Possessions owned(backend, action.Ouid);
    JsonValue results{JsonValue::List()};
    for (const JsonValue& pass : claimed)
        results.Append(Claim(owned, pass));
    return JsonValue().Set("results", results);
}

JsonValue GiveTestRewards(LocalBackend& backend, const Action& action) {
    if (!backend.State("accounts")[action.Ouid]["allowTP"].AsBool())
        return LocalBackend::Failure(ResultCode::Unauthorized);
    struct TestReward {
        std::string_view Type;
        JsonValue Content;
    };
    const TestReward rewards[] = {
        {"PACKS", JsonValue().Set("bundleKey", "cardpack_core").Set("bundleCount", 5).Set("rewardContainerType", 9)},
        {"TITLES", JsonValue().Set("bundleKey", "title_weather_wise").Set("rewardContainerType", 10)},
        {"MISC", JsonValue().Set("gold", 100).Set("rewardContainerType", 1)},
        {"MISC", JsonValue().Set("tickets", 1)},
    };
    std::string type = action.Body["debugRewardType"].AsText();
    for (const TestReward& reward : rewards) {
        if (type == "ALL" || type == reward.Type)
            PendingRewards::Add(backend, action.Ouid, PendingRewards::Source::Refund, reward.Content);
    }
    return JsonValue(JsonValue::Object());
}

const BackendPart rewards([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Rewards, "list", [&backend](const Action& action) {
        return JsonValue().Set("rewards", backend.State("accounts")[action.Ouid]["rewards"].Items());
    });
    backend.ForPlayers(EndpointType::Rewards, "acceptReward",
                       [&backend](const Action& action) { return Accept(backend, action); });
    backend.ForPlayers(EndpointType::Rewards, "debugGiveRewards",
                       [&backend](const Action& action) { return GiveTestRewards(backend, action); });
});

}  // namespace

void PendingRewards::Add(LocalBackend& backend, const std::string& ouid, Source source, JsonValue content) {
    int64_t id = backend.State("lastReward").AsInt() + 1;
    backend.ChangeState("lastReward") = id;
    content.Set("rewardPassIndex", 0);
    backend.ChangeState("accounts")
        .Member(ouid)
        .Member("rewards")
        .Append(JsonValue()
                    .Set("rewardId", id)
                    .Set("source", static_cast<int>(source))
                    .Set("rewardPasses", JsonValue::List{content}));
    backend.Push(ouid, "rewards", "{}");
}

}  // namespace LocalServer
