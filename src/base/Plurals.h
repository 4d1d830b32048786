#pragma once

#include <string>
#include <string_view>

// How the language of the texts counts: "1 card", "2 cards"; "1 карта", "2 карты", "5 карт".
class Plurals {
public:
    // For this thread, since a backend answers players of several languages. "en" before the first call.
    static void SetLanguage(const std::string& language);
    // The one of `forms` that goes with the number: "card|cards", or three for one, few and many.
    static std::string_view FormFor(double number, std::string_view forms);
};
