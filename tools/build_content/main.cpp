// build_content [--check] [--release] [FOLDER [ASSET]]: makes the asset that the client loads from the game's content.
// Finds mistakes first, and brings ids in the content up to date.
//     --check    only finds mistakes
//     --release  leaves out what is not released
#include <filesystem>
#include <iostream>

#include "base/Files.h"
#include "base/Text.h"
#include "config/authoring/AuthoredContent.h"
#include "config/authoring/ContentPreparation.h"
#include "config/binary/BinaryReader.h"
#include "config/binary/BinaryWriter.h"

namespace {

// Returns the exit code 1, so that a caller can print its reason and leave in one statement.
int Fail(const std::string& text) {
    std::cerr << text << '\n';
    return 1;
}

void PrintSummary(const GameConfiguration& content) {
    size_t cards = 0;
    // Cards lie in sets, so the size of the collection counts sets and the cards have to be added
    // up.
    for (const Ptr<CardSet>& set : content.CardCollection)
        cards += set->Cards.size();
    std::cout << cards << " cards in " << content.CardCollection.size() << " sets, " << content.Scenarios.size()
              << " scenarios, " << content.CustomDecks.size() << " decks of opponents, " << content.DeckInfo.size()
              << " decks of players\n";
}

std::string UsualAsset() {
    return GameConfiguration::BinaryDataPath() + std::string(GameConfiguration::LittleEndian_GameConfiguration_) +
           ".bytes";
}

// Turns a failed write into an exception, which main reports and ends with exit code 1.
void Write(const std::string& path, const std::string& content) {
    if (!Files::Write(path, content))
        throw std::runtime_error(path + " cannot be written");
}

void WriteAsset(const GameConfiguration& content, const std::string& path) {
    std::string bytes = WriteBinaryForm(content);
    // Reads the bytes back and writes them a second time: a field that writer and reader treat
    // differently changes the result. This comes before the folder and the file are touched, so an
    // asset from an earlier build survives a failure here.
    if (WriteBinaryForm(*ReadBinaryForm<GameConfiguration>(bytes)) != bytes)
        throw std::runtime_error("the client would not read what was written");
    Files::MakeFolders(std::filesystem::path(path).parent_path());
    Write(path, bytes);
    std::cout << path << ": " << bytes.size() << " bytes\n";
}

int Build(const std::string& folder, const std::string& asset, bool isCheckOnly, bool isRelease) {
    AuthoredContent source(folder);
    for (const std::string& finding : source.Findings)
        std::cerr << finding << '\n';
    // Every mistake is listed before this ends the build, and neither the content nor the asset
    // has been written yet.
    if (!source.Findings.empty())
        return Fail(std::to_string(source.Findings.size()) + " mistakes");
    if (!source.MissingFiles.empty())
        std::cout << "Not there yet: " << Text::Join(source.MissingFiles, ", ") << '\n';
    PrintSummary(*source.Content);
    for (const AuthoredContent::Change& change : source.FindChanges()) {
        if (!isCheckOnly)
            Write(change.Path, change.Text);
        std::cout << (isCheckOnly ? "Not up to date: " : "Brought up to date: ") << change.Path << '\n';
    }
    // Files that are not up to date are only reported: the check still ends with 0.
    if (isCheckOnly)
        return 0;
    // Comes after the changes are written back, so what a release leaves out stays in the authored
    // files.
    if (isRelease)
        ContentPreparation::GenerateProductionConfiguration(*source.Content);
    WriteAsset(*source.Content, asset);
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    std::vector<std::string> words(arguments + 1, arguments + count);
    bool isCheckOnly = std::erase(words, "--check") > 0;
    bool isRelease = std::erase(words, "--release") > 0;
    // Both options are gone by now, wherever they stood, so a first word with a dash is an unknown
    // option and not a folder.
    if (words.size() > 2 || (!words.empty() && words[0].starts_with('-')))
        return Fail("build_content [--check] [--release] [FOLDER [ASSET]]");
    try {
        return Build(!words.empty() ? words[0] : GameConfiguration::RootPath(),
                     words.size() > 1 ? words[1] : UsualAsset(), isCheckOnly, isRelease);
    } catch (const std::exception& exception) {
        return Fail(exception.what());
    }
}
