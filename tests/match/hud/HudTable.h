/*
 * Extends a test match with shortcuts to the HUD, the history log and the portraits, and with
 * gestures that work by mouse or by touch. The static accessors reach through the current board
 * and conductor, so a match has to be running before they are used. The gestures come in pairs,
 * and the plays wait until the board has shown their outcome.
 */
#pragma once

#include <gtest/gtest.h>

#include "cards/Card3D.h"
#include "engine/draw/Camera.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/hud/MatchUI.h"
#include "match/hud/log/GameHistoryLog.h"
#include "match/hud/log/GameHistoryLogItem.h"
#include "match/session/GameNetworkManager.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/TestTable.h"

// A match, with short ways to its HUD.
struct HudTable : TestTable {
    explicit HudTable(const GameOptions& options = {.IsTester = true}) : TestTable(options) {}

    static MatchUI& Hud() { return *Board().MatchUI; }
    static GameHistoryLog& Log() { return *Conductor().GameHistoryLog; }
    // Needs at least one entry: an empty log would ask for place -1.
    static Ref<GameHistoryLogItem> NewestItem() { return Log().GetLog(Log().GetLogCount() - 1); }
    static PlayerInfoController& Avatar(Side side) {
        return *Board().FindLane<PlayerInfoController>(GameZoneName::AvatarBoard, side);
    }

    // Active objects below `parent` that are named so.
    static int Count(const Component& parent, std::string_view name) {
        // The parent itself counts too if it bears the name.
        return static_cast<int>(std::ranges::count_if(
            FindAll(name), [&](const Ref<SceneObject>& object) { return object->IsOrLiesUnder(parent.Object()); }));
    }

    static Vector2 OnScreen(const Component& onBoard) {
        return Vector2(Board().InputCamera->WorldToScreen(onBoard.Transform().Position()));
    }

    // With the mouse, or with a finger that stays down.
    void PointAt(const Place& place) {
        // On a phone the finger stays down until PointAway lifts it, so the two calls belong
        // together.
        if (IsPhone())
            Touch(place, TouchPhase::Began);
        else
            MoveMouse(place);
    }

    void PointAway() {
        if (IsPhone())
            Touch(Vector2(1, 1), TouchPhase::Ended);
        else
            MoveMouse(Vector2(1, 1));
    }

    // From the hand, with mana enough.
    void Play(const std::string& uniqueName, const Ref<Card3D>& bearer = nullptr) {
        SetAttribute(Side::Player, AttributeType::Mana, 12);
        Ref<Card3D> card = Give(uniqueName);
        // With a bearer the card is aimed at it; without one it is simply played.
        if (bearer)
            BoardPlayer(*this).Aim(card, bearer);
        else
            BoardPlayer(*this).Play(card);
        // Does not wait for the next decision, so callers that need one call UntilAsked
        // themselves.
        UntilShown();
    }

    void Attack(const Card3D& attacker, const Card3D& target) {
        // Sent as a command under the uid of the current decision list, without any gesture, so
        // the player has to be asked at that moment.
        GameNetworkManager::Instance()->AttackCard(List().list_uid(), attacker.NetUid(), target.NetUid());
        UntilShown();
        UntilAsked();
    }
};
