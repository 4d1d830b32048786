/*
 * Runs coroutines and checks in which frame they go on and what ends them: completion, a fault, a
 * stop, deactivation or destruction. The routines of Actor append to told, and a Guard among their
 * locals adds "released" when the coroutine's frame is destroyed, so progress and cleanup show in
 * one list. A test starts a routine, steps the client if needed and takes told, in which the order
 * counts.
 */
#include <memory>

#include <gtest/gtest.h>

#include "engine/CoroutineHandler.h"
#include "engine/GameTime.h"
#include "tests/support/engine/TestClient.h"

namespace {

using Story = std::vector<std::string>;

// Says at its end of life that the locals of a routine are gone.
struct Guard {
    ~Guard() { Told.push_back("released"); }
    Story& Told;
};

class Actor : public Component {
    DESCRIBED(Actor, Component)

public:
    // The text and the wait are taken by value because the coroutine goes on after the call has
    // returned; told is a reference and must outlive it.
    Routine Say(Story& told, std::string text, RoutineWait wait) {
        Guard guard{told};
        co_await std::move(wait);
        told.push_back(text);
    }
    Routine SayAfter(Story& told, std::string text, RoutineHandle other) {
        co_await other;
        told.push_back(text);
    }
    Routine SayAfterAnother(Story& told, std::string text, Ref<Actor> other, RoutineWait wait) {
        // The inner routine is a member of the other actor, so destroying that one ends it, while
        // this routine goes on.
        co_await other->Say(told, "other", std::move(wait));
        told.push_back(text);
    }
    Routine Fail(Story& told, int frames) {
        Guard guard{told};
        for (int i = 0; i < frames; i++)
            co_await NextFrame();
        throw std::runtime_error("stumbled");
    }
    Routine HideItself(Story& told) {
        Guard guard{told};
        co_await NextFrame();
        Object().SetActive(false);
        told.push_back("the step goes on");
        // The object is inactive by now, so this wait never ends and the guard is released here.
        co_await NextFrame();
        told.push_back("never");
    }
    // Runs once, among the per-frame callbacks.
    std::function<void()> InFrame;

private:
    void EachFrame() override {
        if (InFrame)
            std::exchange(InFrame, nullptr)();
    }
};
DESCRIBE(Actor) {}

class RoutinesTest : public testing::Test {
protected:
    Story TakeTold() { return std::exchange(told, {}); }
    // Frames of 0.01 seconds from here on until the first line is told.
    int FramesUntilTold() {
        // Lines told earlier must not count. The result is -1 if 999 frames bring nothing.
        told.clear();
        for (int frames = 1; frames < 1000; frames++) {
            client.Step(0.01);
            if (!told.empty())
                return frames;
        }
        return -1;
    }

