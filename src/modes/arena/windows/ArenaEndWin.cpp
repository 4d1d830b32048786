/*
 * Stages the end of a run part by part, while the caller decides when each part appears and
 * leaves. ShowCompleteTitle comes first, because it opens the whole object and switches the wins
 * and rank parts off. InitializeWinsUI then sets the count back to zero, and each IncrementWinsUI
 * raises it; both let ShowWins redraw number, caption and stars from that one field.
 */
#include "modes/arena/windows/ArenaEndWin.h"

#include "assets/LoadingUtilities.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "collection/decks/DeckTile.h"
#include "engine/Transform.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "modes/arena/coins/ArenaCoins.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

using namespace AnimationUtils;

DESCRIBE(ArenaEndWin, _completeTitle, _winsContainer, _rankContainer, _winsValue, _winsCaption, _rankText, _stars,
         _player, _rank);

void ArenaEndWin::ShowCompleteTitle() {
    _winsContainer->SetActive(false);
    _rankContainer->SetActive(false);
    PlayStandardInAnimation(*_completeTitle, {.Immediate = true});
    PlayStandardInAnimation(Object());
}

void ArenaEndWin::SetHonoured(bool isHonoured) {
    // The medal is found as the parent of the stars, so the template must keep the stars directly
    // below it. It stays active in both cases, while its siblings and its coin follow isHonoured.
    const Ref<SceneObject> medal = _stars->Parent();
    for (const Ref<SceneObject>& part : medal->Parent()->Children())
        part->SetActive(isHonoured || part == medal);
    medal->FindChild("Coin")->SetActive(isHonoured);
    // Otherwise the number lies on the coin of the table, which is smaller than a medal.
    medal->Transform().SetLocalScale(isHonoured ? Vector3::One : Vector3(0.7f, 0.7f, 1));
}

void ArenaEndWin::InitializeWinsUI(const std::string& avatarImage, std::optional<int32_t> rank) {
    // An empty name leaves the picture as it was.
    if (!avatarImage.empty())
        _player->Show(LoadingUtilities::GetFigurePath(avatarImage));
    _rank->Object().SetActive(rank.has_value());
    if (rank)
        _rank->Show(Format("Common000/ArenaRanks/{0}_large", *rank));
    _wins = 0;
    ShowWins();
    PlayStandardInAnimation(*_winsContainer);
}

void ArenaEndWin::IncrementWinsUI(int32_t amount) {
    constexpr int32_t Notes = 9;
    // From the ninth win on the sound stays the same: 12 wins still play constellation_star_9.
    _wins += amount;
    ShowWins();
    // Each win is a note higher.
    AudioPlaybackManager::PlayFxSfxAudio(Format("constellation_star_{0}", std::min(_wins, Notes)), 0);
    Tween::Scale(_winsValue->Transform(), {1, 1, 1}, {.From = Vector3(1.4f, 1.4f, 1), .Seconds = 0.25f});
}

void ArenaEndWin::ThrowPlayer() {
    constexpr float Height = 60, Seconds = 0.5f;
    AudioPlaybackManager::PlayFxSfxAudio("crowd_cheer", 0);
    Ref<Rectangle> thrown = _player->Object().Parent()->GetComponent<Rectangle>();
    // The factor 4 makes the peak equal to Height: a share of 0.25 lifts by 45, 0.5 by 60, and 1
    // by nothing.
    const float rest = thrown->AnchoredPosition().y;
    // Up and down again, highest half-way.
    Tween::Value(*this, 1,
                 [=](float share) { thrown->SetAnchoredPosition({0, rest + Height * 4 * share * (1 - share)}); },
                 {.Seconds = Seconds});
}

void ArenaEndWin::ShowWins() {
    constexpr float DegreesBetween = 17;
    _winsValue->SetText(std::to_string(_wins));
    _winsCaption->SetLocalizedText(Localized("arena.end.wins", _wins));
    const int32_t shown = std::min(_wins, _stars->ChildCount());
    for (int32_t i = 0; i < _stars->ChildCount(); i++) {
        SceneObject& star = *_stars->Child(i);
        star.SetActive(i < shown);
        // Centres the fan on the visible stars. With three, the offsets -1, 0 and 1 turn them by
        // 17, 0 and -17 degrees; with two, by 8.5 and -8.5.
        const float fromMiddle = static_cast<float>(i) - static_cast<float>(shown - 1) / 2;
        star.Transform().SetLocalEulerAngles({0, 0, -DegreesBetween * fromMiddle});
    }
}

void ArenaEndWin::ShowRankUI(int32_t actualRank) {
    _rankText->SetKey(ArenaRankCoin::GetRankLocKeyWithValue(actualRank));
    PlayStandardInAnimation(*_rankContainer);
}
