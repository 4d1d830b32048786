/*
 * Draws the player's match history as a column of rows and keeps it in step with the stats
 * service. MatchList polls that service each frame and rebuilds its rows when a new answer has
 * arrived or the language has changed. Each row is a copy of the template, which MatchEntry fills
 * from one PlayedMatch. The icon, its tooltip and the caption of a row come from one table of
 * match kinds, searched from the top.
 */
#include "social/profile/MatchList.h"

#include <algorithm>

#include "assets/UIResourceManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/Text.h"
#include "collection/UIDeckUtils.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "social/ForeignText.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/localisation/PlayerProfileUtilities.h"
#include "ui/windows/WindowUtils.h"

DESCRIBE(MatchEntry, _winLossText, _matchTypeImage, _matchTypeText, _userDeckImages, _opponentDeckImages, _opponentName,
         _flags, _flag, _laurel, _winColour, _lossColour);
DESCRIBE(MatchList, _noMatchesNotification, _matchEntryTemplate, _matchEntryContainer, _maxToShow);

namespace {

using Icon = UIResourceManager::MatchHistoryIconType;

// The first row that fits holds; an empty mode or type fits all.
struct MatchKind {
    std::string_view Mode;
    std::string_view Type;
    Icon IconType;
    const char* Key;
};
// The order matters, as narrow rows must stand before wide ones. "PracticeBattle" with type "Solo"
// stops at the practice row, while any other type of that mode falls to the next one. Type
// "Challenge" counts only when no row above has taken the mode.
constexpr MatchKind Kinds[] = {
    {"Campaign", "", Icon::Story, "MatchHistory.storytooltip"},
    {"SoloArena", "", Icon::Solo, "gamemodes.popup.button.soloarena"},
    {"VersusArena", "", Icon::Versus, "gamemodes.popup.button.versusarena"},
    {"PracticeBattle", "Solo", Icon::Battle, "MatchHistory.practicetooltip"},
    {"PracticeBattle", "", Icon::Battle, "MatchHistory.battletooltip"},
    {"VersusBattle", "", Icon::Ranked, "MatchHistory.rankedtooltip"},
    {"EventBattle", "", Icon::EventBattle, "MatchHistory.eventtooltip"},
    {"Challenge", "", Icon::Friend, "MatchHistory.friendtooltip"},
    {"", "Challenge", Icon::Friend, "MatchHistory.friendtooltip"},
    {"", "", Icon::Battle, "MatchHistory.battletooltip"},
};

// Dereferences the result without a check, which holds as long as the last row of Kinds has both
// mode and type empty and so fits every match.
const MatchKind& KindOf(const PlayedMatch& match) {
    return *std::ranges::find_if(Kinds, [&](const MatchKind& kind) {
        return (kind.Mode.empty() || kind.Mode == match.matchMode) &&
               (kind.Type.empty() || kind.Type == match.matchType);
    });
}

// Turns a comma-separated list of colour names into the images of a deck. Names that ColorSubType
// doesn't know are left out.
void ShowDeck(const std::string& deckColors, std::span<const Ref<Image>> images) {
    std::vector<ColorSubType> colors;
    for (const std::string& name : Text::Split(deckColors, ',')) {
        if (auto color = ParseEnum<ColorSubType>(name))
            colors.push_back(*color);
    }
    UIDeckUtils::UpdateDeckAttributeImages(colors, images, false);
}

}  // namespace

void MatchEntry::SetData(const PlayedMatch& match) {
    const bool isWon = match.result == "win";
    const bool isLost = match.result == "loss";
    _winLossText->SetKey(isWon    ? "profile.match.outcomes.win"
                         : isLost ? "profile.match.outcomes.lose"
                                  : "profile.match.outcomes.draw");
    // A draw keeps the colour that the label has in the template.
    if (isWon || isLost)
        _winLossText->GetComponent<Label>()->SetColour(isWon ? _winColour : _lossColour);
    // Rows without a flag skip this. A row with one needs a laurel too, and three sprites in
    // _flags, since at() throws on a missing index: 0 for a win, 1 for a loss, 2 for anything
    // else.
    if (_flag) {
        _flag->SetSprite(_flags.at(isWon ? 0 : isLost ? 1 : 2));
        _laurel->SetActive(isWon);
    }
    // For an opponent with an AI difficulty the nickname is a localisation key. Otherwise it is a
    // player's name and goes through the display transformation.
    ForeignText::Show(*_opponentName,
                      match.aiDifficulty.empty()
                          ? PlayerProfileUtilities::MatchPlayerNameToDisplayStringTransformation(match.opponentNickname)
                          : Localized(match.opponentNickname));
    ShowDeck(match.deckColors, _userDeckImages);
    ShowDeck(match.opponentDeckColors, _opponentDeckImages);

    const MatchKind& kind = KindOf(match);
    _matchTypeImage->SetSprite(UIResourceManager::Instance()->GetMatchHistoryIcon(kind.IconType));
    _matchTypeImage->GetComponent<TooltipTrigger>()->SetLocKeys({kind.Key});
    _matchTypeText->SetKey(kind.Key);
    Log::Info(Format("MatchEntry.UpdateUi() matchMode:{0}, matchType:{1}, iconType:{2}, tooltip:{3}", match.matchMode,
                     match.matchType, kind.IconType, kind.Key));
}

// Waits while texts are loading. Nothing is recorded until then, so a change of language is still
// noticed on a later frame.
void MatchList::EachFrame() {
    if (LocalizationManager::IsLoading())
        return;
    const Stats& stats = *ServicesManager::Instance()->Stats;
    const bool isNew = stats.GetResponseStatus() == Stats::ResponseStatus::Succeeded && stats.DataId() != _shownDataId;
    // The names of the computer's players follow the language.
    const LocalizedLanguage language = LocalizationManager::CurrentLanguage();
    // An id of 0 means that nothing has been drawn, so there is nothing to translate yet.
    const bool isTranslated = _shownDataId == 0 || _shownLanguage == language;
    if (!isNew && isTranslated)
        return;
    _shownDataId = stats.DataId();
    _shownLanguage = language;
    UpdateUi(stats.MatchHistory());
}

void MatchList::UpdateUi(const std::vector<PlayedMatch>& matchList) {
    _noMatchesNotification->SetActive(matchList.empty());
    WindowUtils::RemoveChildren(*_matchEntryContainer);
    // Counts from 1, so a limit of 3 stops after the third row, and a limit of 0 is never met.
    for (int32_t number = 1; const PlayedMatch& match : matchList) {
        Ref<SceneObject> row = SceneObject::Copy(_matchEntryTemplate->Object(), _matchEntryContainer.Get());
        row->SetActive(true);
        row->GetComponent<MatchEntry>()->SetData(match);
        if (Ref<Button> button = row->GetComponent<Button>())
            button->OnClick.Add(this, [this] { OnMatchClicked(); });
        if (number++ == _maxToShow)
            break;
    }
}
