/*
 * Picks the word form that goes with a number: ICU's plural rules name its category, and the
 * matching part is cut out of a list separated by bars. Each thread keeps its own rules, which are
 * built anew only when the language changes.
 */
#include "base/Plurals.h"

#include <memory>

#include <unicode/locid.h>
#include <unicode/plurrule.h>
#include <unicode/unistr.h>

namespace {

struct Language {
    explicit Language(const std::string& name) : Name(name) {
        UErrorCode error = U_ZERO_ERROR;
        Rules.reset(icu::PluralRules::forLocale(icu::Locale(name.c_str()), error));
    }

    std::string Name;
    std::unique_ptr<icu::PluralRules> Rules;
};

Language& Current() {
    static thread_local Language language("en");
    return language;
}

}  // namespace

void Plurals::SetLanguage(const std::string& language) {
    if (Current().Name != language)
        Current() = Language(language);
}

std::string_view Plurals::FormFor(double number, std::string_view forms) {
    const icu::UnicodeString category = Current().Rules ? Current().Rules->select(number) : icu::UnicodeString();
    // Without a bar, npos + 1 wraps to 0, so the whole text serves for all numbers.
    if (category != icu::UnicodeString("one")) {
        // With two forms the second one is for all other numbers.
        const size_t second = forms.find('|') + 1;
        const bool hasThird = forms.find('|', second) != std::string_view::npos;
        forms.remove_prefix(category == icu::UnicodeString("few") || !hasThird ? second : forms.rfind('|') + 1);
    }
    return forms.substr(0, forms.find('|'));
}
