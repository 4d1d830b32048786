/*
 * Opens the glossary from the options menu and compares its pages with the game's own
 * configuration. The topics on show are read as localized titles, then checked against the bold
 * words in the card texts and against the lane displays. Titles reads whichever page is open, so a
 * tab has to be pressed before it is called.
 */
#include <regex>
#include <set>

#include "config/GameManager.h"
#include "onboarding/glossary/GlossaryWin.h"
#include "tests/onboarding/Newcomer.h"

using namespace Newcomer;

static Names Titles() {
    Names titles;
    for (const auto& row : TestGame::Find("Panels")->GetComponentsInChildren<GlossaryTopic>())
        titles.push_back(row->Title->GetLocalizedText());
    return titles;
}

// The words in bold on the cards, which are forms of a term: "Silenced", "Wax".
static std::set<std::string> WordsWithoutTerm(const Names& terms) {
    // Takes the text after an opening bold tag up to the next "<", ":" or ".", so
    // "<b>Silenced</b>" yields "Silenced".
    static const std::regex bold("<b>(\\w[^<:.]*)");
    std::set<std::string> words;
    for (const Ptr<CardSet>& set : GameManager::Instance().Config->CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            const std::string text = Localized(card->DescriptionKey.RawKey);
            for (std::sregex_iterator match(text.begin(), text.end(), bold), end; match != end; ++match)
                words.insert((*match)[1]);
        }
    }
    // A word is covered if it begins with a term, as "Silenced" does with "Silence", or if it is
    // part of a longer term. What remains has no entry.
    std::erase_if(words, [&](const std::string& word) {
        return std::ranges::any_of(terms, [&](const std::string& term) {
            return word.starts_with(term) || term.find(word) != std::string::npos;
        });
    });
    return words;
}

static int LineCount() {
    auto parts = TestGame::Find("_anatomyLabelContainer")->Children();
    return std::ranges::count_if(parts, [](const auto& part) { return part->Name().starts_with("Line_"); });
}

static void OpenGlossary(TestGame& game) {
    Journey::PressAll(game, {"_optionsBtn", "Glossary"});
    ASSERT_TRUE(game.See("TermsTab"));
}

TEST(Glossary, ExplainsEachTermOfTheCardsInOrder) {
    TestGame game;
    OpenGlossary(game);
    game.Look("GlossaryTerms");
    const Names terms = Titles();
    constexpr int Attributes = 7;
    ASSERT_GT(terms.size(), 30u);
    EXPECT_EQ(terms[1], Localized("Glossary.Strength.Name"));
    // The first seven topics keep an order of their own, so only those after them must be sorted.
    EXPECT_TRUE(std::is_sorted(terms.begin() + Attributes, terms.end()));
    EXPECT_EQ(WordsWithoutTerm(terms), std::set<std::string>());
}

TEST(Glossary, HasFourTabsAndClosesWithEscape) {
    TestGame game;
    OpenGlossary(game);
    // The card is not laid out yet when its page is turned.
    game.Press("AnatomyTab");
    game.Press("LanesTab");
    game.Run(1);
    for (const char* tab : {"AnatomyTab", "LanesTab", "CreationTab"}) {
        game.Press(tab);
        game.Run(2);
        game.Look(std::string("Glossary") + tab);
        EXPECT_GE(Titles().size(), 5u) << tab;
    }
    // The loop ends on another tab, so the lanes have to be opened again before their titles are
    // read.
    game.Press("LanesTab");
    const Names lanes = Titles();
    for (const Ptr<LaneDisplayData>& lane : GameManager::Instance().Config->LaneDisplays)
        EXPECT_EQ(std::ranges::count(lanes, Localized(lane->TitleKey.RawKey)), 1) << lane->TitleKey.RawKey;

    game.Press("AnatomyTab");
    game.Run(0.2);
    EXPECT_EQ(LineCount(), 9);

    Journey::Escape(game);
    EXPECT_TRUE(Journey::IsGone(game, "TermsTab"));
}
