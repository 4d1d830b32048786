#pragma once

#include <algorithm>

#include <gtest/gtest.h>

#include "tests/support/app/TestGame.h"
#include "tests/support/engine/TestGui.h"
#include "ui/input/DebugCheatManager.h"

// A tester's hands at the windows of the immediate GUI.
class TestTools {
public:
    explicit TestTools(TestGame& game) : _game(game) { TestGame::HideTesterTools(false); }

    void Chord(Key key, Key held = Key::LeftControl) {
        // So long after a chord the client heeds no other.
        _game.Run(DebugCheatManager::ChordSeconds + 0.1);
        _game.PressKey(key, {held});
        _game.Run(0.1);
    }

    // Buttons stand in brackets, in round ones while they are switched off.
    static bool Shows(std::string_view part) {
        return std::ranges::any_of(TestGui::Texts(), [&](const auto& text) { return text.find(part) != text.npos; });
    }
    bool See(std::string_view part) {
        return _game.Until([&] { return Shows(part); }, 10);
    }

    // Scrolls it into sight first.
    void Press(std::string_view text) {
        auto isOffered = [&] {
            auto texts = TestGui::Texts();
            return std::ranges::count(texts, text) + std::ranges::count(texts, "[" + std::string(text) + "]") > 0;
        };
        ASSERT_TRUE(_game.Until(isOffered, 10)) << text;
        _game.Step();
        constexpr float LowestInSight = 60;
        for (int turns = 0; turns < 100 && TestGui::PlaceOf(text).y < LowestInSight; turns++) {
            _game.Turn(Vector2{TestGui::PlaceOf(text).x, 2 * LowestInSight}, {0, -1});
            _game.Step();
        }
        _game.Click(TestGui::PlaceOf(text));
        _game.Run(0.1);
    }

    // Into the field to the right of a caption.
    void Fill(std::string_view caption, const std::string& text, float pixelsToTheRight) {
        ASSERT_TRUE(See(caption)) << caption;
        _game.Click(TestGui::PlaceOf(caption) + Vector2{pixelsToTheRight, 0});
        _game.Step();
        _game.Type(text);
        _game.Run(0.1);
    }

private:
    TestGame& _game;
};
