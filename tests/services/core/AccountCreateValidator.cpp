#include "services/core/accounts/AccountCreateValidator.h"

#include <gtest/gtest.h>

using namespace AccountCreateValidator;

TEST(AccountCreateValidator, JudgesPasswords) {
    struct Case {
        const char* Password;
        const char* Username;
        bool IsGood;
    };
    const Case cases[] = {
        {"Abcdefg1", "", true},    {"Abcdef1", "", false},      {"ABCDEFG1", "", false},    {"abcdefg1", "", false},
        {"Abcdefg@", "", false},   {"Abcdefg#", "", false},     {"Abcd efg", "", false},    {"Abcdefg\\", "", true},
        {"Abcdefg`", "", true},    {"xMiax1234", "Mia", false}, {"xMiax1234", "mia", true}, {"Abcdefg1\n", "", true},
        {"Abcd\nefg1", "", false}, {"Abcdefg1\n\n", "", false}, {"Äbcdefg1", "", false},    {"Aa1äöü", "", false},
        {"Aa1x🐉🐉", "", true},
    };
    for (const Case& row : cases)
        EXPECT_EQ(ValidatePassword(row.Password, row.Username), row.IsGood) << row.Password << " " << row.Username;
}

TEST(AccountCreateValidator, WantsEverythingConfirmed) {
    const OfflineData good{"Mia", "mia@home", "mia@home", "Abcdefg1", "Abcdefg1", "Rome", true};
    EXPECT_TRUE(ValidateOfflineData(good));
    std::vector<OfflineData> bad(5, good);
    bad[0].ConfirmEmail = "Mia@home";
    bad[1].ConfirmPassword = "abcdefg1";
    bad[2].SecurityAnswer = "Ulm";
    bad[3].CoppaCompliant = false;
    bad[4].UserName = "cde";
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
