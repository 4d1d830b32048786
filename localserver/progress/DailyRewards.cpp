#include "base/DateTime.h"
#include "base/Lists.h"
#include "base/MurmurHash3.h"
#include "localserver/Today.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/shop/Bundles.h"

namespace LocalServer {

// One reward for each day of the month on which the player comes, in a fixed order.

namespace {

struct Day {
    const char* DisplayKey;
    Currency Money;
    int Amount;
    // Given in place of money.
    const char* Bundle = "";
};
constexpr Day Schedule[] = {
    {"GoldBag", Currency::gold, 25},
    {"GemBag", Currency::gems, 50},
    {"GoldBag", Currency::gold, 50},
    {"CoreCardPack", {}, 1, "cardpack_core"},
    {"GoldBag", Currency::gold, 50},
    {"GemBag", Currency::gems, 100},
    {"GoldBag", Currency::gold, 75},
    {"CoreCardPack", {}, 1, "cardpack_core"},
    {"GoldBag", Currency::gold, 100},
    {"GemBag", Currency::gems, 200},
    {"GoldBag", Currency::gold, 150},
    {"CoreCardPack", {}, 2, "cardpack_core"},
    {"Tickets", Currency::tickets, 1},
    {"SingleCardRare", {}, 1, "SingleCardRare"},
    {"GoldBag", Currency::gold, 75},
    {"GemBag", Currency::gems, 100},
    {"VardenCardPack", {}, 1, "cardpack_varden"},
    {"GoldBag", Currency::gold, 100},
    {"Title", {}, 1, "title_voice_of_the_hush"},
    {"GemBag", Currency::gems, 150},
    {"SingleCardEpic", {}, 1, "SingleCardEpic"},
    {"GoldBag", Currency::gold, 100},
    {"Tickets", Currency::tickets, 2},
    {"GemBag", Currency::gems, 200},
    {"SorvaneCardPack", {}, 2, "cardpack_sorvane"},
    {"GoldBag", Currency::gold, 200},
    {"CardBack", {}, 1, "cardback_tide"},
    {"SingleCardLegendary", {}, 1, "SingleCardLegendary"},
};

enum Visibility { Visible = 1, Mystery, MysteryCard };

// Packs and cards stay a surprise until their day.
Visibility VisibilityOf(const Day& day) {
    const std::string_view bundle = day.Bundle;
    return bundle.starts_with("SingleCard") ? MysteryCard : bundle.starts_with("cardpack_") ? Mystery : Visible;
}

// The place of the next reward. A new month begins anew, and so does the day after the last reward.
int64_t FindNext(const DailyRewardRecord& progress) {
    constexpr size_t Month = sizeof("2031-05") - 1;
    const bool isSameMonth = progress.lastDay.substr(0, Month) == Today().substr(0, Month);
    return isSameMonth ? progress.delivered % std::ssize(Schedule) : 0;
}

// What a player gets who has the title or the card back of that day already.
Day GoldFor(int64_t amount) {
    return {"GoldBag", Currency::gold, static_cast<int>(amount)};
}

JsonValue List(const DailyRewardRecord& progress, const Possessions& owned) {
    const bool isTodayDone = progress.lastDay == Today();
    // Before the next reward there are as many as its place, which counts from 0.
    const int64_t delivered = isTodayDone ? progress.delivered : FindNext(progress);
    JsonValue rewards{JsonValue::List()};
    int64_t index = 0;
    for (const Day& usual : Schedule) {
        index++;
        // In place of the reward: as it was given, or as it would be given now. Mostly 0.
        const int64_t gold =
            index <= delivered ? Lists::ValueAt(progress.inGold, index) : Bundles::GoldInPlaceOf(owned, usual.Bundle);
        const Day day = gold > 0 ? GoldFor(gold) : usual;
        rewards.Append(JsonValue()
                           .Set("scheduleKey", "day_" + std::to_string(index))
                           .Set("preRewardedVisibility", VisibilityOf(day))
                           .Set("displayKey", day.DisplayKey)
                           .Set("amount", day.Amount)
                           .Set("delivered", index <= delivered)
                           .Set("deliveredToday", isTodayDone && index == delivered));
    }
    return JsonValue().Set("rewards", rewards);
}

// The last night of each month.
bool IsLanternNight() {
    return DateTime::UtcNow().AddDays(1).Day() == 1;
}

// Gives the cards of this night that the player lacks.
void GiveForLanternNight(const Possessions& owned) {
    constexpr std::pair<std::string_view, const char*> Gifts[] = {
        {"festive_coal_scrapper", "card_festive_coal_scrapper"}, {"prize_goose", "premium_card_prize_goose"}};
    std::vector<RewardPart> parts;
    for (const auto& [card, bundle] : Gifts) {
        if (owned.CopiesOf(MurmurHash3::Hash(card)).Total() == 0)
            parts.push_back(PendingRewards::Goods(bundle, RewardContainerType::Book));
    }
    if (!parts.empty())
        PendingRewards::Add(owned.Backend(), owned.Ouid(), PendingRewards::Source::Unknown, parts);
}

JsonValue Accept(LocalBackend& backend, const std::string& ouid) {
    if (backend.AccountOf(ouid).dailyRewards.lastDay == Today())
        return LocalBackend::Failure(ResultCode::BadParameters);
    DailyRewardRecord& progress = backend.ChangeAccount(ouid).dailyRewards;
    const int64_t index = FindNext(progress);
    progress.delivered = index + 1;
    progress.lastDay = Today();
    if (index == 0)
        progress.inGold.clear();

    Possessions owned(backend, ouid);
    Day day = Schedule[index];
    if (int64_t gold = Bundles::GoldInPlaceOf(owned, day.Bundle)) {
        day = GoldFor(gold);
        progress.inGold[index + 1] = gold;
    }
    if (IsLanternNight())
        GiveForLanternNight(owned);
    JsonValue result;
    if (*day.Bundle)
        return JsonValue().Set(
            "result", result.Set("items", StoredForm::ToJson(Bundles::Deliver(owned, day.Bundle, day.Amount))));
    owned.Add(day.Money, day.Amount);
    return JsonValue().Set("result", result.Set(ToString(day.Money), day.Amount));
}

const BackendPart dailyRewards([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::DailyRewards, "list", [&backend](const Action& action) {
        return List(backend.AccountOf(action.Ouid).dailyRewards, {backend, action.Ouid});
    });
    backend.ForPlayers(EndpointType::DailyRewards, "acceptReward",
                       [&backend](const Action& action) { return Accept(backend, action.Ouid); });
});

}  // namespace

}  // namespace LocalServer
