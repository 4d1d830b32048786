/*
 * Takes a running game through the hints for new players and judges how they are laid out. A test
 * starts with the options from Lacking, waits for a hint with Reads or Confirms, and answers it by
 * presses or by Carry and then Drop. What is asked lies in the scene, services and log of the
 * running game, so apart from Lacking nothing here works without one.
 */
#pragma once

#include <gtest/gtest.h>

#include "cards/ScreenRects.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Rectangle.h"
#include "menu/hints/DoinkerArrow.h"
#include "menu/hints/NewPlayer.h"
#include "menu/hints/TutorialTextBox.h"
#include "services/core/Analytics.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/LayoutFaults.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

// What a new player sees and does. Hints go by the names of their records.
namespace Newcomer {

using NewPlayer::Flag;
using Names = std::vector<std::string>;

// A player who has seen all but this.
inline GameOptions Lacking(std::vector<Flag> flags, std::function<void(TestGame&)> prepare = {}) {
    // Captures copies, because this runs after Lacking has returned. The caller's own preparation
    // comes last and finds the flags already cleared.
    return {.Prepare = [=](TestGame& game) {
        // Clears single bits and leaves the others: if BitOf gives 4, flags of 15 become 11.
        for (Flag flag : flags)
            game.Backend.ChangeAccount(game.Ouid).onboardingProgressFlags &= ~BitOf(flag);
        if (prepare)
            prepare(game);
    }};
}

inline bool Has(Flag flag) {
    return TestGame::Services().Profile->HasOnboardingProgress(flag);
}

// As the sign-on sorts players into the groups of a trial.
inline void JoinGroup(const std::string& trial, const std::string& group) {
    const ServicesManager& services = TestGame::Services();
    // Replaces the whole set, so a second call for another trial takes the player out of the
    // first.
    services.AuthData()->abTestingSets = {{trial, group}};
    services.Analytics->SetEndpoints(services.Analytics->EndPoint(), services.AuthData());
}

// Keys lose what stands before their first dot, so "A.B.C" becomes "B.C". Without a dot, find
// gives npos, adding 1 wraps to 0, and the whole key stays. Equal names are kept, and sorting lets
// tests compare whole lists.
inline Names Hints() {
    Names names;
    for (const Ref<TutorialTextBox>& box : SceneObject::FindAll<TutorialTextBox>()) {
        const std::string& key = box->Object().FindChild("_bodyText")->GetComponent<LocalizeScrivenTelvo>()->GetKey();
        if (box->IsVisible())
            names.push_back(key.substr(key.find('.') + 1));
    }
    std::ranges::sort(names);
    return names;
}

inline size_t ArrowCount() {
    return SceneObject::FindAll<DoinkerArrowCommon>().size();
}

// Waits for it, and looks whether its box keeps clear of its arrow and of other boxes.
inline testing::AssertionResult Reads(TestGame& game, const std::string& hint) {
    if (!game.Until([&] { return std::ranges::count(Hints(), hint) > 0; })) {
        game.TakePicture("NoHint");
        return testing::AssertionFailure() << "No " << hint << " but " << testing::PrintToString(Hints());
    }
    game.Look("Hint_" + hint);
    // From here on faults are reported by EXPECT, which fails the test but not the returned
    // result. Every box found is checked, whichever hint was awaited.
    for (const Ref<TutorialTextBox>& box : SceneObject::FindAll<TutorialTextBox>()) {
        const Rect screen = ScreenRects::Of(Rectangle::Of(box->Object().Parent()->Transform()));
        for (const Vector3& corner : Rectangle::Of(*box).WorldCorners()) {
            const Vector2 point(ScreenRects::CameraOf(box->Object())->WorldToScreen(corner));
            EXPECT_TRUE(!box->IsVisible() || screen.Contains(point)) << hint << " leaves the screen";
        }
        if (box->IsVisible())
            EXPECT_EQ(FindWordsUnder(Rectangle::Of(*box)), Names{}) << "lie under " << hint;
        for (const Ref<TutorialTextBox>& other : SceneObject::FindAll<TutorialTextBox>()) {
            const bool areBothRead = box != other && box->IsVisible() && other->IsVisible();
            EXPECT_FALSE(areBothRead && ScreenRects::Overlap(ScreenRects::Of(Rectangle::Of(*box)),
                                                             ScreenRects::Of(Rectangle::Of(*other))))
                << hint << " lies over another";
        }
        for (const Ref<DoinkerArrowCommon>& arrow : SceneObject::FindAll<DoinkerArrowCommon>()) {
            // An arrow with a picture is judged by the picture's place, and left out while that is
            // inactive. One without a picture is judged by its own place.
            Ref<SceneObject> picture = arrow->Object().FindChild("_arrowContainerTrans/_visuals/Picture");
            const Vector3 place = (picture ? picture->Transform() : arrow->Transform()).Position();
            const Vector2 point(ScreenRects::CameraOf(arrow->Object())->WorldToScreen(place));
            EXPECT_FALSE((!picture || picture->IsActive()) && ScreenRects::Of(Rectangle::Of(*box)).Contains(point))
                << hint << " covers its arrow";
        }
    }
    // The loop above passes when there is no arrow at all, so the log has to tell of one that was
    // never shown.
    EXPECT_FALSE(game.HasLogged("needs to implement TargetTransform")) << hint;
    EXPECT_FALSE(game.HasLogged("DoinkerArrowManager.ShowArrow()")) << hint << " has no arrow";
    return testing::AssertionSuccess();
}

inline testing::AssertionResult Confirms(TestGame& game, const std::string& hint) {
    testing::AssertionResult read = Reads(game, hint);
    return read && game.Press("HintBoxConfirm/_continueBtn") ? read : testing::AssertionFailure() << read.message();
}

// Takes something up and holds it over a place.
inline void Carry(TestGame& game, Vector2 from, Vector2 to) {
    constexpr int Steps = 20;
    if (!game.IsPhone())
        game.MoveMouse(from);
    game.IsPhone() ? game.Touch(from, TouchPhase::Began) : game.PressMouse(from);
    for (int step = 1; step <= Steps; step++) {
        // The cast keeps the division from giving 0 up to the last step. From x 100 to 300 the
        // steps go 110, 120 and so on, and the last lands on 300.
        const Vector2 place = from + (to - from) * (float(step) / Steps);
        game.IsPhone() ? game.Touch(place, TouchPhase::Moved) : game.MoveMouse(place);
    }
    // The hold is still on when this returns; Drop has to end it.
    game.Run(0.2);
}

inline void Drop(TestGame& game, Vector2 place) {
    game.IsPhone() ? game.Touch(place, TouchPhase::Ended) : game.ReleaseMouse(place);
}

// As after the client was ended, without leaving the test.
inline void Restart(TestGame& game) {
    ServicesManager::RebootApplication();
    EXPECT_TRUE(game.See("SplashWin"));
}

}  // namespace Newcomer
