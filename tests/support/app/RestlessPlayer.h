#pragma once

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "tests/support/app/TestGame.h"

// Presses, drags and types on whatever is there, and seldom waits for the outcome. Only quitting and logging out are
// beyond him. The same seed makes the same moves; TRACE=1 prints them, and the log.
class RestlessPlayer {
public:
    RestlessPlayer(TestGame& game, unsigned seed);

    // One move and a pause. A place that he has had enough of he leaves for the menu; the test fails if he cannot.
    void Move();
    // With Escape and the buttons that lead out or on; a match is conceded. False when that leads nowhere.
    bool FindWayHome();

    // --- In no hurry: each press waits until the last one has done its work ---

    // On the control that was pressed least, or Escape.
    void Stroll();
    // Soon. The bars do not count: they are there on every screen.
    bool SeesAnyControl();
    // For those who have no home yet: by what there is to press on each screen. Asks before each press.
    bool IsLedOn(const std::function<bool()>& isThere);
    // Like FindWayHome, but by the shortest way. What is only looked at or played to its end counts no presses.
    bool IsHomeWithin(int presses);

    // For the message of a failure.
    std::string LastMoves() const;
    // How many moves were made in each state or scene.
    const std::map<std::string, int>& Visits() const { return _visits; }

private:
    struct Control {
        Ref<SceneObject> Object;
        Vector2 Point;
        bool IsInWorld = false;
    };
    // Some lie under others.
    static std::vector<Control> EnabledControls();
    static bool IsReachable(const Control& control);
    static std::vector<Control> ReachableControls();
    // Takes the control out of the list, too. None when no press would reach any.
    std::optional<Control> TakeAnyReachable(std::vector<Control>& controls);

    void MakeMove();
    void PressControl();
    void PressInARow();
    void PressAnywhere();
    void Drag();
    void Hold();
    void LookCloser();
    void Scroll();
    void PressKey();
    void PressEscape();
    void Type();

    void ComeToRest();
    static std::string View();
    // Presses Escape where there are no controls.
    void PressLeastTried(const std::vector<Control>& controls, std::map<const SceneObject*, int>& tried);
    bool PressWayOut();
    static std::vector<Control> WaysOut();
    bool IsHome();

    void Press(Vector2 point);
    void Carry(Vector2 from, Vector2 to, double secondsHeld);
    Vector2 AnyPoint();
    Vector2 PointOfInterest();
    size_t Below(size_t limit) { return _chance() % limit; }
    void Note(const std::string& move);

    TestGame& _game;
    std::mt19937 _chance;
    // By the paths of the controls.
    std::map<std::string, int> _presses;
    std::map<std::string, int> _visits;
    std::string _place;
    int _movesHere = 0;
    std::deque<std::string> _lastMoves;
};
