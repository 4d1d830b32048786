/*
 * Checks that a value in memory and the notes in the device's preferences both follow the account
 * that is signed on. AccountNotes::Open switches the account, and KeyOf then gives the key under
 * which that account's note lies, so the key has to be asked for after Open.
 */
#include "services/core/AccountWide.h"

#include <gtest/gtest.h>

#include "base/Preferences.h"
#include "tests/support/engine/TestClient.h"

namespace {

AccountWide<int> lastChapter;

// Two players share a device.
TEST(AccountWide, NotesAreThoseOfWhoIsSignedOn) {
    ClassWideBase::ResetAll();
    auto play = [](const char* who, int chapter) {
        AccountNotes::Open(who);
        *lastChapter = chapter;
        // The variable does not store itself, which is why Mia finds 0 in memory but 3 in the
        // preferences when she returns after Tom.
        Preferences::SetInt(AccountNotes::KeyOf("LastChapter"), chapter);
    };
    auto stored = [] { return Preferences::GetInt(AccountNotes::KeyOf("LastChapter")); };
    play("mia", 3);
    AccountNotes::Open("mia");
    EXPECT_EQ(*lastChapter, 3);

    AccountNotes::Open("tom");
    EXPECT_EQ(*lastChapter, 0);
    EXPECT_EQ(stored(), 0);
    play("tom", 7);
    AccountNotes::Open("mia");
    EXPECT_EQ(*lastChapter, 0) << "It was not stored.";
    EXPECT_EQ(stored(), 3);

    // The account has the same id afterwards.
    *lastChapter = 4;
    AccountNotes::Erase();
    AccountNotes::Open("mia");
    EXPECT_EQ(*lastChapter, 0);
    EXPECT_EQ(stored(), 0);
    AccountNotes::Open("tom");
    EXPECT_EQ(stored(), 7);
}

TEST(AccountWide, WhatTheDeviceKeptOnceGoesToWhoSignsOnFirst) {
    TestClient client;
    Preferences::SetInt("IsInMatch", 1);
    Preferences::SetText("Background", "marsh");
    auto read = [](const char* who) {
        AccountNotes::Open(who);
        return std::to_string(Preferences::GetInt(AccountNotes::KeyOf("IsInMatch"))) +
               Preferences::GetText(AccountNotes::KeyOf("Background"));
    };
    // Nobody is signed on yet, so the old values are neither shown nor used up, and Mia still gets
    // them.
    EXPECT_EQ(read(""), "0");
    EXPECT_EQ(read("mia"), "1marsh");
    EXPECT_EQ(read("tom"), "0");
    // An older build was here again. What the account has by now counts.
    Preferences::SetText("Background", "moon");
    EXPECT_EQ(read("mia"), "1marsh");
    EXPECT_EQ(read("tom"), "0");
}

}  // namespace
