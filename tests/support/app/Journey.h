#pragma once

#include <gtest/gtest.h>

#include "base/JsonValue.h"
#include "engine/ui/Button.h"
#include "menu/StateMachine.h"
#include "store/rewards/RewardContainer.h"
#include "tests/support/app/TestGame.h"
#include "tests/support/localserver/Visitor.h"
#include "ui/windows/WinManager.h"

// Steps that journeys through the menus share.
namespace Journey {

inline bool CanPress(std::string_view name) {
    auto object = TestGame::Find(name);
    return object && object->GetComponent<Selectable>()->IsInteractable();
}

inline bool IsGone(TestGame& game, std::string_view name) {
    return game.Until([&] { return !game.Find(name); });
}

inline bool IsHome(TestGame& game) {
    return game.Reach("MainMenu") && game.Until([] { return CanPress("_controls/_playBtn"); });
}

inline bool HasDialog() {
    // Between two scenes there are no windows.
    Ref<WinManager> windows = WinManager::Instance();
    return windows && windows->PopupCount() > 0;
}

inline void PressAll(TestGame& game, std::initializer_list<std::string_view> names) {
    for (std::string_view name : names)
        ASSERT_TRUE(game.Press(name));
}

// Through what follows a match, until that control takes presses.
inline bool PressOnUntil(TestGame& game, std::string_view name) {
    for (int step = 0; step < 90 && !CanPress(name); step++) {
        game.Run(1);
        if (TestGame::Find("_clickAnywhereLbl"))
            game.Click(TestGame::Find("_clickAnywhereBtn"));
        else if (TestGame::Find("QuestWin"))
            game.Click(TestGame::Find("QuestWin/_hint"));
    }
    return CanPress(name);
}

// Opens all that the rewards screen brings, until it leads on.
inline void TakeRewards(TestGame& game) {
    ASSERT_TRUE(game.Reach("RewardsState"));
    for (int step = 0; step < 60 && game.CurrentState() == "RewardsState"; step++) {
        game.Run(1);
        // Decks and collections list their cards in windows of their own.
        auto list = game.Find("NewDeckRewardsWin/_closeBtn");
        if (!list)
            list = game.Find("CollectionRewardsWin/_closeBtn");
        if (list) {
            game.PressAt(list);
            continue;
        }
        if (auto button = game.Find("_clickAnywhereBtn"))
            game.PressAt(button);
        for (const auto& container : SceneObject::FindAll<RewardContainer>()) {
            if (container && !container->IsOpened())
                game.PressAt(container);
        }
    }
}

// Another player asks for a match against people, with her first deck.
inline void Join(TestGame& game, const std::string& ouid, MatchMode mode, int64_t eventId = 0) {
    JsonValue request = game.CallAs(ouid, EndpointType::Matching, "reserve", {});
    request.Set("deckId", 1)
        .Set("eventId", eventId)
        .Set("matchType", static_cast<int>(MatchType::Multi))
        .Set("matchMode", static_cast<int>(mode));
    game.CallAs(ouid, EndpointType::Matching, "add", request);
}

// Once the match is ready: the other player comes to it and gives up.
inline void ComeAndConcede(TestGame& game, const std::string& ouid) {
    Visitor player(game.CallAs(ouid, EndpointType::Matching, "rejoin", {})["gameReadyPlayerClient"]);
    EXPECT_TRUE(game.Until([&] { return player.HasBegun(); }));
    game.CallAs(ouid, EndpointType::Matching, "rejoindeny", {});
}

// Past the screens: buys a run unless there is one, and takes the first of all that is offered.
inline void Draft(TestGame& game, const std::string& ouid, const std::string& type, int mostPicks = INT_MAX) {
    auto act = [&](const std::string& action, JsonValue body) -> JsonValue {
        const JsonValue answer = game.CallAs(ouid, EndpointType::Arena, action, body.Set("arenaType", type));
        const JsonValue::List& runs = answer["clientData"]["instances"].Items();
        const auto run =
            std::ranges::find(runs, JsonValue(type), [](const JsonValue& each) { return each["arenaType"]; });
        return run == runs.end() ? JsonValue() : *run;
    };
    JsonValue run = act("fetchActiveArenaInstances", {});
    if (run.IsNull())
        run = act("purchaseArena", JsonValue().Set("currencyType", "gold"));
    if (run["selectedClassTypeHash"].AsInt() == 0)
        run = act("selectClassType", JsonValue().Set("classTypeHash", run["potentialClassTypeHashes"][0]));
    while (run["cardSelectionTypeHashes"].Size() > 0 && mostPicks-- > 0)
        run = act("selectCard", JsonValue().Set("cardTypeHash", run["cardSelectionTypeHashes"][0]));
}

// Presses the key after a while, because windows that are still opening would swallow it.
inline void Escape(TestGame& game) {
    game.Run(0.7);
    game.PressKey(Key::Escape);
}

}  // namespace Journey
