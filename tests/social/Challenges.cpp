#include <gtest/gtest.h>

#include "services/core/PubSub.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "social/friends/FriendsWin.h"
#include "tests/support/app/ModeJourneys.h"
#include "tests/support/app/Town.h"

namespace {

// Mia and her friend Ben.
struct Rivals : Town {
    Rivals() {
        Backend.Push = [this, toClient = Backend.Push](const auto& ouid, const auto& type, const auto& payload) {
            if (ouid == Ben && type == "challenge")
                BenHeard += JsonValue::Parse(payload)["type"].AsText() + " ";
            toClient(ouid, type, payload);
        };
        EXPECT_TRUE(OpenPanel() && See("_playMatchBtn"));
    }

    void ChallengeBen() {
        if (!Find("_friendsPanel"))
            OpenPanel();
        Press("_playMatchBtn");
        See("FriendsChallengeWin");
        Look("ChallengeOptions");
        Answer("_buttonConfirm");
        Play();
        EXPECT_TRUE(Heard("request "));
    }

    void Play() { Press("PlayWins/_playBtn"); }

    void BenAnswers(const char* type) {
        CallAs(Ben, EndpointType::Matching, "respondchallenge", JsonValue().Set("friendOuid", Ouid).Set("type", type));
    }

    // Exactly these, since the last time.
    testing::AssertionResult Heard(const std::string& types) {
        Until([&] { return BenHeard == types; }, 3);
        Run(0.5);
        const std::string heard = std::exchange(BenHeard, "");
        return heard == types ? testing::AssertionSuccess() : testing::AssertionFailure() << "Ben heard: " << heard;
    }

    bool IsTold(const std::string& text) { return Reads("_genericBodyText", text) && Answer("_buttonConfirm"); }

    const std::string Ben = AddFriend("Ben");
    std::string BenHeard;
};

}  // namespace

TEST(Challenges, AnAcceptedOneLeadsToTheBoard) {
    Rivals game;
    game.ChallengeBen();
    game.BenAnswers("accept");
    game.RequestChallenge(game.Ben, game.Ouid);
    EXPECT_TRUE(game.See("[GameBoard]"));
}

TEST(Challenges, InAMatchReturnOpensTheChatAndTheButtonThePanel) {
    Rivals game;
    game.Press("_friendEntryTemplate");
    game.Press("_inputMessage");
    game.Type("Ready?");
    game.PressKey(Key::Return);
    ASSERT_TRUE(game.StartMatch() && game.Until([] { return FriendsWin::Current() != nullptr; }) &&
                game.See("_endTurn"));

    game.PressKey(Key::Return);
    ASSERT_TRUE(game.See("_chatWin", 1));
    game.Press("_inputMessage");
    game.Type("Good luck");
    game.PressKey(Key::Return);
    game.Run(0.2);
    ASSERT_TRUE(game.Find("_chatWin"));
    game.PressKey(Key::Return);
    EXPECT_FALSE(game.Find("_chatWin"));

    game.Run(8);
    ASSERT_TRUE(game.OpenPanel() && game.See("_viewBtn"));
    EXPECT_FALSE(game.Find("_playMatchBtn"));
    game.Run(0.5);
    game.TakePicture("FriendsInMatch");
}

TEST(Challenges, TheChallengerIsToldHowItEnded) {
    Rivals game;
    const std::pair<const char*, const char*> endings[] = {
        {"decline", "Ben has no time"}, {"busy", "can't begin right now"}, {"locked", "Ben is still learning"}};
    for (auto [type, text] : endings) {
        game.ChallengeBen();
        game.BenAnswers(type);
        EXPECT_TRUE(game.IsTold(text)) << type;
        EXPECT_TRUE(game.Services().Matching->CurrentMatchRequestId().empty());
        ASSERT_TRUE(Journey::IsHome(game));
    }

    game.ChallengeBen();
    Journey::Escape(game);
    EXPECT_TRUE(game.Heard("cancel "));
    ASSERT_TRUE(Journey::IsHome(game));

    // Only Ben's "accept" would restart the minute.
    const std::string zoe = game.AddFriend("Zoe");
    game.ChallengeBen();
    game.Run(50);
    PubSub::CallHandlers("challenge", JsonValue().Set("ouid", zoe).Set("type", "accept").Write());
    EXPECT_FALSE(game.See("_genericBodyText", 8));
    EXPECT_TRUE(game.See("_genericBodyText", 3) && game.IsTold("was called off") && game.Heard("cancel "));
}

TEST(Challenges, TheChallengedAnswersOnce) {
    Rivals game;
    for (const char* button : {"_buttonCancel", "_buttonClose"}) {
        game.RequestChallenge(game.Ben, game.Ouid);
        game.Answer(button);
        EXPECT_TRUE(game.Heard("decline "));
    }

    game.RequestChallenge(game.Ben, game.Ouid);
    ASSERT_TRUE(game.Reads("_genericBodyText", "challenges you"));
    game.Look("Challenged");
    game.CallAs(game.Ben, EndpointType::Matching, "cancel", JsonValue().Set("friendOuid", game.Ouid));
    EXPECT_TRUE(game.Heard("decline ") && game.IsTold("Ben has called off"));
    EXPECT_FALSE(Journey::HasDialog());

    game.Press("_doNotDisturbToggle");
    game.RequestChallenge(game.Ben, game.Ouid);
    EXPECT_TRUE(game.Heard("busy "));
    game.BenAnswers("busy");
    EXPECT_TRUE(game.Heard(""));
    game.Press("_doNotDisturbToggle");

    // It ends for both, also when a greeting of the menu has led on to another screen meanwhile.
    game.RequestChallenge(game.Ben, game.Ouid);
    game.Answer("_buttonConfirm");
    EXPECT_TRUE(game.Heard("accept "));
    game.Services().Presence->SetPresence(Town::Status::instore);
    game.CallAs(game.Ben, EndpointType::Matching, "cancel", JsonValue().Set("friendOuid", game.Ouid));
    EXPECT_TRUE(game.IsTold("Ben has called off"));
    game.Services().Presence->SetPresence(Town::Status::online);

    game.RequestChallenge(game.Ben, game.Ouid);
    game.Answer("_buttonConfirm");
    EXPECT_TRUE(game.Heard("accept "));
    game.Play();
    EXPECT_TRUE(game.See("[GameBoard]"));
}

TEST(Challenges, AnUnfinishedFirstRunIsLocked) {
    Rivals game;
    game.Backend.ChangeState("accounts").Member(game.Ouid).Set("onboardingProgressFlags", 0b111110);
    game.Services().Profile->Refresh();
    game.Run(0.5);
    game.RequestChallenge(game.Ben, game.Ouid);
    EXPECT_TRUE(game.Heard("locked "));
}
