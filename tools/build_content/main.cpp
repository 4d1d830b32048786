// build_content [--check] [FOLDER]: finds mistakes in the game's content and brings its ids up to date.
#include <iostream>

#include "base/Text.h"
#include "config/authoring/ContentSource.h"

namespace {

int Fail(const std::string& text) {
    std::cerr << text << '\n';
    return 1;
}

void PrintSummary(const GameConfiguration& content) {
    size_t cards = 0;
    for (const Ptr<CardSet>& set : content.CardCollection)
        cards += set->Cards.size();
    std::cout << cards << " cards in " << content.CardCollection.size() << " sets, " << content.Scenarios.size()
              << " scenarios, " << content.CustomDecks.size() << " decks of opponents, " << content.DeckInfo.size()
              << " decks of players\n";
}

}  // namespace

int main(int count, char** arguments) {
    std::vector<std::string> words(arguments + 1, arguments + count);
    bool isCheckOnly = std::erase(words, "--check") > 0;
    if (words.size() > 1 || (!words.empty() && words[0].starts_with('-')))
        return Fail("build_content [--check] [FOLDER]");

    ContentSource source(words.empty() ? GameConfiguration::RootPath() : words[0]);
    for (const std::string& finding : source.Findings)
        std::cerr << finding << '\n';
    if (!source.Findings.empty())
        return Fail(std::to_string(source.Findings.size()) + " mistakes");
    if (!source.MissingFiles.empty())
        std::cout << "Not there yet: " << Text::Join(source.MissingFiles, ", ") << '\n';
    if (!isCheckOnly) {
        for (const std::string& path : source.Update())
            std::cout << "Brought up to date: " << path << '\n';
    }
    PrintSummary(*source.Content);
}
