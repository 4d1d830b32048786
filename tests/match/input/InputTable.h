#pragma once

#include <gtest/gtest.h>

#include "base/Format.h"
#include "match/hud/MatchUI.h"
#include "match/input/pointer/PointerInput.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/TestTable.h"
#include "ui/localisation/LocalizationManager.h"

// A match against a computer that cannot afford its cards, in the player's first turn, with mana to spare.
class InputTable : public TestTable {
public:
    using Device = BoardPlayer::Device;

    explicit InputTable(const MatchOptions& match = Quiet(), bool isPhone = false)
        : TestTable({.IsPhone = isPhone, .HasMouse = !isPhone, .IsTester = true}) {
        // Whoever is watched does what the test decides.
        AreOthersPaused = match.IsWatched;
        EXPECT_TRUE(Begin(match) && (!match.IsWatched || Watch()) && PlayToTurn(1));
        SetAttribute(Side::Player, AttributeType::Mana, 12);
    }

    // Part of their window, which has a name of its own on phones.
    static constexpr const char* Options = "_closeBgBtn";

    static MatchOptions Quiet() { return {.Deck = "moss_pup", .OpponentDeck = "standing_stone"}; }

    // Cheats rebuild the board, so cards are known by their uids.
    struct Card {
        CardNetUid Uid;
        operator Ref<Card3D>() const { return Board().FindCardByNetUid(Uid.Id); }
        ClientCard* operator->() const { return Ref<Card3D>(*this)->ClientCard.Get(); }
        GameZoneName Zone() const { return BoardInput::ZoneOf(*this); }
        Vector2 Point() const { return BoardPlayer::PointOn(*this); }
    };
    Card Give(const std::string& name) { return {TestTable::Give(name)->NetUid()}; }
    Card Put(const std::string& name, Side side = Side::Player, int lane = 0) {
        return {TestTable::Put(name, side, lane)->NetUid()};
    }
    void SetAttribute(const Card& card, AttributeType attribute, int32_t value) {
        CcgCheat::CheatRequest request;
        request.set_type(CcgCheat::SET_CARD_ATTRIBUTE);
        request.set_card_net_id(card.Uid.Id);
        request.set_attribute_name(static_cast<int32_t>(attribute));
        request.set_attribute_value(value);
        Cheat(request);
    }
    using TestTable::SetAttribute;

    static InputStateType State() { return BoardPlayer::Controller()->Pointer().State(); }
    static uint32_t ListRevision() { return BoardPlayer::Input().Offer().Revision(); }
    static Card Avatar(Side side) { return {Cards(GameZoneName::AvatarBoard, side).at(0)->NetUid()}; }
    static bool Holds(const std::string& name, GameZoneName zone, Side side = Side::Player, int lane = 0) {
        return std::ranges::any_of(Cards(zone, side, lane), [&](const Ref<Card3D>& card) {
            return card->ClientCard->BaseCard->ResourceId.UniqueName == name;
        });
    }

    // The mouse comes onto the card, takes it, and stays over the point with its button down.
    void Hold(const Card& card, Vector2 over) {
        const Vector2 from = card.Point();
        MoveMouse(from);
        Step();
        PressMouse(from);
        MoveMouse(Lerp(from, over, 0.5f));
        MoveMouse(over);
        Run(0.25);
    }
    void Drop(const Card& card, Vector2 on) {
        Hold(card, on);
        ReleaseMouse(on);
    }
};

class PhoneInputTable : public InputTable {
public:
    explicit PhoneInputTable(const MatchOptions& match = Quiet()) : InputTable(match, true) {}
};
