#include "services/core/accounts/AccountCreateValidator.h"

#include <algorithm>

#include "base/Text.h"
#include "services/core/ServicesManager.h"

namespace AccountCreateValidator {

const std::array<int32_t, 16> SecurityQuestionIndexToIdLookup{1,  3,  5,  7,  9,  11, 13, 15,
                                                              17, 19, 21, 23, 25, 27, 29, 31};

const std::array<std::string_view, 237> CountryIndexToIdLookup{
    "AF", "AX", "AL", "DZ", "AS", "AD", "AO", "AI", "AG", "AR", "AM", "AW", "AU", "AT", "AZ", "BS", "BH", "BD", "BB",
    "BY", "BE", "BZ", "BJ", "BM", "BT", "BO", "BQ", "BA", "BW", "BR", "IO", "VG", "BN", "BG", "BF", "BI", "KH", "CM",
    "CA", "CV", "KY", "CF", "TD", "CL", "CN", "CX", "CC", "CO", "KM", "CK", "CR", "CI", "HR", "CW", "CY", "CZ", "CD",
    "DK", "DJ", "DM", "DO", "TL", "EC", "EG", "SV", "GQ", "ER", "EE", "ET", "FK", "FO", "FJ", "FI", "FR", "PF", "TF",
    "GA", "GE", "DE", "GH", "GI", "GR", "GL", "GD", "GP", "GU", "GT", "GG", "GN", "GW", "GY", "HT", "HM", "HN", "HK",
    "HU", "IS", "IN", "ID", "IQ", "IE", "IM", "IL", "IT", "JM", "JP", "JE", "JO", "KZ", "KE", "KI", "KW", "KG", "LA",
    "LV", "LB", "LS", "LR", "LY", "LI", "LT", "LU", "MO", "MK", "MG", "MW", "MY", "MV", "ML", "MT", "MH", "MQ", "MR",
    "MU", "YT", "MX", "FM", "MD", "MC", "MN", "ME", "MS", "MA", "MZ", "MM", "NA", "NR", "NP", "NL", "NC", "NZ", "NI",
    "NE", "NG", "NU", "NF", "MP", "NO", "OM", "PK", "PW", "PS", "PA", "PG", "PY", "PE", "PH", "PN", "PL", "PT", "PR",
    "QA", "CG", "GM", "RO", "RU", "RW", "BL", "SH", "KN", "LC", "PM", "VC", "MF", "WS", "SM", "ST", "SA", "SN", "RS",
    "SC", "SL", "SG", "SX", "SK", "SI", "SB", "SO", "ZA", "GS", "KR", "ES", "LK", "SR", "SJ", "SZ", "SE", "CH", "TW",
    "TJ", "TZ", "TH", "TG", "TK", "TO", "TT", "TN", "TR", "TM", "TC", "TV", "VI", "UG", "UA", "AE", "GB", "US", "UY",
    "UZ", "VU", "VA", "VE", "VN", "WF", "YE", "ZM", "ZW"};

namespace {

// "@" and "#" are left out on purpose.
constexpr std::string_view DigitsAndSigns = R"(0123456789-!$%^&*()_+|~={}[]:;<>?,./`"'\)";

bool HasOneOf(std::string_view text, std::string_view characters) {
    return text.find_first_of(characters) != std::string_view::npos;
}

bool HasWithin(std::string_view text, char first, char last) {
    return std::ranges::any_of(text, [=](char c) { return c >= first && c <= last; });
}

// As the account service counts: characters beyond the first plane are two.
size_t LengthInUtf16(std::string_view text) {
    auto characters = Text::ToCharacters(text);
    return characters.size() +
           static_cast<size_t>(std::ranges::count_if(characters, [](char32_t c) { return c > 0xFFFF; }));
}

std::string HelpPage(std::string_view name) {
    auto root = ServicesManager::Instance();
    return root && root->ServicesSettings() ? root->ServicesSettings()->AccountSiteUrl + std::string(name) : "";
}

}  // namespace

bool ValidatePassword(const std::string& password, const std::string& username) {
    constexpr size_t FewestCharacters = 8;
    bool containsName = !username.empty() && password.find(username) != std::string::npos;
    // The last character may be a line break, and no other.
    return LengthInUtf16(password) >= FewestCharacters && !containsName && HasWithin(password, 'A', 'Z') &&
           HasWithin(password, 'a', 'z') && HasOneOf(password, DigitsAndSigns) &&
           password.find('\n') >= password.size() - 1;
}

bool ValidateConfirmPassword(const std::string& password, const std::string& confirmPassword) {
    return password == confirmPassword;
}

bool ValidateConfirmEmail(const std::string& email, const std::string& confirmEmail) {
    return email == confirmEmail;
}

bool ValidateSecurityAnswer(const std::string& answer) {
    return LengthInUtf16(answer) > 3;
}

bool ValidateOfflineData(const OfflineData& data) {
    return ValidateConfirmEmail(data.Email, data.ConfirmEmail) && ValidatePassword(data.Password, data.UserName) &&
           ValidateConfirmPassword(data.Password, data.ConfirmPassword) &&
           ValidateSecurityAnswer(data.SecurityAnswer) && data.CoppaCompliant;
}

std::vector<std::string> GetSecurityQuestions() {
    std::vector<std::string> keys;
    for (int32_t id : SecurityQuestionIndexToIdLookup)
        keys.push_back("accountCreation.securityQuestion." + std::to_string(id));
    return keys;
}

std::vector<std::string> GetCountries() {
    std::vector<std::string> keys;
    for (std::string_view code : CountryIndexToIdLookup)
        keys.push_back(GenerateCountryLocKey(code));
    return keys;
}

std::string GenerateCountryLocKey(std::string_view countryCode) {
    return "accountCreation.country." + std::string(countryCode);
}

std::string ForgotPasswordLink() {
    return HelpPage("/en/account-help-password?r=fp");
}

std::string ForgotUsernameLink() {
    return HelpPage("/en/account-help-username?r=fun");
}

}  // namespace AccountCreateValidator
