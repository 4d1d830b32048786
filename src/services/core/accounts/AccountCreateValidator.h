#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// What the form for a new account can check without the account service, and the lists that it offers.
namespace AccountCreateValidator {

// At least 8 characters with upper and lower case and a digit or sign, and without the user name in it.
bool ValidatePassword(const std::string& password, const std::string& username);
bool ValidateConfirmPassword(const std::string& password, const std::string& confirmPassword);
bool ValidateConfirmEmail(const std::string& email, const std::string& confirmEmail);
bool ValidateSecurityAnswer(const std::string& answer);

struct OfflineData {
    std::string UserName;
    std::string Email;
    std::string ConfirmEmail;
    std::string Password;
    std::string ConfirmPassword;
    std::string SecurityAnswer;
    // The player has confirmed to be old enough.
    bool CoppaCompliant = false;
};
bool ValidateOfflineData(const OfflineData& data);

// The id that is sent for each question of the list.
extern const std::array<int32_t, 16> SecurityQuestionIndexToIdLookup;
// Two letters for each country of the list.
extern const std::array<std::string_view, 237> CountryIndexToIdLookup;

// Localisation keys, in the order of the tables.
std::vector<std::string> GetSecurityQuestions();
std::vector<std::string> GetCountries();
std::string GenerateCountryLocKey(std::string_view countryCode);

// Pages of the account site.
std::string ForgotPasswordLink();
std::string ForgotUsernameLink();

}  // namespace AccountCreateValidator
