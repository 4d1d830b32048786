/*
 * Checks three things about signing up: which passwords are accepted, that a filled-in form is
 * refused as soon as one entry is off, and that the lists of countries and questions keep their
 * order. The first two tests are tables, so a new rule needs just a new row or a new spoilt copy.
 * The functions are called directly, with no client or backend running.
 */
#include "services/core/accounts/AccountCreateValidator.h"

#include <gtest/gtest.h>

using namespace AccountCreateValidator;

TEST(AccountCreateValidator, JudgesPasswords) {
    struct Case {
        const char* What;
        const char* Password;
        bool IsGood;
        const char* Username = "";
    };
    // Length is counted in UTF-16 units, and eight are needed: "Aa1äöü" has nine bytes but six
    // units and fails, while "Aa1x🐉🐉" has 4 + 2 * 2 = 8 and passes.
    const Case cases[] = {
        {"eight characters of three kinds", "Abcdefg1", true},
        {"seven", "Abcdef1", false},
        {"no small letter", "ABCDEFG1", false},
        {"no capital", "abcdefg1", false},
        {"no capital that counts", "Äbcdefg1", false},
        {"an at sign for the digit", "Abcdefg@", false},
        {"a hash for the digit", "Abcdefg#", false},
        {"a space for the digit", "Abcd efg", false},
        {"a backslash for the digit", "Abcdefg\\", true},
        {"a backtick for the digit", "Abcdefg`", true},
        {"the player's name in it", "xMiax1234", false, "Mia"},
        {"the name with another capital", "xMiax1234", true, "mia"},
        {"a line break at the end", "Abcdefg1\n", true},
        {"two line breaks at the end", "Abcdefg1\n\n", false},
        {"a line break in the middle", "Abcd\nefg1", false},
        {"six characters in nine bytes", "Aa1äöü", false},
        // In UTF-16 each dragon is two.
        {"six characters that count as eight", "Aa1x🐉🐉", true},
    };
    for (const Case& row : cases)
        EXPECT_EQ(ValidatePassword(row.Password, row.Username), row.IsGood) << row.What;
}

TEST(AccountCreateValidator, WantsEverythingConfirmed) {
    const OfflineData good{"Mia", "mia@home", "mia@home", "Abcdefg1", "Abcdefg1", "Rome", true};
    EXPECT_TRUE(ValidateOfflineData(good));
    std::vector<OfflineData> bad(5, good);
    // Differs from the address in one capital, so the comparison has to respect case.
    bad[0].ConfirmEmail = "Mia@home";
    bad[1].ConfirmPassword = "abcdefg1";
    bad[2].SecurityAnswer = "Ulm";
    bad[3].CoppaCompliant = false;
    // Which the password contains.
    bad[4].UserName = "cde";
    // The difference of the pointers is the index of the copy that was wrongly accepted.
    for (const OfflineData& data : bad)
        EXPECT_FALSE(ValidateOfflineData(data)) << &data - bad.data();
}

TEST(AccountCreateValidator, ListsAreInOrder) {
    auto countries = GetCountries();
    EXPECT_EQ(countries.size(), 237u);
    EXPECT_EQ(countries.front(), "accountCreation.country.AF");
    // By their English names: the Democratic Republic of the Congo.
    EXPECT_EQ(countries[56], "accountCreation.country.CD");
    EXPECT_EQ(countries.back(), "accountCreation.country.ZW");
    EXPECT_EQ(GetSecurityQuestions().back(), "accountCreation.securityQuestion.31");
}