    // The order of these members matters: told is destroyed last, so guards released while the
    // client is taken down can still write to it, and actor can only be made once client exists.
    Story told;
    TestClient client;
    Ref<Actor> actor = client.Add<Actor>("actor");
};

TEST_F(RoutinesTest, RunsAtOnceUpToItsFirstWait) {
    auto handle = actor->StartRoutine(actor->Say(told, "at once", WaitUntil([] { return true; })));
    EXPECT_EQ(TakeTold(), (Story{"at once", "released"}));
    EXPECT_FALSE(handle.IsRunning());
}

TEST_F(RoutinesTest, WaitsEndInTheirFrame) {
    int asked = 0;
    struct {
        const char* Name;
        RoutineWait Wait;
        int Frames;
    } cases[] = {
        {"next frame", NextFrame(), 1},    {"0 seconds", WaitSeconds(0), 1},
        {"seconds", WaitSeconds(0.1f), 5}, {"real seconds", WaitRealSeconds(0.1f), 10},
        {"end of frame", EndOfFrame(), 1}, {"until", WaitUntil([&] { return ++asked > 3; }), 3},
    };
    // At scale 2 a frame of 0.01 seconds is 0.02 of game time, so 0.1 seconds take 5 frames and
    // 0.1 real seconds take 10. The question is first asked at the start, so its fourth asking,
    // the first that is true, falls in frame 3.
    GameTime::SetScale(2);
    for (auto& [name, wait, frames] : cases) {
        actor->StartRoutine(actor->Say(told, name, std::move(wait)));
        EXPECT_EQ(FramesUntilTold(), frames) << name;
    }
}

TEST_F(RoutinesTest, WaitsBegunBeforeTheRoutinesOfAFrameEndInTheNext) {
    client.Step();
    // EachFrame comes ahead of the routines in a frame, so these waits could wrongly end in the
    // very frame they began in.
    actor->InFrame = [&] {
        actor->StartRoutine(actor->Say(told, "next frame", NextFrame()));
        actor->StartRoutine(actor->Say(told, "0 seconds", WaitSeconds(0)));
    };
    client.Step();
    EXPECT_EQ(TakeTold(), Story());
    client.Step();
    EXPECT_EQ(TakeTold(), (Story{"next frame", "released", "0 seconds", "released"}));
}

TEST_F(RoutinesTest, GameTimeStandsStillAtScaleZero) {
    GameTime::SetScale(0);
    actor->StartRoutine(actor->Say(told, "game", WaitSeconds(1)));
    actor->StartRoutine(actor->Say(told, "real", WaitRealSeconds(1)));
    client.Run(10);
    EXPECT_EQ(TakeTold(), (Story{"real", "released"}));
}

TEST_F(RoutinesTest, NestedRoutinesCostNoFrame) {
    actor->StartRoutine(actor->SayAfterAnother(told, "outer", actor, WaitUntil([] { return true; })));
    // No step was made, and the locals of the inner routine are released before the outer one goes
    // on.
    EXPECT_EQ(TakeTold(), (Story{"other", "released", "outer"}));

    actor->StartRoutine(actor->SayAfterAnother(told, "outer", actor, NextFrame()));
    client.Step();
    EXPECT_EQ(TakeTold(), (Story{"other", "released", "outer"}));
}

TEST_F(RoutinesTest, SeveralMayWaitForOne) {
    auto awaited = actor->StartRoutine(actor->Say(told, "awaited", WaitSeconds(0.1f)));
    actor->StartRoutine(actor->SayAfter(told, "first", awaited));
    actor->StartRoutine(actor->SayAfter(told, "second", awaited));
    client.Run(0.1);
    // Both waiters go on in the frame in which the awaited routine ends, in the order they were
    // started.
    EXPECT_EQ(TakeTold(), (Story{"awaited", "released", "first", "second"}));
}

TEST_F(RoutinesTest, WhatHasEndedIsNotWaitedFor) {
    auto ended = actor->StartRoutine(actor->Say(told, "ended", WaitSeconds(0.1f)));
    client.Run(0.1);
    EXPECT_EQ(TakeTold(), (Story{"ended", "released"}));
    // Needs no step, whereas an empty handle costs one frame.
    actor->StartRoutine(actor->SayAfter(told, "at once", ended));
    EXPECT_EQ(TakeTold(), Story{"at once"});
}

TEST_F(RoutinesTest, WaitingForNoneTakesAFrame) {
    actor->StartRoutine(actor->SayAfter(told, "none", {}));
    EXPECT_EQ(FramesUntilTold(), 1);
}

TEST_F(RoutinesTest, WaitersGoOnAfterAFault) {
    auto handle = actor->StartRoutine(actor->Fail(told, 2));
    actor->StartRoutine(actor->SayAfter(told, "goes on", handle));
    // Fail throws in the second step, but its waiter goes on only in the third. After a normal end
    // it would go on in the same frame.
    client.Step();
    client.Step();
    EXPECT_EQ(TakeTold(), Story{"released"});
    client.Step();
    EXPECT_EQ(TakeTold(), Story{"goes on"});
    EXPECT_EQ(client.TakeErrors(), std::vector<std::string>{"std::runtime_error: stumbled"});
}

TEST_F(RoutinesTest, WaitersGoOnAfterAStop) {
    auto handle = actor->StartRoutine(actor->Say(told, "never", WaitSeconds(9)));
    actor->StartRoutine(actor->SayAfter(told, "goes on", handle));
    // Releases the locals at once; the waiter needs the next frame.
    handle.Stop();
    EXPECT_EQ(TakeTold(), Story{"released"});
    client.Step();
    EXPECT_EQ(TakeTold(), Story{"goes on"});
    handle.Stop();
}

TEST_F(RoutinesTest, AQuestionThatThrowsEndsOnlyItsRoutine) {
    int asked = 0;
    // The first asking, at the start, gives false; the second, in the first frame, throws. The
    // routine started after it still gets its turn.
    auto question = [&] { return ++asked == 2 ? throw std::runtime_error("no answer") : false; };
    actor->StartRoutine(actor->Say(told, "never", WaitUntil(question)));
    actor->StartRoutine(actor->Say(told, "other", NextFrame()));
    client.Run(1);
    EXPECT_EQ(TakeTold(), (Story{"released", "other", "released"}));
    EXPECT_EQ(client.TakeErrors(), std::vector<std::string>{"std::runtime_error: no answer"});
}

TEST_F(RoutinesTest, DeactivationEndsRoutinesForGood) {
    auto handle = actor->StartRoutine(actor->Say(told, "never", WaitSeconds(1)));
    actor->SetEnabled(false);
    // Disabling the component leaves the routine running. The object's deactivation ends it, and
    // waking the object does not bring it back.
    EXPECT_TRUE(handle.IsRunning());
    actor->Object().SetActive(false);
    EXPECT_FALSE(handle.IsRunning());
    actor->Object().SetActive(true);
    client.Run(2);
    EXPECT_EQ(TakeTold(), Story{"released"});
}

TEST_F(RoutinesTest, InactiveObjectsStartNone) {
    actor->Object().SetActive(false);
    EXPECT_FALSE(actor->StartRoutine(actor->Say(told, "never", NextFrame())).IsRunning());
    EXPECT_EQ(client.TakeErrors().size(), 1u);
    // Not even "released": the body was never entered, so no Guard was made.
    EXPECT_EQ(TakeTold(), Story());
}

TEST_F(RoutinesTest, OneThatHidesItsObjectFinishesItsStep) {
    actor->StartRoutine(actor->HideItself(told));
    client.Run(1);
    EXPECT_EQ(TakeTold(), (Story{"the step goes on", "released"}));
}

TEST_F(RoutinesTest, MembersOfADestroyedComponentEndWhoeverWaits) {
    auto card = client.Add<Actor>("card");
    actor->StartRoutine(actor->SayAfterAnother(told, "the board goes on", card, WaitSeconds(60)));
    // Cuts the 60 seconds short: the card's routine ends in the first step, and the actor's goes
    // on in the second.
    SceneObject::Destroy(&card->Object());
    client.Step();
    EXPECT_EQ(TakeTold(), Story{"released"});
    client.Step();
    EXPECT_EQ(TakeTold(), Story{"the board goes on"});
}

Routine CountFrames(std::shared_ptr<int> frames) {
    for (;; ++*frames)
        co_await NextFrame();
}

TEST_F(RoutinesTest, PlainObjectsHaveAHostOfTheirOwn) {
    auto frames = std::make_shared<int>(0);
    auto handle = CoroutineHandler::Start(CountFrames(frames));
    SceneObject::DestroyNow(&actor->Object());
    client.Step();
    client.Step();
    EXPECT_EQ(*frames, 2);
    CoroutineHandler::Stop(handle);
    client.Step();
    EXPECT_EQ(*frames, 2);
    // The coroutine held the other copy of the pointer, so a count of 1 shows that its frame is
    // gone.
    EXPECT_EQ(frames.use_count(), 1);
}

}  // namespace
